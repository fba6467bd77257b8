/*
 * Stores twelve reminder texts as one string, with a bar between texts, a tilde between a text's
 * two parts and {L} where the level goes.
 */
#include "policy/rules/core/reminders.h"

namespace QV::Policy {

const char* const Shipped::punchy_lines =
    "Shame on you.~Level {L} is still waiting.|"
    "Seriously?~You quit on Level {L}?|"
    "We need to talk.~About Level {L}.|"
    "Rage quit?~Level {L} is laughing at you.|"
    "Wow. Just wow.~Level {L} beat you.|"
    "Hey stranger.~Level {L} misses you.|"
    "Ouch.~Level {L} won. Get revenge.|"
    "Scared?~Level {L} thinks you are.|"
    "Don't ghost us.~Level {L} left you on read.|"
    "Still mad?~Level {L} wants a rematch.|"
    "Excuse me?~You left Level {L} unfinished.|"
    "Unbelievable.~Level {L} is still undefeated.";

}  // namespace QV::Policy
