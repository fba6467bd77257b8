// A pass, from the last landing to the next scene.
#include <algorithm>

#include "base/numbers.h"
#include "core/audio_manager.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "core/theme.h"
#include "core/vibration_manager.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/board_exit.h"
#include "game/outcome/camera_shake_manager.h"
#include "game/outcome/dot_light_dark_manager.h"
#include "game/outcome/dot_passed_movement.h"
#include "game/outcome/fail_staging.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/iso_view.h"
#include "game/outcome/pass_rewards.h"
#include "game/outcome/pass_staging.h"
#include "game/outcome/rounds_run.h"
#include "game/outcome/rules/pass_hold.h"
#include "game/rules/core_feel.h"
#include "journal/first_session_state.h"
#include "journal/journey_funnel.h"
#include "policy/rules/policy_decisions.h"
#include "policy/rules/retention_policies.h"
#include "policy/rules/wall_policies.h"
#include "progress/daily_challenge_state.h"
#include "progress/days.h"
#include "progress/journey_day_state.h"
#include "progress/jump_ahead.h"
#include "progress/medal_label.h"
#include "progress/midnight.h"
#include "progress/own_level.h"
#include "progress/phoenix.h"
#include "progress/rules/medals.h"
#include "progress/rules/share_asks.h"
#include "progress/sticky_monkey.h"
#include "progress/xp.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"
#include "social/google_play_services.h"
#include "social/share_cards.h"

namespace QV {
namespace {

using engine::Guard;
using Policy::PassTap, Policy::Text;

constexpr float kExitAfterError = 1.75f, kShortestExit = 0.05f;
constexpr float kQuickPassRate = 4;
constexpr Stored<int> kSkipStreak{"pass_skip_streak"};
constexpr Stored<int> kReplayingLevel{"replayingLevel"};

class Pass {
 public:
  explicit Pass(PassStaging& staging) : staging(staging), game(*staging.game), state(*game.qvP) {}

  void Run() {
    Book();
    Reward();
    Stop_The_Board();
    Tell_The_Verdict();
    Advance();  // from here on current_level is the next one
    Turn_Green();
    Hold_Until_The_Exit();
  }

 private:
  void Book();
  void Reward();
  void Stop_The_Board();
  struct Verdict {
    std::string text;
    float size = 3.4f;
  };
  Verdict Find_Verdict();
  void Tell_The_Verdict();
  void Advance();
  void Advance_Own_Level();
  void Advance_Replay();
  void Turn_Green();
  void Start_Movement(float hold);
  float Hold_Seconds();
  void Hold_Until_The_Exit();

  PassStaging& staging;
  DotGameManager& game;
  QVPreferences& state;
  const Policy::CoreFeel& feel = game.Core_Feel();
  const bool own_road = state.On_Own_Level();
  const int fails = own_road ? state.fail_count : 0;  // until the booking begins the next level's count
  bool cleared_a_wall = false, quick = false;
};

void Pass::Book() {
  state.Debug("DotGameManager - Level_Passed");
  if (state.Whose_Attempt() != Whose::JumpAhead && state.qv_firebase_manager)
    state.qv_firebase_manager->LogFirebaseAnalyticsEventValue("level_passed", "level", state.Attempt_Level());
  const int attempt = fails + 1;
  QVShareCards::Capture_Pass(game, game.Share_Board_Ladder(), game.Share_Pass_Pose(), {state.current_level, attempt});
  QVShareCards::Capture_PP_Pass(game, game.Share_Board_PP(), {state.current_level, attempt});
  staging.outcome->rewards->Decide_Pass_Share();
  state.level_failed = state.last_level_failed = false;
  state.level_passed = true;
  QVFirstSessionState::Note_First_Pass(game.qvP);
  QVJourneyFunnel::Active_Attempt_Ended(false);
  game.Note_Lesson_Learnt();
  if (state.Whose_Attempt() == Whose::Daily) QVDailyChallengeState::Note_Passed(game.qvP);
}

void Pass::Reward() {
  if (!own_road) return;
  cleared_a_wall = Policy::PolicyDecisions::IsInWallMode(QVPolicyBridge::WallFor(game.qvP), state.current_level, fails);
  if (cleared_a_wall) QVJourneyFunnel::Wall_Cleared(game.qvP, state.current_level);
  QVXp::Award_Level_Cleared(state, fails, cleared_a_wall);
  if (const auto* xp = QVPolicyBridge::XpFor(game.qvP); xp && game.totalDotsInitial >= 1)
    QVXp::Award_Capped(state, game.totalDotsInitial * xp->per_dot_landed, xp->dots_cap_per_day, "dots");
  state.new_day_check = false;
}

void Pass::Stop_The_Board() {
  staging.outcome->able_to_speed_up = false;
  if (game.camera_shake_manager) game.camera_shake_manager->set_enabled(false);
  if (state.qv_vibration_manager) state.qv_vibration_manager->Level_Passed();
  if (const auto audio = state.qv_audio_manager) {
    audio->Stop_Background_Sound();
    feel.ClassicDotFeel ? audio->Play_Success_Sound() : audio->Play_Success_Sound(fails);
  }
  staging.outcome->rewards->Set_Level_Grade();
  staging.outcome->rewards->Show_D0_Recap_Pass();
  game.Clean_Up();
  if (game.mechanic) game.mechanic->Passed();
  game.Stop_Rings();
  game.hud->Put_Away(*game.hud->instruction_card);
  game.hud->Put_Away(*game.hud->time_card);
  quick = own_road && state.current_level < state.nu_level_auto_play;
}

Pass::Verdict Pass::Find_Verdict() {
  if (state.Whose_Attempt() == Whose::Daily) {
    const auto line = Policy::DailyChallenge::State::PassLineFor(QVDailyChallengeState::Read().Streak);
    return {line, line == "PASSED" ? 3.4f : 2.9f};
  }
  if (!own_road) return {"PASSED"};
  const std::string sticky =
      Guard("DotGameManager.sticky_pass", std::string(), [&] { return QVStickyMonkey::Note_Pass(game.qvP); });
  if (fails == 0 && staging.outcome->fail->forgiven_this_attempt == 0) {
    state.first_try_passes += 1;
    return {"FIRST TRY", 3.25f};
  }
  if (!sticky.empty()) return {sticky, 2.4f};
  if (feel.ClassicLabels) return {"PASSED"};
  if (cleared_a_wall) return {"BROKE THROUGH", 2.6f};
  if (fails >= 20) return {"FINALLY"};
  if (fails >= 8) return {"EARNED"};
  if (state.consec_passes >= 3) return {Text(state.consec_passes + 1) + " IN A ROW", 2.9f};
  return {"PASSED"};
}

void Pass::Tell_The_Verdict() {
  if (state.Whose_Attempt() == Whose::JumpAhead)  // the hub has counted tries, which nobody passes
    game.centre_label->set_text(Text(QVPhoenix::Shown_Level(game.qvP, state.Attempt_Level())));
  const Verdict verdict = Find_Verdict();
  game.hud->Say_On_Hub(verdict.text, verdict.size);
}

void Pass::Advance() {
  if (state.Whose_Attempt() == Whose::JumpAhead) QVJumpAhead::Won(game.qvP);
  if (own_road) return Advance_Own_Level();
  if (state.Whose_Attempt() == Whose::Replay) Advance_Replay();
  if (state.Whose_Attempt() == Whose::Round) staging.outcome->rounds->Rounds_Pass_Seen();
}

// As far as the player's own road has led.
void Pass::Advance_Replay() {
  const int next = QVMidnight::Next_Level(game.qvP, state.replaying_level);
  staging.replay_over = next >= state.current_level;
  if (staging.replay_over) return;
  state.replaying_level = next;
  kReplayingLevel.Set(next);
  ZSecurePrefs::Save();
}

void Pass::Advance_Own_Level() {
  int& first_day_level = state.session_level[0];
  if (state.firebase_ready && game.logging_not_ready && !QVJourneyDayState::Active() && state.first_session &&
      first_day_level != state.current_level) {
    QVDays::Keep_Session_Level(game.qvP, 0);
    state.qv_firebase_manager->LogFirebaseAnalyticsEventValue("d0_usage_lev_start", "level", first_day_level);
  }
  state.Store_Play_Counts();
  QVOwnLevel::Passed(game.qvP);
  if (state.qv_google_play_services) state.qv_google_play_services->Award_Reached_Achievements();
  state.consec_passes += 1;
  staging.Log_Passed_Usage();
}

void Pass::Turn_Green() {
  const BoardColours& colours = game.board_colours->worn;
  game.camera_obj->background = colours.Told_By(Theme::PassedGround(colours.dark));
  game.hud->Tint({0, 0, 0});
  const auto& ladder = Policy::MedalArc::Boundaries;
  if (!own_road || std::find(std::begin(ladder), std::end(ladder), state.current_level) == std::end(ladder)) return;
  game.hud->d1_header_progress->amount = 1;
  Set_Medal_Label(game.hud->d1_header_medal_label, Policy::MedalLabel::EarnedOnPass(state.current_level), "NEW MEDAL!");
}

float Pass::Hold_Seconds() {
  const auto& core = feel.Policy;
  staging.pass_counts_for_streak = false;
  if (game.midnight_feel) return QVMidnight::Pass_Seconds(game.qvP);
  float seconds = Policy::PassHold::SecondsFor(feel.FlatPassHold, &core,
                                               {.Level = state.current_level,
                                                .FailCount = fails,
                                                .ClearedWall = cleared_a_wall,
                                                .Replay = state.replay_mode,
                                                .PlusMode = state.jj_plus_mode});
  if (!feel.Simple) return seconds;
  Guard("DotGameManager.pass_journey", [&] {
    seconds =
        Policy::PassJourney::SecondsFor(&core, seconds, state.current_level, feel.DaysPlayedIndex, feel.FlatPassHold);
    staging.pass_counts_for_streak = PassTap::SkipAllowed(&core, true, false, feel.DaysPlayedIndex, PassTap::kAnyTime);
    if (staging.pass_counts_for_streak) seconds = Policy::PassAdapt::Apply(&core, seconds, kSkipStreak.Get());
  });
  return seconds;
}

void Pass::Start_Movement(float hold) {
  if (game.outMode && !feel.PassChoreography && !feel.Policy.outward_pass_moves) return;
  for (const auto& ring : game.rings) {
    DotPassedMovement& movement = *ring->object().find<DotPassedMovement>();
    if (quick) movement.pass_rate = kQuickPassRate;
    movement.sorted_pass = feel.PassChoreography;
    movement.hold_seconds = hold;
    movement.pass_cleared_wall = cleared_a_wall;
    movement.pass_level = state.current_level;
    movement.pass_fail_count = fails;
    movement.pass_replay = state.replay_mode;
    movement.pass_plus_mode = state.jj_plus_mode;
    movement.Begin();
  }
}

void Pass::Hold_Until_The_Exit() {
  float hold = Hold_Seconds();
  if (staging.outcome->rewards->pass_share_offered)
    Guard("DotGameManager.pass_share_hold", [&] {
      const float extra = Policy::PassShare::ExtraSeconds(&feel.Policy);
      staging.outcome->rewards->Show_Pass_Share_View();
      hold += extra;
    });
  Start_Movement(hold);
  staging.pass_started_at = engine::Time::now();
  staging.pass_exit_seconds = hold;
  staging.pass_exit_id = staging.outcome->After_The_End(std::max(hold - BoardExit::kSeconds, 0.0f),
                                                        [&staging = staging] { staging.Pass_Exit_Timed(); });
}

}  // namespace

void PassStaging::Begin() { Pass(*this).Run(); }

void PassStaging::Never_Hang() {
  if (!engine::Pending(pass_exit_id))
    pass_exit_id = outcome->After_The_End(kExitAfterError, [this] { Pass_Exit_Timed(); });
}

bool PassStaging::Pass_Is_Held() const {
  return qvP && qvP->level_passed && !qvP->level_failed && pass_exit_id != -1 && game->core_feel;
}

bool PassStaging::Pass_Tap_To_Skip() {
  if (!Pass_Is_Held()) return false;
  return Guard("DotGameManager.Pass_Tap_To_Skip", false, [this] {
    const auto elapsed = static_cast<float>(engine::Time::now() - pass_started_at);
    if (!PassTap::SkipAllowed(&game->core_feel->Policy, game->core_feel->Simple, game->midnight_feel,
                              game->core_feel->DaysPlayedIndex, elapsed))
      return false;
    engine::Cancel(pass_exit_id);
    if (std::exchange(pass_counts_for_streak, false)) {
      const int streak = Policy::PassAdapt::AfterSkip(kSkipStreak.Get());
      kSkipStreak.Set(streak);
      QVTestLog::Line("PASS_SKIP", "elapsed=" + Policy::Fixed(elapsed, 1) + "s of " +
                                       Policy::Fixed(pass_exit_seconds, 1) + "s streak=" + Text(streak));
    }
    Pass_Exit_Now();
    return true;
  });
}

bool PassStaging::Pass_Tap() {
  if (!Pass_Is_Held() || !game->core_feel->Simple || game->midnight_feel || !game->core_feel->Policy.pass_tap_enabled)
    return false;
  return Guard("DotGameManager.Pass_Tap", false, [this] {
    const auto& core = game->core_feel->Policy;
    const auto elapsed = static_cast<float>(engine::Time::now() - pass_started_at);
    const float seconds = PassTap::NextExitSeconds(&core, pass_exit_seconds, elapsed);
    if (seconds > pass_exit_seconds + 0.01f) {
      engine::Cancel(pass_exit_id);
      pass_exit_seconds = seconds;
      pass_exit_id = outcome->After_The_End(std::max(seconds - elapsed, kShortestExit), [this] { Pass_Exit_Now(); });
    }
    for (const auto& ring : game->rings) ring->object().find<DotPassedMovement>()->Rev(core);
    QVTestLog::Line("PASS_TAP", "elapsed=" + Policy::Fixed(elapsed, 1) +
                                    "s exit=" + Policy::Fixed(pass_exit_seconds, 1) +
                                    "s rev=" + Policy::Fixed(game->dot_passed_movement->tap_rev, 2));
    return true;
  });
}

void PassStaging::Pass_Exit_Timed() {
  Guard("DotGameManager.Pass_Exit_Timed", [this] {
    if (std::exchange(pass_counts_for_streak, false))
      kSkipStreak.Set(Policy::PassAdapt::AfterWatched(kSkipStreak.Get()));
  });
  Pass_Exit_Now();
}

void PassStaging::Pass_Exit_Now() {
  pass_exit_id = -1;
  if (!qvP) return;
  const bool left = Guard("DotGameManager.Pass_Exit_Now", [this] {
    if (qvP->qv_audio_manager) qvP->qv_audio_manager->Play_New_Level_Sound();
    if (qvP->Whose_Attempt() == Whose::Round && qvP->rounds_v2_run) return outcome->rounds->Rounds_Round_Over(true);
    if (replay_over) qvP->Choose_Attempt(Whose::OwnLevel);
    qvP->LoadNextSceneAsync(qvP->Whose_Attempt() == Whose::Round ? "Dudi" : "Menu");
  });
  if (!left) qvP->LoadNextSceneAsync("Menu");
}

void PassStaging::Log_Passed_Usage() {
  Guard("DotGameManager.Log_Passed_Usage", [this] {
    if (!qvP->qv_firebase_manager) return;
    auto& client = *qvP->qv_firebase_manager;
    const int level = QVMidnight::Level_Just_Passed(qvP);
    if (qvP->first_session) client.LogFirebaseAnalyticsEventValue("first_session_level", "level", level);
    if (qvP->day_session[1]) client.LogFirebaseAnalyticsEventValue("d1_usage_passed", "level", level);
    client.LogFirebaseAnalyticsEventPair("level_passed", "level", Text(level), "arc",
                                         Text(Policy::MedalArc::ArcIndexFor(level)));
  });
}

}  // namespace QV
