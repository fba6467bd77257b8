#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/object.h"

namespace engine {

// A scene on its way. It loads in the background; while its activation is held the old scene keeps running.
class SceneLoad {
 public:
  const std::string& scene() const { return scene_; }
  float progress() const { return done_ ? 1 : ready_ ? 0.9f : 0.5f; }  // 0.9 is ready but held
  bool done() const { return done_; }
  bool dropped() const { return dropped_; }  // another scene took its place
  bool allowed = true;                       // may it take over? It then does at the start of a frame.

 private:
  friend struct Scenes;
  friend void ChangeSceneWhenDue();
  std::string scene_;
  bool ready_ = false, done_ = false, dropped_ = false;
};
using SceneLoadPtr = std::shared_ptr<SceneLoad>;

struct Scenes {
  // A scene is a function that builds its objects; its components are created and enabled when it returns.
  static void Add(std::string_view name, std::function<void()> builder);
  static bool Has(std::string_view name);
  static SceneLoadPtr Load(std::string_view name, bool allowed = true);
  static const std::string& Current();
  static int changes();  // since the start
  // Told after the new scene's components are enabled and before they start. Ends with its owner.
  static void OnLoaded(Ref<Component> owner, std::function<void(const std::string&)> fn);
};

}  // namespace engine
