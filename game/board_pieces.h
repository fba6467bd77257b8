#pragma once
#include <string_view>

#include "engine/draw.h"

namespace QV {

class DotGameManager;

// What boards are built of that find their contacts themselves.

// A dot like every other, without a number, that meets nothing.
engine::Object& Make_Untouchable_Dot(DotGameManager& game, std::string_view name, engine::Vec3 at, float scale);
// The ball that one plays all the time keeps its colour: a medal is set into it.
void Paint_Player(engine::Object& dot, engine::Colour colour, const engine::PicturePtr& medal);
// Points, colour and, for pieces that move with their parent, `world_space` are the caller's. Sticks are the ring's:
// DotLineManager::Make_Line, and Stick_Colour is the ink.
engine::Line& Make_Board_Line(std::string_view name, engine::Object& parent, float width, int order);

}  // namespace QV
