#pragma once
#include <vector>

#include "core/component.h"
#include "engine/interface.h"

namespace QV {

// The lives of a rounds run, as hearts.
class QVRoundsHud final : public QVComponent {
 public:
  static constexpr float HeartSize = 52, Gap = 14;
  static constexpr float Width(int slots) { return static_cast<float>(slots) * (HeartSize + Gap) - Gap; }

  int lives = 0;                     // hearts shown full
  Ref<engine::Image> colour_source;  // whose colour they wear
  std::vector<Ref<engine::Image>> hearts;

  // A row that begins at `left`, its newest heart popping in when `pop_last`.
  static QVRoundsHud& Build(engine::Object& parent, engine::Vec2 left, Ref<engine::Image> colour_source, int slots,
                            int lives, bool pop_last);
  void Lose_One();

 protected:
  void OnLateFrame() override { Follow_Colour(); }

 private:
  void Show(int index, bool full);
  void Follow_Colour();
};

}  // namespace QV
