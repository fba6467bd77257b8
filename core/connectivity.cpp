/*
 * Logs the calls made to it and, when asked, compares the device's network with the state seen
 * last.
 */
#include "core/connectivity.h"

#include "core/preferences.h"
#include "engine/device.h"

namespace QV {

void QVConnectivity::OnStart() { qvP->Debug("QVConnectivity - Start()"); }

void QVConnectivity::OnDestroy() {
  if (qvP) qvP->Debug("QVConnectivity - OnDestroy()");
}

void QVConnectivity::Call_CheckReachability() { qvP->Debug("QVConnectivity - Call_CheckReachabilityOnInterval()"); }

void QVConnectivity::CheckReachabilityOnInterval() {
  qvP->Debug("QVConnectivity - CheckReachabilityOnInterval()");
  CancelTimer("CheckReachabilityOnInterval");
}

void QVConnectivity::MonitorReachabilityStateChange() {
  qvP->Debug("QVConnectivity - MonitorReachabilityStateChange()");
  // The stored state begins as CarrierNetwork, which is never the result here, so the first call
  // always finds a change.
  const Reachability now = engine::Device::Get().network ? LocalNetwork : NotReachable;
  const bool checked_before = std::exchange(first_check, true);
  if (now == last_reachability_state) return;
  constexpr const char* kNames[] = {"not reachable", "carrier data network", "local area network"};
  qvP->Debug(std::string("QVConnectivity - ") + kNames[now]);
  INTERNET_CONNECTION_TYPE = last_reachability_state = now;
  // The first call goes on only without a network; later ones do so at each change. Despite its
  // name, first_check is true once a call has been made.
  if (checked_before || now == NotReachable) CheckReachabilityOnInterval();
}

bool QVConnectivity::IsConnected() {
  qvP->Debug("QVConnectivity - IsConnected()");
  return INTERNET_CONNECTED;
}

}  // namespace QV
