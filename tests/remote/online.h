#pragma once
#include <gtest/gtest.h>

#include "platform/stand_ins.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"
#include "tests/phone.h"

namespace QV {

// The game on a phone whose services answer.
class OnlineTest : public testing::Test, protected Phone {
 protected:
  OnlineTest() { service.remote_config.services = "Available"; }

  void Launch(double seconds = 2) { Phone::Launch(seconds); }  // time enough for a fetch
  // What the next fetch finds.
  void Configure(std::map<std::string, std::string> values) { service.remote_config.remote = std::move(values); }

  static QVFirebaseManager& client() { return *state().qv_firebase_manager; }
  static const Policy::CorePolicy& core() { return *QVPolicyBridge::CoreFor(state()); }

  platform::StandIns service = platform::StandIns::Get();
};

}  // namespace QV
