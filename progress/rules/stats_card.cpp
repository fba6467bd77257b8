/*
 * Composes the text of the statistics panel from three blocks: what comes next, progress, and the
 * streak. Each block gathers its rows in a Section, whose helpers leave out numbers of zero or
 * below. The first and last blocks vanish when they have no rows, while the progress block is
 * always there. Compose joins them and trims the line breaks at the end.
 */
#include "progress/rules/stats_card.h"

#include <algorithm>

#include "base/numbers.h"

namespace QV::Policy {
namespace {

// Rows are added only when there is something to tell.
struct Section {
  // Each row ends with a line break, so an empty string means that nothing was added.
  std::string rows;

  void Add(std::string_view label, std::string_view value) { rows += StatsCard::Row(label, value) + "\n"; }
  void Count(std::string_view label, int n) {
    if (n > 0) Add(label, StatsCard::N(n));
  }
  void Level(std::string_view label, int level) {
    if (level > 0) Add(label, "level " + Text(level));
  }
  void Days(std::string_view label, int days) {
    if (days > 0) Add(label, StatsCard::Days(days));
  }
};

std::string NextUp(const StatsCard::Facts& facts) {
  Section next;
  const std::string reward = StatsCard::RewardRow(facts.RewardTarget, facts.RewardDays);
  // The reward row already has its markup, so it is appended as it is instead of going through
  // Add.
  if (!reward.empty()) next.rows += reward + "\n";
  next.Level("Next medal", facts.NextMedalLevel);
  if (facts.WorldRank > 0) next.Add("World rank", "#" + StatsCard::N(facts.WorldRank));
  // This block brings its blank line after it and the streak block brings one before it, so a
  // missing block leaves no gap.
  return next.rows.empty() ? "" : StatsCard::Header("NEXT UP") + "\n" + next.rows + "\n";
}

std::string Progress(const StatsCard::Facts& facts) {
  Section progress;
  // A target below 1 is also the default of Facts; asking for a passed level keeps a new player
  // from reading that all medals are earned.
  if (facts.NextMedalLevel < 1 && facts.LevelsPassed > 0) progress.Add("Medals", "all earned");
  progress.Add("Levels passed", StatsCard::N(facts.LevelsPassed));
  progress.Count("Passed 1st try", facts.FirstTryPasses);
  if (facts.DotsShot > 0) {
    // 9999 of 10000 is 99.99, which one decimal would round to 100.0; the cap makes it 99.9.
    const float most = facts.DotsLanded < facts.DotsShot ? 99.9f : 100;  // all, only when all have landed
    const float accuracy = std::clamp(facts.DotsLanded * 100.f / facts.DotsShot, 0.f, most);
    progress.Add("Accuracy", Fixed(accuracy, 1) + "%");
    progress.Add("Dots shot", StatsCard::N(facts.DotsShot));
    progress.Add("Dots landed", StatsCard::N(facts.DotsLanded));
  }
  progress.Count("Level fails", facts.LevelFails);
  progress.Level("Most failed", facts.MostFailedLevel);
  return StatsCard::Header("PROGRESS") + "\n" + progress.rows;
}

std::string Streak(const StatsCard::Facts& facts) {
  Section streak;
  streak.Days("Current streak", facts.CurrentStreak);
  streak.Days("Longest streak", facts.LongestStreak);
  streak.Count("Days played", facts.DaysPlayed);
  if (!facts.StartedOn.empty()) streak.Add("Started", facts.StartedOn);
  return streak.rows.empty() ? "" : "\n" + StatsCard::Header("STREAK") + "\n" + streak.rows;
}

}  // namespace

std::string StatsCard::Compose(const Facts& facts) {
  std::string text = "<align=left>" + NextUp(facts) + Progress(facts) + Streak(facts);
  while (text.ends_with('\n')) text.pop_back();
  return text;
}

// Ends by resetting spacing, size and opacity, so the rows below are not drawn in the header's
// style.
std::string StatsCard::Header(std::string_view text) {
  return "<size=56%><alpha=#99><cspace=0.12em>" + std::string(text) + "<cspace=0></size><alpha=#FF>";
}

// The label is dimmed, and the fixed position lines the values up in one column whatever the
// label's length.
std::string StatsCard::Row(std::string_view label, std::string_view value) {
  return std::string("<alpha=#B0>").append(label).append("<alpha=#FF><pos=58%>").append(value);
}

std::string StatsCard::Days(int n) { return Text(n) + (n == 1 ? " day" : " days"); }

std::string StatsCard::N(int n) { return Grouped(n); }

std::string StatsCard::RewardRow(std::string_view target, int days) {
  if (target.empty() || target == "none" || days <= 0) return "";
  return Row(target == "zoom" ? "Zoom unlock" : "Free skip", "in " + Days(days));
}

}  // namespace QV::Policy
