/*
 * Defines the two phrase lists that SharePhrasesCore copies into its default strings. Both are
 * plain pointers to literals, so they are set before any start-up code runs that builds such a
 * string.
 */
#include "policy/rules/core/share_phrases.h"

namespace QV::Policy {

// Adjacent literals join into one string, so the bar at the end of a line is what parts two
// phrases; without it they would run together.
const char* const Shipped::normal_phrases =
    "Share jj 2 with your rival|"
    "Share jj 2 with your best mate|"
    "Share jj 2 with your Mum|"
    "Share jj 2 with your Dad|"
    "Share jj 2 with your sibling|"
    "Share jj 2 with your group chat|"
    "Share jj 2 with your gym buddy|"
    "Share jj 2 with someone patient|"
    "Share jj 2 with the smart one|"
    "Share jj 2 with someone who never quits|"
    "Share jj 2 with a puzzle lover|"
    "Share jj 2 with your person";
// The last phrase carries no bar, so a split at the bars leaves no empty phrase at the end.
const char* const Shipped::edgy_phrases =
    "Share jj 2 with a freak|"
    "Share jj 2 with a control freak|"
    "Share jj 2 with your nemesis|"
    "Share jj 2 with a sore loser|"
    "Share jj 2 with a rage quitter|"
    "Share jj 2 with a try-hard|"
    "Share jj 2 with an overthinker|"
    "Share jj 2 with a perfectionist|"
    "Share jj 2 with someone who blames lag|"
    "Share jj 2 with someone who needs a hobby|"
    "Share jj 2 with the one who thinks they're good|"
    "Share jj 2 with your ex";

}  // namespace QV::Policy
