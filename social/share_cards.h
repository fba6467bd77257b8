#pragma once
#include <optional>

#include "core/component.h"
#include "progress/rules/share_cards.h"

namespace QV {

class DotGameManager;

// The moments and boards that share cards show. The game has its board captured at a level's start, at a pass and at a
// near miss; the switches say whether that board may appear on a card.
struct QVShareCards {
  using State = const Ref<QVPreferences>&;
  using Moment = Policy::ShareCards::Moment;
  using Game = Ref<DotGameManager>;
  using Dot = Ref<engine::Object>;

  static void Capture_Start(Game game, bool ladder, int level);
  static void Capture_Pass(Game game, bool ladder, bool pose, int level, int attempt);
  static void Capture_Close(Game game, bool ladder, int level, int attempt, int dots_left, Dot a, Dot b, Dot shot);
  static void Capture_PP_Start(Game game, bool pp, int level, Dot queue_head);
  static void Capture_PP_Pass(Game game, bool pp, int level, int attempt);
  // The nearest stick, or the block that was hit, by its dot on the ring.
  static void Capture_PP_Close(Game game, bool pp, int level, int attempt, int dots_left, Dot shot, Dot nearest);

  struct Noted {
    std::optional<Moment> moment;  // worth a card
    bool invite = false;           // to share the first wall passed
  };
  static Noted Note_Pass(State state, int level_passed, int tries, bool shared_from_pass);
  static bool Fresh(State state);  // the latest card has not been shared yet
  static Moment Medal_Moment(State state);
  static Moment Streak_Moment(State state);
};

}  // namespace QV
