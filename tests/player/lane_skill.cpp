// Lanes that creep faster while the screen is held. The player thinks the holds through, one after the other, until all
// dots have landed, and thinks again whenever it has lifted its finger.
#include <algorithm>
#include <array>
#include <cmath>

#include "engine/engine.h"
#include "game/mechanics/yv/rules/yv_outlook.h"
#include "game/ring.h"
#include "tests/player/look.h"
#include "tests/player/skill.h"

namespace player {
namespace {

using QV::Policy::YVRun;

constexpr std::array kWaits = {0, 4, 8, 13, 19, 26, 34, 43, 54, 68, 86, 110, 140, 175};  // frames
constexpr std::array kHolds = {240, 150, 110, 85, 68, 56, 47, 40, 34, 29, 25, 21, 18, 15, 12, 10, 8, 6, 4};
struct Try {
  double air;        // that dots keep between them, in board units
  bool short_first;  // short holds before long ones
};
constexpr Try kTries[] = {{0.03, false}, {0.03, true}, {0.015, false}, {0.015, true}, {0.004, false}, {0.004, true}};
constexpr int kEffort = 30000, kRest = 14;
constexpr double kFrames = 12;  // a press may come so late; how long it lasts matters more

class LaneSkill final : public Skill {
 public:
  void Begin() override {}
  void See(const QV::GameProbe&) override {}
  void Tapped(const Aim&) override {}

  std::optional<Aim> Next(const QV::GameProbe&, double) override {
    auto& game = *engine::FindAny<QV::DotGameManager>();
    if (game.touching) return {};
    const YVRun seen = Run_Of(game);
    for (const auto& [air, short_first] : kTries) {
      YVRun run = seen;
      for (auto& ring : run.rings)
        for (auto& body : ring) body.radius += air;
      effort_ = kEffort;
      short_first_ = short_first;
      plan_ = {};
      if (Solve(run, 0)) break;
    }
    if (plan_.hold == 0) return {};
    Aim aim;
    aim.at = plan_.wait;
    aim.hold = plan_.hold;
    aim.window = kFrames;
    if (seen.level->choose) aim.touch = engine::Vec2(game.rings[plan_.ring]->object().world_position());
    return aim;
  }

 private:
  struct Plan {
    int wait = 0, hold = 0, ring = 0;
  };

  bool Solve(const YVRun& from, int depth) {
    if (from.left() == 0) return true;
    if (--effort_ < 0) return false;
    YVRun waiting = from;
    int waited = 0;
    for (const int wait : kWaits) {
      for (; waited < wait; ++waited)
        if (!waiting.Step(false)) return false;
      if (waiting.left() == 0) return true;
      for (int ring = 0; ring < (from.level->choose ? int(from.rings.size()) : 1); ++ring) {
        std::vector<std::pair<int, YVRun>> after;
        YVRun held = waiting;
        held.hold_ring = ring;
        for (int frame = 1; frame <= kHolds[0] && held.Step(true); ++frame) {
          if (std::ranges::find(kHolds, frame) != kHolds.end() || held.left() == 0) after.emplace_back(frame, held);
          if (held.left() == 0) break;
        }
        if (!short_first_) std::ranges::reverse(after);
        for (const auto& [frames, held] : after) {
          YVRun next = held;
          bool clear = true;
          for (int i = 0; i < kRest && clear && next.left() > 0; ++i) clear = next.Step(false);
          if (!clear || next.landings == from.landings) continue;
          if (depth == 0) plan_ = {wait, frames, ring};
          if (Solve(next, depth + 1)) return true;
          if (effort_ < 0) return false;
        }
      }
    }
    return false;
  }

  Plan plan_;
  int effort_ = 0;
  bool short_first_ = false;
};

}  // namespace

std::unique_ptr<Skill> Lane_Skill() { return std::make_unique<LaneSkill>(); }

}  // namespace player
