#pragma once
#include "engine/math.h"

// The colours of the game. There are two inks, which the dark mode swaps; any other colour means that something happened.
namespace QV::Theme {

using engine::Colour;

inline constexpr Colour kPaper = Colour::Hex(0xEDEBDE), kNight = Colour::Hex(0x161F29);
constexpr Colour Ground(bool dark) { return dark ? kNight : kPaper; }  // table, cards, print on balls
constexpr Colour Ink(bool dark) { return dark ? kPaper : kNight; }     // balls, sticks, text, outlines

inline constexpr Colour kActivated = Colour::Hex(0x0A6EFF), kFailed = Colour::Hex(0xF03A1E),
                        kPassed = Colour::Hex(0x00B48A), kPassedDark = Colour::Hex(0x00866A);
constexpr Colour PassedGround(bool dark) { return dark ? kPassedDark : kPassed; }

inline constexpr float kQuiet = 0.08f, kHairline = 0.12f, kTrack = 0.14f, kSecondText = 0.6f;  // strengths of ink

}  // namespace QV::Theme
