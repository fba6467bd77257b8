#pragma once
#include <string>

#include "engine/ref.h"

namespace QV {

class QVPreferences;

// The skips a player holds, each good for one level, and every way to come by one.
struct QVSkips {
  using State = const engine::Ref<QVPreferences>&;

  static void Give(State state);
  static bool Use(State state);       // false: none is held
  static int Used();                  // ever
  static bool Can_Help(State state);  // one is held, and the own level has been failed

  // --- given on a level that stops the player, once there
  static bool Give_For_Return(State state,
                              int trigger_fails);  // at the first arrival of a day; 0 fails: as the record says
  static bool Given_For_Return(int level);
  static void Give_At_Midnight(State state);

  // --- earned with rewarded ads
  static int Rewarded_Ads_Required(State state);  // for one skip, 1 … 5
  static bool Rewarded_In_Progress(State state);  // some of them are watched
  static int Rewarded_Skips_Today();
  static std::string Grant_Rewarded_Skip_Credit(State state);  // for one ad watched. Answers what to tell
};

}  // namespace QV
