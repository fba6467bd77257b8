#pragma once
#include "core/component.h"

namespace QV {

// What the device's network is like. Asleep: nothing starts the periodic check, and no feature waits for a connection.
class QVConnectivity final : public QVComponent {
 public:
  enum Reachability { NotReachable, CarrierNetwork, LocalNetwork };

  bool INTERNET_CONNECTED = false;
  int INTERNET_CONNECTION_TYPE = NotReachable;

  void Call_CheckReachability();
  void CheckReachabilityOnInterval();
  void MonitorReachabilityStateChange();
  bool IsConnected();

 protected:
  void OnStart() override;
  void OnDestroy() override;

 private:
  Reachability last_reachability_state = CarrierNetwork;
  bool first_check = false;
};

}  // namespace QV
