// The board of a level of sticks: free ones that end in an open ring, blocks between them.
#include <algorithm>

#include "core/preferences.h"
#include "engine/engine.h"
#include "game/dot_game_manager.h"
#include "game/mechanics/pp/pp_mechanic.h"
#include "game/mechanics/row.h"
#include "game/pulse.h"
#include "game/sticks.h"
#include "social/share_cards.h"

namespace QV {
namespace {

using Policy::PPAim;

constexpr float kUsualScale = 0.08f;
constexpr float kSmallestMixed = 0.65f, kLargestMixed = 1.25f;
constexpr float kFirstDegrees = 4.712389f;  // where layouts begin, a little above the right-hand point
constexpr engine::Vec2 kTipSize{0.7f, 3.1f}, kTipOffset{0, 0.7f};
constexpr int kRingPoints = 32;
constexpr float kRoundEnd = 0.016f;  // of a stick: it stays within the line of its open ring

}  // namespace

// Has to run before Build, which reads pp_level and pp_dot_scale. A Size of 1.25 gives a dot scale
// of 0.1.
void PPMechanic::Prepare(int source) {
  pp_level = Policy::PPLadder::For(source);
  Take_Ring_Row(game, pp_level);
  game.ppMode = true;
  game.totalDots = pp_level.Dots;
  game.emptySticks = pp_level.Sticks;
  game.diviThru = static_cast<float>(pp_level.DiviThru);
  game.queueDotSizeAdjustRand = pp_level.MixedSizes;
  game.controlled_dot_sizes = !pp_level.Sizes.empty();
  // An older list stays when the row has none; controlled_dot_sizes is what keeps it from being
  // used.
  if (game.controlled_dot_sizes) game.dot_size_array = pp_level.Sizes;
  pp_dot_scale = kUsualScale * pp_level.Size;
}

// Fills the ring's lists first, as Add_Empty_Sticks and Add_Block_Sticks read them, and marks the
// free ends last, once the sticks have their records.
void PPMechanic::Build(bool /*retrying*/) {
  game.Start_Rings();
  auto& ring = *game.dot_rotation_manager;
  ring.diviThru = game.diviThru;
  ring.stick_angles = pp_level.StickAngles;
  ring.stick_precision = pp_level.StickPrecision;
  ring.default_precision = pp_level.Precision;
  ring.block_angles = pp_level.BlockAngles;
  // The scales are appended below, so any left from an earlier build would put them out of step
  // with block_angles.
  ring.block_scales.clear();
  // An upper bound is enough, since it only decides how long Judge keeps looking: a dot scale of
  // 0.08 gives at least 0.1, even without mixed sizes. The list is searched only when the flag is
  // set, as an empty one has no maximum.
  float largest =
      pp_dot_scale * std::max(kLargestMixed, game.controlled_dot_sizes ? std::ranges::max(game.dot_size_array) : 0);
  for (std::size_t i = 0; i < ring.block_angles.size(); ++i) {
    ring.block_scales.push_back(pp_dot_scale *
                                static_cast<float>(Policy::PPDifficulty::BlockSizeOf(pp_level, static_cast<int>(i))));
    largest = std::max(largest, ring.block_scales.back());
  }
  pp_block_reach_max = DotGameManager::kDotRadius * largest;
  Make_Queue(game.totalDots);
  game.Start_Pulses();
  ring.Add_Empty_Sticks(game.emptySticks, game.queueDotSizeAdjustVal);
  ring.Add_Block_Sticks();
  Mark_Free_Ends();
}

// The last so many dots of the level.
void PPMechanic::Make_Queue(int dots) {
  game.Create_Dot_Queue(dots);
  const auto& sizes = game.dot_size_array;
  // With 10 dots in the level and 4 to make this starts at 6, so on a retry the dots are sized by
  // their old numbers.
  int shot = std::max(0, game.totalDotsInitial - dots);
  for (const Dot& dot : game.dot_queue) {
    const bool given = game.controlled_dot_sizes && shot < static_cast<int>(sizes.size());
    // A listed size goes first, then a mixed one, then 1. A mixed share of 0.5 gives a factor of
    // 0.95.
    const float factor = given ? sizes[static_cast<std::size_t>(shot)]
                         : game.queueDotSizeAdjustRand
                             ? engine::Mix(kSmallestMixed, kLargestMixed, game.MixedSize(shot))
                             : 1;
    dot->set_scale(pp_dot_scale * factor);
    ++shot;
  }
}

void PPMechanic::Capture_Start() {
  QVShareCards::Capture_PP_Start(game, game.Share_Board_PP(), game.qvP->current_level,
                                 game.dot_queue.empty() ? Dot() : game.dot_queue.front());
}

// --- an open ring where a dot belongs: hollow is good, solid kills

void PPMechanic::Mark_Free_Ends() {
  // Made for the level's plain dot size, whatever factor the next dot in the queue has.
  const float radius = DotGameManager::kDotRadius * pp_dot_scale;
  auto& sticks = *game.dot_line_manager;
  for (const auto& info : game.dot_rotation_manager->dots_circulating) {
    if (info->block) continue;
    auto& ring = engine::Object::Make("Free_End", game.lines_view.ref()).add<engine::Line>();
    // The points lie around the mark's own centre, so moving the mark moves the whole circle.
    ring.world_space = false;
    ring.loop = true;
    ring.sorting_order = -1;
    for (int i = 0; i < kRingPoints; ++i)
      ring.points.push_back(
          DotRotationManager::CalculateNewPosition({}, 2 * engine::kPi * static_cast<float>(i) / kRingPoints, radius));
    QVLineLook::Apply(ring, sticks.line_width * PPAim::SpokeWidthScale(info->precision));
    ring.start_colour = ring.end_colour = sticks.Stick_Colour();
    free_ends.push_back({info->sprite, ring.object()});
  }
  Place_Free_Ends();
}

std::vector<Reach> PPMechanic::Rings_In_Reach() const {
  auto reach = Mechanic::Rings_In_Reach();
  // The same distance as in Place_Free_Ends, so the two must change together.
  const float own = DotGameManager::kDotRadius * pp_dot_scale + kRoundEnd;
  Add_Circle(reach, game.centre_dot->world_position(), game.dot_rotation_manager->radius + own, own);
  return reach;
}

// Needed after the ring turns or is rewound, since the marks hang under the lines' view and not
// under their sticks. A mark stands past its tip, straight out from the hub.
void PPMechanic::Place_Free_Ends() {
  const engine::Vec3 hub = game.centre_dot->world_position();
  for (const FreeEnd& end : free_ends) {
    const engine::Vec3 tip = end.stick->world_position();
    end.mark->set_world_position(tip + engine::Normalised(tip - hub) *
                                           (DotGameManager::kDotRadius * pp_dot_scale + kRoundEnd));
  }
}

// --- what the ring does for it

void DotRotationManager::Add_Empty_Sticks(int count, float dot_size) {
  const auto sticks = static_cast<std::size_t>(std::max(0, count));
  // diviThru leaves room as if for more sticks: 8 sticks and a diviThru of 2 give 36 degrees, so
  // they span 0 to 252 and the rest stays open.
  const float apart = 360 / (diviThru + static_cast<float>(count));
  for (std::size_t i = 0; i < sticks; ++i) {
    // A list counts only when its length is exactly the number of sticks; otherwise it is passed
    // over whole.
    const float degrees = stick_angles.size() == sticks ? stick_angles[i] : apart * static_cast<float>(i);
    const float own = stick_precision.size() == sticks ? stick_precision[i] : 0;
    auto info = std::make_shared<DotInfo>();
    // Both angles start equal, so a new stick does not seem to have turned already.
    info->angle = info->prev_angle = (degrees + kFirstDegrees) * engine::kDegrees;
    info->radius = radius;
    info->precision = own > 0 ? own : default_precision;
    // Look and Contact know a free stick by this name.
    auto& tip = engine::Object::Make("Empty_Stick", dot_parent.ref());
    tip.set_world_position(CalculateNewPosition(object().world_position(), info->angle, radius));
    tip.set_scale(dot_size);
    auto& reach = tip.add<engine::BoxCollider>();
    reach.size = kTipSize;
    reach.offset = kTipOffset;
    info->sprite = tip;
    dot_line_manager->AddDot(tip, false, Policy::PPAim::SpokeWidthScale(info->precision));
    dots_circulating.push_back(std::move(info));
    blank_dots.emplace_back(tip);
  }
}

void DotRotationManager::Add_Block_Sticks() {
  for (std::size_t i = 0; i < block_angles.size(); ++i) {
    auto info = std::make_shared<DotInfo>();
    info->angle = info->prev_angle = (block_angles[i] + kFirstDegrees) * engine::kDegrees;
    info->radius = radius;
    info->block = true;
    // A missing or non-positive scale falls back to the usual one. Look measures the block by this
    // number, not by the object.
    info->block_scale = i < block_scales.size() && block_scales[i] > 0 ? block_scales[i] : kUsualScale;
    auto& block =
        dot_game_manager->Make_Dot("Block_Dot", CalculateNewPosition(object().world_position(), info->angle, radius));
    block.set_scale(info->block_scale);
    // Hits on a block are worked out by PPAim::FirstContact, not by colliders.
    block.find<engine::CircleCollider>()->set_enabled(false);
    info->sprite = block;
    dot_line_manager->AddDot(block, false);
    dots_circulating.push_back(std::move(info));
    block_sticks.emplace_back(block);
  }
}

void DotRotationManager::Set_Dot_Entangled(Ref<engine::Object> stick, Ref<engine::Object> dot) {
  if (const auto info = Get_Dot_Info(stick)) info->entangled_obj = dot, info->stuck = false;
}

// Makes the stick solid for later shots. The offsets run along and across the stick, so they stay
// true as it turns.
void DotRotationManager::Set_Dot_Stuck(Ref<engine::Object> stick, Ref<engine::Object> dot, float along, float across) {
  const auto info = Get_Dot_Info(stick);
  if (!info) return;
  info->entangled_obj = dot;
  info->stuck = true;
  info->stuck_along = along;
  info->stuck_across = across;
}

// Must agree with PPAim::OnRing, which judges the same dot. For a tip at (0, -2) under the centre,
// out is (0, -1) and sideways is (1, 0), so offsets of 0.11 and 0.12 give (0.12, -2.11).
engine::Vec3 DotRotationManager::Stuck_Position(engine::Vec3 centre, engine::Vec3 tip, const DotInfo& info) const {
  const engine::Vec3 out = engine::Normalised(tip - centre);
  return tip + out * info.stuck_along + engine::Vec3{-out.y, out.x, 0} * info.stuck_across;
}

}  // namespace QV
