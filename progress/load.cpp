#include <algorithm>
#include <optional>

#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "engine/time.h"
#include "progress/stored_fields.h"

namespace QV {
namespace {

using enum LoadStep::Form;
using enum LoadStep::Pattern;

// What is stored, or the default; none when the field is to stay as it is.
std::optional<std::string> Stored_Text(const LoadStep& step) {
  if (ZSecurePrefs::HasKey(step.key)) return ZSecurePrefs::GetString(step.key);
  if (step.pattern == IfPresent) return std::nullopt;
  if (step.pattern == Kept) ZSecurePrefs::SetString(step.key, step.initial);
  return std::string(step.initial);
}

bool Flag(LoadStep::Form form, const std::string& text) {
  if (form == YesNo) return text == "yes";
  if (form == OnOff) return text == "on";
  const int number = Policy::ParseInt(text).value_or(0);
  return form == One ? number == 1 : number != 0;
}

struct Fill {
  QVPreferences& state;
  const LoadStep& step;
  LoadStep::Launch launch;

  void operator()(void (*run)(QVPreferences&, LoadStep::Launch)) const { run(state, launch); }
  template <class T>
  void operator()(T QVPreferences::*field) const {
    const auto text = Stored_Text(step);
    if (!text) return;
    if constexpr (std::is_same_v<T, bool>)
      state.*field = Flag(step.form, *text);
    else if constexpr (std::is_same_v<T, int>)
      state.*field = Policy::ParseInt(*text).value_or(0);
    else if constexpr (std::is_same_v<T, std::string>)
      state.*field = *text;
    else
      state.*field = ZSecurePrefs::GetFloat(step.key, Policy::ParseFloat(step.initial).value_or(0));
  }
};

}  // namespace

void Run_Load(QVPreferences& state, std::span<const LoadStep> steps, LoadStep::Launch launch) {
  for (const LoadStep& step : steps) {
    try {
      std::visit(Fill{state, step, launch}, step.field);
    } catch (const std::exception& e) {
      QVReliability::Report("QVPreferences.Set_Prefs", std::string(step.key) + ": " + e.what());
      ZSecurePrefs::Protect(step.key);
    }
  }
}

void QVPreferences::Set_Prefs() {
  Debug("QVPreferences - SetPrefs()");
  Run_Load(*this, Load_Steps(), {.first = !ZSecurePrefs::HasKey("install_date")});
  current_level = std::max(current_level, 1);
  loaded = true;
  ZSecurePrefs::Save();
}

void QVPreferences::Get_Levels_Passed_Today() {
  const std::string key = "levels_passed_" + Policy::DateStamps::Day(engine::Clock::Local());
  levels_passed_today = ZSecurePrefs::GetInt(key);
  if (!ZSecurePrefs::HasKey(key)) ZSecurePrefs::SetInt(key, 0);
}

}  // namespace QV
