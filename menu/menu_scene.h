#pragma once

namespace QV {

class MenuManager;
class Widgets;

// Builds the menu scene. Registered as "Menu".
void Build_Menu_Scene();

void Build_Settings(MenuManager& manager, const Widgets& widgets);  // its panel, hidden

}  // namespace QV
