#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "core/component.h"
#include "core/launch.h"
#include "progress/rules/share_cards.h"

namespace QV {

// Everything the player sends to others. Delays are real time; a second tap within two seconds is ignored.
class QVShareManager final : public QVComponent {
 public:
  std::string app_store_provider_id;  // of links to our other apps on iOS

  // --- text and pictures
  void Share_App();  // text and link
  bool Share_Card(const Policy::ShareCards::Moment& moment, std::string_view from);
  void Share_Card_After(const Policy::ShareCards::Moment& moment, float delay, std::string_view from,
                        std::function<void()> fallback);  // runs when no card can be made
  bool Share_Latest_Card(std::string_view from);
  void Share_Medal(float settle_delay);
  void Screenshot_Success_Share();
  void Release_Capture();  // drops the captured pictures

  // --- a share tapped on the pass screen, which the menu carries out; it holds back the banner meanwhile
  static inline PerLaunch<int> Pass_Share_Offered_Level;
  static inline PerLaunch<bool> Pass_Share_Holds_Banner;
  static void Request_Pass_Share(int level);
  static bool Take_Pass_Share_Request(int level);  // true once, for that level
  static void End_Pass_Share_Banner_Hold() { Pass_Share_Holds_Banner = false; }

  // --- the share log
  void Log_Share_Event(std::string_view stage, std::string_view detail);
  void Prefetch_Link_Preview();
};

}  // namespace QV
