#include <algorithm>
#include <cmath>
#include <utility>

#include "core/preferences.h"
#include "engine/engine.h"
#include "engine/sight.h"
#include "game/dot_game_manager.h"
#include "game/outcome/dot_light_dark_manager.h"
#include "game/outcome/highlight_overlap.h"
#include "game/outcome/iso_view.h"
#include "policy/rules/iso_view.h"

namespace QV {
namespace {

constexpr float kElevation = 30;
constexpr double kScanEvery = 0.1;               // seconds
constexpr double kWiden = 0.005, kWidest = 1.6;  // steps of the fit, and where it ends
constexpr float kSideRoom = 24;                  // canvas units
constexpr float kDark = 0.42f, kLight = 0.15f;

engine::Quat Turn_For(double yaw, double elevation = kElevation) {
  return engine::Quat::AboutZ(static_cast<float>(-yaw)) * engine::Quat::AboutX(static_cast<float>(elevation - 90));
}

}  // namespace

void QVIsoView::Begin(DotGameManager& game) {
  Active = {};
  if (!game.camera_obj) return;
  auto& view = engine::Object::Make("Iso_View").add<QVIsoView>();
  view.Configure(game);
  Active = view;
}

void QVIsoView::Configure(DotGameManager& controller) {
  game = controller;
  logic = controller.camera_obj;
  solid = engine::Material::Load("Iso/QVIso3D");
  cast = engine::Material::Load("Iso/QVIso3DShadow");
  overlap_material = engine::Material::Load("Iso/QVIso3DOverlap");

  auto& eye = engine::Object::Make("Iso_Camera", object()).add<engine::Camera>();
  view = eye;
  eye.orthographic = false;
  eye.field_of_view = 35;
  eye.near_plane = 0.1f;
  eye.far_plane = 240;
  const auto interface = 1u << static_cast<int>(engine::Layer::Interface);
  eye.layers = ~interface;
  eye.order = logic->order - 1;
  logic->layers = interface;  // it stays the camera of the board's logic
  logic->clears = false;
  if (controller.highlight_overlap) controller.highlight_overlap->lens_hidden = true;
  Face(yaw);
  Scan();
  Follow();
}

void QVIsoView::Face(double to) {
  yaw = to;
  turn = Turn_For(yaw);
  const auto slant = Policy::IsoView::ShadowSlant(yaw);
  engine::board_light().slant = {static_cast<float>(slant.x), static_cast<float>(slant.y)};
}

void QVIsoView::Set_Board(Policy::JJ2Ladder::Mechanic mechanic) {
  End_Spin();
  Face(Policy::IsoView::YawFor(mechanic));
  fit = Policy::IsoView::FitFor(mechanic);
  centre_shift = 0;
  centre_pending = Policy::IsoView::CentresOnHubs(mechanic);
  next_scan = 0;
  floor_pending = width_pending = true;
  in_reach.clear();
  if (view) Follow();
}

void QVIsoView::Centre_On_Hubs() {
  engine::Vec2 sum;
  for (const auto& ring : game->rings) sum = sum + engine::Vec2(ring->object().world_position());
  const engine::Vec2 middle = sum * (1 / static_cast<float>(game->rings.size()));
  const engine::Vec2 off = middle - engine::Vec2(logic->object().world_position());
  centre_shift = static_cast<float>(Policy::IsoView::CentreShift(off.x, off.y, yaw));
  centre_size = logic->size;
}

bool QVIsoView::In_Sight(const Ref<engine::Object>& piece, float radius) const {
  const auto disc = piece ? piece->find<engine::Sprite>() : nullptr;
  if (!disc) return true;
  float half = std::max(radius, disc->world_radius());
  if (const auto sign = piece->find_in_children<engine::Text>())
    half = std::max(half, sign->ink().width / 2 * sign->object().world_scale().x);
  const engine::Vec3 at = piece->world_position(), right = turn * engine::Vec3{half, 0, 0};
  const float room = kSideRoom * engine::Screen::pixels_per_unit();
  return view->WorldToScreen(at - right).x >= room &&
         view->WorldToScreen(at + right).x <= static_cast<float>(engine::Screen::width()) - room;
}

void QVIsoView::Widen_For_Pieces() {
  const auto seen = [this](const Reached& one) { return In_Sight(one.piece, one.radius); };
  for (Follow(); fit < kWidest && !std::ranges::all_of(in_reach, seen); Follow()) fit += kWiden;
}

float QVIsoView::Slide() const { return centre_size <= 0 ? 0 : centre_shift * logic->size / centre_size; }

void QVIsoView::Follow() {
  engine::Vec3 target = logic->object().world_position();
  target.z = 0;
  double half = logic->size * fit, slide = Slide();
  if (spin.on && spin.focus) {
    const auto e = static_cast<float>(std::clamp(spin.amount, 0.0, 1.0));
    target = engine::Mix(target, engine::Vec3(engine::Vec2(spin.focus->world_position())), e);
    slide *= 1 - spin.amount;
    half += (spin.half - half) * e;
  }
  view->size = static_cast<float>(half);
  view->background = engine::board_light().ground = logic->background;
  if (game->qvP) engine::shown_through() = BoardColours::Of(*game->qvP).print;
  engine::board_light().shadow = game->qvP && game->qvP->dark_mode ? kDark : kLight;
  const auto distance = static_cast<float>(Policy::IsoView::CameraDistance(half));
  auto& eye = view->object();
  eye.set_world_rotation(turn);
  eye.set_world_position(target + turn * engine::Vec3{static_cast<float>(slide), 0, -distance});
}

void QVIsoView::OnLateFrame() {
  if (!logic || !view || !game) return;
  if (centre_pending) {
    centre_pending = false;
    Centre_On_Hubs();
  }
  if (std::exchange(width_pending, false)) Widen_For_Pieces();
  Step_Spin();
  Follow();
  if (engine::Time::unscaled_now() >= next_scan || engine::Renderer::All().size() != drawn) {
    next_scan = engine::Time::unscaled_now() + kScanEvery;
    Scan();
    drawn = engine::Renderer::All().size();
    if (floor_pending && balls.size() > 1) Set_Floor(), floor_pending = false;  // a hub alone tells nothing
  }
  std::erase_if(labels, [](const Label& label) {
    if (label.text) return false;
    if (label.print) label.print->object().Destroy();
    return true;
  });
  std::erase_if(balls, [](const Solid& one) { return !one.sprite || !one.ball; });
  std::erase_if(tubes, [](const Rod& one) {
    if (one.line && one.tube) return false;
    if (one.tube) one.tube->object().Destroy();
    return true;
  });
  for (auto& label : labels) Seat(label);
  for (const auto& ball : balls) Sync_Ball(ball);
  for (const auto& tube : tubes) Sync_Tube(tube);
  Sync_Overlap();
}

engine::Vec2 QVIsoView::Logic_Screen(engine::Vec2 pixel) const {
  const auto width = static_cast<double>(engine::Screen::width()),
             height = static_cast<double>(engine::Screen::height());
  const double slide = logic->size > 0 ? height * Slide() / (2 * view->size) : 0;
  const double x = width / 2, y = height / 2;  // the picture may still be on its way home
  const double home_x = x + (pixel.x - x - view->moved.x * x) / view->enlarged,
               home_y = y + (pixel.y - y - view->moved.y * y) / view->enlarged;
  const auto at = Policy::IsoView::LogicScreen(home_x + slide, home_y, x, y, yaw, fit, height / 2);
  return {static_cast<float>(at.x), static_cast<float>(at.y)};
}

engine::Vec2 QVIsoView::Logic_Delta(engine::Vec2 delta) const {
  const auto width = static_cast<double>(engine::Screen::width()),
             height = static_cast<double>(engine::Screen::height());
  const double x = width / 2, y = height / 2;
  const auto d = Policy::IsoView::LogicDelta(x, y, delta.x, delta.y, x, y, yaw, fit, height / 2);
  return {static_cast<float>(d.x), static_cast<float>(d.y)};
}

void QVIsoView::OnDestroy() {
  if (Active == this) Active = {};
}

}  // namespace QV
