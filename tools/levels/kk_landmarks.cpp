/*
 * Holds the levels with fixed traits and finds them by number. Each entry can carry a card, a
 * lesson name and a hold function that writes into a draft and flags what the designer must not
 * redraw. A hold also closes its row to the spreading of features, so it has to set everything
 * that its lesson depends on. Entries without one only add a card.
 */
#include "tools/levels/kk_landmarks.h"

#include <algorithm>
#include <vector>

#include "tools/levels/features.h"

namespace levels {
namespace {

using Level = QV::Policy::KKLadder::Level;

// Both lie outside the speeds of every role, 43 to 94, so only a landmark that sets speed_set
// reaches them.
constexpr float kSlowest = 42, kFastest = 99;

// Makes one size per dot, so the queues have to be set before this is called.
void Uniform(Level& l, std::initializer_list<int> sides, float size) {
  for (int side : sides) l.QueueSizes[side].assign(l.QueueCount(side), size);
}
// With the flag set, the designer keeps these queues and the pattern name and skips its own dot
// limits.
void Queue(KKDraft& d, std::array<int, 4> queues, std::string_view pattern) {
  d.level.Queues = queues;
  d.level.Pattern = pattern;
  d.queues_set = true;
}
// Built once and kept until the program ends, so pointers to its entries stay valid.
const std::vector<KKLandmark>& Landmarks() {
  static const std::vector<KKLandmark> landmarks = {
      {16, "NEW! TAPS CHANGE DIRECTION!", "dir_tap",
       [](KKDraft& d) {
         Queue(d, {2, 2, 0, 0}, "corner");
         d.level.TapReverses = true;
       }},
      {25, "LEVEL 25!", "", {}},
      {26, "NEW! SPEED CHANGES!", "speed",
       [](KKDraft& d) {
         d.level.SpeedVary = 1.68f;
         // Closed rows do not pass through Shape, so the interval is given here; it matches what
         // Shape works out for 1.68.
         d.level.SpeedEvery = 2.48f;
       }},
      {41, "NEW! THE RING CAN STOP!", "stop", [](KKDraft& d) { d.level.StopEvery = 1.03f; }},
      {46, "NEW! SMALL DOTS!", "small",
       [](KKDraft& d) {
         Queue(d, {1, 3, 1, 3}, "uneven");
         Uniform(d.level, {1, 3}, 0.8f);
       }},
      {50, "LEVEL 50!", "", {}},
      {56, "NEW! MIXED SIZES!", "mixed",
       [](KKDraft& d) {
         Queue(d, {2, 2, 2, 2}, "all");
         // Two sizes for each side, one for each dot of its queue.
         d.level.QueueSizes = {{{0.85f, 1.3f}, {1, 1.15f}, {1.3f, 0.9f}, {1.1f, 0.85f}}};
       }},
      {66, "NEW! SHOT SPEED CHANGES!", "pace", [](KKDraft& d) { d.level.ShotTimeAlt = 0.25f; }},
      {81, "NEW! EACH SIDE ITS OWN SIZE!", "sides",
       [](KKDraft& d) {
         Queue(d, {3, 3, 0, 0}, "corner");
         Uniform(d.level, {0}, 1);
         Uniform(d.level, {1}, 1.3f);
       }},
      {91, "NEW! DOUBLE TROUBLE!", "double",
       [](KKDraft& d) {
         d.level.SpeedVary = 1.89f;
         d.level.SpeedEvery = 2.18f;
         d.level.TapReverses = true;
       }},
      {121, "NEW! SPEED SURGES!", "surge",
       [](KKDraft& d) {
         d.level.SpeedVary = 1.78f;
         d.level.SpeedEvery = 1.95f;
         d.level.Surge = true;
       }},
      {137, "", "",
       [](KKDraft& d) {
         d.level.Speed = kSlowest;
         d.speed_set = true;
       }},
      {146, "", "",
       [](KKDraft& d) {
         Queue(d, {4, 0, 0, 0}, "one");
         d.level.Speed = kFastest;
         d.speed_set = true;
       }},
      {150, "LEVEL 150. HALFWAY!", "", {}},
      {171, "NEW! TRIPLE TWIST!", "triple",
       [](KKDraft& d) {
         Queue(d, {2, 0, 2, 0}, "pair");
         Uniform(d.level, {0, 2}, 1.3f);
         d.level.SpeedVary = 2.16f;
         d.level.SpeedEvery = 1.81f;
         d.level.TapReverses = true;
         d.level.NormalDirection = false;
       }},
      {194, "", "",
       [](KKDraft& d) {
         // 13 is also the longest queue that Compose accepts when it draws one itself.
         Queue(d, {0, 13, 0, 2}, "lopsided");
       }},
      {196, "", "",
       [](KKDraft& d) {  // four walls of five
         Queue(d, {2, 0, 2, 0}, "pair");
         // Walls start 90 degrees apart and their blanks 11: the first runs 12.5, 23.5, 34.5,
         // 45.5, 56.5 and the second starts at 102.5.
         for (int i = 0; i < 20; ++i) d.level.BlankAngles.push_back(float(Rounded(12.5 + i / 5 * 90 + i % 5 * 11, 1)));
         d.level.BlankSizes.assign(20, 1);
         d.level.Layout = "cluster";
         d.blanks_set = true;
       }},
      {200, "LEVEL 200!", "", {}},
      {251, "NEW! FOUR AT ONCE!", "quad",
       [](KKDraft& d) {
         Queue(d, {2, 0, 2, 0}, "pair");
         Uniform(d.level, {0, 2}, 1.3f);
         d.level.SpeedVary = 2.3f;
         d.level.SpeedEvery = 1.6f;
         d.level.StopEvery = 0.7f;
         d.level.TapReverses = true;
         d.level.NormalDirection = false;
       }},
      {254, "", "",
       [](KKDraft& d) {
         Queue(d, {6, 6, 6, 6}, "all");
         d.level.Size = 0.9f;
         d.level.BlankAngles = {33};
         d.level.Layout = "even";
         d.level.BlankSizes = {0.8f};
         d.level.Speed = 43;
         // Together with Queue this leaves no queue, blank or speed to draw, so the row passes
         // only if it reaches the goal, perhaps after easing.
         d.blanks_set = d.speed_set = true;
       }},
      {275, "LEVEL 275. THE FINAL 25", "", {}},
      {299, "ONE MORE TO GO", "", {}}};
  return landmarks;
}

}  // namespace

// The pointer leads into the static list, so the caller neither owns nor frees it.
const KKLandmark* KKLandmarkOf(int level) {
  const auto found =
      std::find_if(Landmarks().begin(), Landmarks().end(), [=](const KKLandmark& l) { return l.level == level; });
  return found == Landmarks().end() ? nullptr : &*found;
}

}  // namespace levels
