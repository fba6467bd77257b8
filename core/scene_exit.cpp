/*
 * Clears a scene's interface in a short animation. Take_Down_Interface walks the object tree,
 * Shrink and Fade put one function for each chosen piece into pieces, and OnLateFrame calls them
 * with a share that falls from 1 to 0. While pieces is empty the clock stands still, so time
 * counts from the first late frame after something was chosen.
 */
#include "core/scene_exit.h"

#include <algorithm>

#include "engine/engine.h"

namespace QV {
namespace {

using engine::Renderer;

bool Covers_Screen(const engine::Object& piece) {
  const auto rect = piece.find<engine::Rect>();
  const engine::Box2 at = rect ? rect->on_screen() : engine::Box2{};
  return at.width >= static_cast<float>(engine::Screen::width()) &&
         at.height >= static_cast<float>(engine::Screen::height());
}

// The ball itself, or what is printed on it.
bool Of_Ball(const Renderer& drawn, const engine::Object* ball) {
  if (!ball || &drawn.object() == ball) return ball;
  const auto print = drawn.object().find<engine::Rect>();
  const engine::Box2 at = ball->find<engine::Rect>()->on_screen();
  return drawn.kind() == Renderer::Kind::Text && print &&
         engine::Distance(print->on_screen().centre(), at.centre()) < at.width / 2;
}

}  // namespace

void SceneExit::Shrink(engine::Object& piece) {
  // Keeps the size at the start and scales from that, as scaling the current size would compound
  // from frame to frame. The Ref is tested because the piece may end before the animation does.
  pieces.emplace_back([piece = Ref<engine::Object>(piece), size = piece.scale()](float left) {
    if (piece) piece->set_scale(size * left);
  });
}

void SceneExit::Fade(Renderer& piece) {
  pieces.emplace_back([piece = Ref<Renderer>(piece), alpha = piece.tint.a](float left) {
    if (piece) piece->tint.a = alpha * left;
  });
}

// Buttons, words and cards shrink where they stand. A veil over the whole screen fades, a ground hides what is below
// it.
void SceneExit::Take_Down_Interface(engine::Object& piece, const engine::Object* ball) {
  if (!piece.active()) return;
  const auto drawn = piece.find<Renderer>();
  const bool covers = drawn && Covers_Screen(piece);
  if (drawn && !covers && !Of_Ball(*drawn, ball)) return Shrink(piece);
  if (covers && drawn->kind() == Renderer::Kind::Image && static_cast<engine::Image&>(*drawn).colour.a < 1)
    Fade(*drawn);
  // Reached just by what wasn't shrunk, since children shrink along with their parent.
  for (engine::Object* child : piece.children()) Take_Down_Interface(*child, ball);
}

void SceneExit::OnLateFrame() {
  if (pieces.empty()) return;
  elapsed += engine::Time::delta();
  // Halfway, at 0.06 s, InQuad gives 0.25 and left is 0.75; min holds left at 0 once the time is
  // up.
  const float left = 1 - engine::Eased(engine::Ease::InQuad, std::min(elapsed / kSeconds, 1.0f));
  for (const auto& piece : pieces) piece(left);
}

float InterfaceExit::Leave(std::string_view) {
  const auto stays = ball();
  for (engine::Object* root : engine::RootObjects())
    if (!root->kept()) Take_Down_Interface(*root, stays ? &stays->object() : nullptr);
  return kSeconds;
}

}  // namespace QV
