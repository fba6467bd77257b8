#pragma once
#include "core/secure_prefs.h"
#include "core/testers.h"

namespace QV {

// What QVTesters reads in the rooms whose gates it forces.
inline void Store_Choice(const char* key, int value) {
  ZSecurePrefs::SetInt(key, value);
  ZSecurePrefs::Save();
}

// Answers whether it is on now.
inline bool Flip(const char* key) {
  Store_Choice(key, QVTesters::Forced(key) ? 0 : 1);
  return QVTesters::Forced(key);
}

}  // namespace QV
