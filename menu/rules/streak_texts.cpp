#include "menu/rules/streak_texts.h"

#include <iterator>

#include "base/numbers.h"
#include "policy/rules/policy_decisions.h"
#include "progress/rules/streak_rewards.h"

namespace QV::Policy {
namespace {

constexpr struct {
  const char *title, *words;
} kDays[] = {  // from the first day on
    {"Streak Started", "Strong start.\nKeep it up!"},
    {"2-Day Streak", "You're crushing it.\nKeep the flow!"},
    {"3-Day Streak", "You're killing it.\nVery impressive!"},
    {"4-Day Streak", "Keep it going.\nYou're playing well!"},
    {"5-Day Streak", "Five in a row.\nYou're going great!"},
    {"6-Day Streak", "True mastery.\nKeep it going!"},
    {"1-Week Streak", "Seven days.\nYou're on fire!"},
    {"8-Day Streak", "Eight deep.\nSteady and sharp!"},
    {"9-Day Streak", "Very strong.\nFlying high!"},
    {"10-Day Streak", "Ten days.\nStrong momentum!"},
    {"11-Day Streak", "Great consistency.\nVery special!"},
    {"12-Day Streak", "Twelve days.\nYou're unstoppable!"},
    {"13-Day Streak", "Thirteen days.\nYou can't stop now!"},
    {"2-Week Streak", "Fourteen days.\nYou're on a quest!"},
    {"15-Day Streak", "Fifteen days.\nYou're a legend!"},
    {"16-Day Streak", "Sixteen days.\nYou're a master!"},
    {"17-Day Streak", "Seventeen days.\nYou're a pro!"},
    {"18-Day Streak", "Eighteen days.\nYou're a beast!"},
    {"19-Day Streak", "Nineteen days.\nYou're a warrior!"},
    {"20-Day Streak", "Twenty days.\nYou're a champion!"},
    {"3-Week Streak", "Big props.\nYou're amazing!"},
    {"22-Day Streak", "Quiet focus.\nStrong play!"},
    {"23-Day Streak", "Serious skill.\nRespect!"},
    {"24-Day Streak", "Locked in.\nYou're untouchable!"},
    {"25-Day Streak", "Smooth moves.\nImpressive skill!"},
    {"26-Day Streak", "You've got this.\nKeep it going!"},
    {"27-Day Streak", "Dialed in.\nCan't stop now!"},
    {"4-Week Streak", "Nice work.\nClean and smooth!"},
    {"29-Day Streak", "Strong run.\nYou're a champ!"},
    {"30-Day Streak", "This is special.\nKeep going!"}};

std::string WithSkip(std::string words, bool awarded) {
  return awarded ? words + "\n\nHere's a free skip to get going." : words;
}

std::string RewardLine(const StreakPolicy* streak, int days, bool zoom_held, bool skip_awarded) {
  if (skip_awarded) return "\nFREE SKIP unlocked!";
  const int left = StreakTarget::DaysRemaining(streak, days, zoom_held);
  if (left < 1) return "";
  return (StreakTarget::TargetFor(streak, days, zoom_held) == "zoom" ? "\nZOOM " : "\nFREE SKIP ") +
         (left == 1 ? "tomorrow!" : "in " + Text(left) + " days");
}

}  // namespace

StreakTexts StreakTexts::For(const StreakPolicy* streak, int days, bool zoom_held, bool skip_awarded) {
  const bool told = days >= 1 && days <= static_cast<int>(std::size(kDays));
  const std::string title = told ? kDays[days - 1].title : Text(days) + "-Day Streak";
  const std::string words = told ? kDays[days - 1].words : Text(days) + " days of jj 2.\nYou're a legend!";
  return {title,
          words + "\n\nDay " + Text(days + 1) + " tomorrow!" + RewardLine(streak, days, zoom_held, skip_awarded)};
}

StreakTexts StreakTexts::Held(int days, bool skip_awarded) {
  return {"Streak Saved",
          WithSkip("You were away, but your\n" + Text(days) + "-day streak is still standing.", skip_awarded)};
}

StreakTexts StreakTexts::Comeback(bool skip_awarded) {
  return {"Welcome Back", WithSkip("Good to see you again.\nLet's start a new streak.", skip_awarded)};
}

}  // namespace QV::Policy
