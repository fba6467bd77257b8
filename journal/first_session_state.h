#pragma once
#include <string>
#include <string_view>

#include "engine/ref.h"

namespace QV {

class QVPreferences;

// How the install day went. Nothing is recorded on any later day.
struct QVFirstSessionState {
  using State = const engine::Ref<QVPreferences>&;

  static void Note_First_Launch();      // the load found no install day
  static void Note_Round(State state);  // the game scene starts
  static void Note_First_Pass(State state);
  static void Note_First_Fail(State state);
  static void Note_Ad_Seen(State state);
  static void Note_Interruption(State state);
  static void Note_Fail_Screen_Shown(State state);
  static void Note_Fail_Screen_Left(State state);
  static void Note_Exit(State state, std::string_view reason);  // one of Policy::FirstSession::Exit::All

  // -1, or "", for what never happened.
  static int Secs_To_First_Pass();
  static int Secs_To_First_Fail();
  static int Rounds();
  static int Ads_Seen();
  static int Interruptions();
  static int Hold_Total_Ms();
  static int Hold_Max_Ms();
  static std::string Exit_Reason();
};

}  // namespace QV
