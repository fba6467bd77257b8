// A climb: the way to the next obstacles is thought out, and thought over when the hand has missed it.
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/mechanics/gear/gear_mechanic.h"
#include "game/rules/outlook.h"
#include "tests/player/gear_climb.h"
#include "tests/player/look.h"
#include "tests/player/skill.h"

namespace player {
namespace {

using QV::Policy::kFrame;
constexpr int kAhead = 2;        // obstacles
constexpr double kSlip = 0.034;  // seconds; what a steady hand may miss
constexpr double kGuard = 0.3;   // after the last tap of a way

class GearSkill final : public Skill {
 public:
  void Begin() override { way_ = {}; }
  void See(const QV::GameProbe&) override {}
  void Tapped(const Aim&) override {}

  // Past the early returns, a call drops the taps whose time is over, flies the rest ahead from
  // the real flight, and searches anew only if that fails or no tap is left.
  std::optional<Aim> Next(const QV::GameProbe&, double) override {
    const auto game = engine::FindAny<QV::DotGameManager>();
    const auto* gear = game ? dynamic_cast<QV::GearMechanic*>(game->mechanic.get()) : nullptr;
    if (!gear || gear->gear_tap_pending) return {};
    if (gear->gear_hold) return Aim{};
    const GearFlight& flight = gear->gear_flight;
    if (flight.Riding && flight.Gear == gear->gear_board->Last()) return {};
    const double now = gear->gear_clock;
    // Set anew before Holds or Think can use it, since it refers to the game that this call has
    // found.
    wish_.knows = [&game = *game](int part, int item) { return Knows_Piece(game, part, item); };
    std::erase_if(way_.taps, [&](double tap) { return tap < now - kFrame / 2; });
    // The test for emptiness must come first, because Holds reads the last tap.
    if (way_.taps.empty() || !Holds(*gear->gear_board, flight, now)) Think(*gear->gear_board, flight, now);
    if (way_.taps.empty()) return {};
    Aim aim;
    aim.at = (way_.taps.front() - now) / kFrame;
    aim.window = 2 * kSlip / kFrame;
    // Removed as soon as it is handed out, so the next call checks the remaining taps against what
    // the hand really did.
    way_.taps.erase(way_.taps.begin());
    return aim;
  }

 private:
  void Think(const GearBoard& board, const GearFlight& flight, double now) {
    // Counts scoring parts upwards: from a Highest of 3, with 5 and 7 scoring, past becomes 7. The
    // last gear ends the count early.
    int past = flight.Highest, left = kAhead;
    while (past < board.Last() && left > 0) left -= GearLadder::Scores(board.Parts()[++past]);
    wish_.past = past;
    // The most forgiving way wins: a slip of 0.034 s is tried first, then 0.017 s, then none. If
    // no search succeeds, way_ is left empty and Next offers no aim.
    for (const double slip : {kSlip, kSlip / 2, 0.0}) {
      wish_.slip = slip;
      way_ = Climb(board, flight, now, wish_);
      if (way_.found) return;
    }
  }

  // Does the rest of the way still lead there?
  bool Holds(const GearBoard& board, GearFlight flight, double now) const {
    std::size_t next = 0;
    for (; now < way_.taps.back() + kGuard; now += kFrame) {
      if (next < way_.taps.size() && now >= way_.taps[next] - kFrame / 2) flight.Tap(board, now), ++next;
      const auto event = flight.Step(board, now, kFrame);
      if (wish_.Ends(flight, event)) return false;
    }
    return true;
  }

  ClimbWish wish_{.seconds = 40};
  ClimbWay way_;
};

}  // namespace

std::unique_ptr<Skill> Gear_Skill() { return std::make_unique<GearSkill>(); }

}  // namespace player
