#include "engine/scenes.h"

#include <map>
#include <vector>

#include "engine/world.h"

namespace engine {
namespace {

struct LoadListener {
  Ref<Component> owner;
  std::function<void(const std::string&)> fn;
};

std::map<std::string, std::function<void()>, std::less<>>& builders =
    *new std::map<std::string, std::function<void()>, std::less<>>;
std::vector<SceneLoadPtr>& loads = *new std::vector<SceneLoadPtr>;  // asked for, not done
std::vector<LoadListener>& listeners = *new std::vector<LoadListener>;
std::string& current = *new std::string;
int change_count = 0;

void LeaveScene() {
  std::vector<Object*> leaving;
  for (Object* root : Roots())
    if (!root->kept()) leaving.push_back(root);
  EndObjects(leaving);
  ClearDead();
}

void TellLoaded() {
  std::erase_if(listeners, [](const LoadListener& l) { return !l.owner; });
  for (std::size_t i = 0; i < listeners.size(); ++i)
    if (const auto listener = listeners[i]; listener.owner)
      Protected(listener.owner.get(), "Loaded", [&] { listener.fn(current); });
}

}  // namespace

// The last one asked for that may take over does; the others are dropped.
void ChangeSceneWhenDue() {
  if (loads.empty()) return;
  SceneLoadPtr next;
  for (const auto& load : loads) {
    load->ready_ = true;
    if (load->allowed) next = load;
  }
  if (!next) return;
  for (const auto& load : std::exchange(loads, {})) load->dropped_ = load != next;

  LeaveScene();
  current = next->scene_;
  ++change_count;
  {
    const Building scene;
    Protected(nullptr, current.c_str(), builders.find(current)->second);
  }
  next->done_ = true;
  TellLoaded();
}

void ForgetScenes() {
  loads.clear();
  listeners.clear();
  builders.clear();
  current.clear();
  change_count = 0;
}

void Scenes::Add(std::string_view name, std::function<void()> builder) {
  builders[std::string(name)] = std::move(builder);
}
bool Scenes::Has(std::string_view name) { return builders.contains(name); }

SceneLoadPtr Scenes::Load(std::string_view name, bool allowed) {
  if (!Has(name)) throw Missing("no scene " + std::string(name));
  auto load = std::make_shared<SceneLoad>();
  load->scene_ = name;
  load->allowed = allowed;
  return loads.emplace_back(load);
}

const std::string& Scenes::Current() { return current; }
int Scenes::changes() { return change_count; }

void Scenes::OnLoaded(Ref<Component> owner, std::function<void(const std::string&)> fn) {
  listeners.push_back({owner, std::move(fn)});
}

}  // namespace engine
