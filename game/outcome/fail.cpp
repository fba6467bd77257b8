// A fail, from the contact to the cut that ends it.
#include <algorithm>

#include "base/numbers.h"
#include "core/audio_manager.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/theme.h"
#include "core/vibration_manager.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/continue_offer.h"
#include "game/outcome/dot_light_dark_manager.h"
#include "game/outcome/fail_staging.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/highlight_overlap.h"
#include "game/outcome/iso_view.h"
#include "game/outcome/rounds_run.h"
#include "game/outcome/rules/fail_spin.h"
#include "game/outcome/zoom_to_dot.h"
#include "game/pulse.h"
#include "game/rules/core_feel.h"
#include "journal/first_session_state.h"
#include "journal/journey_funnel.h"
#include "progress/fail_adapt.h"
#include "progress/jump_ahead.h"
#include "progress/midnight.h"
#include "progress/own_level.h"
#include "progress/sticky_monkey.h"
#include "remote/firebase_manager.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::FailCinematic, Policy::FailZoom, Policy::Fixed, Policy::Text;

// Carries out one fail, from marking it in the state to scheduling the cut that leaves the board.
// FailStaging::Begin builds a short-lived object whose Run books the fail, plans it, and then
// either gives the shot back or stops the board, shows the words and moves the camera. The steps
// hand values on through members, so their order matters: Plan sets the timings, Show_Time_Card
// starts `cut` from them, and the zoom and the spin may still move it. Afterwards the staging
// keeps the pending cut by its id and due time, to pause it, resume it or bring it forward.
constexpr float kRetryAfter = 0.55f, kSecondChimeAfter = 0.09f;  // of a forgiven shot
constexpr float kCutAfterFailedSkip = 0.35f, kShortestRest = 0.35f;
constexpr float kSmallestVerdict = 24;  // canvas units
constexpr float kCardDelay = 0.15f, kCardStays = 0.6f;
constexpr float kClearOfOffer = 0.08f, kLargeClearOfOffer = 0.14f;  // what met above its card, of the screen's height
constexpr float kRoomSeconds = 0.35f;

// `closeness` is the least that earns the words; `size` is the text size handed to the hub with
// them.
struct Verdict {
  float closeness;
  std::string_view text;
  float size;
};
// Must stay sorted from the highest bound down, because the first match wins: 0.6 misses 0.8,
// reaches 0.55 and reads SO CLOSE. Below 0.3 kFailed remains.
constexpr Verdict kVerdicts[] = {{0.8f, "AGONISING", 2.85f}, {0.55f, "SO CLOSE", 3.4f}, {0.3f, "ALMOST", 3.4f}};
constexpr Verdict kFailed{0, "FAILED", 3.4f};

class Fail {
 public:
  explicit Fail(FailStaging& staging)
      : staging(staging), outcome(*staging.outcome), game(*staging.game), state(*game.qvP) {}

  void Run() {
    Book();
    Plan();
    // A forgiven shot leaves here, before the fail sound, the count in levels_failed and the cut.
    // Book and Plan have already run for it.
    if (staging.forgiven_this_shot) return Give_Back();
    Stop_The_Board();
    Tell_The_Verdict();
    Show_Time_Card();
    if (plan.Zoom)
      Zoom_To_The_Contact();
    else if (!QVIsoView::Active && game.collision_focus)
      Make_Room_For_The_Offer();
    Hold_Until_The_Cut();
  }

 private:
  void Book();
  void Plan();
  void Log_Plan() const;
  void Give_Back();
  void Stop_The_Board();
  void Tell_The_Verdict();
  bool Hub_Is_Read() const;
  void Show_Time_Card();
  void Zoom_To_The_Contact();
  void Make_Room_For_The_Offer();
  void Zoom_Out_At(float seconds, float out_seconds);
  void Hold_Until_The_Cut();

  FailStaging& staging;
  Outcome& outcome;
  DotGameManager& game;
  QVPreferences& state;
  // Members are initialised in the order they are declared, so `game` has to stay above `feel`,
  // and `feel` above `core`.
  const Policy::CoreFeel& feel = game.Core_Feel();
  const Policy::FailCore& core = feel.Policy;
  const bool close_shot = staging.what.close;
  const bool shown = static_cast<bool>(staging.what.shot);  // what went wrong, on the board
  bool adapted = false, spins = false;
  float closeness = 0, impact_beat = 0, taper = 1, moment = 0, damp = 1;
  FailCinematic::Plan plan;
  // Seconds until the board is left. Show_Time_Card gives it its first real value, so nothing
  // before that may rely on it.
  float cut = 0;
};

void Fail::Book() {
  state.Debug("DotGameManager - Level_Failed");
  if (state.Whose_Attempt() != Whose::JumpAhead && state.qv_firebase_manager)
    state.qv_firebase_manager->LogFirebaseAnalyticsEventValue("level_failed", "level", state.Attempt_Level());
  state.level_failed = state.last_level_failed = true;
  state.level_passed = false;
  if (state.Whose_Attempt() != Whose::JumpAhead) QVFirstSessionState::Note_First_Fail(game.qvP);
  // The question is put only for a jump-ahead attempt. A yes is kept until Leave_Failed_Board uses
  // it up and loads the game scene again.
  staging.jump_retry = state.Whose_Attempt() == Whose::JumpAhead && QVJumpAhead::Failed(game.qvP);
  QVJourneyFunnel::Active_Attempt_Ended(false);
  if (state.On_Own_Level()) state.consec_passes = 0;
  outcome.able_to_speed_up = false;
  // Fail_Tap_To_Skip measures from this moment how long the fail has been on show.
  staging.fail_started_at = engine::Time::now();
}

void Fail::Plan() {
  // The first reading alone may carry the record's bonus; the offer looks at the record before this fail is in it.
  closeness = staging.Feedback_Closeness(close_shot);
  impact_beat = staging.Feedback_Impact_Beat(close_shot);
  taper = staging.Feedback_Fail_Delay_Scale();
  outcome.continue_offer->Evaluate_Rewarded_Continue(close_shot);
  // Kept apart from continue_offer_pending, which is read afresh later on: the tap to skip asks
  // both whether an offer was made at the fail and whether one is still open.
  const bool offer = staging.fail_offer_shown = outcome.continue_offer->continue_offer_pending;
  const bool last_dot = game.totalDots == 1, record = staging.Fail_Record_Moment();
  moment = FailCinematic::MomentWeight(last_dot, record, close_shot, FailCinematic::IsStakesLevel(state.current_level));
  if (feel.Simple) {
    if (!offer && core.fail_graze_beat_fix)
      impact_beat = Policy::FailAdapt::ImpactBeatSeconds(state.current_level, closeness, staging.what.severity, taper);
    damp = QVFailAdapt::Damp(&core);
    // True only if damping changes something. With a damp of 0.5 an intensity of 0.8 becomes 0.4
    // and counts as adapted; an intensity of 0 stays 0 and does not.
    adapted = damp < 1 && feel.FailIntensity > 0;
  }
  const FailCinematic::Fail fail{.Level = state.current_level,
                                 .Intensity = damp * feel.FailIntensity,
                                 .Moment = moment,
                                 .Closeness = closeness,
                                 .ImpactBeat = impact_beat,
                                 .ShakeSeconds = FailStaging::ShakeDuration,
                                 .Taper = taper,
                                 .SimpleMode = feel.Simple,
                                 .OfferPending = offer,
                                 .TimedOut = game.timeRanOut,
                                 .LastDot = last_dot};
  plan = FailCinematic::For(&core, fail);
  // The next three steps each rework the plan left by the one before, so their order decides who
  // has the last word: midnight, then the mechanic that always zooms, then the spin. An open offer
  // keeps its own timings, so midnight leaves it alone.
  if (game.midnight_feel && !offer) {
    plan.Hold = plan.Cut = plan.Ceiling = QVMidnight::Fail_Seconds(game.qvP);
    plan.Zoom = false;
  }
  if (game.mechanic && game.mechanic->manner().always_zooms) plan = FailCinematic::Maze(plan, fail);
  spins = staging.Iso_Spin_Applies(&core, shown);
  if (spins) plan = Policy::FailSpin::Hold(plan, &core, taper);
  if (QVTestLog::On()) Log_Plan();
}

// The cut logged here is the planned one; the time card, the way out of the zoom and the spin may
// still change it.
void Fail::Log_Plan() const {
  const auto two = [](float value) { return Fixed(value, 2); };
  QVTestLog::Line("FAIL_PLAN", "level=" + Text(state.current_level) + " journey_t=" + two(feel.FailIntensity) +
                                   " damp=" + two(damp) + " t=" + two(plan.Intensity) + " moment=" + two(moment) +
                                   " k=" + two(plan.Moment) + " closeness=" + two(closeness) + " zoom=" +
                                   Text(plan.Zoom) + " depth=" + two(plan.Depth) + " hold=" + two(plan.Hold) +
                                   " cut=" + two(plan.Cut) + " ceiling=" + two(plan.Ceiling) +
                                   " offer=" + Text(outcome.continue_offer->continue_offer_pending));
}

// Two chimes instead of a fail, and the same shot again.
void Fail::Give_Back() {
  // Both marks are used up here. If forgiven_this_shot stayed set, the next miss would be given
  // back as well.
  staging.sticky_retry_label = std::exchange(staging.sticky_last_shot_this_shot, false);
  staging.forgiven_this_shot = false;
  if (const auto audio = state.qv_audio_manager) {
    audio->Stop_Background_Sound();
    audio->Play_Dot_Landed(0);
    game.After(kSecondChimeAfter, [audio] { audio->Play_Dot_Landed(1); });
  }
  if (state.qv_vibration_manager) state.qv_vibration_manager->Light_Impact();
  game.Clean_Up();
  game.Stop_Rings();
  // The Fail is gone when this runs, so the lambda binds the game and the outcome themselves, not
  // the members that refer to them. If the retry breaks, Never_Hang takes over, since no cut has
  // been scheduled on this path.
  outcome.After_The_End(kRetryAfter, [&game = game, &outcome = outcome] {
    if (!Guard("DotGameManager.Retry_Last_Dot", [&] { game.mechanic->Retry(); })) outcome.Never_Hang();
  });
}

void Fail::Stop_The_Board() {
  if (state.qv_vibration_manager) state.qv_vibration_manager->Level_Failed(staging.Feedback_Fail_Pulses(close_shot));
  QVJourneyFunnel::Level_Failed_Deferred(game.qvP, game.last_shot_provenance);
  if (state.qv_audio_manager) {
    state.qv_audio_manager->Stop_Background_Sound();
    state.qv_audio_manager->Play_Fail_Sound();
  }
  // Counted before Store_Play_Counts, so that the stored counts include this fail. A retry of the
  // last dot and a jump ahead add nothing.
  if (!game.retry_last_dot && state.Whose_Attempt() != Whose::JumpAhead) state.levels_failed += 1;
  state.Store_Play_Counts();
  QVOwnLevel::Note_Fail(game.qvP);
  game.Clean_Up();
  game.Stop_Rings();
  game.camera_obj->background = game.board_colours->worn.Told_By(Theme::kFailed);
  // Needs the finished plan: intensity, zoom and moment together decide the number of pulses.
  staging.Pulse_Fail_Red(Policy::FailAdapt::RedPulses(&core, plan.Intensity, plan.Zoom, moment));
  game.hud->Put_Away(*game.hud->instruction_card);
  game.hud->Tint(Theme::kOnColour);
}

// Later words replace earlier ones. On the way to a single goal nothing tells how near it was.
void Fail::Tell_The_Verdict() {
  const Verdict* verdict = &kFailed;
  if (!feel.ClassicLabels && game.totalDotsInitial > 1)
    for (const Verdict& closer : kVerdicts)
      if (closeness >= closer.closeness) {
        verdict = &closer;
        break;
      }
  game.hud->Say_On_Hub(verdict->text, verdict->size);
  if (state.Whose_Attempt() == Whose::Round && state.rounds_v2_run) outcome.rounds->Rounds_Fail_Seen();
  const int landed = game.totalDotsInitial - game.totalDots;
  // With 10 dots at the start and 3 left, 7 have landed and the ratio is 0.7; a start of 0 gives 0
  // instead of a division by zero. It must be set before Show_Wall_Mode_Feedback, which compares
  // it with the best so far.
  state.dot_completion_ratio =
      game.totalDotsInitial > 0 ? static_cast<float>(landed) / static_cast<float>(game.totalDotsInitial) : 0;
  staging.Show_Wall_Mode_Feedback(close_shot);
  Guard("DotGameManager.sticky_fail", [&] {
    QVStickyMonkey::Note_Fail(game.qvP, landed, game.totalDotsInitial);
    if (const auto label = QVStickyMonkey::Fail_Label(game.qvP); !label.empty()) game.hud->Say_On_Hub(label, 2.85f);
  });
  if (game.timeRanOut || outcome.continue_offer->covered > 0 || Hub_Is_Read()) return;  // the offer needs the room
  // Read from the label and not from `verdict`, because the wall or the sticky words may have
  // replaced the first choice.
  game.hud->Show_Verdict(game.centre_label_2->text());
  game.hud->Take_Verdict_Back();  // it is told once
}

// On the screen, and not too small. In the 3D view a climb's camera leaves the hub behind.
bool Fail::Hub_Is_Read() const {
  if (QVIsoView::Active && game.mechanic && !game.mechanic->manner().verdict_on_hub) return false;
  const engine::Text& words = *game.centre_label_2;
  const engine::Vec3 at = words.object().world_position();
  const float height = words.style.size * words.unit * words.object().world_scale().x;
  const auto& camera = *game.View_Camera();
  // The text height in world units is laid off sideways from the label, and the distance between
  // both points on the screen tells how large it looks. At 2 pixels a canvas unit it needs 24 * 2
  // = 48 pixels to count as read.
  const engine::Vec2 seen = camera.WorldToScreen(at), beside = camera.WorldToScreen(at + engine::Vec3{height, 0, 0});
  return engine::Screen::safe_area().Contains(seen) &&
         engine::Length(beside - seen) >= kSmallestVerdict * engine::Screen::pixels_per_unit();
}

void Fail::Show_Time_Card() {
  // Runs before the zoom, which plans its way out around this value.
  cut = plan.Cut;
  if (!game.timeRanOut) game.hud->Put_Away(*game.hud->time_card);
  if (!game.timeRanOut || !plan.CardPush) return;
  const float travel = std::clamp(0.35f * plan.Hold, 0.3f, 0.6f);
  staging.Focus_Time_Out_Card(kCardDelay, travel);
  // The card must arrive and stay a while before the cut. A hold of 1.2 gives a travel of 0.42, so
  // the cut comes no sooner than 0.15 + 0.42 + 0.6 = 1.17 seconds; a hold of 2 would give 0.7,
  // which is held to 0.6.
  cut = std::max(cut, kCardDelay + travel + kCardStays);
}

// In two stages: there, then slowly on. The camera goes home before the cut when there is time for it.
void Fail::Zoom_To_The_Contact() {
  const auto zoom = game.zoom_to_dot.ref();
  // When nothing was met, the centre dot is the target.
  const auto focus = game.collision_focus ? game.collision_focus : game.centre_dot.ref();
  if (!zoom || !focus) return;
  zoom->targetObject = focus;
  zoom->zoomIn = true;
  // The wanted height on the screen, less the middle at 0.5. A card covering 0.5 gives a lift of
  // 0.14; one covering 0.3 would give -0.06, so the lift stays 0.
  if (const float covered = outcome.continue_offer->covered; covered > 0 && !QVIsoView::Active)
    zoom->lift = std::max(0.0f, covered + kLargeClearOfOffer - 0.5f);
  // The next statement overwrites maxOrthoSize, so its first value is saved once, with a negative
  // number meaning not saved yet. Otherwise a later fail would mix from an already mixed size.
  if (staging.zoom_target_authored < 0) staging.zoom_target_authored = zoom->maxOrthoSize;
  // A depth of 0 keeps the present camera size and 1 goes all the way to the authored one: from 10
  // towards 4, a depth of 0.5 stops at 7.
  zoom->maxOrthoSize =
      engine::Mix(game.camera_obj->size, staging.zoom_target_authored, std::clamp(plan.Depth, 0.0f, 1.0f));

  const float start = impact_beat + FailStaging::ShakeDuration;
  const auto travel = [&game = game, &outcome = outcome, zoom](float after, float speed, bool first) {
    game.After(after, [&game, &outcome, zoom, speed, first] {
      // Only the first stage may switch the zoom on. The second changes the speed of one still
      // running, so it can't revive a zoom that was switched off in between.
      if (!zoom || !game.game_over || outcome.leaving || (!first && !zoom->enabled())) return;
      zoom->zoomSpeed = speed;
      zoom->set_enabled(true);
    });
  };
  if (!spins) {  // the 3D view swings there itself, and both at once would jerk
    // Shorter times give higher speeds: a travel of 0.6 makes 3 / 0.42, about 7.1, and a dwell of
    // 0.8 then slows it to 1.5.
    travel(start, 3 / (0.7f * plan.Travel), true);
    travel(start + plan.Travel, 1.2f / plan.Dwell, false);
  }

  if (!FailZoom::ShouldZoomOut(true, taper, outcome.leaving)) return;
  const float out_seconds = FailZoom::OutSecondsFor(taper);
  // Takes the cut as the time card left it. If no way out is planned, that cut stands and the
  // camera stays at the contact.
  const auto out = Policy::FailHold::PlanZoomOut(start, plan.Travel, plan.Dwell, out_seconds, cut, plan.Ceiling);
  if (!out.Planned) return;
  Zoom_Out_At(out.ReturnAt, out_seconds);
  cut = out.CutAt;
}

// Whoever may have a shot again must see it: the flat board moves up until what met stands above the card.
void Fail::Make_Room_For_The_Offer() {
  const float covered = outcome.continue_offer->covered;
  if (covered <= 0) return;
  // Waits for the shake to end, so that the height is measured on a board at rest.
  game.After(FailStaging::ShakeDuration, [camera = game.camera_obj.ref(), focus = game.collision_focus, covered] {
    const float at = camera->WorldToScreen(focus->world_position()).y / static_cast<float>(engine::Screen::height());
    // Twice the camera's size is the full height of the view. With 0.45 covered and the contact at
    // 0.4, the gap is 0.45 + 0.08 - 0.4 = 0.13, which at size 5 makes 1.3 units. The camera goes
    // down by that much, so the board rises; a contact already high enough moves nothing.
    const float up = std::max(0.0f, covered + kClearOfOffer - at) * 2 * camera->size;
    engine::Object& eye = camera->object();
    engine::Tween::MoveLocalY(eye, eye.position().y - up, kRoomSeconds).Ease(engine::Ease::InOutCubic);
  });
}

void Fail::Zoom_Out_At(float seconds, float out_seconds) {
  const auto camera = game.camera_obj.ref();
  // Place and size are noted now, before the shake starts and the zoom sets off, so the camera
  // returns to where it stood at the fail.
  const engine::Vec3 home = camera->object().position();
  game.After(seconds, [&game = game, &outcome = outcome, camera, home, size = camera->size, out_seconds] {
    if (!camera || !game.game_over || outcome.leaving) return;
    // Switched off first, or the zoom would pull against the two tweens that lead the camera home.
    game.zoom_to_dot->set_enabled(false);
    if (QVIsoView::Active) QVIsoView::Active->Release_Spin(out_seconds);
    engine::Tween::Value(camera->object(), camera->size, size, out_seconds, [camera](float s) {
      camera->size = s;
    }).Ease(engine::Ease::InOutCubic);
    engine::Tween::MoveLocal(camera->object(), home, out_seconds).Ease(engine::Ease::InOutCubic);
  });
}

void Fail::Hold_Until_The_Cut() {
  // Told the cut without the reading time that a spin adds below.
  QVFailAdapt::Fail_Planned(&core, plan.Zoom, cut, adapted);
  staging.Run(staging.Shake());
  if (outcome.leaving) return;
  if (spins) {
    // Added before the flash is fitted and the cut scheduled, so both use the same final time.
    cut += Policy::FailSpin::ReadingSeconds(game.hud->Verdict());
    staging.Iso_Fail_Spin(&core, taper);
  }
  game.highlight_overlap->Fit_Overlap_Flash(cut, outcome.continue_offer->continue_offer_pending);
  staging.Schedule_Fail_Cut(cut);
}

}  // namespace

// The Fail lives only for this call. What it leaves to run later must therefore hold the game, the
// outcome or refs, never the Fail itself.
void FailStaging::Begin() { Fail(*this).Run(); }

// One cut is pending at a time: a new delay replaces the old one, which is how a skip or a
// declined offer brings the end forward with 0.
void FailStaging::Schedule_Fail_Cut(float delay) {
  engine::Cancel(fail_cut_id);
  fail_cut_id = outcome->After_The_End(delay, [this] { Fail_Cut_Now(); });
  fail_cut_due_at = engine::Time::now() + delay;
}

// Keeps what is left: due at 10.0 and paused at 9.2 leaves 0.8. While paused the id is -1, so a
// tap to skip finds no cut pending.
void FailStaging::Pause_Fail_Cut() {
  if (fail_cut_id == -1) return;
  engine::Cancel(std::exchange(fail_cut_id, -1));
  fail_cut_remaining = std::max(fail_cut_due_at - engine::Time::now(), 0.0);
}

// Does nothing while a cut is pending. A remainder of 0.8 is kept, but 0.1 is raised to 0.35 so
// the board doesn't vanish at once.
void FailStaging::Resume_Fail_Cut() {
  if (fail_cut_id == -1)
    Schedule_Fail_Cut(std::max(static_cast<float>(std::exchange(fail_cut_remaining, -1)), kShortestRest));
}

bool FailStaging::Fail_Tap_To_Skip() {
  // Starts as true, so if the check itself breaks, the tap still counts as taken and Never_Hang
  // ends the fail.
  bool taken = true;
  const bool calm = Guard("DotGameManager.Fail_Tap_To_Skip", [&] {
    const float since = fail_started_at < 0 ? -1 : static_cast<float>(engine::Time::now() - fail_started_at);
    const auto& offer = *outcome->continue_offer;
    taken = Policy::FailHold::TapSkipAllowed(&game->Core_Feel(), {.SecondsSinceFail = since,
                                                                  .InstallDay = qvP->first_session,
                                                                  .LevelFailed = qvP->level_failed,
                                                                  .CutPending = fail_cut_id != -1,
                                                                  .OfferShown = fail_offer_shown,
                                                                  .OfferPending = offer.continue_offer_pending,
                                                                  .WatchingAd = offer.watching_continue_ad});
    if (!taken) return;
    QVFailAdapt::Fail_Skipped();
    QVTestLog::Line("FAIL_SKIP", "level=" + Text(qvP->current_level) + " after=" + Fixed(since, 2) + "s");
    Schedule_Fail_Cut(0);
  });
  if (!calm) outcome->Never_Hang(kCutAfterFailedSkip);
  return taken;
}

}  // namespace QV
