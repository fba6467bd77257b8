/*
 * Holds the rows that are written out by hand, and the texts for round levels. GivenPP answers
 * with a list of one row, or an empty list for a level that has none, so the caller can tell the
 * two apart without a special value. A row names just the columns that differ from the defaults of
 * PPLadder::Spec, and PPLadder::R turns it into a level. In these rows dots equals sticks, angles
 * and precs have one entry for each stick, sizes one for each dot, and blockSizes one for each
 * block.
 */
#include "tools/levels/pp.h"

namespace levels {

using QV::Policy::PPLadder;

std::vector<PPLadder::Level> GivenPP(int level) {
  // Designated initializers must follow the order in which Spec declares its members, so a new
  // column in a row has to go in its proper place.
  const auto row = [](const PPLadder::Spec& spec) { return std::vector{PPLadder::R(spec)}; };
  switch (level) {
    case 21:
      return row({.n = 21,
                  .arch = "teach",
                  .dots = 2,
                  .sticks = 2,
                  .speed = 30,
                  .alter = 5.3,
                  .card = "NEW! DIRECTION CAN CHANGE!",
                  .teaches = "alternate",
                  .size = 1.25});
    // The divi of 2 leaves room for two more sticks: 360 / 5 puts these at 0, 72 and 144, and the
    // rest of the ring stays empty. Features in pp_design.cpp also starts divi at 2.
    case 26:
      return row({.n = 26,
                  .arch = "teach",
                  .dots = 3,
                  .sticks = 3,
                  .speed = 31,
                  .divi = 2,
                  .card = "NEW! ODD DIVISIONS!",
                  .teaches = "divi",
                  .size = 1.15});
    // The speed changes between 42 and 42 / 1.69 = 24.9. The closest sticks are 284.6 and 322,
    // 37.4 degrees apart.
    case 29:
      return row({.n = 29,
                  .arch = "preboss",
                  .dots = 5,
                  .sticks = 5,
                  .speed = 42,
                  .vary = 1.69,
                  .every = 2.47,
                  .layout = "wave",
                  .angles = {0, 85.7, 200.1, 284.6, 322},
                  .size = 1.1});
    // Three sticks close together and one opposite. The blocks stand about 9 degrees after the
    // sticks at 0, 39 and 180; the one at 19.5 has none.
    case 30:
      return row({.n = 30,
                  .arch = "boss",
                  .dots = 4,
                  .sticks = 4,
                  .speed = 47,
                  .cw = true,
                  .layout = "triplets",
                  .angles = {0, 19.5, 39, 180},
                  .size = 1.1,
                  .blocks = {9.4, 48.3, 189.3},
                  .blockSizes = {0.87, 0.84, 0.84},
                  .blockFormat = "flank"});
    case 31:
      return row({.n = 31,
                  .arch = "teach",
                  .dots = 2,
                  .sticks = 2,
                  .speed = 31,
                  .dirTap = true,
                  .card = "NEW! TAPS CHANGE DIRECTION!",
                  .teaches = "dir_tap",
                  .size = 1.25});
    // Each dot is small, but the row is large: 0.78 * 1.25 = 0.975, so the dots end up just under
    // the plain size.
    case 36:
      return row({.n = 36,
                  .arch = "teach",
                  .dots = 3,
                  .sticks = 3,
                  .speed = 30,
                  .sizes = {0.78, 0.78, 0.78},
                  .card = "NEW! SMALL DOTS!",
                  .teaches = "small",
                  .size = 1.25});
    // The stop of 1.03 is the first value of that feature in pp_design.cpp; row 251 uses the last
    // one, 0.7.
    case 41:
      return row({.n = 41,
                  .arch = "teach",
                  .dots = 3,
                  .sticks = 3,
                  .speed = 30,
                  .stop = 1.03,
                  .card = "NEW! THE RING CAN STOP!",
                  .teaches = "stop",
                  .size = 1.1});
    // The sticks fill 40.1 degrees. One block stands between the first two, and three follow the
    // last stick, from 9.8 degrees behind it.
    case 43:
      return row({.n = 43,
                  .arch = "standard",
                  .dots = 3,
                  .sticks = 3,
                  .speed = 40,
                  .cw = true,
                  .layout = "triplets",
                  .angles = {0, 20, 40.1},
                  .blocks = {9.7, 49.9, 58.2, 66.8},
                  .blockSizes = {0.97, 0.99, 1, 1.08},
                  .blockFormat = "cluster"});
    // The same 1.73 with which Drafts begins its shrinking rings at level 57.
    case 46:
      return row({.n = 46,
                  .arch = "teach",
                  .dots = 3,
                  .sticks = 3,
                  .speed = 36,
                  .ring = 1.73,
                  .card = "NEW! SMALLER RING!",
                  .teaches = "ring"});
    case 51:
      return row({.n = 51,
                  .arch = "teach",
                  .dots = 3,
                  .sticks = 3,
                  .speed = 36,
                  .slowTap = 1.72,
                  .card = "NEW! TAPS CHANGE SPEED!",
                  .teaches = "slow_tap"});
    case 56:
      return row({.n = 56,
                  .arch = "teach",
                  .dots = 2,
                  .sticks = 2,
                  .speed = 31,
                  .shot = 0.25,
                  .card = "NEW! SLOW SHOTS!",
                  .teaches = "slow_shot",
                  .size = 1.25});
    // One block on either side of each stick: 350.5 and 9.5 around 0, 34.7 and 54.5 around 44.8,
    // 230.1 and 250.2 around 240.
    case 59:
      return row({.n = 59,
                  .arch = "preboss",
                  .dots = 3,
                  .sticks = 3,
                  .speed = 36,
                  .dirTap = true,
                  .layout = "alternating",
                  .angles = {0, 44.8, 240},
                  .blocks = {9.5, 34.7, 54.5, 230.1, 250.2, 350.5},
                  .blockSizes = {0.99, 1.15, 1.05, 1.1, 1.17, 0.99},
                  .blockFormat = "gate"});
    // The order matters: the sizes belong to the dots in turn, and each is about 0.25 smaller than
    // the one before.
    case 61:
      return row({.n = 61,
                  .arch = "teach",
                  .dots = 3,
                  .sticks = 3,
                  .speed = 33,
                  .sizes = {1.3, 1.06, 0.81},
                  .card = "NEW! DOTS GET SMALLER!",
                  .teaches = "shrink"});
    // Without angles the sticks stand at 0, 120 and 240, so the narrow one, 0.42, is at 120.
    case 66:
      return row({.n = 66,
                  .arch = "teach",
                  .dots = 3,
                  .sticks = 3,
                  .speed = 30,
                  .card = "NEW! THICK AND THIN SPOKES",
                  .teaches = "widths",
                  .precs = {1, 0.42, 1}});
    case 71:
      return row({.n = 71,
                  .arch = "teach",
                  .dots = 3,
                  .sticks = 3,
                  .speed = 32,
                  .clock = 54,
                  .card = "NEW! BEAT THE CLOCK!",
                  .teaches = "clock"});
    // No sizes here: with mixed set, ForgivesPP takes its own range of 0.65 to 1.25 and does not
    // look at the list.
    case 81:
      return row({.n = 81,
                  .arch = "teach",
                  .dots = 3,
                  .sticks = 3,
                  .speed = 31,
                  .mixed = true,
                  .card = "NEW! MIXED SIZES!",
                  .teaches = "mixed"});
    // The pair 1.89 and 2.18 fits the formula in Shape: 2.55 - 0.95 * 0.26 / 0.67 = 2.18.
    case 91:
      return row({.n = 91,
                  .arch = "teach",
                  .dots = 3,
                  .sticks = 3,
                  .speed = 39,
                  .cw = true,
                  .vary = 1.89,
                  .every = 2.18,
                  .card = "NEW! DOUBLE TROUBLE!",
                  .teaches = "double"});
    // With surge the speed is multiplied instead of divided: 30 * 1.78 = 53.4. This is why the row
    // starts as slow as 30.
    case 121:
      return row({.n = 121,
                  .arch = "teach",
                  .dots = 3,
                  .sticks = 3,
                  .speed = 30,
                  .vary = 1.78,
                  .every = 1.95,
                  .surge = true,
                  .card = "NEW! SPEED SURGES!",
                  .teaches = "surge",
                  .size = 1.25});
    // Blocks within a run are 9.6 degrees apart, and the sticks keep more than 8 degrees free on
    // both sides. The arcs from 37.7 to 91.5 and from 189.5 to 331.7 stay open.
    case 126:
      return row({.n = 126,
                  .arch = "sniper",
                  .dots = 3,
                  .sticks = 3,
                  .speed = 42,
                  .cw = true,
                  .layout = "wave",
                  .angles = {0, 110.5, 160.4},
                  .precs = {0.42, 1, 0.65},
                  .blocks = {8.9, 18.5, 28.1, 37.7, 91.5, 101.1, 120.4, 130, 140.9, 150.5, 170.3, 179.9, 189.5, 331.7,
                             341.3, 350.9},
                  .blockSizes = {0.9, 0.9, 0.9, 0.9, 0.9, 0.9, 0.9, 0.9, 0.9, 0.9, 0.9, 0.9, 0.9, 0.9, 0.9, 0.9},
                  .blockFormat = "wall"});
    // Speed 82 is beyond the 66 that a sniper row may reach in pp_design.cpp, so Designer could
    // not produce this row.
    case 166:
      return row({.n = 166,
                  .arch = "sniper",
                  .dots = 3,
                  .sticks = 3,
                  .speed = 82,
                  .layout = "thirds",
                  .angles = {0, 120, 240},
                  .precs = {1, 1, 1},
                  .size = 1.25});
    // Three things at once: the other direction, changing speed and small dots.
    case 171:
      return row({.n = 171,
                  .arch = "teach",
                  .dots = 3,
                  .sticks = 3,
                  .speed = 33,
                  .cw = true,
                  .vary = 2.16,
                  .every = 1.81,
                  .sizes = {0.72, 0.72, 0.72},
                  .card = "NEW! TRIPLE TWIST!",
                  .teaches = "triple"});
    // Adds stop to the three of row 171. Both vary and stop are at the last values given in
    // Features, 2.3 and 0.7.
    case 251:
      return row({.n = 251,
                  .arch = "teach",
                  .dots = 4,
                  .sticks = 4,
                  .speed = 31,
                  .cw = true,
                  .vary = 2.3,
                  .every = 1.6,
                  .stop = 0.7,
                  .sizes = {0.7, 0.7, 0.7, 0.7},
                  .card = "NEW! FOUR AT ONCE!",
                  .teaches = "quad",
                  .size = 1.05});
    // Five sticks from 0 and four from 180, about 21.8 degrees apart, as Twin in pp_design.cpp
    // places them. The nine sizes fall from 1.3 to 0.7.
    case 299:
      return row({.n = 299,
                  .arch = "preboss",
                  .dots = 9,
                  .sticks = 9,
                  .speed = 56,
                  .clock = 34,
                  .sizes = {1.3, 1.23, 1.15, 1.07, 1, 0.93, 0.85, 0.77, 0.7},
                  .card = "ONE MORE TO GO",
                  .layout = "twin",
                  .angles = {0, 21.8, 43.5, 65.3, 87.1, 180, 201.8, 223.5, 245.3}});
    // The angles are multiples of 137.5 within one turn, sorted, to within a tenth: the fourth
    // stick is 3 * 137.5 - 360 = 52.5. As precs go by index, moving an angle means moving its
    // width too. Speed 65 is above the 62 that Designer allows a boss.
    case 300:
      return row({.n = 300,
                  .arch = "boss",
                  .dots = 11,
                  .sticks = 11,
                  .speed = 65,
                  .slowTap = 2.1,
                  .mixed = true,
                  .card = "THE FINAL LEVEL!",
                  .layout = "golden",
                  .angles = {0, 20.1, 52.5, 105, 137.5, 157.6, 190, 242.6, 275, 295.1, 327.5},
                  .precs = {0.42, 1, 0.65, 0.42, 0.65, 0.42, 0.65, 0.42, 1, 0.65, 1}});
    default:
      return {};
  }
}

// Empty for a level without a text. MilestoneOf in pp_design.cpp keeps its own list, without 250
// and 275, so a text that both share must be changed in both places.
std::string_view MilestonePP(int level) {
  switch (level) {
    case 25:
      return "LEVEL 25!";
    case 50:
      return "LEVEL 50!";
    case 100:
      return "LEVEL 100!";
    case 150:
      return "LEVEL 150. HALFWAY!";
    case 200:
      return "LEVEL 200!";
    case 250:
      return "LEVEL 250!";
    case 275:
      return "LEVEL 275. THE FINAL 25";
    default:
      return "";
  }
}

}  // namespace levels
