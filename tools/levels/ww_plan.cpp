// What each row of the WW table is about: its role, its board, how its queues stand and what is special.
#include "tools/levels/ww_plan.h"

#include <algorithm>
#include <string>

#include "base/numbers.h"

namespace levels {
namespace {

// Both views point at string literals, so a row owns nothing and can be constexpr. In the lists,
// commas part the entries; an entry is one level or a span with both ends included, and a colon
// may add a value. ValueIn parses that text on each lookup.
struct Named {
  std::string_view name, levels;
};
// Each level that PlannedWW is asked for has to stand in one of these lists, as NameOf reads the
// row it finds straight away. If a level stood in two, the upper row would win.
constexpr Named kBoards[] = {
    {"stack",
     "1-20, 22, 24, 26, 28, 30, 32, 36, 39, 43, 46, 69, 71, 76, 80, 91, 93, 95, 105, 111, 115, 121, 124, 133, 138, "
     "148, 150, 158, 163, 173, 177, 182, 186, 190, 199, 201, 205, 218, 222, 224, 226, 228, 231, 233, 236, 238, 247, "
     "258-259, 266, 269, 272, 276, 280, 291, 296"},
    {"stack_big",
     "21, 23, 25, 27, 29, 37, 51, 53, 56, 61, 63, 73, 78, 81, 83, 86, 88, 90, 96, 101, 103, 113, 117, 125, 128, 134, "
     "139, 142, 152, 171, 176, 178, 185, 187, 189, 198, 204, 207, 215, 237, 245, 251, 256, 267, 273, 277, 283, 285, "
     "287, 294"},
    {"pair",
     "31, 33, 35, 40, 50, 55, 97, 102, 110, 136, 155, 168, 200, 210, 214, 219, 225, 242, 248, 265, 274, 290, 295"},
    {"diag",
     "34, 38, 48, 58, 60, 64, 72, 74, 77, 84, 100, 107, 116, 119, 126, 129, 135, 147, 157, 162, 167, 169, 175, 192, "
     "212, 216, 230, 235, 244, 253, 257, 271, 275, 293, 300"},
    {"tri",
     "41, 45, 57, 65, 67, 70, 75, 79, 82, 92, 104, 112, 114, 118, 127, 130, 132, 156, 160, 174, 195, 220, 234, 239, "
     "261, 289, 298"},
    {"vee",
     "42, 54, 68, 98, 109, 122, 140, 144, 159, 164, 170, 179, 181, 193, 196, 206, 211, 217, 221, 243, 254, 263, 279, "
     "281"},
    {"tower",
     "44, 47, 49, 52, 59, 62, 85, 89, 99, 120, 131, 137, 146, 151, 154, 180, 183, 188, 197, 202, 208, 223, 229, 240, "
     "270, 278, 286, 288, 292"},
    {"solo", "66, 87, 94, 106, 108, 123, 161, 166, 172, 194, 203, 209, 227, 232, 241, 249, 255, 268"},
    {"quad", "141, 143, 145, 149, 153, 165, 184, 191, 213, 246, 250, 252, 260, 262, 264, 282, 284, 297, 299"},
};
// Looked up apart from the boards, yet tied to the other tables. The levels under the three c_
// patterns are together the same as those under "choose" in kFeatures, and "four", "cross",
// "three_sides", "one" and "corner" together cover just the levels of the "solo" board. Moving a
// level into or out of these groups means changing the other table too, or pattern, board and
// feature no longer agree.
constexpr Named kPatterns[] = {
    {"each",
     "1-6, 9-10, 14, 17, 21, 26, 34, 36, 51, 56, 61, 70, 76, 79, 81, 91, 101, 103, 111, 114, 151, 154, 164, 171, 182, "
     "186, 197, 202, 205, 214, 216, 238, 244, 254, 256, 264, 284, 287, 291, 293, 300"},
    {"uneven",
     "7-8, 43, 49, 78, 89, 105, 115, 120, 122, 139, 145, 148, 156, 159, 189, 198, 200, 215, 220, 226, 229, 240, 250, "
     "252, 260, 263, 270, 273, 286, 290, 298"},
    {"lopsided",
     "27, 32, 38, 45, 52, 62, 84, 88, 93, 98, 109, 112, 117, 128, 144, 149, 169, 173, 178, 181, 211, 228, 231, 235, "
     "245, 261, 271, 299"},
    {"outer",
     "13, 31, 37, 41, 46, 50, 55, 60, 63, 68, 71, 73, 75, 80, 82, 86, 96, 110, 116, 121, 131, 141, 146, 153, 158, 165, "
     "183, 185, 201, 206, 221, 234, 236, 243, 251, 258, 266, 275, 288, 292, 295, 297"},
    {"both", "16, 20, 22, 29, 35, 58, 72, 126, 136, 140, 150, 168, 170, 176, 272, 276, 283"},
    {"relay", "23, 39, 83, 253, 267"},
    {"spine",
     "24, 30, 47, 53, 67, 69, 77, 102, 104, 113, 118, 124, 127, 129, 133, 155, 163, 167, 175, 177, 179, 188, 193, 195, "
     "207, 210, 219, 223, 230, 239, 242, 247, 257, 269, 274, 280"},
    {"scatter", "25, 40, 48, 54, 92, 95, 125, 130, 160, 180, 190, 213, 218, 224, 265, 278"},
    {"c_each",
     "11-12, 15, 18-19, 28, 57, 59, 64, 85, 90, 99, 134, 138, 147, 157, 184, 187, 196, 199, 204, 212, 225, 233, 248, "
     "262, 277, 279, 281, 285, 294, 296"},
    {"c_uneven", "44, 65, 97, 100, 107, 132, 135, 137, 143, 192, 217, 237, 246, 282"},
    {"c_both", "33, 42, 74, 119, 142, 152, 162, 174, 191, 208, 222, 259, 289"},
    {"four", "66, 106, 161, 255"},
    {"cross", "87, 203, 232, 241"},
    {"three_sides", "94, 123, 166"},
    {"one", "108, 194, 209, 249, 268"},
    {"corner", "172, 227"},
};
// With the value that the feature has there: each stronger than the one before it.
constexpr Named kFeatures[] = {
    {"choose",
     "11-12, 15, 18-19, 28, 33, 42, 44, 57, 59, 64-65, 74, 85, 90, 97, 99-100, 107, 119, 132, 134-135, 137-138, "
     "142-143, 147, 152, 157, 162, 174, 184, 187, 191-192, 196, 199, 204, 208, 212, 217, 222, 225, 233, 237, 246, 248, "
     "259, 262, 277, 279, 281-282, 285, 289, 294, 296"},
    {"vary",
     "56:1.65, 68:1.69, 85:1.74, 101:1.78, 110:1.81, 129:1.86, 145:1.9, 159:1.94, 171:1.97, 180:1.99, 196:2.05, "
     "208:2.08, 220:2.1, 238:2.1, 248:2.1, 251:2.1, 260:2.1, 270:2.1, 280:2.1, 292:2.1"},
    {"every",
     "56:2.34, 68:2.28, 85:2.21, 101:2.13, 110:2.09, 129:2, 145:1.93, 159:1.86, 171:1.81, 180:1.77, 196:1.69, "
     "208:1.63, 220:1.6, 238:1.6, 248:1.6, 251:1.6, 260:1.6, 270:1.6, 280:1.6, 292:1.6"},
    {"surge",
     "121:1.68, 122:1.69, 128:1.71, 130:1.72, 148:1.75, 160:1.77, 172:1.8, 186:1.83, 198:1.86, 209:1.89, 225:1.9, "
     "239:1.9, 250:1.9, 258:1.9, 268:1.9, 279:1.9, 290:1.9, 300:1.9"},
    {"surge_every",
     "121:1.95, 122:1.94, 128:1.92, 130:1.91, 148:1.85, 160:1.8, 172:1.76, 186:1.71, 198:1.66, 209:1.62, 225:1.6, "
     "239:1.6, 250:1.6, 258:1.6, 268:1.6, 279:1.6, 290:1.6, 300:1.6"},
    {"alter",
     "36:5.1, 38:5.1, 39:5.1, 40:5, 45:5, 48:5, 58:4.8, 69:4.7, 88:4.5, 106:4.3, 119:4.2, 136:4, 149:3.8, 165:3.6, "
     "176:3.5, 188:3.3, 199:3.2, 210:3.1, 228:3, 239:3, 250:3, 259:3, 270:3, 280:3, 295:3"},
    {"stop",
     "76:0.96, 79:0.95, 80:0.95, 102:0.91, 118:0.89, 130:0.87, 148:0.83, 160:0.8, 175:0.78, 188:0.75, 199:0.73, "
     "210:0.71, 235:0.7, 249:0.7, 251:0.7, 260:0.7, 272:0.7, 285:0.7, 296:0.7"},
    {"dirTap",
     "46, 49-50, 59, 70, 90, 101, 116, 129, 146, 159, 171, 185, 198, 208, 219, 230, 245, 251, 260, 275, 286, 290, 300"},
    {"slowTap",
     "51:1.72, 52:1.72, 55:1.73, 60:1.75, 78:1.79, 100:1.83, 109:1.85, 126:1.88, 140:1.92, 158:1.97, 170:1.99, "
     "180:2.01, 190:2.04, 205:2.08, 218:2.1, 240:2.1, 255:2.1, 266:2.1, 278:2.1, 289:2.1, 299:2.1"},
    {"pulse",
     "86:1.36, 89:1.35, 108:1.3, 120:1.27, 138:1.22, 150:1.18, 178:1.1, 189:1.07, 200:1.04, 216:1, 229:1, 242:1, "
     "250:1, 259:1, 269:1, 270:1, 279:1, 280:1, 290:1, 300:1"},
    {"shot",
     "71:0.26, 72:0.26, 75:0.26, 95:0.27, 109:0.28, 125:0.29, 139:0.3, 156:0.31, 169:0.32, 179:0.32, 190:0.33, "
     "202:0.33, 218:0.34, 230:0.34, 246:0.34, 256:0.34, 268:0.34, 278:0.34, 289:0.34, 299:0.34"},
    {"shotAlt",
     "111:0.27, 112:0.27, 115:0.27, 118:0.28, 135:0.28, 149:0.29, 166:0.3, 178:0.3, 189:0.31, 200:0.31, 215:0.32, "
     "228:0.32, 240:0.32, 252:0.32, 265:0.32, 276:0.32, 288:0.32, 298:0.32"},
    {"clock",
     "96:9, 98:20, 99:34, 110:17, 128:28, 140:44, 158:17, 170:40, 180:102, 195:30, 206:24, 219:38, 232:9, 248:20, "
     "258:22, 269:49, 279:26, 290:24, 300:17"},
    {"size",
     "61:1.25, 62:1.25, 65:1.35, 82:1.25, 105:1.25, 119:1.25, 138:1.25, 168:1.25, 171:1.35, 182:1.25, 198:1.25, "
     "209:1.25, 236:1.25, 248:1.25, 251:1.25, 259:1.25, 269:1.25, 278:1.25, 288:1.35, 81:0.8, 87:0.85, 97:0.85, "
     "117:0.8, 127:0.85, 137:0.85, 177:0.85, 207:0.8, 217:0.8, 237:0.85, 247:0.85, 257:0.8, 267:0.85, 277:0.85, "
     "287:0.85, 297:0.8"},
    {"mixed", "91-92, 108, 139, 155, 169, 179, 190, 200, 210, 226, 238, 249, 258, 260, 270, 280, 289, 299"},
};
// An empty teaches marks a card that only celebrates a number; ArchetypeOf then leaves the level
// its usual role.
struct Greeting {
  int level;
  std::string_view card, teaches;
};
// One card per level: PlannedWW takes the first that matches, so a second one for the same level
// would never show. The order by level is for the reader, since both lookups scan the whole table.
constexpr Greeting kCards[] = {
    {1, "TAP: FILL BOTH CIRCLES!", "core"},
    {4, "NEW! AVOID THE RING DOTS!", "ring_dots"},
    {7, "NEW! UNEVEN QUEUES!", "uneven"},
    {11, "NEW! TAP A CIRCLE TO FILL IT!", "choose"},
    {13, "NEW! CIRCLES SPIN OPPOSITE WAYS!", "counter"},
    {16, "NEW! MORE QUEUES PER CIRCLE!", "more_feeds"},
    {21, "NEW! BIG AND SMALL CIRCLES!", "circle_sizes"},
    {23, "NEW! GAPS IN THE QUEUES!", "gaps"},
    {25, "LEVEL 25!", ""},
    {26, "NEW! EACH CIRCLE ITS OWN SPEED!", "own_speed"},
    {31, "NEW! SIDE BY SIDE!", "side"},
    {36, "NEW! DIRECTION CAN CHANGE!", "alternate"},
    {41, "NEW! THREE CIRCLES!", "three"},
    {46, "NEW! TAPS CHANGE DIRECTION!", "dir_tap"},
    {50, "LEVEL 50!", ""},
    {51, "NEW! TAPS CHANGE SPEED!", "slow_tap"},
    {56, "NEW! SPEED CHANGES!", "speed"},
    {61, "NEW! BIG DOTS!", "big"},
    {66, "NEW! ONE CIRCLE, FOUR QUEUES!", "one_circle"},
    {71, "NEW! SLOW SHOTS!", "slow_shot"},
    {76, "NEW! THE CIRCLES CAN STOP!", "stop"},
    {81, "NEW! SMALL DOTS!", "small"},
    {86, "NEW! RING DOTS PULSE!", "pulse"},
    {91, "NEW! MIXED SIZES!", "mixed"},
    {96, "NEW! BEAT THE CLOCK!", "clock"},
    {100, "LEVEL 100!", ""},
    {101, "NEW! DOUBLE TROUBLE!", "double"},
    {111, "NEW! SHOT SPEED CHANGES!", "pace"},
    {121, "NEW! SPEED SURGES!", "surge"},
    {141, "NEW! FOUR CIRCLES!", "four"},
    {150, "LEVEL 150. HALFWAY!", ""},
    {171, "NEW! TRIPLE TWIST!", "triple"},
    {200, "LEVEL 200!", ""},
    {250, "LEVEL 250!", ""},
    {251, "NEW! FOUR AT ONCE!", "quadruple"},
    {275, "LEVEL 275. THE FINAL 25", ""},
    {299, "ONE MORE TO GO", ""},
    {300, "THE FINAL LEVEL!", ""},
};

// The value that a list like "11-12, 56:1.65" gives a level; 1 when it only names it, 0 when it doesn't.
double ValueIn(std::string_view list, int level) {
  // Entries are tried from left to right and the first that covers the level decides. The blank
  // after a comma does no harm, because stoi skips leading white space.
  for (const auto& entry : QV::Policy::Split(list, ',')) {
    const auto value = QV::Policy::Split(entry, ':');
    // A lone level gives a single piece, so front and back are the same and it acts as a span of
    // one. For "11-12" they are 11 and 12, and both levels match.
    const auto span = QV::Policy::Split(value[0], '-');
    if (level < std::stoi(span.front()) || level > std::stoi(span.back())) continue;
    // "56:1.65" gives 1.65 for level 56, while a bare "46" gives 1. Listed values must be above 0,
    // because callers take 0 as not listed.
    return value.size() > 1 ? std::stod(value[1]) : 1;
  }
  return 0;
}

// Takes the array by reference so that its size is deduced and one function serves both boards and
// patterns. The level must occur in one of the rows, as the result of the search is used at once.
template <std::size_t size>
std::string_view NameOf(const Named (&names)[size], int level) {
  return std::find_if(std::begin(names), std::end(names), [=](const Named& n) { return ValueIn(n.levels, level) > 0; })
      ->name;
}

// The order of the tests matters. Levels 1 to 5 are "standard" even where a card teaches
// something, as on level 4. After that a teaching card wins, so 7 is "teach"; 6, 8 and 9 are
// "marathon"; from 10 on the last digit decides.
std::string_view ArchetypeOf(int level) {
  // Indexed by the last digit, so it needs ten entries with the one for 0 in front: 20 is "boss",
  // 29 "preboss".
  constexpr std::string_view cycle[] = {"boss",  "relief", "practice", "standard", "marathon",
                                        "twist", "sniper", "breather", "combo",    "preboss"};
  if (level <= 5) return "standard";
  // Level 25 has a card that teaches nothing, so it falls through to cycle[5], "twist".
  const bool card =
      std::ranges::any_of(kCards, [=](const Greeting& c) { return c.level == level && !c.teaches.empty(); });
  return card ? "teach" : level < 10 ? "marathon" : cycle[level % 10];
}

}  // namespace

// An unknown name gives 0 just like a level that isn't listed, so a misspelt name goes unnoticed
// and reads as a feature that is off. FeatureOf("clock", 96) is 9, FeatureOf("clock", 97) is 0.
double FeatureOf(std::string_view name, int level) {
  const auto found = std::ranges::find(kFeatures, name, &Named::name);
  return found == std::end(kFeatures) ? 0 : ValueIn(found->levels, level);
}

// Fills a Level from the tables alone, so the same number gives the same result each time. Fields
// that aren't set here keep what Level starts with.
QV::Policy::WWLadder::Level PlannedWW(int level) {
  QV::Policy::WWLadder::Level l;
  l.Number = level;
  l.Archetype = ArchetypeOf(level);
  l.Board = NameOf(kBoards, level);
  l.Pattern = NameOf(kPatterns, level);
  // Without a card, Card and Teaches stay as Level has them by default.
  if (const auto card = std::ranges::find(kCards, level, &Greeting::level); card != std::end(kCards)) {
    l.Card = card->card;
    l.Teaches = card->teaches;
  }
  // Each call searches the feature by name and parses its list again; a 0 stands for a level
  // without the feature.
  const auto value = [&](std::string_view name) { return float(FeatureOf(name, level)); };
  // The list has no values, so a listed level yields 1 and the test only asks whether it is named.
  l.Choose = value("choose") > 0;
  l.Surge = value("surge") > 0;
  // A surge takes the place of the plain change of speed, and this line and the next must choose
  // alike so that both numbers come from one pair of lists. Level 121 gets 1.68 and 1.95 from the
  // surge lists, level 56 gets 1.65 and 2.34 from the others. No level is in both pairs now; if
  // one were, surge would win.
  l.SpeedVary = l.Surge ? value("surge") : value("vary");
  l.SpeedEvery = l.Surge ? value("surge_every") : value("every");
  l.AlterEvery = value("alter");
  l.StopEvery = value("stop");
  // The listed limits are whole numbers, so the cast loses nothing; a fraction would be cut off.
  l.TimeLimit = int(value("clock"));
  // The floor serves as the default: a level without "shot" gets 0.1, while the listed values,
  // 0.26 and up, pass unchanged.
  l.ShotTime = std::max(0.1f, value("shot"));
  // No floor here, so 0 remains for levels without a second shot time. Level 111 has 0.27 here,
  // with ShotTime at its default of 0.1.
  l.ShotTimeAlt = value("shotAlt");
  l.TapReverses = value("dirTap") > 0;
  l.TapSlowRatio = value("slowTap");
  l.PulseEvery = value("pulse");
  // Unlike the other features, a missing size must become 1 and not 0, as 1 is the plain size: 61
  // gets 1.25, 81 gets 0.8.
  l.Size = value("size") > 0 ? value("size") : 1;
  return l;
}

}  // namespace levels
