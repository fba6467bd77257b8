#pragma once
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "core/build_settings.h"
#include "core/component.h"
#include "core/signal.h"

namespace QV {

// Measures frames and the time from a touch to its picture, in builds made for that, and writes them to the console.
class QVPerfProbe final : public QVComponent {
 public:
  static inline bool probe_enabled = Build::kMeasures;
  static inline int force_level_on_launch = Build::kMeasuredLevel;  // every measurement starts there; 0: where it is
  static inline float report_seconds = 10;
  static inline Signal<std::string&> State_Asked;  // the line about the player, for rooms above to end

  static void Install(const Ref<QVPreferences>& state);  // once the player's state is loaded
  static void Mark_Input();
  static void State(std::string_view why);

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  void Force_Level();
  void Write_Header();
  void Write_State(std::string_view why);
  void Watch_Progress();
  void Report();

  std::vector<float> samples_;  // milliseconds, a ring since the last report
  std::size_t next_ = 0;
  double next_report_ = 0, input_at_ = -1;
  std::int64_t input_frame_ = -1, input_frames_ = -1;
  double input_ms_ = -1;
  int report_index_ = 0;
  std::array<int, 3> progress_{-1, -1, -1};  // fails, those of the last pass, levels passed today
};

}  // namespace QV
