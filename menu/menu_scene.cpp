#include "menu/menu_scene.h"

#include "core/preferences.h"
#include "engine/camera.h"

namespace QV {
namespace {

constexpr engine::Colour kPaper = engine::Colour::Hex(0xEDEBDE), kNight = engine::Colour::Hex(0x161F29);

}  // namespace

void Build_Menu_Scene() {
  const auto state = FindPreferences();
  engine::Object::Build("Camera", {}, [&](engine::Object& o) {
    o.add<engine::Camera>().background = state->dark_mode ? kNight : kPaper;
  });
  state->last_scene = 1;
}

}  // namespace QV
