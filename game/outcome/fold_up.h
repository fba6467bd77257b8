#pragma once

namespace QV {

class DotGameManager;

inline constexpr float kFoldSeconds = 0.12f;
// Dots, sticks and logo shrink away; the hub stays, and becomes the menu's ball.
void Fold_Up_Board(DotGameManager& game);

}  // namespace QV
