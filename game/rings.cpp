// The rings of a board, the main one first. What a level does to its ring it does to every one.
#include <algorithm>

#include "core/preferences.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/outcome/dot_light_dark_manager.h"
#include "game/outcome/dot_passed_movement.h"
#include "game/overlapping_ring.h"
#include "game/pulse.h"
#include "game/sticks.h"

namespace QV {
namespace {

constexpr float kHubRadius = 0.675f;
constexpr float kBoardUnit = 0.0425f;  // world units for a font size of 1
constexpr float kNumberAbove = 0.03f, kWordBelow = 0.365f;

void Label_Hub(engine::Object& hub, std::string_view name, float y, float size, float spacing, engine::Colour colour) {
  auto& text = engine::Object::Make(name, hub).add<engine::Text>();
  text.object().set_y(y);
  text.style.weight = 700;
  text.style.size = size;
  text.style.spacing = spacing;
  text.unit = kBoardUnit;
  text.colour = colour;
  text.sorting_order = 2;
}

Ref<CentreRythmicPulse> Pulse_Of(const Ref<DotRotationManager>& ring) {
  return ring->object().find<CentreRythmicPulse>();
}

}  // namespace

// Builds a hub with its disc, two labels, ring, lines and pulse, and links ring and lines to each
// other, since both work through the other. The pass movement is added switched off. The new ring
// goes to the end of rings, so the order of calls is the order of the list.
DotRotationManager& DotGameManager::Add_Ring(std::string_view name, engine::Vec3 at, float hub_scale) {
  Object& hub = Object::Make(name);
  hub.set_position(at);
  hub.set_scale(hub_scale);
  auto& disc = hub.add<engine::Sprite>();
  disc.picture = engine::Picture::Disc();
  disc.size = {2 * kHubRadius, 2 * kHubRadius};
  const BoardColours colours = BoardColours::Of(*qvP);
  disc.colour = colours.ink;
  disc.sorting_order = 1;
  if (board_colours) board_colours->layer_1.emplace_back(disc);
  Label_Hub(hub, "Number_Label", kNumberAbove, 18.6f, -4.5f, colours.print);
  Label_Hub(hub, "Level_Label", -kWordBelow, 2.9f, 8, colours.print);

  auto& ring = hub.add<DotRotationManager>();
  auto& sticks = hub.add<DotLineManager>();
  hub.add<CentreRythmicPulse>();
  ring.dot_game_manager = *this;
  sticks.dot_game_manager = *this;
  ring.dot_line_manager = sticks;
  ring.dot_parent = dot_parent.ref();
  sticks.dot_rotation_manager = ring;
  sticks.line_renderer_parent = lines_view.ref();
  auto& movement = hub.add_off<DotPassedMovement>();
  movement.dot_rotation_manager = ring;
  movement.dot_line_manager = sticks;
  rings.emplace_back(ring);
  return ring;
}

Ref<DotRotationManager> DotGameManager::Ring_Of(const Object& dot) const {
  const auto contact = dot.find<DotCollider>();
  // A dot without a contact, or whose contact names no ring, counts as the main ring's.
  return contact && contact->dot_rotation_manager ? contact->dot_rotation_manager : dot_rotation_manager.ref();
}

void DotGameManager::Start_Rings() {
  centre_dot->set_active(true);
  canStopActive = slowTimeTapActive = false;
  // Must come before the loop, which reads start for the main ring as for the others.
  dot_rotation_manager->start = {currentSpeed, radius, normalDirection};
  for (const auto& ring : rings) {
    ring->dot_line_manager->set_enabled(true);
    ring->set_enabled(true);
    ring->stopRotating = false;
    ring->ppMode = ppMode;
    ring->rot_speed = ring->start.speed;
    ring->radius = ring->start.radius;
    ring->normalDirection = ring->start.normalDirection;
    // A ring that starts against the level's direction is marked, so that it stays opposed to the
    // others each time Direction_Alternate runs.
    ring->alternate_inverted = ring->normalDirection != normalDirection;
    ring->speed_varied = speed_varied;
    ring->speedVary = speedVary;
    ring->speedChange = speedChange;
    ring->alternateDirection = alternateDirection;
    ring->alterVary = alterVary;
    ring->dynamic_radius = false;
    ring->diviThru = 0;
  }
}

// Needs the values that Start_Rings copies into the rings. Both calls act at once and then arm
// their timers, so the first change comes immediately. The test for speedVary also keeps
// Speed_Vary from dividing by 0.
void DotGameManager::Start_Ring_Timers() {
  for (const auto& ring : rings) {
    if (speedVary > 0) ring->Speed_Vary();
    if (alternateDirection) ring->Direction_Alternate();
  }
  Tick(canStop, "Can_Stop_Full", canStopVary, &DotGameManager::Can_Stop_Full);
}

void DotGameManager::Can_Stop_Full() {
  // Start_Rings clears canStopActive, so the first call leaves the rings turning and the second
  // one stops them.
  for (const auto& ring : rings) ring->stopRotating = canStopActive;
  canStopActive = !canStopActive;
}

void DotGameManager::Apply_Tap_Modifiers() {
  const bool slows = slowTimeTap && slowDownRatio > 0;
  for (const auto& ring : rings) {
    if (directionChangeTap) ring->normalDirection = !ring->normalDirection;
    // Taps alternate between slower and back: with a ratio of 1.5, a speed of 30 becomes 20, then
    // 30 again. The flag flips after the loop so that all rings change the same way.
    if (slows) ring->rot_speed = slowTimeTapActive ? ring->rot_speed * slowDownRatio : ring->rot_speed / slowDownRatio;
  }
  if (slows) slowTimeTapActive = !slowTimeTapActive;
}

void DotGameManager::Start_Pulses(bool retrying) {
  for (const auto& ring : rings) {
    auto queued = static_cast<int>(
        std::ranges::count_if(dot_queue, [&](const Ref<Object>& dot) { return dot && Ring_Of(*dot) == ring; }));
    if (dot_queue.empty() && ring == dot_rotation_manager) queued = totalDots;  // a board without a queue
    const auto pulse = Pulse_Of(ring);
    // A retry keeps the count from the level's start and takes the missing dots as landed: 10 at
    // the start with 4 still queued begins at 6 landed. Otherwise both counts are equal and none
    // has landed.
    const int all = retrying ? pulse->dots_at_started : queued;
    pulse->Begin(all, all - queued);
    pulse->Set_Final_Dot_Tension(totalDots == 1);
  }
}

void DotGameManager::Feel_Landing_On(const Ref<DotRotationManager>& ring) {
  Pulse_Of(ring)->dots_landed += 1;
  // The landing counts for one ring, but the last dot is a matter of the whole board, so all rings
  // tense up together.
  if (totalDots != 1) return;
  for (const auto& each : rings) Pulse_Of(each)->Set_Final_Dot_Tension(true);
}

void DotGameManager::Stop_Rings() {
  for (const auto& ring : rings) {
    // A Speed_Vary timer that still fires only multiplies or divides this 0, so the ring stays
    // still.
    ring->rot_speed = 0;
    Pulse_Of(ring)->game_over = true;
  }
}

void DotGameManager::Capture_Pre_Shot_State() {
  for (const auto& ring : rings) ring->Capture_Pre_Shot_State();
  overlappingDotManager->Capture_Pre_Shot_State();
}

bool DotGameManager::Restore_Pre_Shot_State() {
  bool restored = true;
  // The call stands before the && so that every ring is restored even after one has reported
  // false; the other way round, the rest would be skipped.
  for (const auto& ring : rings) restored = ring->Restore_Pre_Shot_State() && restored;
  return restored;
}

}  // namespace QV
