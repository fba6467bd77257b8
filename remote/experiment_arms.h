#pragma once
#include <string>
#include <string_view>

#include "core/launch.h"
#include "engine/ref.h"

namespace QV {

class QVPreferences;

// This install's arms of the experiments. An arm is drawn once, stored with its day, and never changes.
struct QVExperiments {
  using State = const engine::Ref<QVPreferences>&;

  static inline PerLaunch<bool> First_Launch_Process;  // this launch made the install

  static void Assign_Once(bool fresh_install);        // by the record kept from an earlier launch
  static void Assign_With_First_Record(State state);  // of a new install, unless its climb has begun
  static std::string Arm(std::string_view exp_id);    // "": none yet
  static std::string Arm_On_First_Use(State state, std::string_view exp_id);
  static std::string New_Install_Day();  // "dd_MM_yyyy"; "" for older installs
  static std::string Day(std::string_view exp_id);

  // Draws and stores the arm when first asked: ask it last, after every other condition.
  static bool Treatment_On(State state, std::string_view exp_id);
  static bool Simple_Mode(State state);
  static std::string Experience_Arm();  // of "core717", as a tester may have overridden it

  static bool Override_Allowed();
  static std::string Override();
  static bool Set_Override(std::string_view value);  // "simple", "holdout" or "" to clear

  static void Publish_User_Properties(State state);
  static std::string Experiments_Json();      // {"core717":"simple"}
  static std::string Experiment_Days_Json();  // {"core717":"2026-03-05"}
};

}  // namespace QV
