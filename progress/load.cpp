#include <algorithm>
#include <optional>
#include <stdexcept>

#include "base/date_stamps.h"
#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/secure_prefs.h"
#include "core/today.h"
#include "engine/guard.h"
#include "engine/time.h"
#include "progress/stored_fields.h"

namespace QV {
namespace {

using enum LoadStep::Form;
using enum LoadStep::Pattern;

constexpr int kMostCounted = 1'000'000'000;  // no count reaches it, and none that starts there overflows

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

std::string_view Word(LoadStep::Form form, bool flag) {
  if (form == YesNo) return flag ? "yes" : "no";
  if (form == OnOff) return flag ? "on" : "off";
  return flag ? "1" : "0";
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
      state.*field = std::clamp(Policy::ParseInt(*text).value_or(0), -kMostCounted, kMostCounted);
    else if constexpr (std::is_same_v<T, std::string>)
      state.*field = *text;
    else
      state.*field = ZSecurePrefs::GetFloat(step.key, Policy::ParseFloat(step.initial).value_or(0));
  }
};

// Counters of a day have it in their key. The longest look back, over four weeks, is the week goal's.
bool No_Longer_Read(std::string_view key) {
  constexpr int kDaysRead = 28;
  constexpr std::size_t kStamp = std::string_view("_05_03_2024").size();
  const auto day =
      key.size() > kStamp ? Policy::ParseDate(key.substr(key.size() - kStamp), "_dd_MM_yyyy") : std::nullopt;
  if (day) return day->DayNumber() <= Local_Day() - kDaysRead;
  constexpr std::string_view kPhasing = "_ad_phasing";  // "d12_ad_phasing", of the day of life
  if (!key.starts_with("d") || !key.ends_with(kPhasing)) return false;
  const int now = FindPreferences()->Stored_Days_Since_Install();
  return Policy::ParseInt(key.substr(1, key.size() - 1 - kPhasing.size())).value_or(now) < now;
}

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
  engine::Guard("QVPreferences.Tidy", [] { ZSecurePrefs::Tidy(No_Longer_Read); });
  Run_Load(*this, Load_Steps(), {.first = !ZSecurePrefs::HasKey("install_date")});
  current_level = std::clamp(current_level, 1, kMostCounted);
  loaded = true;
  ZSecurePrefs::Save();
}

template <class T>
void QVPreferences::Keep(T QVPreferences::*field) const {
  const auto step = std::ranges::find(Load_Steps(), LoadStep::Field(field), &LoadStep::field);
  if (step == Load_Steps().end()) throw std::logic_error("a field without a stored key");
  const T& value = this->*field;
  if constexpr (std::is_same_v<T, bool>)
    ZSecurePrefs::SetString(step->key, Word(step->form, value));
  else if constexpr (std::is_same_v<T, int>)
    ZSecurePrefs::SetInt(step->key, value);
  else if constexpr (std::is_same_v<T, std::string>)
    ZSecurePrefs::SetString(step->key, value);
  else
    ZSecurePrefs::SetFloat(step->key, static_cast<float>(value));
  ZSecurePrefs::Save();
}
template void QVPreferences::Keep(int QVPreferences::*) const;
template void QVPreferences::Keep(bool QVPreferences::*) const;
template void QVPreferences::Keep(double QVPreferences::*) const;
template void QVPreferences::Keep(std::string QVPreferences::*) const;

}  // namespace QV
