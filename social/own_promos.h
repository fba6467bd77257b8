#pragma once
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "ads/rules/promo_scheduler.h"
#include "engine/ref.h"
#include "progress/rules/share_cards.h"

namespace QV {

class QVPreferences;

// What the share card asks about.
struct PromoShare {
  int surface = 4;
  std::optional<Policy::ShareCards::Moment> moment = {};
  std::optional<std::string> opener = {};
};

// The game's own promotions, a card each: "rate", "share", "reminders", "colors", "zoom" and "plus". The menu shows at
// most one, and so does the road past it.
struct QVPromos {
  using State = const engine::Ref<QVPreferences>&;

  static Policy::PromoCandidate Candidate(State state, std::string_view name);
  static std::string Choose(State state, std::span<const Policy::PromoCandidate> pool);  // "" when none is due
  static int Shown_Today();
  static bool Bypasses(std::string_view name);  // still welcome at a moment of its own, whatever the budget
  static bool Is_Reminders_Level(State state);  // such a moment

  static void Open(State state, std::string_view name, PromoShare share = {});  // and counts that it was shown

  static void Count_Arrival(QVPreferences& state);  // all wait for their turn
  static void Keep_Counts(const QVPreferences& state);
  static bool Remote_Card_Shown_Today();  // that of the remote configuration
  static void Note_Remote_Card();

  // --- "colors" and "zoom" are locked until their card was shown, or they were won
  static bool Unlocked(std::string_view name);
  static void Unlock(std::string_view name);

  // --- after a pass; what the phone cannot do is never asked for
  static bool May_Ask_For_Rating(State state, int level, int fails, bool wall);
  static bool May_Ask_For_Share(State state, int level);
  static bool Auto_Share_Suppressed(State state);
  static bool First_Try_Beat(State state);                               // a pass at the first try is left to itself
  static std::string Preferred_Ask(State state, bool rate, bool share);  // "rate", "share", or "" for neither now
};

}  // namespace QV
