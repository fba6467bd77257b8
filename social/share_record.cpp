#include "social/share_record.h"

#include "core/install.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "core/testers.h"
#include "core/today.h"
#include "journal/journey_funnel.h"
#include "remote/policy_bridge.h"

namespace QV {
namespace {

using Policy::ShareAsk, Policy::TenureShare;
using StoredText = Stored<std::string>;

constexpr StoredText kSharedToday{"shared_app_today"};
constexpr Stored<int> kTier{"last_share_tier", -1};
constexpr StoredText kPassDay{"pass_share_last_day"};
constexpr Stored<int> kPassOffers{"pass_share_offers"};
constexpr StoredText kStreaksAsked{"tenure_share_streak_asked"}, kYearsAsked{"tenure_share_years_asked"};  // "7,30"
constexpr StoredText kTenureDay{"tenure_share_last_day"};

std::optional<Policy::DateTime> Day(const std::string& stored) { return Policy::ParseDate(stored, "dd_MM_yyyy"); }

}  // namespace

void QVShares::Note_Shared(QVPreferences& state) {
  kSharedToday.Set("shared");
  state.Keep(&QVPreferences::user_has_shared, true);
}

int QVShares::Last_Tier() { return kTier.Get(); }
void QVShares::Note_Tier(int tier) {
  kTier.Set(tier);
  kTier.Save();
}

bool QVShares::Offered_On_Pass_Today() { return kPassDay.Get() == Today(); }
int QVShares::Pass_Offers() { return kPassOffers.Get(); }
void QVShares::Note_Pass_Offer() {
  kPassDay.Set(Today());
  kPassOffers.Raise();
  kPassOffers.Save();
}

bool QVShares::Tenure_Forced() { return QVTesters::Forced("force_tenure_share"); }

TenureShare::Decision QVShares::Tenure_Ask(State state) {
  const auto* core = QVPolicyBridge::CoreFor<Policy::SharingCore>(state);
  const auto streaks = TenureShare::ParseAsked(kStreaksAsked.Get()), years = TenureShare::ParseAsked(kYearsAsked.Get());
  return TenureShare::Decide(
      core,
      {.InMomentsArm = TenureShare::InMomentsArm(core, QVInstall::Id()),
       .Forced = Tenure_Forced(),
       .Streak = state->play_streak,
       .StreakAsked = streaks,
       .YearsAsked = years,
       .InstallDay = Day(QVInstall::Date()),
       .LastAsk = Stored_Day(kTenureDay.key(), Local_Day()) ? Day(kTenureDay.Get()) : std::nullopt,
       .AskedToday = QVJourneyFunnel::Share_Asked_Today()},
      Days_Ago(0));
}

void QVShares::Note_Tenure_Ask(const TenureShare::Decision& ask) {
  const StoredText& asked = ask.Surface == ShareAsk::Anniversary ? kYearsAsked : kStreaksAsked;
  asked.Set(TenureShare::WithAsked(asked.Get(), ask.Count));
  kTenureDay.Set(Today());
  kTenureDay.Save();
}

}  // namespace QV
