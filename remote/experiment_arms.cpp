/*
 * Gives this install its arm in each experiment, stores the arm with the day it was drawn, and
 * answers the rest of the game from a cache. Assign_Once has to run first, since it sets
 * First_Launch_Process, which Assign_With_First_Record and Arm_On_First_Use go by. An arm once
 * stored is not drawn again. Treatment_On and Simple_Mode weigh the arm against the core policy
 * and the kill switch, and in builds that allow it a tester's override is laid over the core arm.
 */
#include "remote/experiment_arms.h"

#include <array>
#include <map>
#include <mutex>
#include <optional>

#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/install.h"
#include "core/launch.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/stored.h"
#include "core/testers.h"
#include "core/today.h"
#include "engine/device.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "policy/rules/core_policy.h"
#include "policy/rules/experiments.h"
#include "policy/rules/kill_switch.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"

namespace QV {

using namespace Policy;
using engine::Guard;

namespace {

constexpr std::string_view kCore = "core717", kMidnight = "midnight717";
constexpr Stored<std::string> kNewInstallDay{"exp_new_install_day"}, kOverride{"admin_experience_override"};

// Arms are read by every part of the game, each frame: the store is asked once for each. "" is kept too.
class ArmCache {
 public:
  // Nothing means that the store was not asked yet, "" that it was and held no arm. The arm is
  // handed out as a copy, because the lock is let go on return and another thread may then change
  // the map.
  std::optional<std::string> Find(std::string_view exp_id) {
    const std::lock_guard hold(lock_);
    const auto arm = arms_->find(exp_id);
    return arm == arms_->end() ? std::nullopt : std::optional(arm->second);
  }
  void Put(std::string_view exp_id, std::string_view arm) {
    const std::lock_guard hold(lock_);
    arms_->insert_or_assign(std::string(exp_id), std::string(arm));
  }

 private:
  std::mutex lock_;
  // std::less<> lets find take a string_view, so a look-up builds no string.
  PerLaunch<std::map<std::string, std::string, std::less<>>> arms_;
};

ArmCache arm_cache;
// The inner optional tells a value not read yet from one read and found empty, so an empty one is
// not read again.
PerLaunch<std::optional<std::string>> new_install_day_cache, override_cache;

void StoreArm(std::string_view exp_id, const std::string& arm, const std::string& today) {
  Stored<std::string>(Experiments::ArmKey(exp_id)).Set(arm);
  Stored<std::string>(Experiments::DayKey(exp_id)).Set(today);
  // Arm may already have cached "" for this experiment; without this line it would go on answering
  // that for the rest of the launch. Saving is left to the callers.
  arm_cache.Put(exp_id, arm);
}

std::string Drawn(std::string_view exp_id, const std::string& arm, std::string_view when,
                  const std::string& install_id) {
  return std::string(exp_id) + "=" + arm + std::string(when) +
         " bucket=" + Text(Experiments::Bucket(install_id, exp_id));
}

// Asks for the key and not for its value, so an arm stored as "" counts as drawn.
bool Undrawn(std::string_view exp_id) { return !Stored<std::string>(Experiments::ArmKey(exp_id)).Has(); }

void StampNewInstall(const std::string& today) {
  // The first stamp stands: a later call must not move the install day.
  if (kNewInstallDay.Has()) return;
  kNewInstallDay.Set(today);
  *new_install_day_cache = today;
}

// The one experiment that every install takes part in.
void AssignCore(const std::string& install_id, bool fresh_install, const std::string& today, const CorePolicy& core) {
  const std::string arm =
      Experiments::ArmToAssign(kCore, install_id, "", fresh_install, engine::Device::Get().ios(), &core);
  // No arm means nothing is stored, so the experiment stays undrawn and a later call can try
  // again.
  if (arm.empty()) return;
  StoreArm(kCore, arm, today);
  QVTestLog::Line("EXPERIMENT", Drawn(kCore, arm, "", install_id) +
                                    " percent=" + Text(Experiments::PercentFor(kCore, &core)) +
                                    " fresh=" + Text(fresh_install) + " day=" + today);
}

// Drawn here because its window closes with the first launch.
void AssignMidnight(const std::string& install_id, const std::string& today, const CorePolicy& core) {
  const std::string arm = Experiments::ArmOnFirstUse(
      kMidnight,
      {.Id = install_id, .New = true, .InstallDay = true, .FirstLaunch = true, .Ios = engine::Device::Get().ios()},
      &core);
  if (arm.empty()) return;
  StoreArm(kMidnight, arm, today);
  QVTestLog::Line("EXPERIMENT", Drawn(kMidnight, arm, " at first launch", install_id) +
                                    " bucket_permille=" + Text(Experiments::BucketPermille(install_id, kMidnight)) +
                                    " percent=" + Text(core.midnight_percent) + " day=" + today);
}

std::string MapOfAll(std::string (*value)(std::string_view)) {
  std::vector<std::string> ids, values;
  // Ids and values are matched by position, so both lists must grow together.
  for (const std::string_view id : Experiments::All) {
    ids.emplace_back(id);
    values.push_back(value(id));
  }
  return Experiments::MapJson(ids, values);
}

}  // namespace

void QVExperiments::Assign_Once(bool fresh_install) {
  Guard("QVExperiments.Assign_Once", [&] {
    // Set before any drawing, and not only for this method: later draws in the same process read
    // it.
    First_Launch_Process = fresh_install;
    if (fresh_install) StampNewInstall(Today());
    // A core policy that still carries the default id is not drawn from. The core arm then stays
    // open until Assign_With_First_Record.
    if (Undrawn(kCore))
      if (const CorePolicy core = QVPolicyBridge::CoreForAssignment();  // the bridge has restored nothing yet
          core.policy_id != CorePolicy().policy_id)
        AssignCore(QVInstall::Id(), fresh_install, Today(), core);
    ZSecurePrefs::Save();
  });
}

void QVExperiments::Assign_With_First_Record(State state) {
  Guard("QVExperiments.Assign_With_First_Record", [&] {
    // A record past level 1 belongs to someone who has played already, and nothing is drawn for
    // them here.
    if (state->current_level > 1) return;
    const CorePolicy& core = OrShipped(QVPolicyBridge::CoreFor(state));
    // The second chance for the core arm, if Assign_Once left it undrawn. By now a missing policy
    // is no bar, as OrShipped gives one to draw from.
    if (Undrawn(kCore)) AssignCore(QVInstall::Id(), First_Launch_Process, Today(), core);
    if (First_Launch_Process && Undrawn(kMidnight)) AssignMidnight(QVInstall::Id(), Today(), core);
    ZSecurePrefs::Save();
  });
}

std::string QVExperiments::Arm(std::string_view exp_id) {
  if (exp_id.empty()) return "";
  return Guard("QVExperiments.Arm", std::string(), [&] {
    if (auto cached = arm_cache.Find(exp_id)) return *cached;
    const std::string stored = Stored<std::string>(Experiments::ArmKey(exp_id)).Get();
    // An empty answer is cached as well, so an experiment without an arm does not send each frame
    // back to the store.
    arm_cache.Put(exp_id, stored);
    return stored;
  });
}

// Returns the arm, drawing it now if that was not done yet. A caller that only wants to look,
// without taking part, must use Arm.
std::string QVExperiments::Arm_On_First_Use(State state, std::string_view exp_id) {
  return Guard("QVExperiments.Arm_On_First_Use", std::string(), [&]() -> std::string {
    if (std::string arm = Arm(exp_id); !arm.empty()) return arm;
    // The key is there but its arm is empty: that counts as settled, and no new draw is made.
    if (Stored<std::string>(Experiments::ArmKey(exp_id)).Has()) return "";
    const std::string install_id = QVInstall::Id(), today = Today(), installed = New_Install_Day();
    const CorePolicy* core = QVPolicyBridge::CoreFor(state);
    const std::string arm = Experiments::ArmOnFirstUse(exp_id,
                                                       {.Id = install_id,
                                                        .New = !installed.empty(),
                                                        .InstallDay = Experiments::OnInstallDay(installed, today),
                                                        .FirstLaunch = First_Launch_Process,
                                                        .Ios = engine::Device::Get().ios()},
                                                       core);
    // Not stored, so the next use asks the rules again.
    if (arm.empty()) return "";
    StoreArm(exp_id, arm, today);
    ZSecurePrefs::Save();
    QVTestLog::Line("EXPERIMENT", Drawn(exp_id, arm, " at first use", install_id) +
                                      " percent=" + Text(Experiments::PercentFor(exp_id, core)) +
                                      " policy_id=" + (core ? core->policy_id : "compiled") + " day=" + today);
    // Comes after StoreArm so that the new arm is among those published. It reads through Arm,
    // which draws nothing, so this cannot call itself in a circle.
    Publish_User_Properties(state);
    return arm;
  });
}

std::string QVExperiments::New_Install_Day() {
  return Guard("QVExperiments.New_Install_Day", std::string(), [] {
    auto& day = *new_install_day_cache;
    if (!day) day = kNewInstallDay.Get();
    return *day;
  });
}

std::string QVExperiments::Day(std::string_view exp_id) {
  // Read from the store at each call, unlike the arm, which is cached.
  return Guard("QVExperiments.Day", std::string(),
               [&] { return Stored<std::string>(Experiments::DayKey(exp_id)).Get(); });
}

bool QVExperiments::Treatment_On(State state, std::string_view exp_id) {
  return Guard("QVExperiments.Treatment_On", false, [&] {
    // Asking can draw the arm and store it, so the first question enters the player into the
    // experiment. The kill switch is passed along for the rule to weigh.
    return Experiments::TreatmentOn(exp_id, Arm_On_First_Use(state, exp_id), QVPolicyBridge::CoreFor(state),
                                    Experiments::CoreSwitchedOff(QVPolicyBridge::KillSwitchFor(state)));
  });
}

bool QVExperiments::Simple_Mode(State state) {
  // A failure answers true, so the game falls back to simple mode. The arm is read without drawing
  // one.
  return Guard("QVExperiments.Simple_Mode", true, [&] {
    return Experiments::SimpleModeActive(QVPolicyBridge::CoreFor(state), Experience_Arm(),
                                         Experiments::CoreSwitchedOff(QVPolicyBridge::KillSwitchFor(state)));
  });
}

std::string QVExperiments::Experience_Arm() {
  // The stored core arm stays as it is; the override only changes what is answered here.
  return ExperienceOverride::EffectiveCoreArm(Arm(kCore), Override(), Override_Allowed());
}

bool QVExperiments::Override_Allowed() { return QVTesters::Compiled_On; }

std::string QVExperiments::Override() {
  if (!Override_Allowed()) return "";
  return Guard("QVExperiments.Override", std::string(), [] {
    auto& chosen = *override_cache;
    // Normalised on reading too, so a stored value that is no longer known is not taken as it
    // stands.
    if (!chosen) chosen = ExperienceOverride::Normalise(kOverride.Get());
    return *chosen;
  });
}

bool QVExperiments::Set_Override(std::string_view value) {
  if (!Override_Allowed()) return false;
  // Dropped before the write, so that after a failure the next Override reads what the store
  // really holds.
  override_cache->reset();
  return Guard("QVExperiments.Set_Override", false, [&] {
    const std::string chosen(ExperienceOverride::Normalise(value));
    // An empty or unknown value clears the choice. Only a real choice touches QVTesters.
    if (chosen.empty()) {
      kOverride.Forget();
    } else {
      kOverride.Set(chosen);
      QVTesters::Touch();
    }
    ZSecurePrefs::Save();
    *override_cache = chosen;
    // Comes after the cache is set, because Experience_Arm reads the override through it and would
    // otherwise have to ask the store.
    QVTestLog::Line("EXPERIENCE", "override=" + std::string(ExperienceOverride::Label(chosen)) +
                                      " assigned=" + Arm(kCore) + " experience_arm=" + Experience_Arm());
    return true;
  });
}

void QVExperiments::Publish_User_Properties(State state) {
  if (!state || !state->qv_firebase_manager) return;
  Guard("QVExperiments.Publish_User_Properties", [&] {
    // An experiment without an arm sets no property, so it is not reported as an empty arm.
    for (const std::string_view id : Experiments::All)
      if (const std::string arm = Arm(id); !arm.empty())
        state->qv_firebase_manager->Set_User_Property(Experiments::UserProperty(id), arm);
  });
}

std::string QVExperiments::Experiments_Json() {
  // On failure the answer is still a valid, empty JSON object.
  return Guard("QVExperiments.Experiments_Json", std::string("{}"), [] { return MapOfAll(Arm); });
}

std::string QVExperiments::Experiment_Days_Json() {
  // The same map as for the arms, with each stored day first put into the form used for sending.
  return Guard("QVExperiments.Experiment_Days_Json", std::string("{}"),
               [] { return MapOfAll([](std::string_view id) { return DateStamps::InstallDateForWire(Day(id)); }); });
}

}  // namespace QV
