// Designs the rows of the snake's table that no player meets: each has its loop, its number of shooters and its
// features from the plan, and must be clear and passable.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <numbers>
#include <optional>
#include <set>

#include "base/numbers.h"
#include "game/mechanics/gv/rules/gv_board.h"
#include "tools/levels/features.h"
#include "tools/levels/gv.h"

namespace levels {
namespace {

using namespace QV::Policy;
using Level = GVLadder::Level;

// Level, loop, shooters, features.
constexpr std::string_view kPlan =
    "6 serpent 7; 11 serpent 3; 17 curl 4; 21 round 3; 22 curl 6 slowdown; 24 pinched 8 stopstart; 25 round 5 "
    "stopstart fast; "
    "27 u 3; 28 notch 8 slow slowdown stopstart; 30 coil 12 slow reverse surge rest; 31 ribbon 4; "
    "32 round 6 stopstart; 33 u 6 slowdown; 34 pinched 9; 35 notch 7 stopstart fast reverse; 36 ribbon 5 rest; "
    "37 serpent 5; 38 serpent2 8 slow fast rest; 39 coil 9 fast stopstart; 40 pinched 10 slow stopstart fast; "
    "41 curl 5; 42 notch 6 stopstart; 44 serpent 9; 45 ribbon 7 veryslow fast slow; 46 serpent2 5 rest; "
    "47 round 5; 49 pinched 10 fast veryslow reverse slowdown; 50 u 12 slow fast rest reverse; 51 u 4; "
    "52 curl 5 veryslow; 53 serpent2 6 rest; 54 curl 11; 55 serpent 8 veryslow fast surge; 56 ribbon 4 slowdown; "
    "57 curl 4; 58 u 7 slow stopstart fast reverse; 59 serpent 11 fast stopstart slowdown veryslow; "
    "60 u 11 veryslow reverse fast; 61 serpent 4; 62 coil 8 veryslow; 63 pinched 9 reverse; 64 round 10; "
    "65 u 8 veryslow fast surge; 66 u 5 reverse; 67 pinched 6; 68 ribbon 9 veryslow reverse rest surge; "
    "71 round 6; 72 u 6 veryslow; 73 ribbon 9 slow; 74 notch 10 reverse; 75 ribbon 8 veryslow fast reverse; "
    "76 serpent 6 surge; 77 u 5; 78 serpent2 8 slow reverse rest fast; "
    "80 serpent2 14 veryslow reverse slow surge; 81 ribbon 5; 82 ribbon 7 veryslow; 83 serpent 8 stopstart; "
    "84 pinched 11 slow; 85 serpent2 10 veryslow fast reverse; 86 curl 6 slowdown; 87 serpent 6; "
    "88 pinched 9 veryslow rest surge fast; 91 curl 7; 92 serpent2 8 veryslow; 93 curl 9 fast; 94 coil 11 slow; "
    "95 pinched 9 veryslow fast rest; 96 pinched 5 slowdown; 97 round 6; 98 u 9 veryslow fast reverse; "
    "99 notch 12 fast veryslow surge; 100 coil 15 veryslow surge slow fast; 101 u 5; 102 u 6 veryslow; "
    "103 hook 6 rest; 104 notch 11; 106 serpent2 5 big; 107 serpent 4; 111 serpent 6; 112 ribbon 7 big; "
    "113 serpent 8 fast; 114 serpent2 12; 117 pinched 6; 119 curl 9 fast slowdown big slow; 121 round 5; "
    "122 serpent2 7 big; 123 curl 8 rest; 126 ribbon 6 surge; 127 serpent2 5; "
    "128 curl 8 veryslow reverse stopstart; 129 ribbon 12 fast slowdown tiny veryslow; 131 ribbon 6; "
    "132 pinched 8 tiny; 133 round 10 reverse; 134 u 12; 135 hook 10 tiny fast surge; 136 u 5 veryslow; "
    "137 serpent 6; 138 ribbon 11 slow rest tiny surge; 139 notch 13 fast surge tiny; "
    "140 pinched 15 veryslow reverse slow surge; 141 curl 6; 142 hook 8 tiny; 143 notch 10 tiny; "
    "144 ribbon 12 reverse; 146 pinched 7 surge; 147 round 6; 148 curl 10 veryslow fast big surge; "
    "149 serpent 12 fast dash slow; 150 pinched 14 slow tiny dash; 151 u 3; 152 serpent2 7 dash; "
    "153 curl 8 fast; 154 coil 10 slow; 155 pinched 8 dash fast big; 156 pinched 5 fast; 157 pinched 3; "
    "158 u 9 slow surge stopstart; 159 serpent2 10 fast reverse surge slow; 161 serpent 6; 162 pinched 7 dash; "
    "163 round 9 dash; 164 pinched 10 big; 165 u 6 dash fast rest; 167 curl 6; "
    "168 serpent 9 veryslow slow fast dash; 169 serpent2 12 fast slow dash; 171 round 5; 172 pinched 6 dash; "
    "173 notch 9 veryslow; 174 ribbon 10; 175 ribbon 8 dash fast big; 176 serpent2 5 reverse; 177 serpent2 6; "
    "178 curl 8 slow reverse veryslow stopstart; 179 notch 12 fast veryslow tiny dash; "
    "180 serpent 13 veryslow fast tiny dash; 181 ribbon 6; 182 serpent 7 dash; 183 curl 9 reverse; "
    "184 serpent2 12; 185 curl 10 dash fast veryslow; 186 ribbon 6 tiny; 187 serpent2 6; "
    "188 round 11 veryslow reverse fast tiny; 189 coil 12 fast veryslow tiny reverse; 191 curl 7; "
    "192 curl 7 dash; 193 u 10 rest; 194 pinched 13; 195 round 10 dash fast reverse; 196 hook 7 dash; "
    "197 round 6; 198 notch 11 veryslow dash; 199 pinched 13 fast reverse dash; 201 u 3; 202 hook 7 dash; "
    "203 notch 8 fast; 204 curl 10; 205 serpent 6 dash fast; 206 pinched 5 slow; 207 serpent 5; "
    "208 curl 9 veryslow dash tiny stopstart; 209 curl 10 fast dash veryslow; 210 notch 11 slow veryslow dash; "
    "211 serpent 6; 212 serpent 6 dash; 213 u 7 stopstart; 214 pinched 10 big; 215 curl 8 dash fast; "
    "216 curl 6 surge; 217 pinched 6; 218 curl 9 slow rest surge; 219 curl 12 fast reverse slow surge; "
    "221 round 5; 222 curl 8 dash; 223 serpent2 9 veryslow; 224 pinched 11 surge; 226 u 6 dash; 227 curl 5; "
    "228 notch 10 veryslow slow big surge; 229 u 12 fast veryslow tiny surge; 230 u 14 slow tiny surge reverse; "
    "231 ribbon 6; 232 round 9 dash; 233 ribbon 8 stopstart; 235 notch 10 dash fast big; 236 ribbon 6 tiny; "
    "237 u 6; 238 hook 10 slow dash reverse; 239 pinched 13 fast dash veryslow; 241 curl 6; 242 notch 9 dash; "
    "243 ribbon 9 reverse; 244 serpent 13 slowdown; 245 u 10 dash fast; 246 serpent2 7 veryslow; 247 round 6; "
    "248 curl 8 veryslow big slowdown; 249 ribbon 11 fast reverse slow slowdown; "
    "250 curl 15 slow veryslow reverse dash; 251 u 5; 252 curl 7 dash; 253 ribbon 8 veryslow; 254 pinched 10; "
    "255 round 8 dash fast reverse; 256 ribbon 5 dash; 257 curl 5; 258 u 9 slow fast tiny slowdown; "
    "260 u 13 veryslow slowdown slow fast; 261 serpent 5; 262 round 8 dash; 263 u 7 rest; 264 curl 12; "
    "265 notch 8 dash fast; 266 pinched 6 slow; 267 serpent2 6; 268 pinched 8 veryslow dash big; "
    "269 curl 12 fast reverse dash veryslow; 270 curl 13 slow fast veryslow dash; 271 round 6; 272 notch 7 dash; "
    "273 ribbon 9 surge; 274 serpent 11; 276 serpent2 6 slow; 277 serpent2 5; "
    "278 curl 10 fast veryslow slowdown; 279 pinched 11 fast reverse dash slow; 280 u 13 veryslow dash reverse; "
    "281 ribbon 6; 282 pinched 8 dash; 283 serpent2 8 slowdown; 284 curl 12 reverse; 285 curl 10 dash fast slow; "
    "286 pinched 6 tiny; 287 u 5; 288 u 11 veryslow reverse surge; 289 serpent 12 fast slow veryslow surge; "
    "290 ribbon 14 fast veryslow reverse surge; 291 curl 7; 292 curl 9 dash; 293 pinched 9 tiny; "
    "294 round 11 dash; 295 u 10 dash fast slow; 296 ribbon 7 veryslow; 297 round 6; "
    "298 ribbon 10 slow reverse surge; 299 pinched 13 fast dash slow; ";

// Drafts for each row, and random spots tried for the waiting dots within one draft. Both put an
// end to the search when a wish can't be met.
constexpr int kTries = 400, kPlaces = 1500;
constexpr double kFurthest = 1.3;   // from a waiting dot to the loop
constexpr double kForgives = 0.03;  // seconds, on a row of its own
constexpr std::string_view kRoles[] = {"boss",  "relief", "practice", "standard", "marathon",
                                       "twist", "sniper", "breather", "combo",    "preboss"};

// Absolute base speeds, units a second: the slowest, the middle and the fastest of each band of levels.
constexpr struct {
  // The last level of the band. The first band that reaches a level is used, so 50 belongs to the
  // second and 51 to the third; a level above 300 would have none.
  int to;
  double least, middle, most;
} kSpeeds[] = {{10, 0.9, 1.2, 1.85},   {50, 0.87, 1.73, 6.08},  {100, 1.25, 2.82, 10.38}, {150, 1.19, 2.97, 11.78},
               {200, 1.21, 3.5, 11.1}, {250, 1.3, 3.68, 10.81}, {300, 1.28, 3.62, 8.16}};

const std::set<int> kSquared = {188, 255, 271, 297};
// Like kSquared, this is read only by Round, so a level listed here must have the shape "round" in
// the plan for it to matter.
const std::set<int> kLobed = {21, 25, 32, 47, 64, 133, 147, 171, 197, 221, 247, 294};
const std::set<int> kWideGaps = {32, 42, 77};                     // four slots
const std::set<int> kFromTheStart = {6, 92, 155, 202};            // the train begins where the loop does
// Totals that include the rows made by hand. Share takes those off before it hands out the rest.
constexpr int kClockwise = 68, kThreeSlots = 92, kCrowded = 129;  // rows of the whole table

// What one row must have. Plan fills in the first four fields, and DesignGV then sets the
// direction, the crowding and the gap, which is the number of empty slots between two groups of
// beads.
struct Wish {
  int level = 0;
  std::string shape;
  int shooters = 0;
  std::vector<std::string> uses;
  bool clockwise = false, crowded = false;
  int gap = 2;

  bool Uses(std::string_view word) const { return std::ranges::find(uses, word) != uses.end(); }
};

// Makes rows by drawing and testing. All draws come from one shared generator, so a row depends on
// every row designed before it in the same run. `ease` belongs to the current try and is read by
// Move and Beads.
class Designer {
 public:
  Designer(SeededGenerator& random, double forgives) : random(random), forgives(forgives) {}

  std::optional<Level> Row(const Wish& wish) {
    for (int i = 0; i < kTries; ++i) {
      ease = double(i) / kTries;  // the longer it takes, the slower and the emptier
      Level level = Draft(wish);
      // The dots have to be placed first, as both checks judge them. The search for a way through
      // comes last and runs only for rows that are clear.
      if (Place_Shooters(level, wish) && ClearGV(level) && PassableGV(level, forgives)) return level;
    }
    return {};
  }

 private:
  double In(double from, double to) { return from + (to - from) * random.Unit(); }
  // Rounds before anything is checked, so the row that passes is the one with the short numbers,
  // not a finer one.
  float Number(double from, double to, int decimals = 2) { return float(Rounded(In(from, to), decimals)); }
  bool Chance(double share) { return random.Unit() < share; }

  Level Draft(const Wish& wish) {
    // The order of the steps matters: Beads measures a board made from this level, so the loop and
    // the size must be set before it runs.
    Level l;
    l.Number = wish.level;
    l.Loop = Loop(wish);
    // Big goes before tiny, and tiny before crowded. A crowded row gets 0.8, 0.85 or 0.9, which
    // must stay within the bounds by which DesignGV counts crowded rows. A size of 0 is not
    // written at all.
    l.Size = wish.Uses("big")    ? Number(1.15, 1.24)
             : wish.Uses("tiny") ? Number(0.68, 0.74)
             : wish.crowded      ? float(Rounded(0.8 + 0.05 * random.Below(3), 2))
                                 : 0;
    if (!kFromTheStart.contains(wish.level)) l.Start = Number(0.01, 0.99);
    Move(l, wish);
    l.Beads = Beads(l, wish);
    l.Note = NoteOf(wish);
    return l;
  }

  static std::string NoteOf(const Wish& wish) {
    if (wish.level < 10) return "a longer serpent: more bends, more pockets";
    // The role comes from the last digit of the level: 24 gives "marathon: pinched, 8 shooters,
    // stopstart". LineOf cuts the shape and the uses out of this text.
    std::vector<std::string> parts = {std::string(kRoles[wish.level % 10]) + ": " + wish.shape,
                                      Text(wish.shooters) + " shooters"};
    parts.insert(parts.end(), wish.uses.begin(), wish.uses.end());
    return Join(parts, ", ");
  }

  // --- how the train moves
  void Move(Level& l, const Wish& wish) {
    const auto band = std::ranges::find_if(kSpeeds, [&](const auto& one) { return wish.level <= one.to; });
    // The factor lies between about 0.5 and 2, as likely to halve as to double, and shrinks as
    // tries fail. At level 40 the middle 1.73 first gives 0.86 to 3.48; halfway through the tries
    // that is multiplied by 0.7.
    const double spread = std::exp(In(-0.7, 0.7)) * (1 - 0.6 * ease);
    l.Speed = float(Rounded(std::clamp(band->middle * spread, band->least, band->most), 2));
    // The sign is the direction, so it comes after the clamp, whose limits are all positive.
    if (wish.clockwise) l.Speed = -l.Speed;
    // One set of fields serves all three words, so a row has a single pace. If a wish named
    // several, the last call below would win; rest likewise overrides stopstart.
    const auto pace = [&](double from, double to, double every, double until, bool surge) {
      l.SpeedVary = Number(from, to);
      l.SpeedEvery = Number(every, until);
      l.Surge = surge;
    };
    if (wish.Uses("surge")) pace(1.4, 2, 2.2, 3.96, true);
    if (wish.Uses("dash")) pace(2.21, 2.79, 1.01, 1.8, true);
    if (wish.Uses("slowdown")) pace(1.6, 2.35, 2.19, 3.44, false);
    if (wish.Uses("reverse")) l.ReverseEvery = Number(3.53, 7);
    if (wish.Uses("stopstart")) l.StopEvery = Number(0.91, 1.49);
    if (wish.Uses("rest")) l.StopEvery = Number(2.28, 3.4);
  }

  // Groups of uneven size, every gap alike; the more shooters, the more of the loop stays free.
  std::string Beads(const Level& l, const Wish& wish) {
    const GVBoard board(l);
    // The number of slots that would fill the whole loop.
    const double room = board.Path.Length / board.Pitch;
    // The share of the loop that stays free. With 8 shooters on the first try it is 0.37 to 0.62,
    // so of 40 slots some 15 to 25 are used. Later tries add up to 0.3, and 0.85 is the limit.
    const double open = std::min(0.85, In(0.25, 0.5) + 0.015 * wish.shooters + 0.3 * ease);
    const auto slots = std::clamp(int(room * (1 - open)), 9, 73);
    std::string beads;
    // Whole groups are added until the length is reached and there are at least five beads, so the
    // train can end up some slots longer than asked. One that no longer fits the loop is turned
    // down by ClearGV. The string begins and ends with a bead.
    while (int(beads.size()) < slots || std::ranges::count(beads, 'o') < 5) {
      if (!beads.empty()) beads.append(std::size_t(wish.gap), '.');
      beads.append(std::size_t(1 + random.Below(slots < 14 ? 3 : 7)), 'o');
    }
    return beads;
  }

  // --- loops
  GVLadder::Path Loop(const Wish& wish) {
    GVLadder::Path p;
    if (wish.level > 10) p.Tilt = Number(-8, 8);
    if (wish.shape == "round") return Round(p, wish.level);
    std::vector<double> points = Points(wish);
    // Drawn once for the whole loop: the x values, at even places, and the y values, at odd ones,
    // are each flipped together or not at all. The 0.0f added below turns -0 into 0.
    const bool mirrored = Chance(0.5), upturned = Chance(0.5);
    std::vector<float> placed;
    for (std::size_t i = 0; i < points.size(); ++i)
      placed.push_back(float(Rounded((i % 2 == 0 ? mirrored : upturned) ? -points[i] : points[i], 2)) + 0.0f);
    // These shapes are outlines and go in as points. The others are lines, given a width by Half.
    // A new outline has to be named here, or it would be taken for a spine.
    const bool curve = wish.shape == "notch" || wish.shape == "ribbon" || wish.shape == "pinched";
    (curve ? p.Points : p.Spine) = placed;
    if (!curve) p.Half = wish.shape == "coil" ? Number(0.34, 0.35) : Number(0.34, 0.44);
    return p;
  }

  GVLadder::Path Round(GVLadder::Path p, int level) {
    p.Width = Number(2.8, 3.39);
    p.Height = Number(3.8, 4.64);
    if (kSquared.contains(level)) p.Square = Number(3, 3.91);
    if (!kLobed.contains(level)) return p;
    p.Lobes = 2 + random.Below(3);
    p.Wobble = Number(0.06, 0.13);
    // Two lobes get a fixed phase; three or four may begin anywhere.
    p.Phase = p.Lobes == 2 ? 0.5f : Number(0.01, 0.99);
    return p;
  }

  std::vector<double> Points(const Wish& wish) {
    // The result is a flat list, x and y in turn. A name that none of the branches knows ends up
    // as a wide serpent.
    const std::string& shape = wish.shape;
    if (shape == "notch") return Notch();
    if (shape == "ribbon") {
      const double half = In(2.75, 2.9) / 2, sway = In(0.25, 0.5), phase = In(0, 6.28), wave = In(1, 1.5);
      return Sides([&](double y) { return sway * std::sin(wave * y + phase); }, [&](double) { return half; });
    }
    if (shape == "pinched") {
      const double wide = In(1.55, 1.9), narrow = In(1.05, 1.25), waist = In(-1.2, 1.2), off = In(-0.15, 0.15);
      // The half width is `narrow` at the waist and goes back to `wide` on both sides of it. With
      // 1.7 and 1.1 it is 1.1 at the waist and about 1.48 at a distance of 1.3.
      return Sides([&](double) { return off; },
                   [&](double y) { return wide - (wide - narrow) * std::exp(-std::pow((y - waist) / 1.3, 2)); });
    }
    if (shape == "u") {
      // Stretches only the x values, so the height stays the same.
      const double k = In(0.98, 1.12);
      return {-1.33 * k, -2.81,    -1.43 * k, -0.61,    -1.23 * k, 1.59,     0,
              2.79,      1.23 * k, 1.59,      1.43 * k, -0.61,     1.33 * k, -2.81};
    }
    if (shape == "hook") {
      const double k = In(0.98, 1.04), end = In(-0.1, 0.1);
      return {-1.28 * k, 2.96, -1.48 * k, 1.26,     -1.28 * k, -0.54,    -0.78 * k,
              -2.04,     0.15, -2.94,     1.05 * k, -2.14,     1.15 * k, -0.84 + end};
    }
    if (shape == "curl") return Curl();
    if (shape == "coil") {
      const double k = In(0.98, 1.03);
      std::vector<double> points = {0.79, -2.74, -0.38, -2.63, -1.22, -1.39, -1.44, 0.38, -0.98, 1.93, -0.11,
                                    2.66, 0.81,  2.35,  1.39,  1.22,  1.43,  -0.19, 0.98, -1.29, 0.27, -1.67};
      // Unlike the u and the hook, the coil is scaled both ways, so its turns keep their
      // proportions.
      for (double& value : points) value *= k;
      return points;
    }
    return Serpent(shape == "serpent2");
  }

  std::vector<double> Notch() {
    // `deep` is how far the dent comes in from the edge at -2.97: it ends between -2.06 and -1.57.
    // `aside` moves the four points of the dent together, so its width doesn't change.
    const double deep = -2.97 + In(0.91, 1.4), aside = In(-0.08, 0.08), k = In(0.98, 1.03);
    return {0,       3.03,         -1.52 * k, 2.63,         -1.6 * k, 0.03,         -1.52 * k, -2.57,    aside - 0.55,
            -2.97,   aside - 0.28, deep,      aside + 0.28, deep,     aside + 0.55, -2.97,     1.52 * k, -2.57,
            1.6 * k, 0.03,         1.52 * k,  2.63};
  }

  // Up the right side, down the left one, a point on the middle line at each end.
  template <class Middle, class Half>
  std::vector<double> Sides(const Middle& middle, const Half& half) {
    std::vector<double> points;
    // Seven heights from -2.75 to 2.75 on each side and one point at each end make 16 points.
    // Going up one side and down the other keeps the outline in order round the loop; two runs
    // upwards would make it cross itself.
    for (int i = -3; i <= 3; ++i) points.insert(points.end(), {middle(i * 0.917) + half(i * 0.917), i * 0.917});
    points.insert(points.end(), {middle(3.2), 3.2});
    for (int i = 3; i >= -3; --i) points.insert(points.end(), {middle(i * 0.917) - half(i * 0.917), i * 0.917});
    points.insert(points.end(), {middle(-3.2), -3.2});
    return points;
  }

  std::vector<double> Curl() {
    const double from = In(0, 360), turn = In(187, 276), wide = In(1.35, 1.6), high = In(1.9, 2.45);
    std::vector<double> points;
    for (int i = 0; i < 8; ++i) {
      // Eight points at even angles on an ellipse. The arc spans 187 to 276 degrees, so it stays
      // open: with a turn of 210 the points are 30 degrees apart.
      const double a = (from + turn * i / 7) * std::numbers::pi / 180;
      points.insert(points.end(), {wide * std::cos(a), high * std::sin(a)});
    }
    return points;
  }

  // It swings past the hub on one side and may cross the middle above and below.
  std::vector<double> Serpent(bool tight) {
    // `length` is the number of points in one full swing. The seven steps make about one swing
    // when tight and some 0.7 to 0.8 of one otherwise.
    const double swing = In(0.97, 1.29), length = tight ? In(6.2, 7.4) : In(8.6, 10.5), phase = In(0, 6.28);
    const double aside = In(0.3, 0.8), top = In(2, 4);
    std::vector<double> points;
    for (int i = 0; i < 8; ++i)
      points.insert(points.end(),
                    {aside + swing * std::cos(2 * std::numbers::pi * i / length + phase), top - 0.87 * i});
    return points;
  }

  // --- the dots that wait
  bool Place_Shooters(Level& l, const Wish& wish) {
    const GVBoard bare(l);
    // ClearGV would turn down such a loop anyway; asking here saves the search for places on it.
    if (!OffHubGV(bare.Path)) return false;
    std::vector<LaneGV> lanes;
    for (int i = 0; i < kPlaces && l.Dots() < wish.shooters; ++i) {
      const float x = Number(-2.3, 2.4, 1), y = Number(-4.1, 3.95, 1);
      double s, away;
      // The dot shoots at the nearest point of the loop, so its lane is the shortest there is.
      // That lane may be at most kFurthest long and, by Fits, must be longer than the reach.
      bare.Path.Closest(x, y, s, away);
      if (away > kFurthest) continue;
      LaneGV lane{x, y};
      bare.Path.At(s, lane.to_x, lane.to_y);
      // The same tests as in ClearGV, made while placing, so that one bad spot costs only a new
      // spot and not the whole draft.
      if (!lane.Fits(bare.Reach) ||
          std::ranges::any_of(lanes, [&](const LaneGV& other) { return lane.Disturbs(other, bare.Reach); }))
        continue;
      lanes.push_back(lane);
      l.Shooters.push_back(GVLadder::Placed(x, y, 0));
    }
    // Too few spots were found. The draft is given up, and Row starts again with another loop.
    if (l.Dots() < wish.shooters) return false;
    Set_Paces(l, wish);
    return true;
  }

  // Each kind of dot in turn, the usual one among them unless the row is about one kind alone.
  void Set_Paces(Level& l, const Wish& wish) {
    std::vector<std::pair<float, float>> kinds;
    // Each kind has two paces, and a coin picks one for each dot. On early levels both are the
    // same: fast is 2 below level 35, and 2 or 1.5 from there on.
    if (wish.Uses("fast")) kinds.push_back({2, wish.level >= 35 ? 1.5f : 2.0f});
    if (wish.Uses("slow")) kinds.push_back({0.5f, wish.level >= 38 ? 0.6f : 0.5f});
    if (wish.Uses("veryslow")) kinds.push_back({0.3f, wish.level >= 45 ? 0.35f : 0.3f});
    if (kinds.empty()) return;
    // The usual pace, written as 0, joins in unless fast, slow and veryslow are all wanted. With
    // slow alone, 11 dots become 6 slow and 5 usual ones.
    if (kinds.size() < 3) kinds.push_back({0, 0});
    for (std::size_t i = 0; i < l.Shooters.size(); ++i) {
      const auto& kind = kinds[i % kinds.size()];
      l.Shooters[i].Speed = Chance(0.5) ? kind.first : kind.second;
    }
  }

  SeededGenerator& random;
  double forgives, ease = 0;
};

std::vector<Wish> Plan() {
  std::vector<Wish> wishes;
  for (const auto& entry : Split(kPlan, ';')) {
    const auto words = Split(Trim(entry), ' ');
    // The plan ends with a semicolon and a space, which leaves a last entry without words. This
    // skips it, and also keeps the three indices below in range.
    if (words.size() < 3) continue;
    wishes.push_back({.level = std::atoi(words[0].c_str()),
                      .shape = words[1],
                      .shooters = std::atoi(words[2].c_str()),
                      .uses = {words.begin() + 3, words.end()}});
  }
  return wishes;
}

// Spreads what the whole table has so often over the free rows, those that want it most first.
template <class Has, class Wants, class Give>
void Share(std::vector<Wish>& wishes, int rows, const Has& has, const Wants& wants, const Give& give) {
  // Rows made by hand that already have the feature use up part of the total. If they use up all
  // of it, the loop at the end gives out nothing.
  for (const Level& level : GVLadder::Table()) rows -= GVLadder::ByHand(level.Number) && has(level);
  // Points into `wishes`, so that vector must not grow or shrink while this is in use.
  std::vector<std::pair<double, Wish*>> order;
  for (Wish& wish : wishes)
    if (const double want = wants(wish); want > 0) order.push_back({-want, &wish});
  // Wants are stored negated, so the strongest comes first; equal ones keep the order of the plan.
  std::ranges::stable_sort(order, {}, [](const auto& one) { return one.first; });
  for (int i = 0; i < rows && i < int(order.size()); ++i) give(*order[std::size_t(i)].second);
}

}  // namespace

// Starts from the present table and replaces the rows that are asked for. The features are shared
// out over the whole plan first, even if `again` names only a few levels, because Share counts
// over all free rows.
std::vector<Level> DesignGV(const std::vector<int>& again, double forgives, SeededGenerator& random) {
  std::vector<Wish> wishes = Plan();
  for (Wish& wish : wishes)
    if (kWideGaps.contains(wish.level)) wish.gap = 4;
  // A random want makes a random choice. The 0.01 keeps a draw of 0 from shutting a row out, since
  // 0 means that a row is not eligible.
  const auto any = [&](const Wish& wish) { return wish.level > 10 ? 0.01 + random.Unit() : 0; };
  Share(
      wishes, kClockwise, [](const Level& l) { return l.Speed < 0; }, any, [](Wish& w) { w.clockwise = true; });
  Share(
      wishes, kThreeSlots, [](const Level& l) { return l.Beads.find("o...o") != std::string::npos; },
      [&](const Wish& wish) { return wish.gap == 4 ? 0 : 0.01 + random.Unit(); }, [](Wish& w) { w.gap = 3; });
  Share(
      wishes, kCrowded, [](const Level& l) { return l.Size > 0.79f && l.Size < 0.91f; },
      [](const Wish& wish) { return wish.Uses("big") || wish.Uses("tiny") || wish.level < 8 ? 0 : wish.shooters; },
      [](Wish& w) { w.crowded = true; });

  std::map<int, Level> rows;
  // A row for which nothing is found keeps what the table had. The map also puts the result in
  // order of level.
  for (const Level& level : GVLadder::Table()) rows[level.Number] = level;
  Designer designer(random, forgives > 0 ? forgives : kForgives);
  for (const Wish& wish : wishes) {
    if (!again.empty() && std::ranges::find(again, wish.level) == again.end()) continue;
    if (auto row = designer.Row(wish))
      rows[wish.level] = std::move(*row);
    else
      std::printf("%d: no row found\n", wish.level);
  }
  std::vector<Level> table;
  for (auto& [level, row] : rows) table.push_back(std::move(row));
  return table;
}

}  // namespace levels
