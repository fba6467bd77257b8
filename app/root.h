#pragma once
#include <functional>
#include <string_view>

#include "core/build_settings.h"
#include "core/ddol.h"
#include "engine/routine.h"

namespace QV {

// Starts the game from the root object, and keeps the books when the player leaves and returns.
class QVRoot final : public QVDDOL {
 public:
  std::string_view password = Build::kStorePassword, salt = Build::kStoreSalt;
  bool EnableLogging = true;  // the console
  // Overlays for the whole game, built at the start where there is one.
  using Template = std::function<engine::Object&()>;
  Template fps_view, capture_view, clock_view;
  bool EnableFPSMonitor = false;
  bool firstFocus = true;  // the platform has not told of a focus yet

  void Show_Launch_Logo();
  void Handle_Application_Shutdown();
  void Save_Promo_Counters();
  void ClearNotifications();

 protected:
  void OnEnable() override;
  void OnStart() override;
  void OnFocus(bool gained) override;
  void OnPause(bool paused) override;
  void OnQuit() override;

 private:
  static engine::Routine LoadQVDDOL(QVRoot& self);
  void Show_Overlays();
  void AppFocused(bool focus, bool first);
  void Return_To_App(bool first);
  void Leave_App(bool first);
  void Offer_App_Open_Ad();
  void Count_Session();
  bool Keeps_Books() const;
};

}  // namespace QV
