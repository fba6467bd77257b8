#include "engine/input.h"

#include <algorithm>
#include <array>
#include <vector>

#include "engine/time.h"
#include "engine/world.h"

namespace engine {
namespace {

using Phase = Touch::Phase;

struct FingerEvent {
  enum class Kind { Press, Move, Release } kind;
  int id;
  Vec2 at;
};
struct Watcher {
  Ref<Component> owner;
  std::function<void(const Touch&)> fn;
};
constexpr std::size_t kKeys = static_cast<std::size_t>(Key::Other) + 1;

std::vector<Touch>& touches = *new std::vector<Touch>;
std::vector<FingerEvent>& events = *new std::vector<FingerEvent>;
std::vector<std::pair<Key, bool>>& key_events = *new std::vector<std::pair<Key, bool>>;
std::vector<Watcher>& watchers = *new std::vector<Watcher>;
std::array<bool, kKeys> held{}, pressed{};
bool cancelling = false;
constexpr float kRest = 0.6f;  // seconds
float calm = kRest;            // so far, before this frame
bool stirred = false;          // in this frame

Touch* FindTouch(int id) {
  const auto found = std::find_if(touches.begin(), touches.end(), [&](const Touch& t) { return t.id == id; });
  return found == touches.end() ? nullptr : &*found;
}

bool Over(const Touch& t) { return t.phase == Phase::Ended || t.phase == Phase::Cancelled; }

// False when it must wait for the next frame: a touch begins or ends at most once a frame, and then does nothing else.
bool Take(const FingerEvent& put) {
  Touch* touch = FindTouch(put.id);
  if (touch && (touch->phase == Phase::Began || Over(*touch))) return false;
  if (put.kind == FingerEvent::Kind::Press) {
    if (touch) {  // its release was lost
      touch->phase = Phase::Ended;
      return false;
    }
    touches.push_back({put.id, put.at, put.at, put.at, Phase::Began});
  } else if (touch && put.kind == FingerEvent::Kind::Move) {
    if (put.at != touch->position) touch->phase = Phase::Moved;
    touch->position = put.at;
  } else if (touch) {
    touch->phase = Phase::Ended;
  }
  return true;
}

void TakeKeys() {
  pressed.fill(false);
  for (const auto& [key, down] : key_events) {
    const auto i = static_cast<std::size_t>(key);
    if (down != held[i]) stirred = true;
    if (down && !held[i]) pressed[i] = true;
    held[i] = down;
  }
  key_events.clear();
}

}  // namespace

void TakeInput() {
  calm = std::exchange(stirred, false) ? 0 : calm + Time::unscaled_delta();
  TakeKeys();
  if (touches.empty() && events.empty()) return;
  std::erase_if(touches, Over);
  for (Touch& t : touches) {
    t.previous = t.position;
    t.phase = cancelling ? Phase::Cancelled : Phase::Still;
  }
  cancelling = false;
  std::vector<FingerEvent> waiting;
  for (const FingerEvent& put : std::exchange(events, {})) {
    const bool behind =
        std::any_of(waiting.begin(), waiting.end(), [&](const FingerEvent& w) { return w.id == put.id; });
    if (behind || !Take(put)) waiting.push_back(put);
  }
  events.insert(events.begin(), waiting.begin(), waiting.end());

  std::erase_if(watchers, [](const Watcher& w) { return !w.owner; });
  for (const Touch& touch : std::vector<Touch>(touches))
    if (touch.phase == Phase::Began || Over(touch)) {
      stirred = true;
      for (std::size_t i = 0; i < watchers.size(); ++i)
        if (const auto watcher = watchers[i]; watcher.owner && watcher.owner->running())
          Protected(watcher.owner.get(), "Touch", [&] { watcher.fn(touch); });
    }
}

void ForgetInput() {
  touches.clear();
  events.clear();
  key_events.clear();
  watchers.clear();
  held.fill(false);
  pressed.fill(false);
  cancelling = stirred = false;
  calm = kRest;
}

Checked<const Touch> Input::Touches() { return touches; }
const Touch* Input::Find(int id) { return FindTouch(id); }
bool Input::KeyPressed(Key key) { return pressed[static_cast<std::size_t>(key)]; }
bool Input::KeyHeld(Key key) { return held[static_cast<std::size_t>(key)]; }
bool Input::Rested() { return calm >= kRest; }

void Input::Watch(Ref<Component> owner, std::function<void(const Touch&)> fn) {
  watchers.push_back({owner, std::move(fn)});
}

void Input::Press(int id, Vec2 pixel) { events.push_back({FingerEvent::Kind::Press, id, pixel}); }
void Input::MoveTo(int id, Vec2 pixel) { events.push_back({FingerEvent::Kind::Move, id, pixel}); }
void Input::Release(int id) { events.push_back({FingerEvent::Kind::Release, id, {}}); }

void Input::CancelAllTouches() {
  events.clear();
  cancelling = true;
}

void Input::PutKey(Key key, bool down) { key_events.emplace_back(key, down); }

}  // namespace engine
