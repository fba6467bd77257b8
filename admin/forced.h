#pragma once
#include "core/secure_prefs.h"

namespace QV {

// Stored switches that force a feature past its gates; only 1 is on.
inline bool Forced(const char* key) { return ZSecurePrefs::GetInt(key) == 1; }

inline void Store_Choice(const char* key, int value) {
  ZSecurePrefs::SetInt(key, value);
  ZSecurePrefs::Save();
}

// Answers whether it is on now.
inline bool Flip(const char* key) {
  Store_Choice(key, Forced(key) ? 0 : 1);
  return Forced(key);
}

}  // namespace QV
