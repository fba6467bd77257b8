// Whoever fails sees why: what met touches as it is drawn, and stays in the picture.
#include "engine/sight.h"
#include "game/mechanics/pp/pp_mechanic.h"
#include "game/outcome/fail_staging.h"
#include "game/outcome/highlight_overlap.h"
#include "tests/game/table.h"
#include "tests/player/grade.h"
#include "tests/player/hand.h"

namespace QV {
namespace {

using engine::Renderer, engine::Vec2;

class WhoFails : public LevelTable, public testing::WithParamInterface<Kind> {
 protected:
  static constexpr float kTouches = 0.002f;        // units of the board
  static constexpr float kSeen = 0.3f;             // of a piece
  static constexpr int kFails = 10, kHands = 200;  // on each way to play

  ~WhoFails() override { DotGameManager::row_under_test.reset(); }

  bool Let_Fail(const Policy::JJ2Ladder::Row& row, unsigned seed) {
    DotGameManager::row_under_test = row;
    Begin(row.Level);
    const auto attempt = player::Hand(seed).Play();
    return attempt.over && !attempt.passed && !game().timeRanOut;
  }
  const Failure& what() { return game().outcome->fail->what; }

  static float Radius(const engine::Object& dot) { return dot.find<engine::Sprite>()->world_radius(); }

  // From a place to a line as it is drawn.
  static float Away(Vec2 place, const std::vector<Vec2>& points, float half, bool round_ends) {
    float least = 1e9f;
    for (std::size_t i = 1; i < points.size(); ++i) {
      const Vec2 way = points[i] - points[i - 1], off = place - points[i - 1];
      const float length = engine::Length(way);
      if (length == 0) continue;
      const float along = engine::Dot(off, way) / length, aside = std::fabs(way.x * off.y - way.y * off.x) / length;
      const float beyond = std::max({0.0f, -along, along - length});
      least = std::min(
          least, round_ends ? std::hypot(beyond, aside) - half : std::hypot(beyond, std::max(0.0f, aside - half)));
    }
    return least;
  }
  static float Away(Vec2 place, const engine::Line& line) {
    std::vector<Vec2> points;
    for (const engine::Vec3 point : line.points)
      points.emplace_back(line.world_space ? point : line.object().ToWorld(point));
    return Away(place, points, line.width * line.start_width / 2, line.round_ends);
  }

  // A mark of the place stands for the line of another colour on which it lies, or for a pearl.
  float Away_From_What_Was_Met() {
    const engine::Object& met = *what().met;
    const Vec2 shot = what().shot->world_position();
    if (const auto& mark = *game().highlight_overlap; mark.Using_Bar2())
      return Away(shot, {mark.Bar2A(), mark.Bar2B()}, mark.Bar2Half(), true);
    const float to_dot = engine::Distance(shot, met.world_position()) - Radius(met);
    if (met.name() == "Dot_Spoke") return std::min(to_dot, Away_From_Stick(shot, met));
    if (met.name() != "Dot_Contact") return to_dot;
    float least = 1e9f;
    for (const Renderer* one : Renderer::All())
      if (const auto* line = dynamic_cast<const engine::Line*>(one);
          line && line->running() && line->start_colour != what().shot->find<engine::Sprite>()->colour &&
          Away(met.world_position(), *line) < kTouches)
        least = std::min(least, Away(shot, *line));
    return least < 1e9f ? least : to_dot;
  }
  static float Away_From_Stick(Vec2 place, const engine::Object& dot) {
    float least = 1e9f;
    for (const Renderer* one : Renderer::All())
      if (const auto* line = dynamic_cast<const engine::Line*>(one);
          line && line->running() && !line->points.empty() && line->points.front() == dot.world_position())
        least = std::min(least, Away(place, *line));
    return least;
  }

  // What one must see: the dots that met, or a shot and the open ring that it missed.
  std::vector<const Renderer*> To_Be_Seen() {
    const Failure& fail = what();
    std::vector<const Renderer*> pieces{fail.shot->find<engine::Ball>().get()};
    if (fail.met && fail.met->name().starts_with("Dot_") && fail.met->name() != "Dot_Contact")
      pieces.push_back(fail.met->find<engine::Ball>().get());
    if (fail.met) return pieces;
    const auto& ends = Played<PPMechanic>().free_ends;
    const auto nearest = std::ranges::min_element(ends, {}, [&](const auto& end) {
      return engine::Distance(end.mark->world_position(), fail.shot->world_position());
    });
    pieces.push_back(nearest->mark->template find_in_children<engine::Tube>().get());
    return pieces;
  }

  // The share of the time until the board is left in which one does.
  float Time_Seen() {
    phone.Play(2 * Phone::kFrame);
    const auto pieces = To_Be_Seen();
    game().highlight_overlap->Hide();  // which lies over the shot
    int frames = 0, seen = 0;
    for (const int scene = engine::Scenes::changes();; ++frames) {
      phone.Play(Phone::kFrame);
      if (engine::Scenes::changes() != scene) return static_cast<float>(seen) / static_cast<float>(frames);
      const auto& camera = *game().View_Camera();
      seen += std::ranges::all_of(pieces, [&](auto* piece) { return engine::SeenShare(camera, *piece) > kSeen; });
    }
  }
};

TEST_P(WhoFails, SeesWhy) {
  phone.Launch(Phone::kToMenu);
  auto rows = player::Reachable();
  std::erase_if(rows, [](const auto& row) { return row.Mechanic != GetParam(); });
  std::ranges::stable_sort(rows, std::greater(), &Policy::JJ2Ladder::Row::Target);
  int fails = 0;
  for (unsigned hand = 0; hand < kHands && fails < kFails; ++hand) {
    const auto& row = rows[hand % rows.size()];
    if (!Let_Fail(row, hand)) continue;
    SCOPED_TRACE("source " + std::to_string(row.Source) + ", hand " + std::to_string(hand));
    ++fails;
    ASSERT_TRUE(what().shot);
    if (what().met) EXPECT_LE(Away_From_What_Was_Met() - Radius(*what().shot), kTouches);
    EXPECT_GT(Time_Seen(), 0.7f);
  }
  EXPECT_EQ(fails, kFails);
}

INSTANTIATE_TEST_SUITE_P(, WhoFails, testing::ValuesIn(Every_Way()),
                         [](const auto& way) { return std::string(Policy::JJ2Ladder::NameOf(way.param)); });

}  // namespace
}  // namespace QV
