/*
 * Asks the store for the install referrer, at most once per install, and turns the answer into a
 * source name and perhaps a challenge level. Read_Once starts the request, Apply handles the
 * answer on the app's queue, and the source waits in pending_source until Persist_Pending writes
 * it to the store.
 */
#include "remote/install_referrer_reader.h"

#include <string>

#include "core/launch.h"
#include "core/preferences.h"
#include "core/stored.h"
#include "engine/app.h"
#include "engine/guard.h"
#include "platform/install_referrer.h"
#include "platform/services.h"
#include "progress/rules/challenge_links.h"
#include "remote/firebase_manager.h"
#include "telemetry/rules/install_referrer.h"

namespace QV {
namespace {

using Policy::InstallReferrer;

constexpr Stored<std::string> kAsked{"install_referrer_read"}, kSource{"install_referrer_source"};
PerLaunch<std::string> pending_source;

void Apply(const Ref<QVPreferences>& state, const std::string& referrer) {
  const std::string_view source = InstallReferrer::ClassifySource(referrer);
  pending_source = std::string(source);
  if (!state) return;
  if (state->qv_firebase_manager)
    state->qv_firebase_manager->LogFirebaseAnalyticsEventParam("install_referrer", "source", source);
  const int level = InstallReferrer::ChallengeLevelFrom(referrer);
  // Levels below 1 count as no challenge, and a level is kept as pending only when its route is
  // "replay".
  if (level >= 1 && Policy::ChallengeLink::RouteFor(level, state->current_level, state->last_level) == "replay")
    state->pending_challenge_level = level;
}

}  // namespace

void QVInstallReferrerReader::Read_Once(State state) {
  if (!state || kAsked.Has()) return;
  engine::Guard("QVInstallReferrerReader.Read_Once", [&] {
    kAsked.Set("yes");  // first: an attempt that fails is never repeated
    ZSecurePrefs::Save();
    platform::Services::Get().install_referrer->Read([state = state](int code, const std::string& referrer) {
      // A code other than 0 becomes an empty referrer, so Apply still classifies it and sends the
      // event.
      engine::App::Post([state, known = code == 0 ? referrer : ""] {  // it may answer from any thread
        engine::Guard("QVInstallReferrerReader.onInstallReferrerSetupFinished", [&] { Apply(state, known); });
      });
    });
  });
}

void QVInstallReferrerReader::Persist_Pending() {
  if (pending_source->empty()) return;
  engine::Guard("QVInstallReferrerReader.Persist_Pending", [] {
    // A name that IsSource rejects is not stored, yet it is cleared below like the others.
    // Clearing comes last, so a failed save leaves the source pending for another call.
    if (InstallReferrer::IsSource(*pending_source)) kSource.Set(*pending_source);
    ZSecurePrefs::Save();
    pending_source->clear();
  });
}

std::string QVInstallReferrerReader::Source() { return kSource.Get(); }

}  // namespace QV
