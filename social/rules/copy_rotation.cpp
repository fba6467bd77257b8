#include "social/rules/copy_rotation.h"

#include "base/numbers.h"
#include "policy/rules/experiments.h"

namespace QV::Policy {

int CopyRotation::Arm(std::string_view install_id, std::string_view surface, int arms, bool enabled) {
  return arms < 2 || !enabled || install_id.empty() ? 0 : Experiments::Bucket(install_id, surface) % arms;
}

std::string CopyRotation::WithShareCloser(std::string_view text, int arm) {
  if (arm < 1 || arm >= static_cast<int>(ShareCloser.size()) || !text.ends_with(ShareCloser[0]))
    return std::string(text);
  text.remove_suffix(ShareCloser[0].size());
  return std::string(text).append(ShareCloser[static_cast<std::size_t>(arm)]);
}

std::string CopyRotation::PropertyValue(int rate_arm, int share_card_arm, int share_text_arm) {
  return "r" + Text(rate_arm) + "s" + Text(share_card_arm) + "t" + Text(share_text_arm);
}

}  // namespace QV::Policy
