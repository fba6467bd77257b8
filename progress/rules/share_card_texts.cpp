/*
 * Turns a moment of the player's progress into the words, number, picture name and preview
 * position of its share card. Headline and Subline branch on the moment's kind, and a kind they
 * don't recognise falls through to the plain level wording. The second card design starts from
 * LookFor and borrows the first design's Headline, Subline and BigNumber where the wording is the
 * same. PreviewFor cleans a composed message for the bubble. The functions keep no state, so they
 * can be called in any order.
 */
#include <algorithm>
#include <array>

#include "base/numbers.h"
#include "policy/rules/core/sharing.h"
#include "policy/rules/experiments.h"
#include "progress/rules/medals.h"
#include "progress/rules/share_cards.h"

namespace QV::Policy {
namespace {

using Moment = ShareCards::Moment;

constexpr std::string_view kNoMessage = "Share jj 2 with a friend";
constexpr double kSinTilt = 0.05233595624294383, kCosTilt = 0.9986295347545738;  // 3 degrees
constexpr float kPreviewMargin = 48, kBubbleMargin = 80;

bool CountsTime(const Moment& moment) { return moment.Kind == "streak" || moment.Kind == "anniversary"; }

// The level given is the one being played and so not yet passed, hence one less: level 5 gives "4
// levels passed", level 2 gives "1 level passed", and 1 or below gives "Just getting started".
std::string LevelsPassed(int level) {
  const int passed = std::max(0, level - 1);
  if (passed == 0) return "Just getting started";
  return Text(passed) + (passed == 1 ? " level passed" : " levels passed");
}

}  // namespace

std::string ShareCards::Headline(const Moment& moment) {
  const std::string& kind = moment.Kind;
  if (kind == "level") return "LEVEL " + Text(moment.Level) + " BEATEN";
  if (kind == "medal") return Upper(MedalName(moment.Medal)) + " MEDAL";
  if (kind == "streak") return "DAY STREAK";
  if (kind == "anniversary") return moment.Streak > 1 ? "YEARS OF jj 2" : "YEAR OF jj 2";
  if (kind == "close") return moment.Left > 1 ? Text(moment.Left) + " DOTS AWAY" : "1 DOT AWAY";
  if (kind == "progress") return "I'M ON LEVEL " + Text(moment.Level);
  return "LEVEL " + Text(moment.Level);
}

std::string ShareCards::Subline(const Moment& moment) {
  const std::string &kind = moment.Kind, level = Text(moment.Level);
  if (kind == "level") return TriesLine(moment.Tries, moment.Days, moment.Minutes);
  if (kind == "medal") return "Level " + level + " reached";
  if (kind == "streak")
    return moment.Streak > 1 ? "Played " + Text(moment.Streak) + " days in a row" : "Day one of a streak";
  if (kind == "anniversary") return "Still playing, on level " + Text(std::max(1, moment.Level));
  if (kind == "close")
    return "From beating level " + level + (moment.Tries >= 2 ? ", on try " + Text(moment.Tries) : "");
  return LevelsPassed(moment.Level);
}

// Measured minutes win over days, and days are mentioned only from two up. With 5 tries, 3 days
// and 95 minutes the line is "5 tries in 2 hrs"; with 0 minutes it is "5 tries over 3 days".
std::string ShareCards::TriesLine(int tries, int days, int minutes) {
  if (tries < 1) return "Beaten";
  if (tries == 1) return "First try";
  const std::string line = Text(tries) + " tries";
  if (minutes > 0) return line + " in " + TimeTaken(minutes);
  return days >= 2 ? line + " over " + Text(days) + " days" : line;
}

// Rounds to the nearest unit. 1410 minutes is where rounding would first say 24 hours, so 1409
// gives "23 hrs" and 1410 gives "1 day". The 64-bit value leaves room for adding the half unit to
// the largest int.
std::string ShareCards::TimeTaken(int minutes) {
  const std::int64_t m = std::max(1, minutes);
  if (m < 60) return Text(m) + " min";
  if (m < 90) return "1 hr";
  if (m < 1410) return Text((m + 30) / 60) + " hrs";
  const std::int64_t days = std::max<std::int64_t>(1, (m + 720) / 1440);
  return days == 1 ? "1 day" : Text(days) + " days";
}

std::string ShareCards::BigNumber(const Moment& moment) {
  return Text(CountsTime(moment) ? moment.Streak : moment.Level);
}

// A place outside the ladder, such as the default -1, gives an empty name instead of an index
// outside the array.
std::string_view ShareCards::MedalName(int arc) {
  return arc >= 0 && arc < MedalArc::Count ? MedalArc::Names[arc] : std::string_view();
}

// Wraps each run of digits in the two marks: with [ and ] as marks, "4 tries in 12 min" becomes
// "[4] tries in [12] min".
std::string ShareCards::EmphasiseNumbers(std::string_view line, std::string_view open, std::string_view close) {
  std::string text;
  bool inside = false;
  for (char c : line) {
    // The mark goes in before the character, because the change happens between the previous
    // character and this one.
    if (IsDigit(c) != inside) text += inside ? close : open;
    inside = IsDigit(c);
    text += c;
  }
  // A run that reaches the end of the line has no following character to close it.
  return inside ? text.append(close) : text;
}

// Finds the last entry not above the days: 12 days stops before 14 and gives index 9, the entry
// for 10. Below 1 day the first entry is used, above 30 the last. The binary search needs HatDays
// in ascending order.
int ShareCards::HatIndexFor(int days) {
  return std::max(0, static_cast<int>(std::ranges::upper_bound(HatDays, days) - std::begin(HatDays)) - 1);
}

std::string_view ShareCards::PathFor(std::string_view kind) {
  static constexpr std::string_view kPaths[] = {"card_level", "card_medal", "card_streak", "card_anniversary",
                                                "card_close"};
  // Skips the five characters of "card_", so a new path has to carry that same prefix to be found.
  for (std::string_view path : kPaths)
    if (path.substr(5) == kind) return path;
  return "card_progress";
}

std::string ShareCards::DateLine(DateTime day) { return Upper(FormatDate(day, "d MMM yyyy")); }

// Line breaks, tabs and every byte of a multi-byte UTF-8 character fail the test; an empty text
// passes.
bool ShareCards::IsAscii(std::string_view s) {
  return std::ranges::all_of(s, [](char c) { return c >= ' ' && c <= '~'; });
}

// Fits the card between the top margin and the upper edge of the sheet. On a canvas 2000 high with
// a top inset of 100 and a cover of 0.6, the space runs from 248 to 852, so a box of 1000 gets
// scale 0.604 and centre 550.
ShareCards::Placement ShareCards::PreviewPlacement(float canvas_height, float safe_top, float sheet_cover,
                                                   float card_width, float card_height) {
  const float box = PreviewBoxHeight(card_width, card_height);
  const float upper = canvas_height / 2 - std::max(0.f, safe_top) - kPreviewMargin;
  const float lower = (std::clamp(sheet_cover, 0.f, 1.f) - 0.5f) * canvas_height + kPreviewMargin;
  const float scale = box > 0 ? std::clamp((upper - lower) / box, 0.45f, 0.9f) : 0.9f;
  // Normally the card is centred in the space. When the smallest scale is still too tall, the
  // second value wins: the card's top stays at the upper limit and the overhang goes down behind
  // the sheet.
  return {scale, std::min((upper + lower) / 2, upper - box * scale / 2)};
}

// Height of the upright box around the tilted card: a card of 1000 by 1000 needs about 1051.
float ShareCards::PreviewBoxHeight(float card_width, float card_height) {
  return static_cast<float>(card_width * kSinTilt + card_height * kCosTilt);
}

bool ShareCardV2::InV2Arm(const SharingCore* core, std::string_view install_id) {
  const SharingCore& policy = OrShipped(core);
  return policy.share_card_v2_enabled && !install_id.empty() &&
         Experiments::InTreatment(Experiments::Bucket(install_id, "sharecard718"), policy.share_card_v2_percent);
}

std::string_view ShareCardV2::ArmFor(const SharingCore* core, std::string_view install_id) {
  return InV2Arm(core, install_id) ? "v2" : "control";
}

// Any force other than 1 or 2 leaves the choice to the arm. ArmFor ignores force, so the arm it
// names can differ from the design drawn.
bool ShareCardV2::Draws_V2(const SharingCore* core, std::string_view install_id, int force) {
  return force == 1 || (force != 2 && InV2Arm(core, install_id));
}

ShareCardV2::Look ShareCardV2::LookFor(const Moment& moment) {
  if (moment.Kind == "level") return Look::Pass;
  if (moment.Kind == "close") return Look::Collision;
  return moment.Kind == "progress" ? Look::Board : Look::Art;
}

std::string_view ShareCardV2::DiscWord(const Moment& moment) {
  // Indexed by the value of Look, so the words must stay in the order of that enum.
  static constexpr std::string_view kWords[] = {"PASSED", "LEVEL", "LEVEL", ""};
  return kWords[static_cast<int>(LookFor(moment))];
}

std::string ShareCardV2::Statement(const Moment& moment) {
  return moment.Kind == "level" || moment.Kind == "progress" ? "" : ShareCards::Headline(moment);
}

std::string ShareCardV2::Detail(const Moment& moment) {
  const std::string& kind = moment.Kind;
  if (kind == "level" || kind == "progress" || kind == "anniversary") return ShareCards::Subline(moment);
  if (kind == "close" && moment.Tries >= 2) return "on try " + Text(moment.Tries);
  return kind == "medal" ? "Level " + Text(moment.Level) : "";
}

std::string ShareCardV2::ArtNumber(const Moment& moment) {
  return CountsTime(moment) ? ShareCards::BigNumber(moment) : "";
}

std::string ShareCard::PreviewFor(std::string_view composed) {
  std::string text(composed);
  // Breaks become spaces before the split; otherwise a hashtag on a new line would stick to the
  // word before it and be kept.
  std::ranges::replace_if(
      text, [](char c) { return c == '\n' || c == '\r' || c == '\t'; }, ' ');
  std::vector<std::string> words = Split(text, ' ');
  std::erase_if(words, [](const std::string& word) {
    return word.empty() || word[0] == '#' || word.starts_with("http://") || word.starts_with("https://");
  });
  // A message made up of hashtags and links alone leaves no words, and the stock sentence fills
  // the bubble instead.
  return words.empty() ? std::string(kNoMessage) : AsciiFold(Join(words, " "));
}

// Replaces just the listed dashes, quotes and middle dot. Other characters outside ASCII pass
// through unchanged.
std::string ShareCard::AsciiFold(std::string_view s) {
  static constexpr std::pair<std::string_view, std::string_view> kFolds[] = {
      {"—", "-"}, {"–", "-"}, {"’", "'"}, {"‘", "'"}, {"·", "-"}};
  std::string text(s);
  for (auto [from, to] : kFolds) ReplaceAll(text, from, to);
  return text;
}

float ShareCard::BubbleHeightFor(float text_height, float one_line_height) {
  return std::max(text_height, one_line_height) + kBubbleMargin;
}

}  // namespace QV::Policy
