// The 3D view of the flat board.
#include "engine/screen/screen.h"
#include "game/outcome/highlight_overlap.h"
#include "game/outcome/iso_view.h"
#include "tests/game/table.h"

namespace QV {
namespace {

class View : public LevelTable {
 protected:
  static constexpr int kClassic = 72;

  void Lose() {
    for (int taps = 0; taps < 30 && !game().game_over; ++taps) Tap(), phone.Play(0.05);
    ASSERT_TRUE(Failed());
  }
  // How much lighter the hub is near its upper edge than near its lower one; a flat disc is the same everywhere.
  int Shading(const engine::Picture& picture) {
    const auto hub = game().View_Camera()->WorldToScreen(game().centre_dot->world_position());
    const auto green = [&](float above) {
      const float pixel = static_cast<float>(picture.width()) / static_cast<float>(engine::Screen::width());
      const int x = static_cast<int>(hub.x * pixel), y = static_cast<int>((hub.y + above) * pixel);
      return static_cast<int>(picture.pixels()[static_cast<std::size_t>(y * picture.width() + x)] >> 8 & 255);
    };
    return green(160) - green(-160);
  }
};

// A material that is missing leaves the board flat without a word.
TEST_F(View, EveryMaterialLoadsAndTheBoardIsSolid) {
  for (const char* material : {"Iso/QVIso3D", "Iso/QVIso3DShadow", "Iso/QVIso3DOverlap", "Overlap"})
    EXPECT_TRUE(engine::Material::Load(material)) << material;
  Begin(kClassic);
  ASSERT_TRUE(QVIsoView::Active);
  int balls = 0, rods = 0;
  for (const engine::Renderer* one : engine::Renderer::All()) {
    if (!one->shown()) continue;
    balls += one->kind() == engine::Renderer::Kind::Ball;
    rods += one->kind() == engine::Renderer::Kind::Tube;
    EXPECT_NE(one->kind(), engine::Renderer::Kind::Sprite) << one->object().name() << " is flat";
  }
  EXPECT_EQ(balls, 1 + game().totalDots + static_cast<int>(ring().dots_circulating.size()));
  EXPECT_EQ(rods, static_cast<int>(ring().dots_circulating.size()));
  const auto picture = engine::PaintScreen(642);
  if (!picture) GTEST_SKIP() << "no OpenGL ES here";
  EXPECT_GT(Shading(*picture), 15);
}

TEST_F(View, ATouchMeansTheBoardPointUnderIt) {
  for (const Kind kind : {Kind::JJ, Kind::KK, Kind::ZE}) {
    Begin(kClassic);
    QVIsoView::Active->Set_Board(Make_Mechanic(kind, game())->manner());
    phone.Play(Phone::kFrame);
    for (const engine::Vec3 point : {engine::Vec3{0, 0}, {-1.8f, 1}, {1.5f, -3}, {0.4f, 3}}) {
      const auto meant = game().Logic_Screen(game().View_Camera()->WorldToScreen(point));
      const auto flat = game().camera_obj->WorldToScreen(point);
      EXPECT_NEAR(meant.x, flat.x, 3);
      EXPECT_NEAR(meant.y, flat.y, 3);
    }
  }
  EXPECT_EQ(Make_Mechanic(Kind::VV, game())->manner().yaw, 0);  // a climb is seen straight on
}

// Views slide aside, come nearer and stand higher, each board's in its own way.
TEST_F(View, ATouchIsExactOnEveryKindOfBoard) {
  for (const int level : {1, 4, 10, 26, 41, 46, 51, 61, 97, 237, 342, 351, 446, 478}) {
    Begin(level);
    const engine::Vec2 eye = game().camera_obj->object().world_position();
    for (const engine::Vec2 from_eye : {engine::Vec2{0, 0}, {-1.8f, 1}, {1.5f, -3}, {0.4f, 3}}) {
      const engine::Vec3 point = eye + from_eye;
      const auto meant = game().Logic_Screen(game().View_Camera()->WorldToScreen(point));
      EXPECT_NEAR(engine::Distance(meant, game().camera_obj->WorldToScreen(point)), 0, 0.5) << level;
    }
  }
}

TEST_F(View, TheStruckShotChangesItsInkWhileTheMarkShows) {
  Begin(kClassic);
  Lose();
  const auto& mark = *game().highlight_overlap;
  for (int frame = 0; frame < 30; ++frame, phone.Play(Phone::kFrame)) {
    const engine::Ball* lens = nullptr;
    for (const engine::Renderer* one : engine::Renderer::All())
      if (one->object().name() == "Iso_Overlap") lens = static_cast<const engine::Ball*>(one);
    ASSERT_TRUE(lens);
    EXPECT_EQ(lens->shown(), mark.visible);
    EXPECT_NEAR(engine::Distance(lens->object().world_position(), game().last_shot_dot->world_position()), 0, 1e-3f);
  }
}

TEST_F(View, ThePlayerCanChooseTheFlatBoard) {
  Begin(kClassic);
  ZSecurePrefs::SetInt("view_3d", 0);
  Begin(kClassic);
  EXPECT_FALSE(QVIsoView::Active);
  EXPECT_EQ(game().View_Camera(), game().camera_obj.ref());
  EXPECT_EQ(game().Logic_Screen({10, 20}).y, 20);
  Lose();
  for (int frame = 0; frame < 30; ++frame, phone.Play(Phone::kFrame))
    EXPECT_EQ(game().highlight_overlap->highlightImage->shown(), game().highlight_overlap->visible);
}

}  // namespace
}  // namespace QV
