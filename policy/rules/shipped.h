#pragma once

namespace QV::Policy {

// The record, or the shipped one when there is none. Built once: rules ask every frame.
template <class Record>
const Record& OrShipped(const Record* record) {
  static const Record shipped;
  return record ? *record : shipped;
}

}  // namespace QV::Policy
