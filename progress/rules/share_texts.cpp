/*
 * Writes the sentences of a share, picks the phrase that goes in front of them, and settles which
 * claim and badge a player gets. Choose takes its rolls from the caller, parses the normal or the
 * edgy list and returns one phrase with its id; MessageFor then joins it to a sentence from
 * ShareText. Lead and Main split a phrase for printing on two lines. The only lasting state is the
 * two default lists, each built on first use.
 */
#include "progress/rules/share_texts.h"

#include <algorithm>

#include "base/numbers.h"
#include "policy/rules/core/share_phrases.h"
#include "progress/rules/medals.h"
#include "progress/rules/phrases.h"
#include "progress/rules/share_cards.h"
#include "progress/rules/streak_rewards.h"

namespace QV::Policy {
namespace {

constexpr std::string_view kLead = "Share jj 2 with ";
constexpr std::string_view kDare = "Can you do better than me?";
// Counted in bytes after trimming, which equals characters because Valid also demands ASCII.
constexpr std::size_t kMaxPhrase = 48;
constexpr int kLastNamedRank = 500;

// "1 day", "3 days", never less than one
std::string AtLeastOne(int count, const std::string& unit) {
  const int n = std::max(1, count);
  return Text(n) + " " + unit + (n == 1 ? "" : "s");
}

// Ignores case. The lead ends in a space, so a trimmed text that stops right after "with" does not
// have it.
bool HasLead(std::string_view trimmed) {
  return trimmed.size() >= kLead.size() && Lower(trimmed.substr(0, kLead.size())) == Lower(kLead);
}

}  // namespace

std::string ShareText::MedalMoment(int medal_level) {
  const std::string name(MedalName(medal_level));
  return "I just earned " + (name.empty() ? "a" : "the " + name) + " medal in jj 2. Think you can get there?";
}

std::string ShareText::LevelPassed(int level, int attempts) {
  if (attempts < 2) return "I passed jj 2 Level " + Text(level) + "! " + std::string(kDare);
  return "I beat jj 2 Level " + Text(level) + AttemptClause(attempts) + " — can you do it in fewer?";
}

std::string ShareText::Standing(int current_level, int medal_level) {
  const std::string start = "I'm on Level " + Text(current_level) + " of jj 2", name(MedalName(medal_level));
  if (name.empty()) return start + "! " + std::string(kDare);
  return start + " with " + std::string(Article(name)) + " " + name + " medal. " + std::string(kDare);
}

std::string ShareText::StreakRun(int days) {
  return "I've played jj 2 for " + AtLeastOne(days, "day") + " in a row! " + std::string(kDare);
}

std::string ShareText::Anniversary(int years) {
  return "I've been playing jj 2 for " + AtLeastOne(years, "year") + "! " + std::string(kDare);
}

std::string ShareText::AttemptClause(int attempts) { return attempts < 2 ? "" : " after " + Text(attempts) + " tries"; }

// Goes by the first letter, not the sound; an empty word gets "a".
std::string_view ShareText::Article(std::string_view word) {
  return !word.empty() && std::string_view("AEIOUaeiou").find(word[0]) != std::string_view::npos ? "an" : "a";
}

std::string_view ShareText::MedalName(int medal_level) { return MedalArc::NameFor(medal_level); }

bool ShareClaim::StreakIsNameable(int streak_day) { return StreakReward::XpMultiplierForDay(streak_day) > 0; }
bool ShareClaim::RankIsNameable(int rank) { return rank >= 1 && rank <= kLastNamedRank; }

std::string ShareClaim::StreakText(int streak_day) {
  return StreakIsNameable(streak_day) ? "Day " + Text(streak_day) + " on jj 2" : "";
}

std::string ShareClaim::RankText(int rank) { return RankIsNameable(rank) ? "Rank #" + Text(rank) : ""; }

// The order of the checks is the ranking: a medal hides a streak, and a streak hides even rank 1.
std::string_view ShareClaim::BestClaim(int medal_level, int streak_day, int rank) {
  if (medal_level > 0) return "medal";
  if (StreakIsNameable(streak_day)) return "streak";
  return RankIsNameable(rank) ? "rank" : "";
}

// The list is split once, on the first call, and lives until the program ends, so callers may hold
// on to the reference.
const std::vector<std::string>& SharePhrases::DefaultNormal() {
  static const std::vector<std::string> kPhrases = Split(Shipped::normal_phrases, '|');
  return kPhrases;
}

const std::vector<std::string>& SharePhrases::DefaultEdgy() {
  static const std::vector<std::string> kPhrases = Split(Shipped::edgy_phrases, '|');
  return kPhrases;
}

bool SharePhrases::Valid(std::string_view phrase) {
  const std::string_view text = Trim(phrase);
  return !text.empty() && text.size() <= kMaxPhrase && ShareCards::IsAscii(text);
}

std::vector<std::string> SharePhrases::Parse(std::string_view list, const std::vector<std::string>& fallback) {
  return PhraseList::Parse(list, Valid, fallback);
}

// The id is made from the part after the lead, so a phrase has the same id with or without it. A
// phrase that leaves nothing to build from gets "none", the id of an empty pick.
std::string SharePhrases::IdFor(std::string_view phrase) {
  const std::string id = PhraseList::CutId(PhraseList::Slug(Main(phrase)));
  return id.empty() ? "none" : id;
}

SharePhrases::Pick SharePhrases::Choose(const SharePhrasesCore* core, int holdout_roll, int edgy_roll, int index_roll,
                                        std::string_view last_id) {
  const SharePhrasesCore& policy = OrShipped(core);
  // With a holdout of 10, rolls 0 to 9 get no phrase, which is 10 in 100. The edgy roll below
  // works the same way.
  if (!policy.share_phrases || holdout_roll < policy.share_phrase_holdout_percent) return None();
  const bool edgy = edgy_roll < policy.share_phrase_edgy_percent;
  const auto phrases =
      edgy ? Parse(policy.share_phrases_edgy, DefaultEdgy()) : Parse(policy.share_phrases_normal, DefaultNormal());
  // The result is used directly as an index, so Parse has to return at least one phrase.
  const std::string& phrase = phrases[PhraseList::Pick(phrases, index_roll, last_id, IdFor)];
  return {IdFor(phrase), phrase, edgy};
}

// Lists the normal phrases first, then the edgy ones, whatever the switch and the percentages say.
std::vector<std::string> SharePhrases::All(const SharePhrasesCore* core) {
  const SharePhrasesCore& policy = OrShipped(core);
  auto phrases = Parse(policy.share_phrases_normal, DefaultNormal());
  const auto edgy = Parse(policy.share_phrases_edgy, DefaultEdgy());
  phrases.insert(phrases.end(), edgy.begin(), edgy.end());
  return phrases;
}

// Returns the fixed spelling, not the phrase's own: "share JJ 2 with your gran" gives "Share jj 2
// with" here and "your gran" from Main.
std::string_view SharePhrases::Lead(std::string_view phrase) { return HasLead(Trim(phrase)) ? Trim(kLead) : ""; }

std::string SharePhrases::Main(std::string_view phrase) {
  const std::string_view text = Trim(phrase);
  return std::string(HasLead(text) ? Trim(text.substr(kLead.size())) : text);
}

// Without a phrase the share text stands alone, with no stray full stop before it.
std::string SharePhrases::MessageFor(const Pick& pick, std::string_view share_text) {
  return (pick.Text.empty() ? "" : pick.Text + ". ").append(share_text);
}

// The level must be in the list and the player must have played today; pass_only also asks for the
// level to be passed.
bool ShareBadge::Lit(std::span<const int> levels, bool pass_only, int current_level, bool played_today,
                     bool level_passed) {
  return played_today && (!pass_only || level_passed) && std::ranges::find(levels, current_level) != levels.end();
}

}  // namespace QV::Policy
