#pragma once
#include <string>
#include <string_view>

#include "engine/ref.h"

namespace QV {

class QVPreferences;

// What everybody calls of the profile sync. It ships switched off; the install id works either way.
struct QVSupabaseSync {
  using State = const engine::Ref<QVPreferences>&;

  static inline bool Enabled = false;
  static inline std::string ProjectUrl, AnonKey;  // of the deployment
  static constexpr std::string_view InstallIdKey = "sb_install_id";

  static bool Configured() { return Enabled && !ProjectUrl.empty() && !AnonKey.empty(); }
  static bool Sink_Configured() { return Configured(); }
  static void Ensure(State state);  // makes the sync's object when it is configured

  static std::string Install_Id();  // kept for the life of the install; empty when it cannot be stored
  static int Day_Of_Life(State state);
  static void Record(State state, std::string_view event, int value = 0);
  static bool Record_Durable(State state, std::string_view event, int value = 0);  // was it queued and saved?
};

}  // namespace QV
