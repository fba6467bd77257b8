#include "social/share_cards.h"

#include "core/preferences.h"

namespace QV {

void QVShareCards::Capture_Start(Game, bool /*ladder*/, int /*level*/) {}
void QVShareCards::Capture_Pass(Game, bool /*ladder*/, bool /*pose*/, int /*level*/, int /*attempt*/) {}
void QVShareCards::Capture_Close(Game, bool /*ladder*/, int /*level*/, int /*attempt*/, int /*dots_left*/, Dot /*a*/,
                                 Dot /*b*/, Dot /*shot*/) {}
void QVShareCards::Capture_PP_Start(Game, bool /*pp*/, int /*level*/, Dot /*queue_head*/) {}
void QVShareCards::Capture_PP_Pass(Game, bool /*pp*/, int /*level*/, int /*attempt*/) {}
void QVShareCards::Capture_PP_Close(Game, bool /*pp*/, int /*level*/, int /*attempt*/, int /*dots_left*/, Dot /*shot*/,
                                    Dot /*nearest*/) {}

QVShareCards::Noted QVShareCards::Note_Pass(State /*state*/, int /*level_passed*/, int /*tries*/,
                                            bool /*shared_from_pass*/) {
  return {};
}
bool QVShareCards::Fresh(State /*state*/) { return false; }

QVShareCards::Moment QVShareCards::Medal_Moment(State state) {
  return Policy::ShareCards::ForMedal(state ? state->current_level : 1);
}
QVShareCards::Moment QVShareCards::Streak_Moment(State state) {
  return Policy::ShareCards::ForStreak(state ? state->play_streak : 1);
}

}  // namespace QV
