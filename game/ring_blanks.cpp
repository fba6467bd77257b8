// Dots that a ring of a board with queues begins with: at given angles, in sizes of their own, pulsing when the level
// says so.

#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/rules/dot_size.h"
#include "game/sticks.h"

namespace QV {
namespace {

constexpr float kUsualScale = 0.1f;
constexpr float kBlankSwellSeconds = 0.25f;

}  // namespace

void DotRotationManager::Add_KK_Blanks(const std::vector<float>& degrees, const std::vector<float>& scales) {
  for (std::size_t i = 0; i < degrees.size(); ++i) {
    const float angle = degrees[i] * engine::kDegrees;
    const float scale = i < scales.size() && scales[i] > 0 ? scales[i] : kUsualScale;
    auto& blank =
        dot_game_manager->Make_Dot("Dot_Blank", CalculateNewPosition(object().world_position(), angle, radius));
    blank.set_scale(scale);
    Join_At(blank, angle);
    dot_line_manager->AddDot(blank, false);
    blank_dots.emplace_back(blank);
    kk_blanks.emplace_back(blank);
    kk_blank_base.push_back(scale);
  }
}

void DotRotationManager::Pulse_KK_Blanks(bool swell) {
  for (std::size_t i = 0; i < kk_blanks.size(); ++i) {
    engine::Cancel(kk_blanks[i]);
    if (kk_blanks[i])
      engine::Tween::Scale(kk_blanks[i], kk_blank_base[i] * (swell ? Policy::kPulseSwell : 1), kBlankSwellSeconds);
  }
}

void DotRotationManager::Reset_KK_Blank_Scales() {
  for (std::size_t i = 0; i < kk_blanks.size(); ++i) {
    engine::Cancel(kk_blanks[i]);
    if (kk_blanks[i]) kk_blanks[i]->set_scale(kk_blank_base[i]);
  }
}

}  // namespace QV
