#pragma once
#include <string>

#include "policy/rules/shipped.h"

namespace QV::Policy {

namespace Shipped {  // the long texts
extern const char* const normal_phrases;
extern const char* const edgy_phrases;
}  // namespace Shipped

// Whom the share button names.
struct SharePhrasesCore {
  bool share_phrases = true;
  int share_phrase_edgy_percent = 30;
  int share_phrase_holdout_percent = 20;
  std::string share_phrases_normal = Shipped::normal_phrases;
  std::string share_phrases_edgy = Shipped::edgy_phrases;
};

}  // namespace QV::Policy
