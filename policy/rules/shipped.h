#pragma once

namespace QV::Policy {

// The record, or the one static shipped record when there is none.
template <class Record>
const Record& OrShipped(const Record* record) {
  static const Record shipped;
  return record ? *record : shipped;
}

}  // namespace QV::Policy
