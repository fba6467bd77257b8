#pragma once
#include "engine/text.h"

// How jj 2 looks: two inks, paper and night, which the dark mode swaps. Lengths are canvas units (1284 × 2778, origin
// in the centre). Colour means that something happened.
namespace QV::Theme {

using engine::Colour;

inline constexpr Colour kPaper = Colour::Hex(0xEDEBDE), kNight = Colour::Hex(0x161F29);
constexpr Colour Ground(bool dark) { return dark ? kNight : kPaper; }  // table, cards, print on balls
constexpr Colour Ink(bool dark) { return dark ? kPaper : kNight; }     // balls, sticks, text, outlines

inline constexpr Colour kActivated = Colour::Hex(0x0A6EFF), kFailed = Colour::Hex(0xF03A1E),
                        kPassed = Colour::Hex(0x00B48A), kPassedDark = Colour::Hex(0x00866A),
                        kToast = Colour::Hex(0x3A4754), kToastScrim = Colour::Hex(0x161F29, 0.08f);
constexpr Colour PassedGround(bool dark) { return dark ? kPassedDark : kPassed; }
inline constexpr Colour kOnColour = Colour{1, 1, 1};       // text on any of the four above
inline constexpr Colour kAppFace = Colour::Hex(0xEFEDE1);  // behind the name of an app without an icon

struct Palette {
  Colour ground, ink;
  Colour scrim;            // behind cards
  Colour pill, pill_text;  // of the progress overlay
  float shadow;            // strength of soft shadows under balls
};
inline constexpr Palette kLight{kPaper, kNight, Colour::Hex(0x161F29, 0.74f), kNight, kPaper, 0.15f};
inline constexpr Palette kDark{kNight, kPaper, Colour::Hex(0x05080C, 0.74f), kPaper, kNight, 0.42f};
constexpr const Palette& Of(bool dark_mode) { return dark_mode ? kDark : kLight; }

// Strengths of ink.
inline constexpr float kQuiet = 0.08f, kHairline = 0.12f, kTrack = 0.14f, kSecondText = 0.66f, kCardText = 0.72f;

// Type roles: size, weight, spacing in hundredths of the size. See Write() in core/widgets.h for capitals.
enum class Type { HeroNumber, HeroWord, HeroWordLong, Title, Button, Text, Row, Caption, SmallCapitals };
inline engine::TextStyle Style(Type type) {
  const auto style = [](float size, int weight, float spacing, float line = 1.4f) {
    engine::TextStyle s;
    s.size = size;
    s.weight = weight;
    s.spacing = spacing;
    s.line_height = line;
    return s;
  };
  switch (type) {
    case Type::HeroNumber:
      return style(380, 700, -4.5f);
    case Type::HeroWord:
      return style(60, 700, 14);
    case Type::HeroWordLong:
      return style(46, 700, 8);
    case Type::Title:
      return style(80, 800, -2, 1.1f);
    case Type::Button:
      return style(56, 800, 4);
    case Type::Text:
      return style(48, 500, 0, 68 / 48.0f);
    case Type::Row:
      return style(44, 600, 0, 60 / 44.0f);
    case Type::Caption:
      return style(34, 600, 2);
    case Type::SmallCapitals:
      return style(28, 700, 10);
  }
  return {};
}

inline constexpr float kMargin = 92, kContent = 1100, kCardCorner = 96, kCardInner = 72, kOutline = 6, kDisc = 132;
inline constexpr float kRound = 10000;  // a corner radius that makes round ends

}  // namespace QV::Theme
