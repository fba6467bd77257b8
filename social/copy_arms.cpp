#include "social/copy_arms.h"

#include "core/install.h"
#include "core/preferences.h"
#include "engine/guard.h"
#include "policy/rules/retention_policies.h"
#include "remote/firebase_manager.h"
#include "remote/policy_bridge.h"
#include "social/rules/copy_rotation.h"

namespace QV {

using Policy::CopyRotation;

bool QVCopyArms::Enabled(State state) {
  const Policy::SharePolicy* share = QVPolicyBridge::ShareFor(state);
  return !share || share->copy_rotation_enabled;
}

int QVCopyArms::Arm(State state, std::string_view surface, int arms) {
  return engine::Guard("QVCopyArms.Arm", 0,
                       [&] { return CopyRotation::Arm(QVInstall::Id(), surface, arms, Enabled(state)); });
}

int QVCopyArms::Rate(State state) { return Arm(state, "rate_copy717", CopyRotation::RateArms(true)); }
int QVCopyArms::Share_Card(State state) { return Arm(state, "share_card717", CopyRotation::SharePrimary.size()); }
int QVCopyArms::Share_Text(State state) { return Arm(state, "share_text717", CopyRotation::ShareCloser.size()); }

void QVCopyArms::Publish(State state) {
  engine::Guard("QVCopyArms.Publish", [&] {
    if (!state || !state->qv_firebase_manager) return;
    state->qv_firebase_manager->Set_User_Property(
        "copy_arms", CopyRotation::PropertyValue(Rate(state), Share_Card(state), Share_Text(state)));
  });
}

}  // namespace QV
