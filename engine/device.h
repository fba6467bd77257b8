#pragma once
#include <cstdint>
#include <functional>
#include <string>

namespace engine {

// What the game asks of the machine it runs on. Tests may set every answer.
struct Device {
  enum class System { Android, Ios };
  System system = System::Android;
  bool development_build = false, tester_build = false;
  std::string language = "en";
  std::string region = "US";
  std::string model = "phone";
  std::string app_version = "2.0.0";
  std::int64_t built_on = 0;  // a day like DateTime::DayNumber(); no clock that is right says less
  int refresh_rate = 60;
  float dots_per_inch = 480;  // of the screen
  bool network = true;

  bool android() const { return system == System::Android; }
  bool ios() const { return system == System::Ios; }
  static Device& Get();
};

void SetClipboard(const std::string& text);
std::string Clipboard();
struct ClipboardAccess {
  std::function<void(const std::string&)> put;
  std::function<std::string()> get;
};
void SetClipboardAccess(ClipboardAccess access);  // by the window; without one the game keeps the text itself

}  // namespace engine
