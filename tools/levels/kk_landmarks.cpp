#include "tools/levels/kk_landmarks.h"

#include <algorithm>
#include <vector>

#include "tools/levels/features.h"

namespace levels {
namespace {

using Level = QV::Policy::KKLadder::Level;

constexpr float kSlowest = 42, kFastest = 99;

void Uniform(Level& l, std::initializer_list<int> sides, float size) {
  for (int side : sides) l.QueueSizes[side].assign(l.QueueCount(side), size);
}
void Queue(KKDraft& d, std::array<int, 4> queues, std::string_view pattern) {
  d.level.Queues = queues;
  d.level.Pattern = pattern;
  d.queues_set = true;
}
const std::vector<KKLandmark>& Landmarks() {
  static const std::vector<KKLandmark> landmarks = {
      {16, "NEW! TAPS CHANGE DIRECTION!", "dir_tap",
       [](KKDraft& d) {
         Queue(d, {2, 2, 0, 0}, "corner");
         d.level.TapReverses = true;
       }},
      {21, "NEW! TAPS CHANGE SPEED!", "slow_tap",
       [](KKDraft& d) {
         Queue(d, {0, 2, 2, 0}, "corner");
         d.level.TapSlowRatio = 1.65f;
       }},
      {23, "NEW! GAPS IN THE QUEUES!", "gaps",
       [](KKDraft& d) {
         Queue(d, {2, 1, 2, 1}, "weave");
         d.level.Slots = {"o.o", ".o", "o.o", ".o"};
       }},
      {25, "LEVEL 25!", "", {}},
      {26, "NEW! SPEED CHANGES!", "speed",
       [](KKDraft& d) {
         d.level.SpeedVary = 1.68f;
         d.level.SpeedEvery = 2.48f;
       }},
      {31, "NEW! BIG DOTS!", "big",
       [](KKDraft& d) {
         Queue(d, {2, 1, 2, 1}, "uneven");
         Uniform(d.level, {0, 2}, 1.3f);
       }},
      {36, "NEW! SLOW SHOTS!", "slow_shot", [](KKDraft& d) { d.level.ShotTime = 0.24f; }},
      {41, "NEW! THE RING CAN STOP!", "stop", [](KKDraft& d) { d.level.StopEvery = 1.03f; }},
      {46, "NEW! SMALL DOTS!", "small",
       [](KKDraft& d) {
         Queue(d, {1, 3, 1, 3}, "uneven");
         Uniform(d.level, {1, 3}, 0.8f);
       }},
      {50, "LEVEL 50!", "", {}},
      {51, "NEW! RING DOTS PULSE!", "pulse", [](KKDraft& d) { d.level.PulseEvery = 1.46f; }},
      {56, "NEW! MIXED SIZES!", "mixed",
       [](KKDraft& d) {
         Queue(d, {2, 2, 2, 2}, "all");
         d.level.QueueSizes = {{{0.85f, 1.3f}, {1, 1.15f}, {1.3f, 0.9f}, {1.1f, 0.85f}}};
       }},
      {61, "NEW! BEAT THE CLOCK!", "clock",
       [](KKDraft& d) {
         Queue(d, {1, 1, 1, 1}, "all");
         d.level.TimeLimit = 9;
       }},
      {66, "NEW! SHOT SPEED CHANGES!", "pace", [](KKDraft& d) { d.level.ShotTimeAlt = 0.25f; }},
      {71, "NEW! SMALLER RING!", "ring", [](KKDraft& d) { d.level.Radius = 1.52f; }},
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
      {100, "LEVEL 100!", "",
       [](KKDraft& d) {
         d.level.Choose = true;
         d.level.NormalDirection = false;
         d.level.TimeLimit = 1;
         d.level.Radius = 1.51f;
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
         Queue(d, {0, 13, 0, 2}, "lopsided");
       }},
      {196, "", "",
       [](KKDraft& d) {  // four walls of five
         Queue(d, {2, 0, 2, 0}, "pair");
         for (int i = 0; i < 20; ++i) d.level.BlankAngles.push_back(float(Rounded(12.5 + i / 5 * 90 + i % 5 * 11, 1)));
         d.level.BlankSizes.assign(20, 1);
         d.level.Layout = "cluster";
         d.blanks_set = true;
       }},
      {200, "LEVEL 200!", "", {}},
      {250, "LEVEL 250!", "", {}},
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
         d.blanks_set = d.speed_set = true;
       }},
      {275, "LEVEL 275. THE FINAL 25", "", {}},
      {280, "", "",
       [](KKDraft& d) {
         Queue(d, {12, 5, 3, 4}, "spine");
         d.level.Slots = {"oooooooooooo", "o..oooo", "...oo..o", "...oo...oo"};
         d.level.Speed = 93;
         d.level.AlterEvery = 3;
         d.level.TimeLimit = 25;
         d.level.Size = 0.9f;
         d.blanks_set = d.speed_set = true;
       }},
      {299, "ONE MORE TO GO", "", {}},
      {300, "THE FINAL LEVEL!", "", [](KKDraft& d) {
         Queue(d, {5, 0, 5, 0}, "pair");
         d.level.QueueSizes = {{{0.75f, 0.9f, 1, 0.9f, 0.75f}, {}, {0.75f, 0.9f, 1, 0.9f, 0.75f}, {}}};
         d.level.NormalDirection = false;
         d.level.Speed = 81;
         d.level.SpeedVary = 2.3f;
         d.level.SpeedEvery = 1.6f;
         d.level.StopEvery = 0.7f;
         d.level.PulseEvery = 1;
         d.level.Size = 0.9f;
         for (int i = 0; i < 12; ++i) d.level.BlankAngles.push_back(float(Rounded(20.8 + 30 * i, 1)));
         d.level.BlankSizes = {0.8f, 1, 0.8f, 1, 0.8f, 1, 0.8f, 1, 0.8f, 1, 0.8f, 1};
         d.level.Layout = "even";
         d.blanks_set = d.speed_set = true;
       }}};
  return landmarks;
}

}  // namespace

const KKLandmark* KKLandmarkOf(int level) {
  const auto found =
      std::find_if(Landmarks().begin(), Landmarks().end(), [=](const KKLandmark& l) { return l.level == level; });
  return found == Landmarks().end() ? nullptr : &*found;
}

}  // namespace levels
