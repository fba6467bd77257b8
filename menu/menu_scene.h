#pragma once

namespace QV {

// Builds the menu scene. Registered as "Menu".
void Build_Menu_Scene();

}  // namespace QV
