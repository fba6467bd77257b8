#include "game/outcome/rounds_hud.h"

#include <algorithm>

#include "core/icons.h"
#include "core/reliability.h"
#include "engine/engine.h"

namespace QV {
namespace {

using engine::Ease, engine::Tween;

constexpr int kMostHearts = 5;
constexpr float kNewestAfter = 0.35f, kNewestSeconds = 0.45f;
constexpr float kSwell = 1.35f, kSwellSeconds = 0.12f, kShrinkSeconds = 0.22f;

}  // namespace

QVRoundsHud& QVRoundsHud::Build(engine::Object& parent, engine::Vec2 left, Ref<engine::Image> colour_source, int slots,
                                int lives, bool pop_last) {
  engine::Object& row = engine::Object::Make("Rounds_Lives", parent);
  row.add<engine::Rect>(left, engine::Vec2{});
  auto& hud = row.add<QVRoundsHud>();
  hud.colour_source = colour_source;
  slots = std::clamp(slots, 1, kMostHearts);
  hud.lives = std::clamp(lives, 0, slots);
  for (int i = 0; i < slots; ++i) {
    engine::Object& heart = engine::Object::Make("Life_" + std::to_string(i + 1), row);
    heart.add<engine::Rect>(engine::Vec2{HeartSize / 2 + static_cast<float>(i) * (HeartSize + Gap), 0},
                            engine::Vec2{HeartSize, HeartSize});
    auto& image = heart.add<engine::Image>();
    image.catches_touches = false;
    hud.hearts.emplace_back(image);
    hud.Show(i, i < hud.lives);
  }
  hud.Follow_Colour();
  if (pop_last && hud.lives > 0) {
    engine::Object& newest = hud.hearts[static_cast<std::size_t>(hud.lives - 1)]->object();
    newest.set_scale(0);
    Tween::Scale(newest, 1, kNewestSeconds).Delay(kNewestAfter).Ease(Ease::OutBack);
  }
  return hud;
}

void QVRoundsHud::Show(int index, bool full) { hearts[static_cast<std::size_t>(index)]->picture = Heart(full); }

void QVRoundsHud::Follow_Colour() {
  if (!colour_source) return;
  for (const auto& heart : hearts) heart->colour = colour_source->colour;
}

void QVRoundsHud::Lose_One() {
  engine::Guard("QVRoundsHud.Lose_One", [this] {
    if (lives <= 0) return;
    lives -= 1;
    engine::Object& heart = hearts[static_cast<std::size_t>(lives)]->object();
    engine::Cancel(heart);
    Tween::Scale(heart, kSwell, kSwellSeconds).Ease(Ease::OutQuad).Then([this, &heart, lost = lives] {
      Show(lost, false);
      Tween::Scale(heart, 1, kShrinkSeconds).Ease(Ease::OutQuad);
    });
  });
}

}  // namespace QV
