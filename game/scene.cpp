#include "game/scene.h"

#include "base/numbers.h"
#include "core/preferences.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/game_touch_manager.h"
#include "game/hub_entrance.h"
#include "game/outcome/board_exit.h"
#include "game/outcome/camera_shake_manager.h"
#include "game/outcome/dot_light_dark_manager.h"
#include "game/outcome/dot_passed_movement.h"
#include "game/outcome/game_hud.h"
#include "game/outcome/highlight_overlap.h"
#include "game/outcome/outcome.h"
#include "game/outcome/zoom_to_dot.h"
#include "game/overlapping_ring.h"
#include "game/pulse.h"

namespace QV {
namespace {

constexpr float kDotNumber = 0.155f;  // world height of a dot's number
constexpr float kCloseUp = 1.1f;      // half the height that the camera shows at the end of a fail's zoom
constexpr float kShake = 0.13f;

}  // namespace

void Build_Game_Scene() {
  const auto state = FindPreferences();
  const BoardColours colours = BoardColours::Of(*state);

  auto& game = engine::Object::Make("Game").add<DotGameManager>();
  game.qvP = state;
  game.object().add<HubEntrance>().game = game;
  auto& exit = game.object().add<BoardExit>();
  exit.qvP = state;
  exit.game = game;
  game.outcome = Build_Outcome(game);

  auto& camera = engine::Object::Make("Main_Camera").add<engine::Camera>();
  camera.far_plane = 20;
  camera.background = colours.ground;
  game.camera_obj = camera;
  auto& zoom = camera.object().add_off<ZoomToDot>();
  zoom.orthoCamera = camera;
  zoom.maxOrthoSize = kCloseUp;
  game.zoom_to_dot = zoom;
  auto& shake = camera.object().add_off<CameraShakeManager>();
  shake.amplitude = kShake;
  game.camera_shake_manager = shake;
  game.highlight_overlap = Build_Highlight_Overlap(camera, state);

  // What the hub's pulse must not scale lies beside it, not below.
  game.dots_view = engine::Object::Make("Dots");
  game.lines_view = engine::Object::Make("Lines");
  game.dot_parent = engine::Object::Make("Dot_Parent", game.dots_view.ref());

  auto& ring = game.Add_Ring("Centre_Dot", {});
  engine::Object& hub = ring.object();
  game.centre_dot = hub;
  game.dot_rotation_manager = ring;
  game.dot_line_manager = ring.dot_line_manager.ref();
  game.centreRythmicPulse1 = hub.find<CentreRythmicPulse>();
  game.dot_passed_movement = hub.find<DotPassedMovement>();
  game.centre_label = hub.child("Number_Label")->find<engine::Text>();
  game.centre_label_2 = hub.child("Level_Label")->find<engine::Text>();

  auto& look = hub.add<QVDotLightDarkManager>();
  look.camera_obj = camera;
  look.layer_1 = {hub.find<engine::Sprite>()};
  look.text_1 = {game.centre_label, game.centre_label_2};
  game.board_colours = look;

  game.overlappingDotManager = engine::Object::Make("Overlapping_Ring").add_off<OverlappingDotManager>();

  engine::Object& canvas = engine::Object::Make("Touch_Canvas");
  canvas.add<engine::Canvas>(engine::Stack::Scene, -1);
  engine::Object& surface = engine::Object::Make("Touch_Surface", canvas);
  surface.add<engine::Rect>().Fill();
  surface.add<engine::Image>().colour = {0, 0, 0, 0};
  surface.add<GameTouchManager>().dot_game_manager = game;

  engine::Object& cover = engine::Object::Make("Fade_Cover", canvas);
  cover.add<engine::Rect>().Fill();
  auto& shade = cover.add<engine::Image>();
  shade.colour = colours.ground;
  shade.catches_touches = false;
  cover.add<engine::Group>().alpha = 0;
  cover.set_active(false);
  game.fade_cover = cover;

  game.hud = Build_Game_Hud(game);
}

engine::Object& DotGameManager::Make_Dot(std::string_view name, engine::Vec3 at, std::string_view label) {
  const BoardColours colours = BoardColours::Of(*qvP);
  return Object::Build(name, dot_parent.ref(), [&](Object& dot) {
    dot.set_position(at);
    dot.set_scale(kDotScale);
    auto& disc = dot.add<engine::Sprite>();
    disc.picture = engine::Picture::Disc();
    disc.size = {2 * kDotRadius, 2 * kDotRadius};
    disc.colour = colours.ink;
    dot.add<engine::CircleCollider>().radius = kDotRadius;
    auto& contact = dot.add<DotCollider>();
    contact.dot_game_manager = *this;
    contact.dot_rotation_manager = dot_rotation_manager.ref();
    if (label.empty()) return;
    auto& number = Object::Make("Number", dot).add<engine::Text>();
    number.style.weight = 700;
    number.style.size = kDotNumber / kDotScale;
    number.colour = colours.print;
    number.sorting_order = 1;
    number.set_text(label);
  });
}

}  // namespace QV
