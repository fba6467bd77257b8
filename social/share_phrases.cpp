/*
 * Picks the phrase for the next share card and remembers its id, so that the following choice can
 * take it into account. Next normally draws random numbers and leaves the decision to the policy
 * rules, working on the phrase lists of the current policy. A tester's choice, kept in admin_pick
 * for the launch, comes before that and neither draws nor stores anything. The lists are fetched
 * anew at each call, so a forced place is wrapped to the current length.
 */
#include "social/share_phrases.h"

#include <algorithm>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "policy/rules/core/share_phrases.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using engine::Random;
using Policy::SharePhrases, Policy::Text;

constexpr Stored<std::string> kLast{"share_phrase_last"};

std::vector<std::string> All(QVSharePhrases::State state) {
  return SharePhrases::All(QVPolicyBridge::CoreFor<Policy::SharePhrasesCore>(state));
}

// The place wraps round and is shown counting from 1: in a list of 24, place 1 gives "2/24: …" and
// place 24 gives "1/24: …". The list must not be empty.
std::string Numbered(const std::vector<std::string>& all, int place) {
  const auto index = static_cast<std::size_t>(place) % all.size();
  return Text(static_cast<int>(index) + 1) + "/" + Text(static_cast<int>(all.size())) + ": " + all[index];
}

SharePhrases::Pick Forced(QVSharePhrases::State state, int place) {
  const auto all = All(state);
  const std::string& phrase = all[static_cast<std::size_t>(place) % all.size()];
  const auto& core = Policy::OrShipped(QVPolicyBridge::CoreFor<Policy::SharePhrasesCore>(state));
  const auto edgy = SharePhrases::Parse(core.share_phrases_edgy, SharePhrases::DefaultEdgy());
  // The full list doesn't say which phrases are edgy, so the flag comes from looking the phrase up
  // in the edgy list.
  return {SharePhrases::IdFor(phrase), phrase, std::ranges::find(edgy, phrase) != edgy.end()};
}

}  // namespace

SharePhrases::Pick QVSharePhrases::Next(State state) {
  return engine::Guard("QVSharePhrases.Next", SharePhrases::None(), [&] {
    if (admin_pick == kNone) return SharePhrases::None();
    if (admin_pick >= 0) return Forced(state, admin_pick);
    // Three separate draws: whether to show a phrase at all, whether an edgy one, and which.
    // Choose does the mapping, so no list length is needed here.
    const int holdout = Random::Range(0, 100), edgy = Random::Range(0, 100), index = Random::Range(0, 100000);
    const auto pick = SharePhrases::Choose(QVPolicyBridge::CoreFor<Policy::SharePhrasesCore>(state), holdout, edgy,
                                           index, kLast.Get());
    // A card without a phrase leaves the stored id alone, so the next choice still knows the last
    // phrase really used.
    if (pick == SharePhrases::None()) return pick;
    kLast.Set(pick.Id);
    ZSecurePrefs::Save();
    return pick;
  });
}

std::string QVSharePhrases::Admin_Next(State state) {
  const auto all = All(state);
  // Both AUTO and NONE are negative and lead to the first phrase; after the last one it starts
  // over.
  admin_pick = admin_pick < 0 ? 0 : (admin_pick + 1) % static_cast<int>(all.size());
  return Numbered(all, admin_pick);
}

std::string QVSharePhrases::Admin_Readout(State state) {
  if (admin_pick == kAuto) return "AUTO (70% normal / 30% edgy, 20% none)";
  return admin_pick == kNone ? "NONE" : "forced " + Numbered(All(state), admin_pick);
}

}  // namespace QV
