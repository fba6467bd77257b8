// Dots that must meet a free stick at the ring's bottom, past the dots that stand between.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "tests/player/look.h"
#include "tests/player/packing.h"
#include "tests/player/skill.h"

namespace player {
namespace {

using QV::GameProbe;

constexpr double kBottom = 270;
constexpr double kUsualStick = 0.65;  // of a dot's radius, how far off a stick still takes it
constexpr double kStep = 0.25;        // frames

class StickThought {
 public:
  StickThought(const GameProbe& board, const Eye& eye, double margin)
      : board_(board), eye_(eye), margin_(margin), ahead_(eye.Ahead(kHorizon)) {}

  std::optional<Aim> Run() {
    for (const auto& dot : board_.dots)
      if (dot.where == GameProbe::Where::Waiting && (!shot_ || dot.at.y > shot_->at.y)) shot_ = &dot;
    if (!shot_) return {};
    start_ = eye_.gap();
    climb_ = (start_ + kPast) / (kFirstPart * eye_.flight());
    lag_ = (start_ - kMeetsAt * shot_->radius) / climb_;
    for (const auto& [id, dot] : eye_.dots())
      if (dot.kind == Eye::Dot::FreeStick) Look_For(dot);
    if (cost_ > kHorizon * 10) return {};
    best_.shots[shot_->id] = {kBottom, shot_->radius, kPast, kFirstPart};
    return best_;
  }

 private:
  void Look_For(const Eye::Dot& stick) {
    const double reach =
        std::asin(std::min(1.0, stick.stick * kUsualStick * shot_->radius / board_.ring)) * 180 / std::numbers::pi;
    const auto serves = [&](double tap) {
      const double off = std::remainder(kBottom - eye_.turned() - ahead_.AfterTap(tap, lag_) - stick.at, 360);
      return std::abs(off) < reach && Clear(tap);
    };
    int since = -1;
    for (int tap = 0; tap + lag_ + 2 < kHorizon; ++tap) {
      if (since < 0 && tap > cost_) return;
      const bool now = serves(tap);
      if (now && since < 0) since = tap;
      if (!now && since >= 0) Weigh(since ? Edge(since, since - 1, serves) : 0, Edge(tap - 1, tap, serves)), since = -1;
    }
  }

  void Weigh(double from, double to) {
    const double at = (from + to) / 2, lack = std::max(0.0, 1 - (to - from) / 2 / margin_);
    const double cost = at + lack * lack * Patience(board_);
    if (cost >= cost_) return;
    cost_ = cost;
    best_.at = at;
    best_.window = to - from;
  }

  bool Clear(double tap) const {
    for (double time = 0; time < lag_; time += kStep) {
      const double turned = eye_.turned() + ahead_.AfterTap(tap, time), away = board_.ring + start_ - climb_ * time;
      for (const auto& [id, dot] : eye_.dots()) {
        if (dot.kind == Eye::Dot::FreeStick || dot.kind == Eye::Dot::Other) continue;
        const double apart = std::remainder(kBottom - turned - dot.at, 360) * std::numbers::pi / 180;
        const double touch = shot_->radius + dot.radius + kSkin;
        if (away * away + dot.away * dot.away - 2 * away * dot.away * std::cos(apart) < touch * touch) return false;
      }
    }
    return true;
  }

  const GameProbe& board_;
  const Eye& eye_;
  double margin_;
  Forecast ahead_;
  const GameProbe::Dot* shot_ = nullptr;
  double start_ = 0, climb_ = 0, lag_ = 0;
  double cost_ = 1e18;
  Aim best_;
};

class StickSkill final : public RingWatcher {
 public:
  std::optional<Aim> Next(const GameProbe& board, double margin) override {
    if ((!eye.watched() && board.clock < 0) || !eye.flying().empty() || !eye.sure()) return {};
    return StickThought(board, eye, margin).Run();
  }
};

}  // namespace

std::unique_ptr<Skill> Stick_Skill() { return std::make_unique<StickSkill>(); }

}  // namespace player
