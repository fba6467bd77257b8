// Whether an interstitial is due at this break of the game.
#include "ads/advertising_manager.h"
#include "ads/google_ads_manager.h"
#include "ads/interstitial_ads.h"
#include "ads/rules/interruption_spacing.h"
#include "base/numbers.h"
#include "core/install.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "engine/guard.h"
#include "journal/journey_funnel.h"
#include "progress/journey_day_state.h"
#include "remote/experiment_arms.h"
#include "remote/policy_bridge.h"

namespace QV {

using Policy::InterstitialLoop, Policy::Text;

// Takes one snapshot of the player's state for a break. Due passes the same snapshot to the
// decision and to the log, so both speak of the same numbers, even after Due has cleared the flag
// for a declined continue.
Policy::InterstitialLoop::Input InterstitialAds::Situation() const {
  InterstitialLoop::Input in;
  in.Counter = qvP->qv_google_ads_manager->current_interstitial_ad_counter;
  in.SecondsSinceLast = QVJourneyFunnel::Seconds_Since_Interstitial();
  in.SessionSeconds = QVJourneyFunnel::Session_Seconds();
  in.FailsThisSession = QVJourneyFunnel::Fails_This_Session;
  in.DayOfLife = QVInstall::Day_Of_Life();
  in.DayFirstSession = QVJourneyFunnel::Day_First_Session;
  in.PlayStreak = qvP->play_streak;
  in.CurrentLevel = qvP->current_level;
  in.FailCount = qvP->fail_count;
  in.Returner = qvP->total_play_dates > 1;
  in.LevelPassed = qvP->level_passed;
  in.AdsThisSession = qvP->inter_ads_this_session;
  in.FirstSession = qvP->first_session;
  in.DeclinedContinue = qvP->declined_continue_this_fail;
  in.CollapsibleJustShown = qvP->qv_google_ads_manager->Consume_Collapsible_Since_Play();
  in.DaysPlayedIndex = QVJourneyDayState::Days_Played_Index(qvP);
  return in;
}

// Without an answer from the rules, the seventh break counts after a fail.
InterstitialLoop::Result InterstitialAds::Decide(const InterstitialLoop::Input& in) const {
  // Counter 6 is held by the interval, and so is any counter after a passed level; 7 without a
  // pass is not. ReachedGate is set in either case, so Due still recalculates the ad limit.
  InterstitialLoop::Result unknown{.Interval = 7, .ReachedGate = true};
  if (in.Counter < unknown.Interval || in.LevelPassed) unknown.Outcome = InterstitialLoop::Outcome::HeldInterval;
  // The fallback has to be complete before this call, since it is the answer when the rules fail.
  return engine::Guard("QVGoogleAdsManager.Show_GAD_Interstitial/loop", unknown, [&] {
    return InterstitialLoop::Decide(QVPolicyBridge::InterstitialFor(qvP), QVPolicyBridge::WallFor(qvP), in);
  });
}

bool InterstitialAds::Held_By_Experiment() const {
  // The experiment is asked only where its arm can change something; other players go on without
  // that question.
  if (!Policy::AdGatePeak::InterstitialArmMatters(qvP->first_session, qvP->current_level) ||
      !QVExperiments::Treatment_On(qvP, "adgate717"))
    return false;
  QVTestLog::Line("ADGATE", "peak held an install-day interstitial level=" + Text(qvP->current_level) +
                                " counter=" + Text(qvP->qv_google_ads_manager->current_interstitial_ad_counter));
  return true;
}

// The order matters. The break is counted before Situation reads the counter, and the gate is
// logged before anything is changed. Only a break that reached the gate uses up the declined
// continue; one held earlier leaves the flag for the next break.
bool InterstitialAds::Due() {
  qvP->qv_google_ads_manager->Count_Break();
  const auto in = Situation();
  const auto result = Decide(in);
  Log_Gate(in, result);
  if (result.ReachedGate) {
    qvP->qv_advertising_manager->Calculate_Ad_Limit();
    if (in.DeclinedContinue) qvP->declined_continue_this_fail = false;
  }
  // The experiment comes last, so its log line stands only for interstitials that the rules would
  // have shown.
  const bool due = result.Outcome == InterstitialLoop::Outcome::Show && !Held_By_Experiment();
  if (!due) QVJourneyFunnel::Note_Ad_Request("interstitial", "s");
  return due;
}

void InterstitialAds::Log_Gate(const InterstitialLoop::Input& in, const InterstitialLoop::Result& result) const {
  // Cuts off the fraction: 59.9 becomes "59s".
  const auto seconds = [](double value) { return Text(static_cast<int>(value)) + "s"; };
  const std::string outcome(InterstitialLoop::Name(result.Outcome)), counter = Text(in.Counter);
  // Pairs such as counter and fails_session read as the value, a slash and the limit it was held
  // against. kNever is written as a word and is not converted to whole seconds. The last field is
  // read after Why_None, so an ad dropped for its age shows as not loaded.
  engine::Log(
      "QVGoogleAdsManager - INTER_GATE outcome=" + outcome + " counter=" + counter + "/" + Text(result.Interval) +
      " fails_session=" + Text(in.FailsThisSession) + "/" + Text(result.Grace) +
      " since_last=" + (in.SecondsSinceLast == QVJourneyFunnel::kNever ? "never" : seconds(in.SecondsSinceLast)) + "/" +
      Text(result.MinGap) + " session=" + seconds(in.SessionSeconds) + "/" + Text(result.Warmup) + " level=" +
      Text(in.CurrentLevel) + " fails_level=" + Text(in.FailCount) + " day_first=" + Text(in.DayFirstSession) +
      " first_session=" + Text(in.FirstSession) + " loaded=" + Text(In_Hand()));
  // This line and the next one don't exclude each other: a peak-restore hold that didn't reach the
  // gate writes both.
  if (!result.ReachedGate)
    QVTestLog::Line("ADGATE", "held " + outcome + " counter=" + counter +
                                  " fails_session=" + Text(in.FailsThisSession) + " grace=" + Text(result.Grace));
  if (result.Outcome == InterstitialLoop::Outcome::HeldPeakRestore)
    QVTestLog::Line("ADGATE", "peak-restore held an interstitial: " +
                                  std::string(Policy::InterstitialGates::Name(result.PeakHold)) +
                                  " level=" + Text(in.CurrentLevel) + " fails=" + Text(in.FailCount) +
                                  " session_ads=" + Text(in.AdsThisSession));
}

}  // namespace QV
