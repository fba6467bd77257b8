/*
 * Sets up a level's rings in the scene and answers where things on that board lie. Prep_WW_Board
 * stores the level and derives the dot scale and the gap that the later calls read, so it comes
 * first. WW_Build_Rings then fixes ww_origin and places the hubs, and WW_Add_Blanks puts the ready
 * dots on them. Board coordinates become world positions by adding ww_origin in In_World. Ring k
 * of the level and game.rings[k] are matched by index throughout.
 */
#include "game/mechanics/ww/ww_rings.h"

#include "core/reliability.h"
#include "engine/engine.h"
#include "game/mechanics/kk/rules/kk_queues.h"
#include "game/mechanics/row.h"
#include "game/pulse.h"
#include "game/sticks.h"

namespace QV {
namespace {

using Policy::KKQueues, Policy::WWBoard, Policy::WWDifficulty;

constexpr float kRingOfAFullHub = 1.8f;  // for which the scene's hub is made
constexpr const char* kMirrored[] = {"Number_Label", "Level_Label"};

void Copy_Label(const engine::Text& from, engine::Text& to) {
  const engine::Object& source = from.object();
  engine::Object& copy = to.object();
  // Activity, text and position are written only where they differ, so a label that stays as it
  // was causes no setter calls.
  if (copy.active_self() != source.active_self()) copy.set_active(source.active_self());
  if (to.text() != from.text()) to.set_text(from.text());
  to.style.size = from.style.size;
  to.colour = from.colour;
  if (copy.position() != source.position()) copy.set_position(source.position());
}

}  // namespace

void WWRings::Prep_WW_Board(Policy::WWLadder::Level level) {
  ww_level = std::move(level);
  // A level without rings throws here, when ww_level is already replaced but the game is still
  // untouched.
  const auto& main = ww_level.Rings.at(0);
  Take_Level_Row(game, ww_level);
  game.currentSpeed = main.Speed;
  game.radius = main.Radius;
  game.normalDirection = !main.Clockwise;
  ww_dot_scale = WWDifficulty::BaseScale(ww_level);
  ww_gap = WWBoard::GapFor(ww_level);
}

void WWRings::WW_Build_Rings() {
  const auto& camera = *game.camera_obj;
  const auto place = WWBoard::Placement(ww_level);
  // The height is taken from camera_home_y, not from where the camera stands now, while x follows
  // the camera's present position.
  ww_origin = {camera.object().position().x + static_cast<float>(place.x),
               game.camera_home_y + static_cast<float>(place.y), game.centre_dot->world_position().z};
  for (int k = 0; k < ww_level.RingCount(); ++k) {
    const auto& ring = ww_level.Rings[k];
    const engine::Vec3 at = In_World({ring.X, ring.Y});
    // Rings from an earlier build are used again. With one ring in the game and three in the
    // level, only k = 1 and k = 2 are added. Add_Ring has to append, because the next line indexes
    // by k.
    if (k == static_cast<int>(game.rings.size())) game.Add_Ring("WW_Circle_" + std::to_string(k), at);
    engine::Object& hub = game.rings[k]->object();
    hub.set_position(at);
    // A ring of radius 1.8 gets scale 1, others in proportion to their disc. Rebase_Scale follows
    // once this scale is set.
    hub.set_scale(WWBoard::DiscScale(ring.Radius) / WWBoard::DiscScale(kRingOfAFullHub));
    hub.find<CentreRythmicPulse>()->Rebase_Scale();
    game.rings[k]->start = {ring.Speed, ring.Radius, !ring.Clockwise};
  }
  game.Start_Rings();
  game.Widen_View(WWBoard::FitSize(ww_level, game.camera_home_size, camera.aspect()));
}

void WWRings::WW_Add_Blanks() {
  for (int k = 0; k < ww_level.RingCount(); ++k) {
    const auto& ring = ww_level.Rings[k];
    std::vector<float> scales;
    // The scales run parallel to ring.Blanks: a dot scale of 0.1 and a size of 1.5 give 0.15.
    for (int i = 0; i < static_cast<int>(ring.Blanks.size()); ++i)
      scales.push_back(ww_dot_scale * static_cast<float>(WWDifficulty::BlankSize(ring, i)));
    game.rings[k]->Add_KK_Blanks(ring.Blanks, scales);
  }
}

std::vector<Reach> WWRings::In_Reach() const {
  std::vector<Reach> reach;
  for (int k = 0; k < ww_level.RingCount(); ++k)
    Mechanic::Add_Circle(reach, game.rings[k]->object().world_position(), ww_level.Rings[k].Radius,
                         static_cast<float>(WWDifficulty::LargestOnRing(ww_level, k)));
  return reach;
}

void WWRings::WW_Mirror_Labels() {
  for (const char* name : kMirrored) {
    const auto& from = *game.centre_dot->child(name)->find<engine::Text>();
    // Starts at 1 because ring 0 is the source. With a single ring nothing is copied.
    for (std::size_t k = 1; k < game.rings.size(); ++k)
      Copy_Label(from, *game.rings[k]->object().child(name)->find<engine::Text>());
  }
}

engine::Vec3 WWRings::In_World(WWBoard::Point on_board) const {
  return ww_origin + engine::Vec3(static_cast<float>(on_board.x), static_cast<float>(on_board.y));
}

engine::Vec3 WWRings::Place(int feed, int slots_back) const {
  return In_World(WWBoard::SlotPosition(ww_level, feed, slots_back, ww_gap));
}

engine::Vec3 WWRings::Entry(int feed) const { return In_World(WWBoard::Entry(ww_level, feed)); }

const Ref<DotRotationManager>& WWRings::Ring_Fed_By(int feed) const {
  // Both look-ups use at(), so a wrong feed or ring number throws instead of reading past the end.
  return game.rings.at(ww_level.Feeds.at(feed).Ring);
}

void WWRings::Land(const Ref<engine::Object>& dot, int feed) {
  const auto& ring = Ring_Fed_By(feed);
  // The angle follows from the feed's side alone, not from where the dot is. The caller therefore
  // puts the dot at Entry(feed) first.
  const auto degrees = static_cast<float>(KKQueues::EntryDegrees(ww_level.Feeds.at(feed).Side));
  ring->dot_line_manager->AddDot(dot, true);
  ring->Join_At(dot, degrees * engine::kDegrees);
}

int WWRings::Ring_At(engine::Vec2 pixel) const {
  const engine::Vec3 at = game.camera_obj->ScreenToWorld(pixel);
  std::vector<double> x, y, radius;
  for (const auto& ring : game.rings) {
    const engine::Vec3 centre = ring->object().world_position();
    x.push_back(centre.x);
    y.push_back(centre.y);
    // This is the radius that the ring has now, whereas In_Reach takes the level's. YVMechanic
    // raises a negative answer to 0.
    radius.push_back(ring->radius);
  }
  return WWBoard::Area(at.x, at.y, x, y, radius);
}

}  // namespace QV
