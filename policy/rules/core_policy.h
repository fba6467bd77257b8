/*
 * Joins the chapters of settings into one policy by inheritance, so a CorePolicy can be passed
 * wherever a reference to one chapter is wanted. The chapters share one scope: a field name used
 * in two of them would be ambiguous in Fields and Repair.
 */
#pragma once
#include "policy/rules/core/experiments.h"
#include "policy/rules/core/house_ads.h"
#include "policy/rules/core/house_apps.h"
#include "policy/rules/core/jump_ahead.h"
#include "policy/rules/core/launch.h"
#include "policy/rules/core/mechanics.h"
#include "policy/rules/core/mediation.h"
#include "policy/rules/core/midnight.h"
#include "policy/rules/core/phoenix.h"
#include "policy/rules/core/play.h"
#include "policy/rules/core/reminders.h"
#include "policy/rules/core/rounds.h"
#include "policy/rules/core/share_phrases.h"
#include "policy/rules/core/sticky.h"
#include "policy/rules/policy_base.h"

namespace QV::Policy {

// One record of remote configuration in chapters: who reads one of them includes and asks for that alone.
struct CorePolicy : PolicyBase,
                    ExperimentsCore,
                    MidnightCore,
                    PhoenixCore,
                    LaunchCore,
                    PlayCore,
                    MechanicsCore,
                    RoundsCore,
                    JumpAheadCore,
                    StickyCore,
                    RemindersCore,
                    SharePhrasesCore,
                    HouseAdsCore,
                    HouseAppsCore,
                    MediationCore {
  // Repair hands this key to the clamp and spells the same word out in its notes, so a new key
  // must be changed there too.
  static constexpr std::string_view PolicyKey = "core_v1";
  // Ten years of played days, the common ceiling of the reveal days.
  static constexpr int RevealDayMax = 3650;

  std::string_view Key() const override { return PolicyKey; }
  // Lists the settings with their bounds; Repair covers the rules that bounds can't express.
  void Fields(FieldVisitor& visitor) override;

 protected:
  void Repair(PolicyValidation& validation) override;
};

}  // namespace QV::Policy
