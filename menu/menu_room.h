#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "base/dates.h"
#include "core/component.h"
#include "engine/interface.h"
#include "engine/text.h"

namespace QV {

class MenuManager;

// What the menu's front and its rooms share: taking a tap, telling of it, showing a part.
class MenuComponent : public QVComponent {
 public:
  using Part = SceneRef<engine::Object>;
  using Words = SceneRef<engine::Text>;

  static void Set_Nav_Visible(const Ref<engine::Object>& object, bool visible);

 protected:
  // Only a tap that began in the menu counts. One taken is answered, and the idle time begins anew.
  bool Tap_Counts() const;
  bool Take_Tap();
  void Answer_Opener(std::string_view event);
  void Reset_Idle_Time();

  bool Simple_Suppresses(std::string_view surface);  // one of Policy::SimpleSurfaces::All
  bool Simple_Held_For_Reveal(std::string_view surface);

  // A failure is only a line in the debug log.
  template <class Fn>
  bool Logged(const char* what, Fn&& fn) const {
    try {
      fn();
      return true;
    } catch (const std::exception& e) {
      Log_Failure(what, e.what());
      return false;
    }
  }
  void Log_Screen(std::string_view name);
  void Log_Event(std::string_view name);
  void Log_Event_Param(std::string_view name, std::string_view what, std::string_view text);
  void Log_Event_Value(std::string_view name, std::string_view what, double value);

 private:
  void Log_Failure(std::string_view what, std::string_view why) const;
};

// A room behind the front. All of them sit on its object.
class MenuRoom : public MenuComponent {
 public:
  SceneRef<MenuManager> menu{this, "menu"};
};

}  // namespace QV
