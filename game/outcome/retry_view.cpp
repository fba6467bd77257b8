#include "game/outcome/retry_view.h"

#include "base/numbers.h"
#include "core/theme.h"
#include "engine/engine.h"

namespace QV {

RetryViewManager& Build_Retry_View(engine::Object& hud, engine::Colour words) {
  constexpr float kBelowTheBoard = -900, kHeight = 100;
  engine::Object& view = engine::Object::Make("Retry_Delay_View", hud);
  view.add<engine::Rect>(engine::Vec2{0, kBelowTheBoard}, engine::Vec2{Theme::kContent, kHeight});
  auto& text = view.add<engine::Text>();
  text.style = Theme::Style(Theme::Type::Button);
  text.colour = words;
  auto& manager = view.add_off<RetryViewManager>();
  manager.label = text;
  manager.group = view.add<engine::Group>();
  manager.set_enabled(true);
  return manager;
}

void RetryViewManager::OnEnable() {
  counter += 1;
  UpdateCounter();
  engine::Tween::Value(object(), 0, 1, 0.1f, [this](float alpha) {
    group->alpha = alpha;
  }).Ease(engine::Ease::OutCubic);
  Repeat("UpdateCounter", 1, [this] { UpdateCounter(); });
}

void RetryViewManager::UpdateCounter() {
  label->set_text("retry in " + Policy::Text(--counter) + "...");
  if (counter <= 0) CancelTimer("UpdateCounter");
}

}  // namespace QV
