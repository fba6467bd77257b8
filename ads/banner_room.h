#pragma once
#include <optional>

namespace engine {
class Rect;
}

namespace QV {

class QVPreferences;

// What banners take of the screen's lower edge.
struct BannerRoom {
  static constexpr float kStrip = 220;  // of the interface: what lies behind them, above the phone's own bar
  static float Phone_Bar();             // of the interface
  static float Phone_Width();           // pixels; a wide window shows a phone in its middle
  static void Lay_Strip(engine::Rect& strip);

  static std::optional<float> Measured(const QVPreferences& state);  // pixels; none before there was one
  static float Pixels(const QVPreferences& state);                   // as measured, or as usual
};

}  // namespace QV
