#pragma once
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "core/component.h"

namespace QV {

// A field of the state object and the key it is stored under.
struct StoredField {
  using P = QVPreferences;
  enum class Form {
    Plain,    // numbers as decimals, texts as they are
    YesNo,    // "yes", else false
    OnOff,    // "on", else false
    NotZero,  // 0 is false
    One       // only 1 is true
  };
  enum class Pattern {
    Kept,       // missing: the default, which is then written
    IfPresent,  // missing: the field stays as it is
    Read        // missing: the default, and nothing is written
  };

  std::string_view key;
  std::variant<int P::*, bool P::*, float P::*, double P::*, std::string P::*> field;
  std::string_view initial = "";  // the default, as it is stored
  Form form = Form::Plain;
  Pattern pattern = Pattern::Kept;
};

std::span<const StoredField> Stored_Fields();
constexpr int kMostCounted = 1'000'000'000;  // no count reaches it, and none that starts there overflows

// One step of the load. The key of one that fails is not written again in this launch.
void Load_Step(std::string_view key, const std::function<void()>& read);

}  // namespace QV
