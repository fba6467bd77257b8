/*
 * Decides which arm of an experiment an install belongs to and whether that arm has an effect now.
 * A draw hashes the install and experiment ids into a bucket and compares it with the configured
 * share, so it needs no random state and gives the same answer for the same input. Drawing and
 * acting are separate: ArmToAssign and ArmOnFirstUse return an arm for the caller to store, while
 * TreatmentOn and SimpleModeActive judge a stored arm against the current policy. A tester's
 * override can stand in for the stored core arm, and the remaining helpers build storage keys and
 * JSON.
 */
#include "policy/rules/experiments.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "base/numbers.h"
#include "policy/rules/core_policy.h"
#include "policy/rules/seeded.h"

namespace QV::Policy {
namespace {

using Window = Experiments::FirstUseWindow;

// Rounding up keeps a small share alive: 0.2 becomes 1, where a plain cast would give 0 and stop
// the draw.
int RoundedUp(float percent) { return static_cast<int>(std::ceil(percent)); }
int Percent(int percent) { return std::clamp(percent, 0, 100); }

// One row for each experiment. The flag is a pointer to a member, so TreatmentOn can read it from
// whichever policy it is given; the percent is a function because some rows return 0 while their
// flag is off.
struct Experiment {
  std::string_view id;
  std::string_view treatment;
  Window window;
  bool CorePolicy::*enabled;  // none: always
  int (*percent)(const CorePolicy&);
};

constexpr std::string_view kCore = "core717", kMidnight = "midnight717", kTrackingPrompt = "attlaunch717";

// The midnight row doesn't look at midnight_active for its share, so an arm can be drawn while the
// flag is off; TreatmentOn then holds the treatment back until it is on.
const Experiment kExperiments[] = {
    {kCore, "holdout", Window::None, nullptr, [](const CorePolicy& c) { return c.holdout_percent; }},
    {"adgate717", "peak", Window::InstallDay, nullptr, [](const CorePolicy& c) { return c.adgate_percent; }},
    {"autorestart717", "l30", Window::InstallDay, nullptr, [](const CorePolicy& c) { return c.autorestart_percent; }},
    {kTrackingPrompt, "launch", Window::FirstLaunch, nullptr, [](const CorePolicy& c) { return c.attlaunch_percent; }},
    {kMidnight, "thunder", Window::FirstLaunch, &CorePolicy::midnight_active,
     [](const CorePolicy& c) { return RoundedUp(c.midnight_percent); }},
    {"sticky717", "sticky", Window::EarlyLife, &CorePolicy::sticky_enabled,
     [](const CorePolicy& c) { return c.sticky_enabled ? RoundedUp(c.sticky_percent) : 0; }},
    {"jump717", "jump", Window::InstallDay, &CorePolicy::jump_ahead_enabled,
     [](const CorePolicy& c) { return c.jump_ahead_enabled ? RoundedUp(c.jump_ahead_percent) : 0; }},
    {"pushcopy717", "punchy", Window::InstallDay, &CorePolicy::push_punchy_enabled,
     [](const CorePolicy& c) { return c.push_punchy_enabled ? Percent(c.push_punchy_percent) : 0; }},
    {"phoenix717", "phoenix", Window::InstallDay, &CorePolicy::phoenix_enabled,
     [](const CorePolicy& c) { return c.phoenix_enabled ? Percent(c.phoenix_percent) : 0; }},
};

const Experiment* Find(std::string_view id) {
  const auto found = std::ranges::find(kExperiments, id, &Experiment::id);
  return found == std::end(kExperiments) ? nullptr : found;
}

// The experiment id is part of the hashed text, so an install gets a separate bucket for each
// experiment. A change to this format would move installs that have not been drawn yet to other
// buckets.
std::uint32_t Hash(std::string_view install_id, std::string_view exp_id) {
  return Fnv1a(std::string(install_id) + ":" + std::string(exp_id));
}

}  // namespace

std::uint32_t Experiments::Fnv1a32(std::string_view text) { return Fnv1a(text); }
int Experiments::Bucket(std::string_view install, std::string_view exp) { return Hash(install, exp) % 100; }
int Experiments::BucketPermille(std::string_view install, std::string_view exp) { return Hash(install, exp) % 1000; }
// Buckets start at 0, so the strict comparison gives exact shares: 0 percent takes nobody, 30
// takes buckets 0 to 29, and 100 takes all.
bool Experiments::InTreatment(int bucket, int percent) { return bucket < Percent(percent); }

int Experiments::MidnightPermille(const CorePolicy* core) {
  const float percent = OrShipped(core).midnight_percent;
  return percent > 0 ? RoundHalfAway(std::min(percent, 100.0f) * 10.0f) : 0;
}

std::string_view Experiments::TreatmentArm(std::string_view exp_id) {
  const Experiment* experiment = Find(exp_id);
  return experiment ? experiment->treatment : "";
}

std::string_view Experiments::OtherArm(std::string_view exp_id) { return exp_id == kCore ? "simple" : "control"; }

int Experiments::PercentFor(std::string_view exp_id, const CorePolicy* core) {
  const Experiment* experiment = Find(exp_id);
  return experiment ? experiment->percent(OrShipped(core)) : 0;
}

bool Experiments::NewInstallsOnly(std::string_view exp_id) { return exp_id != kCore; }
bool Experiments::IosOnly(std::string_view exp_id) { return exp_id == kTrackingPrompt; }

Window Experiments::WindowFor(std::string_view exp_id) {
  const Experiment* experiment = Find(exp_id);
  return experiment ? experiment->window : Window::None;
}

// An empty install day is refused first, or it would match an empty today.
bool Experiments::OnInstallDay(std::string_view new_install_day, std::string_view today) {
  return !new_install_day.empty() && new_install_day == today;
}

// An empty result means there is nothing to store: an arm exists, the id is missing, or the
// experiment isn't the core one. The treatment here is "holdout", so buckets below the percent are
// held out and the rest get "simple". The two unnamed flags have no influence.
std::string Experiments::ArmToAssign(std::string_view exp_id, std::string_view install_id, std::string_view stored_arm,
                                     bool, bool, const CorePolicy* core) {
  if (!stored_arm.empty() || install_id.empty() || exp_id != kCore) return "";
  const bool treated = InTreatment(Bucket(install_id, exp_id), PercentFor(exp_id, core));
  return std::string(treated ? TreatmentArm(exp_id) : OtherArm(exp_id));
}

// A stored arm is never drawn again, so a later change of the percent doesn't move an install that
// has one. Existing installs and, for the iOS experiment, other platforms get no arm.
std::string Experiments::ArmOnFirstUse(std::string_view exp_id, const Install& install, const CorePolicy* core) {
  if (!install.StoredArm.empty() || install.Id.empty() || !install.New || (IosOnly(exp_id) && !install.Ios)) return "";
  // An unknown id and "core717" both have the window None, which no test below opens.
  const Window window = WindowFor(exp_id);
  const bool open = window == Window::EarlyLife || (window == Window::InstallDay && install.InstallDay) ||
                    (window == Window::FirstLaunch && install.FirstLaunch);
  if (!open || !OrShipped(core).enabled) return "";

  const bool midnight = exp_id == kMidnight;  // drawn to a tenth of a percent
  const int share = midnight ? MidnightPermille(core) : PercentFor(exp_id, core);
  // With no share the install stays unassigned instead of joining the control arm, so it can still
  // be drawn later if its window is open then.
  if (share < 1) return "";
  // Bucket and share must use the same scale: 0 to 999 for midnight, 0 to 99 for the others.
  const int bucket = midnight ? BucketPermille(install.Id, exp_id) : Bucket(install.Id, exp_id);
  return std::string(bucket < share ? TreatmentArm(exp_id) : OtherArm(exp_id));
}

// The core experiment is refused because its treatment is the holdout, which SimpleModeActive
// handles. A stored arm alone isn't enough: the policy and the experiment's own flag, where it has
// one, must be on at this moment.
bool Experiments::TreatmentOn(std::string_view exp_id, std::string_view arm, const CorePolicy* core_or_none,
                              bool core_switched_off) {
  const Experiment* experiment = Find(exp_id);
  if (core_switched_off || !experiment || exp_id == kCore || arm != experiment->treatment) return false;
  const CorePolicy& core = OrShipped(core_or_none);
  return core.enabled && (!experiment->enabled || core.*experiment->enabled);
}

// Only "holdout" keeps an install out, so one with no arm yet gets simple mode too.
bool Experiments::SimpleModeActive(const CorePolicy* core_or_none, std::string_view core_arm, bool core_switched_off) {
  const CorePolicy& core = OrShipped(core_or_none);
  return !core_switched_off && core.enabled && core.simple_mode && core_arm != "holdout";
}

// Without a kill switch the core counts as switched on.
bool Experiments::CoreSwitchedOff(const KillSwitch* kill_switch) { return kill_switch && !kill_switch->policies.core; }

std::string Experiments::ArmKey(std::string_view exp_id) { return UserProperty(exp_id) + "_arm"; }
std::string Experiments::DayKey(std::string_view exp_id) { return UserProperty(exp_id) + "_day"; }
std::string Experiments::UserProperty(std::string_view exp_id) { return "exp_" + std::string(exp_id); }

// Pairs ids with values by position and stops at the end of the shorter list. A pair with an empty
// half is left out.
std::string Experiments::MapJson(std::span<const std::string> ids, std::span<const std::string> values) {
  std::string json = "{";
  for (std::size_t i = 0; i < std::min(ids.size(), values.size()); ++i) {
    if (ids[i].empty() || values[i].empty()) continue;
    // The length of the text decides on the comma, not the index, because the first pairs may have
    // been skipped.
    if (json.size() > 1) json += ",";
    AppendJsonString(json, ids[i]);
    json += ":";
    AppendJsonString(json, values[i]);
  }
  return json + "}";
}

void Experiments::AppendJsonString(std::string& json, std::string_view text) {
  // The two texts match by position: a tab at 0 is written with the letter t, a newline at 1 with
  // n. A new entry needs its partner at the same place.
  constexpr std::string_view escaped = "\t\n\r\"\\", letters = "tnr\"\\";
  json += '"';
  for (const char c : text) {
    if (const auto at = escaped.find(c); at != escaped.npos) {
      json += '\\';
      json += letters[at];
    } else if (static_cast<unsigned char>(c) < 32) {
      char code[8];
      std::snprintf(code, sizeof code, "\\u%04x", c);
      json += code;
    } else {
      // Bytes from 128 up arrive here through the unsigned cast and are copied as they are, which
      // keeps UTF-8 text whole.
      json += c;
    }
  }
  json += '"';
}

bool AdminPanel::EnabledFor(bool is_editor, bool is_development_build) {
  return is_editor || is_development_build || ManualOn;
}

// Both conditions are needed: the panel's own setting and a build that may show it.
bool ExperienceOverride::Allowed(bool admin_panel_enabled, bool is_editor, bool is_development_build) {
  return admin_panel_enabled && AdminPanel::EnabledFor(is_editor, is_development_build);
}

// An unknown text becomes "", the same as no override. The result can point into the caller's text
// and must not outlive it.
std::string_view ExperienceOverride::Normalise(std::string_view value) {
  return value == "simple" || value == "holdout" ? value : "";
}

// An override that is empty, unknown or not allowed falls back to the stored arm, which may itself
// be empty.
std::string ExperienceOverride::EffectiveCoreArm(std::string_view stored_arm, std::string_view override_value,
                                                 bool allowed) {
  const std::string_view chosen = allowed ? Normalise(override_value) : "";
  return std::string(chosen.empty() ? stored_arm : chosen);
}

std::string_view ExperienceOverride::Label(std::string_view value) {
  return value == "simple" ? "SIMPLE" : value == "holdout" ? "HOLDOUT" : "ASSIGNED";
}

}  // namespace QV::Policy
