#pragma once
#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "base/dates.h"
#include "policy/rules/kill_switch.h"

namespace QV::Policy {

struct CorePolicy;

// A/B experiments on single installs. An empty arm is "not assigned".
struct Experiments {
  static constexpr std::array<std::string_view, 9> All = {"core717",      "adgate717",   "autorestart717",
                                                          "attlaunch717", "midnight717", "sticky717",
                                                          "jump717",      "pushcopy717", "phoenix717"};
  // How long an install stays open for its first draw.
  enum class FirstUseWindow { None, FirstLaunch, InstallDay, EarlyLife };

  static std::uint32_t Fnv1a32(std::string_view text);                              // asleep
  static int Bucket(std::string_view install_id, std::string_view exp_id);          // 0 … 99
  static int BucketPermille(std::string_view install_id, std::string_view exp_id);  // 0 … 999
  static bool InTreatment(int bucket, int percent);
  static int MidnightPermille(const CorePolicy* core);

  static std::string_view TreatmentArm(std::string_view exp_id);  // empty for an unknown experiment
  static std::string_view OtherArm(std::string_view exp_id);
  static int PercentFor(std::string_view exp_id, const CorePolicy* core);  // 0 while the experiment is switched off
  static bool NewInstallsOnly(std::string_view exp_id);                    // asleep
  static bool IosOnly(std::string_view exp_id);
  static FirstUseWindow WindowFor(std::string_view exp_id);
  static bool OnInstallDay(std::string_view new_install_day, std::string_view today);

  // The arm of "core717", drawn at start-up for every install.
  static std::string ArmToAssign(std::string_view exp_id, std::string_view install_id, std::string_view stored_arm,
                                 bool fresh_install, bool is_ios, const CorePolicy* core);
  // The arm of any other experiment, drawn when it is first asked for.
  struct Install {
    std::string_view Id = {}, StoredArm = {};
    bool New = false, InstallDay = false, FirstLaunch = false, Ios = false;
  };
  static std::string ArmOnFirstUse(std::string_view exp_id, const Install& install, const CorePolicy* core);

  static bool TreatmentOn(std::string_view exp_id, std::string_view arm, const CorePolicy* core,
                          bool core_switched_off);
  static bool SimpleModeActive(const CorePolicy* core, std::string_view core_arm, bool core_switched_off);
  static bool CoreSwitchedOff(const KillSwitch* kill_switch);

  static std::string ArmKey(std::string_view exp_id);
  static std::string DayKey(std::string_view exp_id);
  static std::string UserProperty(std::string_view exp_id);

  static std::string MapJson(std::span<const std::string> ids, std::span<const std::string> values);
  static void AppendJsonString(std::string& json, std::string_view text);
};

struct AdminPanel {
  static constexpr bool ManualOn = false;  // set for a tester build that is no development build
  static bool EnabledFor(bool is_editor, bool is_development_build);
};

// A tester's choice of the "core717" arm: "simple", "holdout" or "" for the assigned one.
struct ExperienceOverride {
  static constexpr std::array<std::string_view, 3> Choices = {"", "simple", "holdout"};
  static bool Allowed(bool admin_panel_enabled, bool is_editor, bool is_development_build);
  static std::string_view Normalise(std::string_view value);
  static std::string EffectiveCoreArm(std::string_view stored_arm, std::string_view override_value, bool allowed);
  static std::string_view Label(std::string_view value);
};

}  // namespace QV::Policy
