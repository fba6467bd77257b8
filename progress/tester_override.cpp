/*
 * Holds one tester's choice under the key given at construction, normalised on reading and on
 * writing, and kept for the launch in known_.
 */
#include "progress/tester_override.h"

#include "core/stored.h"
#include "core/testers.h"
#include "engine/guard.h"
#include "remote/experiment_arms.h"

namespace QV {

bool TesterOverride::Allowed() { return QVExperiments::Override_Allowed(); }

std::string TesterOverride::Value() {
  if (!Allowed()) return "";
  if (!*known_)
    known_ = engine::Guard(read_site_, std::string(),
                           [&] { return std::string(normalise_(Stored<std::string>(key_).Get())); });
  return **known_;
}

std::optional<bool> TesterOverride::Forced() {
  const std::string value = Value();
  // Where the normaliser knows other values, each of them but "on" comes out as false here.
  return value.empty() ? std::nullopt : std::optional(value == "on");
}

bool TesterOverride::Store(std::string_view value) {
  if (!Allowed()) return false;
  // Dropped first, so after a write that fails midway Value reads the store again.
  known_->reset();
  return engine::Guard(write_site_, [&] {
    value = normalise_(value);
    if (value.empty()) {
      Stored<std::string>(key_).Forget();
    } else {
      Stored<std::string>(key_).Set(value);
      QVTesters::Touch();
    }
    ZSecurePrefs::Save();
    known_ = std::string(value);
  });
}

}  // namespace QV
