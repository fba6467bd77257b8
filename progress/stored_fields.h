#pragma once
#include <span>
#include <string_view>
#include <variant>

#include "core/component.h"

namespace QV {

// One step of the load: a stored key and the field it fills, or a step of its own that does more than that.
struct LoadStep {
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
  struct Launch {
    bool first;  // of the install
  };
  using Field = std::variant<int P::*, bool P::*, float P::*, double P::*, std::string P::*, void (*)(P&, Launch)>;

  std::string_view key;
  Field field;
  std::string_view initial = "";  // the default, as it is stored
  Form form = Form::Plain;
  Pattern pattern = Pattern::Kept;
};

std::span<const LoadStep> Load_Steps();

// Each step is guarded by itself. The key of one that failed is not written again in this launch.
void Run_Load(QVPreferences& state, std::span<const LoadStep> steps, LoadStep::Launch launch);

}  // namespace QV
