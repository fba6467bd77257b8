// From the finger to the shot: which taps count, and for what.
#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/game_touch_manager.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/outcome.h"
#include "game/rules/core_feel.h"
#include "journal/journey_funnel.h"
#include "journal/rules/measures.h"
#include "remote/firebase_manager.h"
#include "telemetry/perf_probe.h"

namespace QV {
namespace {

constexpr int kGameScene = 2;
// A later shot is still fired; the window is handed to InputProvenance::Classify, which settles
// where the shot is said to come from.
constexpr float kTouchWindow = 0.35f;  // seconds between a press and the shot it counts for

constexpr float kTouch = 132;  // canvas units: 44 points, however small it is drawn

constexpr double kCalm = 0.3;       // seconds in which a board takes no shot: the tap was still meant for the last one
constexpr double kOneTouch = 0.04;  // fingers that come down within so long are the edge of a hand

bool Rect_Contains(const Ref<engine::Rect>& rect, engine::Vec2 pixel) {
  if (!rect || !rect->object().active()) return false;
  const engine::Box2 drawn = rect->on_screen();
  const engine::Vec2 off = pixel - drawn.centre();
  const float least = kTouch * engine::Screen::pixels_per_unit();
  return std::abs(off.x) <= std::max(drawn.width, least) / 2 && std::abs(off.y) <= std::max(drawn.height, least) / 2;
}

}  // namespace

// A running game takes its shot on the press, an ended one acts on the release. Note_Pointer_Down
// has to come before Touched, which reads the press time and edge_of_hand that it sets.
void GameTouchManager::OnPointerDown(const engine::PointerEvent& event) {
  DotGameManager& game = *dot_game_manager;
  if (game.qvP && game.qvP->face_mode && !game.game_over) return;
  // Without this, lifting the finger whose own shot ended the game would already answer the
  // outcome.
  began_after_the_end = game.game_over;
  game.Note_Pointer_Down();
  game.fingers.push_back(event.id);
  is_touching = true;
  if (!game.game_over) game.Touched(false, event.position);
  game.qvP->touch_up_ended = false;
  game.qvP->last_touch_scene = kGameScene;
}

void GameTouchManager::OnPointerUp(const engine::PointerEvent& event) {
  DotGameManager& game = *dot_game_manager;
  // Judged by where the press began, so the logo rises again even if the finger has slid away.
  if (game.On_Logo(event.start)) game.hud->Sink_Logo(false);
  std::erase(game.fingers, event.id);
  // Other fingers may still be down, so one release does not end the touch.
  is_touching = !game.fingers.empty();
  game.qvP->touch_up_ended = true;
  if (!game.game_over || !began_after_the_end || game.outcome->Takes_No_Touch()) return;
  game.Touched(false);
}

// Whoever slides off the logo stays.
void GameTouchManager::OnPointerClick(const engine::PointerEvent& event) {
  DotGameManager& game = *dot_game_manager;
  if (game.On_Logo(event.start) && game.On_Logo(event.position)) game.hud->Jj_logo_pressed();
}

void DotGameManager::Note_Pointer_Down() {
  const double now = engine::Time::real_now();
  // The exchange yields the previous press time while storing this one. Presses at 10.00 and 10.03
  // are 0.03 apart, so the second is marked as a hand's edge; the first was judged before it came.
  edge_of_hand = now - std::exchange(last_pointer_down_at, now) < kOneTouch + engine::Time::slack;
  QVJourneyFunnel::Note_First_Tap_Mark();
  QVPerfProbe::Mark_Input();
}

bool DotGameManager::On_Logo(engine::Vec2 pixel) const {
  return Policy::TapZone::InButtonBand(pixel.y, static_cast<float>(engine::Screen::height())) &&
         (Rect_Contains(hud->jj_logo_rect, pixel) || Rect_Contains(hud->plus_logo_rect, pixel) ||
          Rect_Contains(hud->medal_rect, pixel));
}

// Besides answering, this sinks the logo when it is hit, so it is no plain query.
bool DotGameManager::Top_Of_Screen_Consumed(engine::Vec2 pixel) {
  const auto height = static_cast<float>(engine::Screen::height());
  if (!Policy::TapZone::InButtonBand(pixel.y, height)) return false;
  if (On_Logo(pixel)) return hud->Sink_Logo(true), true;
  const auto safe = engine::Screen::safe_area();
  return Policy::TapZone::InReservedTop(pixel.y, height, safe.y + safe.height);
}

bool DotGameManager::Takes_Shot(const Tap& tap) const {
  if (mechanic->draws()) return true;
  // With plays_since at 12.0, a tap at 12.2 is refused and one at 12.4 goes through. The hand
  // check concerns pointer taps in one-way mechanics; the space bar passes it.
  return engine::Time::now() - plays_since >= kCalm && !(tap.pointer && edge_of_hand && mechanic->one_way());
}

void DotGameManager::Touched(bool space_bar, std::optional<engine::Vec2> pointer) {
  if (intro_welcome_mode && !intro_touch_enabled) return;
  engine::Guard("DotGameManager.Touched", [&] {
    qvP->Debug("DotGameManager - Touched");
    if (qvP->qv_firebase_manager) qvP->qv_firebase_manager->LogFirebaseAnalyticsEvent("dot_shot", "dot_shot");
    // Needs the raw screen pixel, so it has to run before Logic_Screen converts the position
    // below.
    if (pointer && !space_bar && Top_Of_Screen_Consumed(*pointer)) return;
    if (pointer) pointer = Logic_Screen(*pointer);
    if (outcome->Takes_No_Touch()) return;
    if (game_over) return outcome->Tapped();
    if (!mechanic) return;
    const Tap tap{space_bar, pointer};
    // The mechanic is asked first and so sees even the presses that Takes_Shot then refuses.
    if (mechanic->Touched(tap) != Press::Shot || !Takes_Shot(tap)) return;

    first_touch = true;
    const float since_press =
        last_pointer_down_at < 0 ? -1 : static_cast<float>(engine::Time::real_now() - last_pointer_down_at);
    last_shot_provenance = Policy::InputProvenance::Classify(space_bar, since_press, kTouchWindow);
    QVJourneyFunnel::Note_Shot_Provenance(last_shot_provenance);
    if (touch_available) clock_at_shot = countdown;  // else one flies already
    const auto waiting = dot_queue.size();
    mechanic->Fire(tap);
    // Counts what left the queue: from 8 waiting to 7 adds 1, and an untouched queue adds 0.
    qvP->dots_shot += static_cast<int>(waiting - dot_queue.size());  // what moves otherwise its mechanic counts
  });
}

}  // namespace QV
