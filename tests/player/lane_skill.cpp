// Lanes that creep faster while the screen is held. The player follows what holding and letting go may lead to, all at
// once and step by step, until all dots have landed; of boards that have crept alike it keeps the one with most room.
// It keeps to its plan as long as that still ends well.
#include <algorithm>
#include <cmath>
#include <map>

#include "engine/engine.h"
#include "game/mechanics/yv/rules/yv_outlook.h"
#include "game/ring.h"
#include "tests/player/look.h"
#include "tests/player/skill.h"

namespace player {
namespace {

using QV::Policy::YVRun;

struct Try {
  double air;  // that dots keep between them, in board units
  int step;    // frames after which the finger may move
};
constexpr Try kPresses[] = {{0.06, 5}, {0.03, 5}, {0.03, 2}, {0.015, 5}, {0.015, 2}, {0.004, 5}, {0.004, 2}};
constexpr int kLaneAhead = 900, kRest = 14;         // frames; a finger rests so long between two holds
constexpr std::size_t kMost = 3000;                 // boards that are followed at once
constexpr double kAlike = 0.05, kAlikePace = 0.25;  // units, and units per second
constexpr double kLateFrames = 12;                  // a press may come so late; how long it lasts matters more

int Frame_Of(const YVRun& run) { return static_cast<int>(std::lround(run.clock * 60)); }

struct Hold {
  int from = 0, till = 0, ring = 0;  // frames of the board's clock
};

// A board as it may become, and the holds that lead there.
struct Branch {
  YVRun run;
  std::vector<Hold> holds;
  bool held = false;
  int rested = kRest;

  bool Follow(int ring, int step) {  // -1: the finger is away; false: two dots have met
    if (ring >= 0 && !held) {
      run.hold_ring = ring;
      holds.push_back({.from = Frame_Of(run), .ring = ring});
    }
    held = ring >= 0;
    rested = held ? 0 : rested + step;
    for (int i = 0; i < step && run.left() > 0; ++i)
      if (!run.Step(held)) return false;
    if (held) holds.back().till = Frame_Of(run);
    return true;
  }
};

bool Ends_Well(YVRun run, const std::vector<Hold>& holds) {
  auto next = holds.begin();
  for (int i = 0; i < kLaneAhead && run.left() > 0; ++i) {
    const int frame = Frame_Of(run);
    if (next != holds.end() && frame >= next->till) ++next;
    const bool held = next != holds.end() && frame >= next->from;
    if (held) run.hold_ring = next->ring;
    if (!run.Step(held)) return false;
  }
  return run.left() == 0;
}

// The more of it in one piece, the better.
double LaneRoom(const YVRun& run) {
  double room = 0;
  std::vector<double> angles;
  for (const auto& ring : run.rings) {
    angles.clear();
    for (const auto& body : ring) angles.push_back(body.angle - 360 * std::floor(body.angle / 360));
    std::ranges::sort(angles);
    for (std::size_t i = 0; i < angles.size(); ++i) {
      const double gap = i > 0 ? angles[i] - angles[i - 1] : angles[0] + 360 - angles.back();
      room += gap * gap;
    }
  }
  return room;
}

// Boards at the same moment, by how far and how fast their lanes have crept.
class Crowd {
 public:
  void Add(Branch branch) {
    std::vector<int> alike = {branch.run.started, branch.held ? -1 : std::min(branch.rested, kRest),
                              branch.run.hold_ring};
    for (const auto& group : branch.run.groups) {
      alike.push_back(static_cast<int>(group.distance / kAlike));
      alike.push_back(static_cast<int>(group.speed / kAlikePace));
    }
    const double room = LaneRoom(branch.run);
    const auto [known, added] = branches_.try_emplace(std::move(alike), room, branch);
    if (!added && room > known->second.first) known->second = {room, std::move(branch)};
  }

  std::vector<Branch> Thinned() {
    std::vector<Branch> kept;
    const std::size_t every = branches_.size() / kMost + 1;
    std::size_t i = 0;
    for (auto& [alike, branch] : branches_)
      if (i++ % every == 0) kept.push_back(std::move(branch.second));
    return kept;
  }

 private:
  std::map<std::vector<int>, std::pair<double, Branch>> branches_;
};

// The first branch on which all land, or one that lasts longest.
Branch Best(const YVRun& now, int step) {
  std::vector<Branch> branches(1);
  branches[0].run = now;
  for (int frame = 0; frame < kLaneAhead; frame += step) {
    Crowd next;
    for (const Branch& branch : branches) {
      const int rings = now.level->choose && !branch.held ? static_cast<int>(now.rings.size()) : 1;
      for (int choice = -1; choice < rings; ++choice) {  // -1: the finger is away
        if (choice >= 0 && !branch.held && branch.rested < kRest) continue;
        Branch after = branch;
        if (!after.Follow(choice, step)) continue;
        if (after.run.left() == 0) return after;
        next.Add(std::move(after));
      }
    }
    auto thinned = next.Thinned();
    if (thinned.empty()) break;
    branches = std::move(thinned);
  }
  return branches.front();
}

class LaneSkill final : public Skill {
 public:
  void Begin() override { plan_.clear(), lost_ = false; }
  void See(const QV::GameProbe&) override {}
  void Tapped(const Aim&) override {}

  std::optional<Aim> Next(const QV::GameProbe&, double) override {
    auto& game = *engine::FindAny<QV::DotGameManager>();
    if (!game.fingers.empty()) return {};
    const YVRun seen = Run_Of(game);
    const int now = Frame_Of(seen);
    std::erase_if(plan_, [&](const Hold& hold) { return hold.from < now; });
    if (!lost_ && !Ends_Well(seen, plan_)) Think(seen);
    if (plan_.empty()) return {};
    const auto& [from, till, ring] = plan_.front();
    Aim aim;
    aim.at = from - now;
    aim.hold = till - from - 1;  // the board feels it for a frame more
    aim.window = kLateFrames;
    if (seen.level->choose) aim.touch = engine::Vec2(game.rings[ring]->object().world_position());
    return aim;
  }

 private:
  void Think(const YVRun& seen) {
    for (const auto& [air, step] : kPresses) {
      auto roomy = std::make_shared<QV::Policy::YVSettled>(*seen.level);
      YVRun run = seen;
      for (auto& lane : roomy->lanes) lane.radius += air / 2;
      for (auto& ring : run.rings)
        for (auto& body : ring) body.radius += air / 2;
      run.level = std::move(roomy);
      const Branch best = Best(run, step);
      plan_ = best.holds;
      if (best.run.left() == 0) return;
    }
    lost_ = true;
  }

  std::vector<Hold> plan_;
  bool lost_ = false;  // no way through is left: what was begun is played to its end
};

}  // namespace

std::unique_ptr<Skill> Lane_Skill() { return std::make_unique<LaneSkill>(); }

}  // namespace player
