#pragma once
#include <string>
#include <string_view>
#include <type_traits>

#include "base/numbers.h"
#include "core/secure_prefs.h"

namespace QV {

// One of the player's stored values. A topic lists its own above its record's operations, and nobody else names them:
//   constexpr Stored<int> kAsks{"push_asks"};
//   kAsks.Raise();
//   kAsks.Save();
template <class T>
class Stored {
  static constexpr bool kText = std::is_same_v<T, std::string>;
  using Missing = std::conditional_t<kText, std::string_view, T>;

 public:
  constexpr explicit Stored(std::string_view key, Missing missing = {}) : key_(key), missing_(missing) {}

  std::string_view key() const { return key_; }
  bool Has() const { return ZSecurePrefs::HasKey(key_); }
  T Get() const {
    if constexpr (kText) return ZSecurePrefs::GetString(key_, missing_);
    if constexpr (std::is_same_v<T, float>) return ZSecurePrefs::GetFloat(key_, missing_);
    if constexpr (std::is_same_v<T, int>) return ZSecurePrefs::GetInt(key_, missing_);
    if constexpr (std::is_same_v<T, bool>) return ZSecurePrefs::GetInt(key_, missing_) == 1;
  }
  void Set(Missing value) const {
    if constexpr (kText) ZSecurePrefs::SetString(key_, value);
    if constexpr (std::is_same_v<T, float>) ZSecurePrefs::SetFloat(key_, value);
    if constexpr (std::is_same_v<T, int> || std::is_same_v<T, bool>) ZSecurePrefs::SetInt(key_, value);
  }
  int Raise(int by = 1) const {
    Set(Policy::SaturatingAdd(Get(), by));
    return Get();
  }
  void Forget() const { ZSecurePrefs::DeleteKey(key_); }
  static void Save() { ZSecurePrefs::Save(); }  // what was set since the last time, of all topics

 private:
  std::string_view key_;
  Missing missing_;
};

// Values of one kind, told apart by a name between the two halves of their key: "supp_" + reason, "d" + day + "_level".
template <class T>
class StoredEach {
 public:
  constexpr explicit StoredEach(std::string_view before, std::string_view after = {})
      : before_(before), after_(after) {}

  std::string Key(std::string_view name) const { return std::string(before_).append(name).append(after_); }
  bool Has(std::string_view name) const { return ZSecurePrefs::HasKey(Key(name)); }
  T Get(std::string_view name, T missing = {}) const {
    const std::string key = Key(name);
    return Has(name) ? Stored<T>(key).Get() : missing;
  }
  void Set(std::string_view name, const T& value) const {
    const std::string key = Key(name);
    Stored<T>(key).Set(value);
  }
  int Raise(std::string_view name, int by = 1) const {
    const std::string key = Key(name);
    return Stored<T>(key).Raise(by);
  }
  void Forget(std::string_view name) const { ZSecurePrefs::DeleteKey(Key(name)); }

 private:
  std::string_view before_, after_;
};

}  // namespace QV
