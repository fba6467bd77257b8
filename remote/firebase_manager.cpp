/*
 * Brings the remote client up in stages. OnEnable first puts the last launch's plain values and
 * policy records back in force, then asks the platform whether its services are present. Only the
 * answer "Available" turns analytics on, registers the in-app defaults and starts the fetch. Steps
 * that touch the platform run inside ClientStep, so an exception there ends that step and not the
 * launch.
 */
#include "remote/firebase_manager.h"

#include "core/build_settings.h"
#include "core/install.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "platform/analytics.h"
#include "platform/crash_reports.h"
#include "platform/remote_config.h"
#include "platform/services.h"
#include "remote/client_step.h"
#include "remote/policy_bridge.h"

namespace QV {

// Catches what derives from std::exception and returns false for it; anything else thrown passes
// through. The debug line needs a state object, the report does not, so with a null state
// Tell::Both still reports.
bool ClientStep(const Ref<QVPreferences>& state, std::string_view name, Tell tell, const std::function<void()>& step) {
  try {
    step();
    return true;
  } catch (const std::exception& error) {
    if (tell != Tell::Reports && state)
      state->Debug("QVFirebaseManager - " + std::string(name) + " Exception: " + error.what());
    if (tell != Tell::DebugLog) QVReliability::Report("QVFirebaseManager." + std::string(name), error);
    return false;
  }
}

QVFirebaseManager::QVFirebaseManager()
    : policy_bridge(std::make_unique<QVPolicyBridge>()), discord_link(Build::kChatInvitation) {}

QVFirebaseManager::~QVFirebaseManager() = default;

void QVFirebaseManager::OnEnable() {
  Check_QVP();
  Restore_Plain_Values();
  policy_bridge->DebugLogging = qvP->DEBUG_MODE;
  policy_bridge->RestoreFromCache();
  Cache_Restored(*qvP);
  if (!qvP->firebase_ready) Setup();
}

void QVFirebaseManager::Setup() {
  qvP->Debug("QVFirebaseManager - Setup");
  ClientStep(qvP, "Check", Tell::DebugLog, [this] {
    platform::Services::Get().remote_config->CheckServices([self = Ref(this)](const std::string& status) {
      if (self) self->Services_Checked(status);
    });
  });
}

// Without services nothing starts in this launch: no events, no fetch, no push. The cached records rule.
void QVFirebaseManager::Services_Checked(const std::string& status) {
  if (std::exchange(services_checked_, true)) return;  // a service may answer twice
  if (status == "Available")
    InitializeFirebase();
  else
    qvP->Debug("QVFirebaseManager - Could not resolve all dependencies: " + status);
  ClientStep(qvP, "App Check", Tell::DebugLog, [this] {
    auto& reports = *platform::Services::Get().crash_reports;
    reports.LogAll(qvP->DEBUG_MODE);
    reports.UncaughtIsFatal(false);
  });
}

void QVFirebaseManager::InitializeFirebase() {
  qvP->Debug("QVFirebaseManager - InitializeFirebase");
  ClientStep(qvP, "Initialize", Tell::DebugLog, [this] {
    platform::Services::Get().analytics->Collect(true);
    // Set before the calls below, since Fetch_Remote_Data returns at once while it is false. It
    // stays set if a later line here throws, but the rest of the step, Started included, is then
    // skipped.
    qvP->firebase_ready = true;
    Clear_Legacy_User_Id();
    QVReliability::Log_To_Console(qvP->DEBUG_MODE);
    QVReliability::Flush();
    QVReliability::Set_Identity(QVInstall::Id(), QVInstall::Day_Of_Life(), qvP->user_session_count);
    Publish_Install_Properties();
    policy_bridge->SetRemoteDefaults();
    Fetch_Remote_Data();
    Started(*qvP);
  });
}

}  // namespace QV
