// Any board that tells what would come of a tap. The player looks ahead for moments that do no harm and takes one after
// its taste; when the taste has failed it tries another.
#include <cmath>

#include "engine/engine.h"
#include "game/rules/outlook.h"
#include "tests/player/look.h"
#include "tests/player/skill.h"

namespace player {
namespace {

using QV::Policy::kFrame;
constexpr int kFurthest = 480, kUsual = 270;  // frames: that it looks ahead, and that it likes to wait at most
constexpr double kImpatience = 20;            // frames that a wait must save

enum class Taste { Soon, Narrow, Wide, Last };

class OutlookSkill final : public Skill {
 public:
  void Begin() override {}
  void See(const QV::GameProbe&) override {}
  void Tapped(const Aim&) override {}
  void Ended(bool passed) override {
    if (!passed) taste_ = Taste((int(taste_) + 1) % int(Taste::Last));
  }

  std::optional<Aim> Next(const QV::GameProbe& board, double margin) override {
    const auto outlook = Look(*engine::FindAny<QV::DotGameManager>(), {true, true, true, true});
    if (!outlook || !outlook->ready) return {};
    Moment best;
    for (int choice = 0; choice < std::max(1, int(outlook->choices.size())); ++choice) {
      double since = -1;
      for (double frame = 0; frame <= kFurthest; ++frame) {
        const bool harm = frame == kFurthest || outlook->Harms(frame * kFrame, choice);
        if (!harm && since < 0) since = frame;
        if (harm && since >= 0) Weigh({since, frame - 1, choice}, margin, Patience(board), best);
        if (harm) since = -1;
      }
    }
    if (best.cost > 1e17) return {};
    Aim aim;
    aim.at = best.at;
    aim.window = best.to - best.from;
    if (!outlook->choices.empty()) aim.touch = {outlook->choices[best.choice].x, outlook->choices[best.choice].y};
    return aim;
  }

 private:
  struct Moment {
    double from = 0, to = 0;
    int choice = 0;
    double at = 0, cost = 1e18;
  };

  // Close to the edge, so that the rest of the gap serves another dot.
  void Weigh(Moment moment, double margin, double patience, Moment& best) const {
    const double width = moment.to - moment.from, lack = std::max(0.0, 1 - width / 2 / margin);
    moment.at = moment.from + std::min(margin, width / 2);
    moment.cost = lack * lack * patience + std::max(0.0, moment.at - kUsual) * kImpatience;
    moment.cost += taste_ == Taste::Soon ? moment.at : taste_ == Taste::Narrow ? width * kImpatience : -width;
    if (moment.cost < best.cost) best = moment;
  }

  Taste taste_ = Taste::Soon;
};

}  // namespace

std::unique_ptr<Skill> Outlook_Skill() { return std::make_unique<OutlookSkill>(); }

}  // namespace player
