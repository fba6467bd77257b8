#pragma once
#include <string_view>

namespace QV::Policy {

// How a button answers a press. Colour channels run from 0 to 1 as stored.
struct PressFeel {
  enum PressLook { ScaleOnly = 0, StateLayer = 1 };

  static PressLook LookFor(bool fill_visible, bool child_art_visible);
  static float Luma(float r, float g, float b);
  static bool LayerIsWhiteFor(float r, float g, float b);
  static bool LabelCanBeLayer(float fill_r, float fill_g, float fill_b, float label_r, float label_g, float label_b);
  static float PressedScaleFor(float width, float height);
  static float EaseOut(float t);
  static float ReleaseAt(float from, float seconds);  // a spring that settles on 1
};

// The look and the clock of the one progress HUD, and how long a toast stays.
struct ProgressHud {
  struct Style {
    std::string_view Kind;
    bool ScalesWholeOverlay = false;
    float ScrimAlpha = 0;
    float PillFromScale = 1;
    float InSeconds = 0, OutSeconds = 0;
    std::string_view InEase, OutEase;
  };

  static std::string_view KindFor(std::string_view alert_name, std::string_view label);
  static const Style& StyleFor(std::string_view kind);
  static float ToastSecondsFor(std::string_view message);
  // Starts the watchdog's clock anew after time spent away from the app; last_poll is -1 before the first.
  static double WatchdogClockStart(double clock_start, double now, double last_poll, bool focused);
  static bool WatchdogExpired(double clock_start, double now, float max_seconds);
  static float SweepEase(float phase);
};

}  // namespace QV::Policy
