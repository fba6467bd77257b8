#include "tests/player/mind.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/rules/outlook.h"

namespace player {
namespace {

using QV::Policy::kFrame;

// Seconds.
constexpr double kFirstMove = 1, kBetween = 0.25, kReaction = 0.2;
constexpr double kLooksAhead = 8;                // that it looks ahead
constexpr double kSoonest = 0.2, kLatest = 0.8;  // into a safe moment: another time in each attempt
constexpr double kSeesOn = 1;                    // how long the last moment in sight is followed
constexpr double kMiss = 0.045;                  // standard deviation
constexpr double kSlow = 0.3;  // and so much of the time that a dot takes to pass: slow things have no sharp moment
constexpr double kReckonedMiss = 0.2, kReckonedFrom = 0.1;  // of a longer flight: it must be reckoned

constexpr double kEnough = 2.3;      // standard deviations that a moment should forgive
constexpr double kNearlyBest = 0.8;  // of what the best in sight forgives
constexpr double kSure = 0.7;        // so much of what it forgives must stay, or it looks anew
constexpr double kSeen = 3;          // a change is foreseen once it has come so often

// Seconds on either side of each of so many landings that share an opening evenly.
double RoomFor(double seconds, int landings, double apart) {
  return (seconds - (landings - 1) * apart) / (landings + 1);
}

}  // namespace

double Clumsiness(unsigned player) { return std::exp2(std::fmod(player * std::numbers::phi, 1) - 0.5); }

double Mind::Miss(const Outlook& outlook) const {
  const double passing = outlook.apart < kLooksAhead ? outlook.apart : 0;
  return clumsiness_ *
         std::hypot(kMiss, kSlow * passing, kReckonedMiss * std::max(0.0, outlook.flight - kReckonedFrom));
}

void Mind::Begin() {
  aim_.reset();
  corrected_ = false;
  last_ = look_again_ = 0;
  lets_pass_ = std::uniform_real_distribution<double>(kSoonest, kLatest)(random_);
}

Foresight Mind::known() const {
  return {.pace = heard_.pace >= kSeen,
          .direction = heard_.direction >= kSeen,
          .halts = heard_.halts >= kSeen,
          .sizes = heard_.sizes >= 1 && !Long_Shut(1)};
}

// What changes by itself is heard as often as it comes.
void Mind::Learn(const Outlook& outlook) {
  const auto hear = [&](double every, double& heard) {
    if (every > 0) heard += std::floor(now_ / every) - std::floor((now_ - kFrame) / every);
  };
  hear(outlook.beat.pace, heard_.pace);
  hear(outlook.beat.direction, heard_.direction);
  hear(outlook.beat.halts, heard_.halts);
  hear(outlook.beat.sizes, heard_.sizes);
}

std::optional<int> Mind::Moves(const Outlook& outlook, double now) {
  now_ = now;
  turn_ = std::max(outlook.turn, kLooksAhead);
  Learn(outlook);
  if (now < kFirstMove - kReaction || !outlook.ready) return {};
  if (aim_ ? due_ - now > kReaction && Surprised(outlook) : now >= look_again_) Decide(outlook);
  if (!aim_ || now < due_ - kFrame / 2) return {};
  const int choice = aim_->choice;
  last_ = now;
  aim_.reset();
  corrected_ = false;
  return choice;
}

// Nothing has opened for so many turns.
bool Mind::Long_Shut(int turns) const {
  return !aim_ && now_ - std::max(last_, kFirstMove) > turns * turn_ + (turns - 1) * kLooksAhead;
}

// It does not go on as foreseen: the moment that was aimed at has gone, or has moved. Who corrects that again and again
// never moves.
bool Mind::Surprised(const Outlook& outlook) {
  const auto harms = [&](double off) { return outlook.Harms(aimed_at_ - now_ + off, aim_->choice); };
  const double sure = kSure * aim_->forgives;
  return harms(0) || (!corrected_ && (harms(-sure) || harms(sure)) && (corrected_ = true));
}

void Mind::Decide(const Outlook& outlook) {
  if (!aim_) luck_ = std::normal_distribution<double>(0, 1)(random_);
  aim_.reset();
  look_again_ = now_ + kReaction;
  const auto moments = Moments(outlook);
  // The first that forgives enough, or nearly as much as any.
  double enough = 0;
  for (const Moment& moment : moments) enough = std::max(enough, kNearlyBest * moment.forgives);
  enough = std::min(enough, kEnough * Miss(outlook));
  const auto chosen = std::ranges::find_if(moments, [&](const Moment& one) { return one.forgives >= enough; });
  if (chosen != moments.end())
    aim_ = *chosen;
  else if (Long_Shut(2))
    aim_ = Moment{};
  else
    return;
  aimed_at_ = now_ + aim_->at;
  due_ = std::max({aimed_at_ + luck_ * Miss(outlook), last_ + kBetween, kFirstMove});
}

// Spans in which a move does no harm, one turn ahead. Where each serves one landing alone, the first good one will do.
std::vector<Mind::Moment> Mind::Openings(const Outlook& outlook, int choice) const {
  const double first = std::max({0.0, last_ + kBetween - now_, kFirstMove - now_});
  const double last = first + std::min({outlook.turn, kLooksAhead, Time_For_Each(outlook)});
  const double good = outlook.apart > kLooksAhead ? 2 * kEnough * Miss(outlook) : 1e9;
  std::vector<Moment> openings;
  bool open = false;
  for (double t = first; t <= last || (open && t <= last + kSeesOn); t += kFrame) {
    const bool harms = outlook.Harms(t, choice);
    // A tap falls in the nearest frame.
    if (!harms && !open) openings.push_back({.from = t - kFrame / 2, .choice = choice});
    if (!harms) openings.back().to = t + kFrame / 2;
    open = !harms;
    if (openings.empty()) continue;
    const double lasts = openings.back().to - openings.back().from;
    if (lasts >= good && (!open || lasts >= 2 * kLatest)) break;
  }
  return openings;
}

// Whatever is left goes where most room stays.
std::vector<Mind::Moment> Mind::Moments(const Outlook& outlook) const {
  std::vector<Moment> moments;
  for (int choice = 0; choice < std::max<int>(1, static_cast<int>(outlook.choices.size())); ++choice) {
    auto openings = Openings(outlook, choice);
    const auto room = [&](const Moment& one) { return RoomFor(one.to - one.from, one.takes + 1, outlook.apart); };
    for (int i = 0; i < outlook.left && !openings.empty(); ++i) {
      Moment& widest = *std::ranges::max_element(openings, {}, room);
      if (room(widest) <= 0) break;
      ++widest.takes;
    }
    for (Moment& opening : openings) Aim(outlook, opening);
    moments.insert(moments.end(), openings.begin(), openings.end());
  }
  std::ranges::sort(moments, {}, &Moment::at);
  return moments;
}

// At the middle of what the others leave free.
void Mind::Aim(const Outlook& outlook, Moment& moment) const {
  const double room = std::max(0.0, RoomFor(moment.to - moment.from, std::max(1, moment.takes), outlook.apart));
  moment.at = moment.from + std::min({room, lets_pass_, Time_For_Each(outlook) / 2});
  moment.forgives = std::min(moment.at - moment.from, moment.to - moment.at);
}

}  // namespace player
