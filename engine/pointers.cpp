// Finds what lies under a touch and tells it.
#include <algorithm>
#include <limits>
#include <tuple>

#include "engine/interface.h"
#include "engine/world.h"

namespace engine {
namespace {

constexpr float kDragBegins = 24;  // canvas units; less is a tap that trembles
constexpr float kFingertip = 152;  // canvas units: 44 points on the narrowest phone

bool Covers(const Object& object, Vec2 at) {
  const auto rect = object.find<Rect>();
  return rect && rect->local().Contains(object.ToLocal(Vec3(at, object.world_position().z)));
}

bool Catches(const Component& c) {
  if (!c.running()) return false;
  if (c.is<Image>()) return static_cast<const Image&>(c).catches_touches && static_cast<const Image&>(c).shown();
  if (c.is<Text>()) return static_cast<const Text&>(c).catches_touches && static_cast<const Text&>(c).shown();
  return dynamic_cast<const Touchable*>(&c) != nullptr;
}

// The frontmost: later children lie over earlier ones, all of them over their parent.
Object* Find(Object& object, Vec2 at) {
  const Vec3 scale = object.world_scale();
  if (!object.active() || scale.x == 0 || scale.y == 0) return nullptr;
  bool catches = false, window = false;
  for (const Component* c : object.components()) {
    if (c->is<Group>() && c->enabled() && !static_cast<const Group*>(c)->blocks_touches) return nullptr;
    if (c->is<ScrollView>() && c->enabled()) window = true;
    if (Catches(*c)) catches = true;
  }
  const bool covered = (catches || window) && Covers(object, at);
  if (window && !covered) return nullptr;
  const auto children = object.children();
  for (std::size_t i = children.size(); i-- > 0;)
    if (Object* found = Find(*children[i], at)) return found;
  return catches && covered ? &object : nullptr;
}

// Front to back. A canvas of a camera that only captures is on no screen.
void FindCanvases(std::vector<Canvas*>& shown) {
  shown.clear();
  for (Canvas* canvas : Canvas::All())
    if (canvas->running() && (!canvas->camera.id() || (canvas->camera && canvas->camera->running())))
      shown.push_back(canvas);
  const auto place = [](const Canvas* c) {
    return std::tuple(!c->camera, c->camera ? c->camera->order : 0, c->camera.id(), c->stack, c->order, c->id());
  };
  std::sort(shown.begin(), shown.end(), [&](const Canvas* a, const Canvas* b) { return place(a) > place(b); });
}

std::vector<Canvas*> CanvasesOnScreen() {
  std::vector<Canvas*> shown;
  FindCanvases(shown);
  return shown;
}

struct Press {
  PointerEvent event;
  Ref<Object> told;        // the object whose callbacks it gets
  Ref<ScrollView> scroll;  // what a drag may move
  bool left = false, scrolls = false;
};
std::vector<Press>& presses = *new std::vector<Press>;

Ref<Object> Owner(const Ref<Object>& touched) {
  for (Ref<Object> at = touched; at; at = at->parent())
    for (const Component* c : at->components())
      if (c->running() && dynamic_cast<const Touchable*>(c)) return at;
  return {};
}

// Scroll views are told apart: they also want what began on their buttons.
template <class Callback, class... Args>
void Tell(const Press& press, const char* what, Callback callback, Args... args) {
  if (!press.told) return;
  for (Component* c : press.told->components())
    if (auto* touchable = dynamic_cast<Touchable*>(c); touchable && touchable->running() && !c->is<ScrollView>())
      Protected(c, what, [&] { (touchable->*callback)(press.event, args...); });
}

void Begin(const Touch& touch) {
  std::erase_if(presses, [&](const Press& press) { return press.event.id == touch.id; });
  const Ref<Object> touched = TouchedAt(touch.position);
  if (!touched) return;
  const Ref<ScrollView> scroll = touched->find_in_parents<ScrollView>();
  const bool stops = scroll && scroll->glides();
  const Press& press = presses.emplace_back(
      Press{{touch.id, touch.position, touch.start, touched}, stops ? Ref<Object>() : Owner(touched), scroll});
  if (press.scroll) press.scroll->OnPointerDown(press.event);
  Tell(press, "OnPointerDown", &Touchable::OnPointerDown);
}

void Leave(Press& press) {
  if (!std::exchange(press.left, true)) Tell(press, "OnPointerExit", &Touchable::OnPointerExit);
}

bool BeginsToScroll(const Press& press) {
  const Vec2 way = press.event.position - press.event.start;
  return press.scroll && press.scroll->running() && press.scroll->scrolls() &&
         std::fabs(way.y) > kDragBegins * Screen::pixels_per_unit() && std::fabs(way.y) > std::fabs(way.x);
}

void Move(Press& press, Vec2 delta) {
  if (!press.scrolls && BeginsToScroll(press)) {
    press.scrolls = true;
    Leave(press);
    Tell(press, "OnPointerUp", &Touchable::OnPointerUp);
    press.told = nullptr;
  }
  if (press.scrolls && press.scroll) return press.scroll->OnDrag(press.event, delta);
  if (press.told && Owner(TouchedAt(press.event.position)) != press.told) Leave(press);
  Tell(press, "OnDrag", &Touchable::OnDrag, delta);
}

void End(Press& press, bool cancelled) {
  const bool clicks = !cancelled && press.told && Owner(TouchedAt(press.event.position)) == press.told;
  if (press.scroll) press.scroll->OnPointerUp(press.event);
  if (!clicks) Leave(press);
  Tell(press, "OnPointerUp", &Touchable::OnPointerUp);
  if (clicks) Tell(press, "OnPointerClick", &Touchable::OnPointerClick);
}

Object* FindOn(const Canvas& canvas, Vec2 pixel) {
  const Vec2 middle{static_cast<float>(Screen::width()) / 2, static_cast<float>(Screen::height()) / 2};
  const Vec2 from_middle = (pixel - middle) * (1 / Screen::pixels_per_unit());
  return Find(canvas.object(), Vec2(canvas.object().world_position()) + from_middle);
}

Ref<Object> Under(Vec2 pixel) {
  for (const Canvas* canvas : CanvasesOnScreen())
    if (Object* found = FindOn(*canvas, pixel)) return found;
  return {};
}

// The card that lies over it, or 0.
std::uint64_t CardOver(const Button& button, const std::vector<Canvas*>& front_to_back) {
  const auto rect = button.object().find<Rect>();
  const auto own = button.object().find_in_parents<Canvas>();
  for (const Canvas* canvas : front_to_back) {
    if (!rect || own == canvas) return 0;
    if (FindOn(*canvas, rect->on_screen().centre())) return canvas->id();
  }
  return 0;
}

// The button whose edge is nearest, when the finger just misses it.
Ref<Object> JustMissed(Vec2 pixel) {
  const float reach = kFingertip * Screen::pixels_per_unit();
  Ref<Object> nearest;
  float least = reach;
  for (const Button* button : Button::All()) {
    const auto rect = button->running() ? button->object().find<Rect>() : nullptr;
    if (!rect) continue;
    const Box2 box = rect->on_screen();
    const Vec2 inside{std::clamp(pixel.x, box.x, box.x + box.width), std::clamp(pixel.y, box.y, box.y + box.height)};
    const Vec2 off = pixel - inside,
               more{std::max(0.0f, reach - box.width) / 2, std::max(0.0f, reach - box.height) / 2};
    const float away = Length(off);
    if (std::fabs(off.x) > more.x || std::fabs(off.y) > more.y || away >= least) continue;
    const Vec2 within = inside + (box.centre() - inside) * 0.01f;
    if (Owner(Under(within)) != button->object()) continue;  // covered, or hidden by its window
    nearest = button->object();
    least = away;
  }
  return nearest;
}

// As if a finger had tapped it. But a key has no aim: it presses nothing that costs.
void PressWith(Key key) {
  for (const Canvas* canvas : CanvasesOnScreen())
    for (Button* button : Button::All()) {
      if (button->key != key || button->costs || !button->running() || !button->usable()) continue;
      const auto rect = button->object().find<Rect>();
      const Ref<Object> own = button->object();
      if (!rect || button->object().find_in_parents<Canvas>() != canvas ||
          Owner(Under(rect->on_screen().centre())) != own)
        continue;
      constexpr Vec2 kNowhere{std::numeric_limits<float>::infinity()};  // near to no other press
      const Press press{{-1, kNowhere, kNowhere, own}, own, {}};
      Tell(press, "OnPointerDown", &Touchable::OnPointerDown);
      Tell(press, "OnPointerUp", &Touchable::OnPointerUp);
      Tell(press, "OnPointerClick", &Touchable::OnPointerClick);
      return;
    }
}

}  // namespace

Ref<Object> TouchedAt(Vec2 pixel) {
  const Ref<Object> under = Under(pixel);
  const Ref<Object> owner = Owner(under);
  if (owner && owner->find<Button>()) return under;
  const Ref<Object> missed = JustMissed(pixel);
  return missed ? missed : under;
}

void TurnWheel(Vec2 pixel, float notches) {
  constexpr float kNotch = 130;  // canvas units: about a row of a list
  const auto touched = TouchedAt(pixel);
  if (const auto scroll = touched ? touched->find_in_parents<ScrollView>() : nullptr) scroll->Roll(-notches * kNotch);
}

void WatchCovered() {
  static std::vector<Canvas*> canvases;
  FindCanvases(canvases);
  for (Button* button : Button::All())
    if (button->running()) button->Cover(CardOver(*button, canvases));
}

void DispatchKeys() {
  for (const Key key : {Key::Space, Key::Back})
    if (Input::KeyPressed(key)) PressWith(key);
}

void DispatchPointers() {
  const auto touches = Input::Touches();
  for (std::size_t i = 0; i < touches.size(); ++i) {
    const Touch touch = touches[i];
    if (touch.phase == Touch::Phase::Began) {
      Begin(touch);
      continue;
    }
    const auto press =
        std::find_if(presses.begin(), presses.end(), [&](const Press& p) { return p.event.id == touch.id; });
    if (press == presses.end()) continue;
    press->event.position = touch.position;
    if (touch.phase == Touch::Phase::Moved) Move(*press, touch.delta());
    if (touch.phase != Touch::Phase::Ended && touch.phase != Touch::Phase::Cancelled) continue;
    End(*press, touch.phase == Touch::Phase::Cancelled);
    presses.erase(press);
  }
}

}  // namespace engine
