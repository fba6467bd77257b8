#pragma once
#include <string>
#include <string_view>

#include "core/launch.h"

namespace QV {

// The player's values by key, both enciphered in the file. All are text; numbers are written as invariant decimals.
// Main thread only. Failures never reach the caller: a write that cannot be enciphered is dropped, and reported once.
struct ZSecurePrefs {
  static void Initialize(std::string_view password, std::string_view salt);
  static bool HasKey(std::string_view key);
  static std::string GetString(std::string_view key, std::string_view fallback = "");
  static int GetInt(std::string_view key, int fallback = 0);  // missing or no number: the fallback
  static float GetFloat(std::string_view key, float fallback = 0);
  static void SetString(std::string_view key, std::string_view value);
  static void SetInt(std::string_view key, int value);
  static void SetFloat(std::string_view key, float value);
  static void DeleteKey(std::string_view key);
  static void DeleteAll();
  // Once, before anything else is read: drops stale keys, and mends single values that can't be read.
  static void Tidy(bool (*stale)(std::string_view key));
  static void Save();      // written once a frame, however many ask
  static void Save_Now();  // where no further frame may come
  // Refuses writes to this key for the rest of the launch: its value could not be loaded, and must not be lost.
  static void Protect(std::string_view key);

  static inline PerLaunch<bool> Resetting;  // the next launch is to find what is stored now: nothing is written
};

}  // namespace QV
