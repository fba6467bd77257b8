#pragma once
#include <cstdint>
#include <functional>
#include <string>

#include "engine/object.h"

namespace RX {

enum class RateBoxes { RateBoxUI01, RateBoxUI02, RateBoxUI03 };  // plain, with a picture, low on the screen

// Asks for stars at every so many launches or events. Many stars lead to the store, few to a mail. Its counters are
// plain text in the player's file. Asleep until a scene carries it, with the settings below.
class RateBox final : public engine::Component {
 public:
  // --- at launch
  bool displayOnLaunch = false;
  bool showOnAlternateSessions = false;
  int alternateSessionCount = 1;
  float delayAfterLaunch = 0;  // minutes
  // --- at events
  int customEventCount = 0;
  bool refreshCountEverySession = false;
  // --- at both
  bool requireInternetConnection = false;
  float postponeCooldownInMinutes = 0;
  bool showAfterUpdateOnAndroid = false;  // also to who rated an older version
  // --- what it says
  std::string title, message, rateButton, postponeButton, optOutButton;
  RateBoxes rateBoxStyles = RateBoxes::RateBoxUI01;
  // --- where an answer goes
  int minRatingToPublish = 0;
  std::string toEmail, subject, text;
  bool includeGivenRating = false;

  // Without a prompt in the app these do nothing.
  static void IncreaseEventCount();
  static void Show();
  static void Rate(int rating);
  static void Later();
  static void OptOut();
  static void HardResetPrefs();

 protected:
  void OnCreate() override;
  void OnStart() override;

 private:
  static void ResetPrefs();
  static bool Updated();  // since the last launch
  bool Rests() const;     // the player put it off
  void Launch_Display();
  void Count_Event();
  void SpawnRateBox();
  void Mail(int rating) const;
  void IsNetworkAvailable(std::function<void(RateBox&, bool)> then);

  static inline engine::Ref<RateBox> instance;
  engine::Ref<engine::Object> box;
  bool rightSession = false;  // this launch may show it
  int eventCount = 0;
};

}  // namespace RX
