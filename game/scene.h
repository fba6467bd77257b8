#pragma once

namespace QV {

// Builds the game scene: camera, hub, ring, labels, cards, touch surface. Registered as "Game".
void Build_Game_Scene();

}  // namespace QV
