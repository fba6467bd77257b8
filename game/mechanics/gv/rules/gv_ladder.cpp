/*
 * Holds the loop outlines and the level rows, and expands a compact row into the full level that
 * the board is built from. Row copies the numbers, flips the outline, gathers the shooters from
 * two lists and derives the card and the note. The note counts the shooters, so it has to come
 * last.
 */
#include "game/mechanics/gv/rules/gv_ladder.h"

#include "base/numbers.h"

namespace QV::Policy {
namespace {

using Outline = GVLadder::Outline;

// One loop of each form; rows turn them, mirror them and put them on their heads.
constexpr Outline kNotch = {.points = {0.01,  3.03, -1.51, 2.63, -1.59, 0.03, -1.51, -2.57, -0.54, -2.97, -0.27,
                                       -1.71, 0.29, -1.71, 0.56, -2.97, 1.53, -2.57, 1.61,  0.03,  1.53,  2.63}};
// Pairs of x and y that the closed curve passes through. The first pair is not repeated at the
// end, since the curve joins the last to the first by itself.
constexpr Outline kRibbon = {.points = {1.62, -2.75, 1.46,  -1.83, 1.1,  -0.92, 0.96,  0,     1.19,  0.92,  1.53,
                                        1.83, 1.59,  2.75,  -0.14, 3.2,  -1.26, 2.75,  -1.32, 1.83,  -1.66, 0.92,
                                        -1.9, 0,     -1.75, -0.92, -1.4, -1.83, -1.24, -2.75, -0.14, -3.2}};
constexpr Outline kPinched = {.points = {1.8,   2.73,  1.94,  1.81, 1.76,  0.9,   1.42,  -0.02, 1.18,  -0.94, 1.24,
                                         -1.85, 1.56,  -2.77, 0.14, -3.22, -1.28, -2.77, -0.96, -1.85, -0.9,  -0.94,
                                         -1.14, -0.02, -1.48, 0.9,  -1.66, 1.81,  -1.52, 2.73,  0.14,  3.18}};
// A spine gives just the centre line; the edge is laid at `half` to either side, so this band is
// 0.72 wide.
constexpr Outline kU = {
    .spine = {-1.33, -2.81, -1.43, -0.61, -1.23, 1.59, -0.05, 2.79, 1.13, 1.59, 1.33, -0.61, 1.23, -2.81},
    .half = 0.36};
constexpr Outline kHook = {
    .spine = {-1.28, 2.96, -1.48, 1.26, -1.28, -0.54, -0.78, -2.04, 0.15, -2.94, 1.05, -2.14, 1.15, -0.84},
    .half = 0.39};
constexpr Outline kSerpent = {
    .spine = {0.59, 2.4, 1.37, 1.53, 1.76, 0.66, 1.55, -0.21, 0.85, -1.09, 0.02, -1.96, -0.52, -2.83, -0.49, -3.7},
    .half = 0.38};
constexpr Outline kSerpent2 = {
    .spine = {0.63, 1.97, 1.68, 1.1, 1.98, 0.23, 1.3, -0.64, 0.17, -1.52, -0.53, -2.39, -0.26, -3.26, 0.77, -4.13},
    .half = 0.37};
constexpr Outline kCurl = {
    .spine = {-1.67, 0.11, -1.34, -1.51, -0.38, -2.43, 0.74, -2.21, 1.51, -0.96, 1.56, 0.74, 0.86, 2.08, -0.24, 2.45},
    .half = 0.43};

// The rows are included below the outlines, so that they can refer to them by name.
constexpr GVLadder::Spec kByHand[] = {
#include "game/mechanics/gv/rules/gv_by_hand.inc"
};
constexpr GVLadder::Spec kDesigned[] = {
#include "game/mechanics/gv/rules/gv_table.inc"
};

// Indexed by the last digit of the level number, so the order matters: level 37 is a "breather",
// level 40 a "boss".
constexpr std::string_view kRoles[] = {"boss",  "relief", "practice", "standard", "marathon",
                                       "twist", "sniper", "breather", "combo",    "preboss"};

// Even indices are x and odd ones y. A single flip also reverses the direction of the outline,
// which GVPath puts right when it is built.
std::vector<float> Flipped(const std::vector<float>& points, bool mirrored, bool upturned) {
  std::vector<float> flipped = points;
  for (std::size_t i = 0; i < flipped.size(); ++i)
    if (i % 2 == 0 ? mirrored : upturned) flipped[i] = -flipped[i];
  return flipped;
}

std::string NoteOf(const GVLadder::Spec& s, int shooters) {
  // A note written in the row replaces the composed one entirely.
  if (!s.note.empty()) return std::string(s.note);
  std::string note = s.teaches.empty() ? "" : "new: " + std::string(s.teaches) + " — ";
  note += std::string(kRoles[s.n % 10]) + ": " + std::string(s.shape) + ", " + Text(shooters) + " shooters";
  // Repeated spaces give empty words, which are left out so that no bare comma appears.
  for (const auto& word : Split(s.uses, ' '))
    if (!word.empty()) note += ", " + word;
  return note;
}

}  // namespace

std::span<const GVLadder::Spec> GVLadder::ByHandRows() { return kByHand; }
std::span<const GVLadder::Spec> GVLadder::DesignedRows() { return kDesigned; }

GVLadder::Shooter GVLadder::S(float at, float out_by, float tilt) { return {.At = at, .Out = out_by, .Tilt = tilt}; }
// The -1 is what makes GVBoard::Place use X and Y and look for the nearest point of the loop
// itself.
GVLadder::Shooter GVLadder::Placed(float x, float y, float speed) { return {.At = -1, .X = x, .Y = y, .Speed = speed}; }

GVLadder::Level GVLadder::Row(const Spec& s) {
  Level l;
  l.Number = s.n;
  // The flips change just the points and the spine, before the tilt is applied; the tilt keeps its
  // sign in a mirrored row.
  l.Loop = {.Width = s.loop.width,
            .Height = s.loop.height,
            .Square = s.loop.square,
            .Lobes = s.loop.lobes,
            .Wobble = s.loop.wobble,
            .Phase = s.loop.phase,
            .Tilt = s.tilt,
            .Points = Flipped(s.loop.points, s.mirrored, s.upturned),
            .Spine = Flipped(s.loop.spine, s.mirrored, s.upturned),
            .Half = s.loop.half};
  l.Beads = s.beads;
  l.Pitch = s.pitch;
  l.Start = s.start;
  l.Speed = s.speed;
  l.SpeedVary = s.vary;
  l.SpeedEvery = s.every;
  l.Surge = s.surge;
  l.ReverseEvery = s.reverse;
  l.StopEvery = s.stop;
  l.Size = s.size;
  // Feet come before placed shooters, and this order gives the shooters their indices.
  for (const Foot& foot : s.feet) l.Shooters.push_back(S(foot.at, foot.out, foot.tilt));
  for (const Place& place : s.shooters) l.Shooters.push_back(Placed(place.x, place.y, place.speed));
  l.CardIsMilestone = s.n % 10 == 0;
  // Levels 50 and 100 still say "BOSS LEVEL!"; 150 is the first "SUPER BOSS!". A milestone ignores
  // the card of its row.
  l.Card = l.CardIsMilestone ? (s.n % 50 == 0 && s.n > 100 ? "SUPER BOSS!" : "BOSS LEVEL!") : s.card;
  l.Note = NoteOf(s, l.Dots());
  return l;
}

}  // namespace QV::Policy
