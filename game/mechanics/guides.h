#pragma once
#include "engine/engine.h"
#include "game/outcome/board_exit.h"

namespace QV {

// What a passed board needs no more: lines grow thin, words fade.
inline void Put_Away(engine::Renderer& guide) {
  if (!guide.running()) return;
  const Ref<engine::Renderer> leaving(guide);
  const Ref<engine::Line> line(dynamic_cast<engine::Line*>(&guide));
  float& strength = line ? line->width : guide.tint.a;
  engine::Tween::Value(guide.object(), strength, 0, BoardExit::kSeconds, [&strength](float left) {
    strength = left;
  }).Then([leaving] { leaving->set_enabled(false); });
}

}  // namespace QV
