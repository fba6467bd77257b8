// What a board wears in any colours that a player can choose.
#include "core/theming.h"
#include "game/outcome/dot_light_dark_manager.h"
#include "policy/rules/game_look.h"
#include "tests/game/table.h"

namespace QV {
namespace {

using engine::Colour;

double Ratio(Colour a, Colour b) {
  using Policy::Contrast;
  return Contrast::Ratio(Contrast::Luminance(a.r, a.g, a.b), Contrast::Luminance(b.r, b.g, b.b));
}

float Distance(Colour a, Colour b) { return engine::Length(engine::Vec3{a.r - b.r, a.g - b.g, a.b - b.b}); }

// The palette's circles, and none.
std::vector<std::string> Palette() {
  constexpr struct { int hue, most, least; } kCircles[] = {{0, 255, 189}, {15, 235, 75}, {0, 117, 47}};
  std::vector<std::string> colours{""};
  for (const auto& circle : kCircles)
    for (int i = 0; i < 12; ++i) {
      const auto part = [&](float offset) {
        const float k = std::fmod(offset + static_cast<float>(circle.hue + 30 * i) / 60, 6.0f);
        const float share = std::clamp(std::min(k, 4 - k), 0.0f, 1.0f);
        return static_cast<int>(std::lround(engine::Mix(float(circle.most), float(circle.least), share)));
      };
      char digits[8];
      std::snprintf(digits, sizeof digits, "%02X%02X%02X", part(5), part(3), part(1));
      colours.emplace_back(digits);
    }
  return colours;
}

struct Colours : LevelTable {
  void SetUp() override { phone.Launch(Phone::kToMenu); }
  QVPreferences& state() { return phone.state(); }
};

TEST_F(Colours, WhatOnePlaysWithStandsOutOnEveryGround) {
  for (const bool dark : {false, true})
    for (const std::string& background : Palette())
      for (const std::string& dots : Palette()) {
        state().dark_mode = dark;
        state().custom_background_color = background;
        state().custom_dot_color = dots;
        const BoardColours board = BoardColours::Of(state());
        EXPECT_GE(Ratio(board.ink, board.ground), 3) << dark << ' ' << dots << " on " << background;
        EXPECT_GE(Ratio(board.print, board.ink), 3) << dark << ' ' << dots << " on " << background;
      }
}

TEST_F(Colours, OwnDotsAreNotLostOnTheGroundThatTellsAnEnd) {
  for (const bool dark : {false, true})
    for (const std::string& dots : Palette()) {
      state().dark_mode = dark;
      state().custom_dot_color = dots;
      const BoardColours board = BoardColours::Of(state());
      const Colour failed = board.Told_By(Theme::kFailed), passed = board.Told_By(Theme::PassedGround(dark));
      EXPECT_GE(Distance(failed, board.ink), 0.3f) << dark << ' ' << dots;
      EXPECT_GE(Distance(passed, board.ink), 0.3f) << dark << ' ' << dots;
      EXPECT_GT(failed.r, std::max(failed.g, failed.b) + 0.2f) << "still red under " << dots;
      EXPECT_GT(passed.g, std::max(passed.r, passed.b) + 0.05f) << "still green under " << dots;
    }
}

TEST_F(Colours, PiecesMatchedByColourStayApartOnTheFlatBoard) {
  for (const bool dark : {false, true}) {
    std::vector<Colour> grounds{Theme::kFailed, Theme::PassedGround(dark)}, pieces{Theme::kActivated};
    for (const std::string& own : Palette()) grounds.push_back(own.empty() ? Theme::Ground(dark) : Parse_Colour(own));
    for (int mark = 0; mark < 4; ++mark) pieces.push_back(QVTheming::Climb_Color(mark, dark));
    for (const Colour ground : grounds)
      for (const Colour piece : pieces) {
        const Colour seen = Apart_From(ground, piece);
        EXPECT_GE(Distance(seen, ground), 0.25f)
            << piece.r << "," << piece.g << "," << piece.b << " on " << ground.r << "," << ground.g << "," << ground.b;
        for (const Colour other : pieces)
          if (!(other == piece))
            EXPECT_GE(Distance(seen, Apart_From(ground, other)), 0.2f)
                << ground.r << "," << ground.g << "," << ground.b;
      }
  }
}

}  // namespace
}  // namespace QV
