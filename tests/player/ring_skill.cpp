// Dots that must find room on a ring. The player thinks of a place for every shot still to come, waits until one of
// them comes by, and taps so that the shot lands there.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "tests/player/packing.h"
#include "tests/player/skill.h"

namespace player {
namespace {

using QV::GameProbe;

constexpr double kColumn = 0.45;  // between the dots of a queue on one of several sides
constexpr double kNoBand = 1e-3;  // degrees
constexpr double kAmple = 1.2;    // of the margin
constexpr int kWidest = 90;       // frames; a longer window is not measured

struct Candidate {
  double at = 0, from = 0, to = 0, cost = 1e18;
  const Volley* volley = nullptr;
};

// So many times a turn a volley finds the same places: dots from opposite sides twice, from all four sides four times.
int Repeats(const Volley& volley) {
  const auto same_after = [&](double turn) {
    return std::ranges::all_of(volley, [&](const Shot& shot) {
      return std::ranges::any_of(volley, [&](const Shot& other) {
        return std::abs(std::remainder(shot.entry + turn - other.entry, 360)) < 1 &&
               std::abs(shot.radius - other.radius) < 1e-4 && std::abs(shot.landed - other.landed) < 1e-4;
      });
    });
  };
  return same_after(90) ? 4 : same_after(180) ? 2 : 1;
}

class Thought {
 public:
  Thought(const GameProbe& board, const Eye& eye, double margin)
      : board_(board),
        eye_(eye),
        margin_(margin),
        ahead_(eye.Ahead(kHorizon)),
        lag_(std::ceil(eye.flight() - 0.01) - 1) {}

  std::optional<Aim> Run() {
    See_Queue();
    if (room_.volleys.empty()) return {};
    if (!eye_.turns()) return Anywhere();
    See_Ring();
    const Plan plan = FindRoom(room_);
    Candidate best;
    for (const Volley* volley : Options())
      for (std::size_t i = 0; i < plan.places.size(); ++i)
        if (const auto turn = Fits(*volley, room_.volleys[i], plan.places[i])) Look_For(*volley, *turn, best);
    if (!best.volley) return {};
    return Made(*best.volley, best.at, best.to - best.from);
  }

 private:
  // --- what is seen
  void See_Queue() {
    struct Waiting {
      Shot shot;
      double away;
      bool from_top;
    };
    std::vector<Waiting> waiting;
    for (const auto& dot : board_.dots) {
      if (dot.where != GameProbe::Where::Waiting) continue;
      const double x = dot.at.x - board_.hub.x, y = dot.at.y - board_.hub.y;
      const double angle = std::round(std::atan2(y, x) * 2 / std::numbers::pi) * 90;
      const bool blank = dot.name.starts_with("Blank");
      waiting.push_back(
          {{dot.id, angle, dot.radius, dot.radius * (blank ? 1 : eye_.growth())}, std::hypot(x, y), blank});
    }
    std::ranges::stable_sort(waiting, {}, &Waiting::away);
    if (waiting.empty()) return;
    const bool sides = board_.mechanic == "KK" && !board_.choose;
    std::size_t blanks = 0;
    int column = -1;
    for (const Waiting& one : waiting) {
      if (one.from_top) continue;
      const int own = static_cast<int>(std::round((one.away - waiting[0].away) / kColumn));
      if (!sides || own != column) room_.volleys.emplace_back();
      room_.volleys.back().push_back(one.shot);
      column = own;
    }
    for (const Waiting& one : waiting)  // one falls with each shot
      if (one.from_top && blanks < room_.volleys.size()) room_.volleys[blanks++].push_back(one.shot);
    start_ = board_.ring + eye_.gap();
  }

  void See_Ring() {
    room_.ring = eye_.ring();
    const double along = std::abs(eye_.speed()) * std::numbers::pi / 180 * board_.ring;
    const double approach = std::max(0.01, start_ - board_.ring) / eye_.flight();
    room_.stretch = std::hypot(1, along / approach);
    room_.sense = eye_.turns_back() ? 0 : eye_.speed() > 0 ? 1 : -1;
    room_.enough = kAmple * margin_ * std::abs(eye_.speed());
    for (const auto& [id, dot] : eye_.dots()) room_.bodies.push_back({dot.at, eye_.RadiusOf(dot) + kSkin});
    for (const auto& [id, shot] : eye_.flying()) room_.bodies.push_back({shot.at, shot.radius + kSkin});
    if (!ahead_.returns) return;
    Span reach{1e9, -1e9};
    for (int tap = 0; tap + lag_ < kHorizon; ++tap) {
      const double turn = Turn(tap);
      reach = {std::min(reach.from, turn), std::max(reach.to, turn)};
    }
    if (reach.to - reach.from < 359) room_.reach = reach;
  }

  // --- what can be fired, and where it may go
  std::vector<const Volley*> Options() const {
    std::vector<const Volley*> options;
    for (const Volley& volley : room_.volleys) {
      const bool fresh =
          std::ranges::none_of(options, [&](const Volley* other) { return (*other)[0].entry == volley[0].entry; });
      if (options.empty() || (board_.choose && fresh)) options.push_back(&volley);
    }
    return options;
  }

  // The place thought out for one volley serves another that is alike.
  std::optional<Place> Fits(const Volley& volley, const Volley& planned, const Place& place) const {
    if (&volley == &planned) return place;
    if (volley.size() != planned.size()) return {};
    for (std::size_t i = 0; i < volley.size(); ++i)
      if (std::abs(volley[i].radius - planned[i].radius) > 1e-4 ||
          (volley.size() > 1 && volley[i].entry != planned[i].entry))
        return {};
    const double shift = volley[0].entry - planned[0].entry;
    return Place{place.turn + shift, {place.band.from + shift, place.band.to + shift}};
  }

  // --- when
  double Turn(double tap) const { return eye_.turned() + ahead_.AfterTap(tap, lag_); }

  void Look_For(const Volley& volley, const Place& place, Candidate& best) {
    const double low = place.band.from - place.turn, high = place.band.to - place.turn;
    if (high - low < kNoBand) return;
    const double apart = 360.0 / Repeats(volley);
    const auto off = [&](double tap) { return std::remainder(Turn(tap) - place.turn, apart); };
    const auto inside = [&](double tap) { return off(tap) >= low && off(tap) <= high; };
    int since = -1, nearest = 0;
    for (int tap = 0; tap + lag_ + 2 < kHorizon; ++tap) {
      if (since < 0 && tap > best.cost) return;
      if (inside(tap)) {
        if (since < 0) since = nearest = tap;
        if (std::abs(off(tap)) < std::abs(off(nearest))) nearest = tap;
      } else if (since >= 0) {
        Weigh(volley, since ? Edge(since, since - 1, inside) : 0, Edge(tap - 1, tap, inside), nearest, best);
        since = -1;
      }
    }
  }

  void Weigh(const Volley& volley, double from, double to, double at, Candidate& best) {
    const auto centred = [&] {
      return to - from < 2 * margin_ ? (from + to) / 2 : std::clamp(at, from + margin_, to - margin_);
    };
    const auto clear = [&](double tap) { return Clear(volley, tap); };
    at = centred();
    if (!clear(at)) return;
    for (double tap = at; tap > from && at - tap < kWidest; --tap)
      if (!clear(tap - 1)) from = std::max(from, Edge(tap, tap - 1, clear));
    for (double tap = at; tap < to && tap - at < kWidest; ++tap)
      if (!clear(tap + 1)) to = std::min(to, Edge(tap, tap + 1, clear));
    at = centred();
    const double half = std::min(at - from, to - at), lack = std::max(0.0, 1 - half / margin_);
    const double cost = at + lack * lack * Patience(board_);
    if (cost < best.cost) best = {at, from, to, cost, &volley};
  }

  // Does the shot reach the ring without touching anything on its way?
  bool Clear(const Volley& volley, double tap) const {
    const int frames = static_cast<int>(lag_) + 1;
    for (int i = 1; i <= frames; ++i) {
      const double turned = eye_.turned() + ahead_.AfterTap(tap, std::min<double>(i, lag_));
      const double away = std::lerp(start_, board_.ring, static_cast<double>(i) / frames);
      for (const Shot& shot : volley)
        for (const Body& body : room_.bodies) {
          const double apart = std::remainder(shot.entry - turned - body.at, 360) * std::numbers::pi / 180;
          const double touch = shot.radius + body.radius;
          if (std::abs(apart) < 1 &&
              away * away + board_.ring * board_.ring - 2 * away * board_.ring * std::cos(apart) < touch * touch)
            return false;
        }
    }
    return true;
  }

  // --- the tap
  std::optional<Aim> Anywhere() {  // an empty ring; its first dot will show how it turns
    return Made(room_.volleys[0], 0, kWidest);
  }

  Aim Made(const Volley& volley, double at, double window) const {
    Aim aim;
    aim.at = at;
    aim.window = window;
    if (board_.choose)
      if (const auto dot = std::ranges::find(board_.dots, volley[0].id, &GameProbe::Dot::id); dot != board_.dots.end())
        aim.touch = dot->at;
    for (const Shot& shot : volley) aim.shots[shot.id] = {shot.entry, shot.landed};
    return aim;
  }

  const GameProbe& board_;
  const Eye& eye_;
  double margin_;
  Forecast ahead_;
  double lag_;  // frames from the tap until the ring carries the shot
  Room room_;
  double start_ = 0;  // of the next shot, from the hub
};

class RingSkill final : public RingWatcher {
 public:
  std::optional<Aim> Next(const GameProbe& board, double margin) override {
    if (!eye.watched() && board.clock < 0) return {};
    if (!eye.dots().empty() && !eye.sure()) return {};
    const bool one_at_a_time = board.mechanic == "KK" || eye.dots().empty();
    if (one_at_a_time && !eye.flying().empty()) return {};
    return Thought(board, eye, margin).Run();
  }
};

}  // namespace

std::unique_ptr<Skill> Ring_Skill() { return std::make_unique<RingSkill>(); }

}  // namespace player
