// Queues that feed several rings. The player thinks all taps through to the last dot, looks for a way in which each may
// come early or late, and thinks again when one has not landed where it should.
#include <algorithm>
#include <array>
#include <cmath>

#include "engine/engine.h"
#include "game/mechanics/volley.h"
#include "game/ring.h"
#include "game/rules/outlook.h"
#include "tests/player/look.h"
#include "tests/player/packing.h"
#include "tests/player/sight.h"
#include "tests/player/skill.h"

namespace player {
namespace {

using QV::VolleyMechanic;

using QV::Policy::kFrame;
constexpr int kVolleyAhead = 1440, kLongestWait = 280, kBetweenVolleys = 4;  // frames
constexpr int kThinksEvery = 30, kGivesUpAfter = 12;     // frames without a way, and times that none is found
constexpr int kPlanning = 700;                           // moments weighed for each degree of care
constexpr std::array kCare = {12, 9, 7, 5, 4, 3, 2, 1};  // frames by which every tap may miss

// Copies the board into plain numbers, then searches depth first through the taps still to come,
// placing dots on its own rings and taking them off when a way fails. It keeps a reference to the
// mechanic, so it must not outlive it.
class VolleyThought {
 public:
  explicit VolleyThought(QV::DotGameManager& game) : queues_(static_cast<const VolleyMechanic&>(*game.mechanic)) {
    flight_ = game.moveInTime;
    for (const auto& ring : game.rings) {
      const QV::Policy::Turning turning(Course_Of(*ring), {true, true, true, true});
      Ring seen{ring->radius, {}, {}};
      // Worked out once here, because the search reads the same frames over and over. Index 0 is
      // now.
      for (int frame = 0; frame < kVolleyAhead; ++frame) seen.turned.push_back(turning.At(frame * kFrame));
      for (const auto& info : ring->dots_circulating) {
        if (!Noticed(*info->sprite)) continue;
        const auto own = std::ranges::find(ring->kk_blanks, info->sprite);
        // The search does not follow the pulse, so a swelling blank counts at its largest all the
        // time.
        const bool swells = queues_.pulse_every > 0 && own != ring->kk_blanks.end();
        const double radius = swells ? QV::Policy::kPulseSwell * QV::DotGameManager::kDotRadius *
                                           ring->kk_blank_base[static_cast<std::size_t>(own - ring->kk_blanks.begin())]
                                     : RadiusOf(*info->sprite);
        seen.bodies.push_back({info->angle / engine::kDegrees, radius});
      }
      rings_.push_back(std::move(seen));
    }
    for (int queue = 0; queue < static_cast<int>(queues_.queues.size()); ++queue) {
      const auto& dots = queues_.queues[queue];
      // An empty queue gets a feed too, so that feeds_, fired_ and the mechanic's queues share one
      // index.
      auto& from = feeds_.emplace_back();
      fired_.push_back(queues_.level_queues.queues[queue].count - static_cast<int>(dots.size()));
      if (dots.empty()) continue;
      const auto ring = game.Ring_Of(*dots.front());
      const auto entry = queues_.Entry(queue) - ring->object().world_position();
      from = {static_cast<int>(std::ranges::find(game.rings, ring) - game.rings.begin()),
              std::atan2(entry.y, entry.x) / engine::kDegrees, RadiusOf(*dots.front())};
    }
  }

  // The frame to tap, counted from now, the width of the opening it lies in, and the queues that
  // fire together.
  struct Tap {
    int at = 0, window = 0;
    std::vector<int> queues;
  };

  // Starts with the widest margin and gives each a fresh budget, so the first way found is the
  // most forgiving one. A failed search leaves rings_ and fired_ as they were; a successful one
  // leaves its dots in them, so ask a thought no further after that. No tap comes back when
  // nothing is left to fire.
  std::optional<Tap> First() {
    for (const int care : kCare) {
      care_ = care;
      effort_ = kPlanning;
      plan_.clear();
      if (Solve(0, 0)) return plan_.empty() ? std::nullopt : std::optional(plan_.front());
    }
    return {};
  }

 private:
  struct Ring {
    double radius;
    std::vector<double> turned;  // after each frame
    std::vector<Body> bodies;
  };
  struct Feed {
    int ring = 0;
    double entry = 270, radius = 0;
  };

  // Frames from a tap to its landing. The two flight times take turns, so an odd number of planned
  // taps swaps the current one. With frames of 1/60 s, 0.1 s gives ceil(6 - 0.01) - 1 = 5; the
  // 0.01 keeps rounding noise from adding a frame.
  int Lag(int taps) const {
    const bool other = queues_.flight_alt > 0 && queues_.pace_alt != (taps % 2 != 0);
    return static_cast<int>(std::ceil((other ? queues_.flight_alt : flight_) / kFrame - 0.01)) - 1;
  }

  // Without a choice there is one volley, empty once all is fired, which Solve checks for. With a
  // choice, the unfinished queues of a ring fire together and finished rings drop out.
  std::vector<std::vector<int>> Volleys() const {
    if (!queues_.level_queues.choose) return {queues_.level_queues.NextVolley(fired_)};
    std::vector<std::vector<int>> volleys(rings_.size());
    for (int queue = 0; queue < static_cast<int>(feeds_.size()); ++queue)
      if (fired_[queue] < queues_.level_queues.queues[queue].count) volleys[feeds_[queue].ring].push_back(queue);
    std::erase_if(volleys, [](const auto& volley) { return volley.empty(); });
    return volleys;
  }

  // For each frame from now on: would a tap then do harm?
  std::vector<char> Harm(const std::vector<int>& volley, int now, int lag) const {
    std::vector<char> harm(kLongestWait + 1);
    for (const int queue : volley) {
      const Feed& feed = feeds_[queue];
      const Ring& ring = rings_[feed.ring];
      const double approach = 0.475 / (lag + 1);
      for (const Body& body : ring.bodies) {
        const double touch = TouchDegrees(feed.radius + body.radius, ring.radius);
        for (int i = 0; i <= kLongestWait; ++i) {
          const int lands = now + i + lag;
          // How far from the body the dot would land, in degrees. The test below takes off whole
          // turns, so 350 counts as -10.
          const double off = feed.entry - ring.turned[lands] - body.at;
          // How far the rim moves sideways in the landing frame. The dot then meets the body at a
          // slant, which widens the forbidden angle: when sideways and inward steps are equal, by
          // the root of 2, about 1.41.
          const double along = (ring.turned[lands] - ring.turned[lands - 1]) * engine::kDegrees * ring.radius;
          harm[i] |= std::abs(off - 360 * std::nearbyint(off / 360)) <
                     touch * std::sqrt(1 + along * along / approach / approach);
        }
      }
    }
    return harm;
  }

  // Places near the edges of each opening leave the most room for later dots.
  void Weigh(const std::vector<int>& volley, int now, int lag, std::vector<Tap>& taps) const {
    const auto harm = Harm(volley, now, lag);
    // since is the first frame of the current opening, or -1 outside one. The last frame closes an
    // opening that is still running.
    for (int i = 0, since = -1; i <= kLongestWait; ++i) {
      if (!harm[i] && since < 0) since = i;
      if (since < 0 || (!harm[i] && i < kLongestWait)) continue;
      const int width = i - 1 - since;
      // With care 12, harmless frames 10 to 40 have width 30 and give taps at 22, 25 and 28. An
      // opening of exactly 24 gives one frame three times, and the check keeps it once.
      if (width >= 2 * care_)
        for (const int at : {since + care_, (since + i - 1) / 2, i - 1 - care_})
          if (taps.empty() || taps.back().at != now + at) taps.push_back({now + at, width, volley});
      since = -1;
    }
  }

  bool Solve(int now, int taps) {
    const auto volleys = Volleys();
    if (volleys.empty() || volleys[0].empty()) return true;
    const int lag = Lag(taps);
    // Also keeps each landing frame that Harm looks up inside turned.
    if (now + kLongestWait + lag >= kVolleyAhead) return true;  // too far ahead to tell
    // Counts positions over the whole search for one care, not per level; once spent, every level
    // above gives up too.
    if (--effort_ < 0) return false;
    std::vector<Tap> moments;
    for (const auto& volley : volleys) Weigh(volley, now, lag, moments);
    // Earlier taps are tried first, so among ways of equal care the search leans to the quick
    // ones.
    std::ranges::stable_sort(moments, {}, &Tap::at);
    for (const Tap& tap : moments) {
      for (const int queue : tap.queues) {
        Ring& ring = rings_[feeds_[queue].ring];
        // Stored as an angle on the ring itself, so it turns along with the other bodies: entering
        // at 270 when the ring has turned 100 leaves it at 170.
        ring.bodies.push_back({feeds_[queue].entry - ring.turned[tap.at + lag], feeds_[queue].radius});
        ++fired_[queue];
      }
      plan_.push_back(tap);
      // The next tap may come only after this one has landed and a short pause: tapped at 50 with
      // a lag of 5, from 59 on.
      if (Solve(tap.at + lag + kBetweenVolleys, taps + 1)) return true;
      plan_.pop_back();
      for (const int queue : tap.queues) {
        rings_[feeds_[queue].ring].bodies.pop_back();
        --fired_[queue];
      }
      // Comes after the undoing, so that First can start over with less care on unchanged rings.
      if (effort_ < 0) return false;
    }
    return false;
  }

  const VolleyMechanic& queues_;
  double flight_ = 0.1;
  std::vector<Ring> rings_;
  std::vector<Feed> feeds_;
  std::vector<int> fired_;
  std::vector<Tap> plan_;
  int care_ = 1, effort_ = 0;
};

// Keeps no plan between taps: Next builds a new thought from the real board and uses just its
// first tap, so a dot that landed late or early is taken into account.
class VolleySkill final : public Skill {
 public:
  void Begin() override { waits_ = hopeless_ = 0; }
  void See(const QV::GameProbe&) override {}
  void Tapped(const Aim&) override {}

  std::optional<Aim> Next(const QV::GameProbe&, double /*margin*/) override {
    auto& game = *engine::FindAny<QV::DotGameManager>();
    const auto& queues = static_cast<const VolleyMechanic&>(*game.mechanic);
    if (std::ranges::any_of(queues.in_flight, [](const auto& dot) { return static_cast<bool>(dot); })) return {};
    if (waits_ > 0) return --waits_, std::nullopt;
    const auto tap = VolleyThought(game).First();
    // Eleven failures in a row each wait 30 further calls; the twelfth falls through and shoots
    // with the default aim.
    if (!tap && ++hopeless_ < kGivesUpAfter) return waits_ = kThinksEvery, std::nullopt;
    hopeless_ = 0;
    Aim aim;  // who sees no way any more shoots, and begins anew
    if (tap) aim.at = tap->at, aim.window = tap->window;
    aim.touch = Touch_For(game, tap ? *queues.queues[tap->queues.front()].front() : *game.dot_queue.front());
    return aim;
  }

 private:
  int waits_ = 0, hopeless_ = 0;  // frames until it thinks again; how often it has seen no way
};

}  // namespace

std::unique_ptr<Skill> Volley_Skill() { return std::make_unique<VolleySkill>(); }

}  // namespace player
