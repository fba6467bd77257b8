// Lays out the mazes that nobody has drawn: each band of levels gets its share of every kind of chamber and of rotors
// that keep another time, dealt like cards; what can't be passed is drawn anew.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <functional>
#include <vector>

#include "base/numbers.h"
#include "game/mechanics/ze/rules/ze_maze.h"
#include "tools/levels/ze.h"

namespace levels {
namespace {

using QV::Policy::SeededGenerator, QV::Policy::Text, QV::Policy::ZELadder, QV::Policy::ZEMaze;
using Chamber = ZELadder::Chamber;

// The order is shared with kNames and with the columns of Band::kinds, so a new kind goes before
// kKinds and into all three.
enum Kind { One, Rail, Two, Over, Weave, Snake, Slalom, Gauntlet, Twin, kKinds };
constexpr const char* kNames[] = {"one", "rail", "two", "over", "weave", "snake", "slalom", "gauntlet", "twin"};
// Steady shares its number with kPaces: it has no column in Band::paces and marks a chamber that
// hasn't been dealt another pace.
enum Pace { Halting, Swinging, Surging, Stepped, kPaces, Steady = kPaces };

// Both ends of the span count. The rooms are numbers of levels, the kinds and paces numbers of
// chambers.
struct Band {
  int from, to;
  int rooms[3];  // levels with one, two and three chambers
  int kinds[kKinds];
  int paces[kPaces];
  int slowest, fastest;
};
// In each band the rooms add up to its levels and the kinds to its chambers. For 11 to 30 that is
// 8 + 10 + 2 = 20 levels and 8 + 2 * 10 + 3 * 2 = 34 chambers, matching 12 + 12 + 10. Change one
// and the other has to follow. Columns left out are 0.
constexpr Band kBands[] = {{11, 30, {8, 10, 2}, {12, 12, 10}, {}, 30, 78},
                           {31, 40, {3, 5, 2}, {5, 4, 2, 8}, {}, 30, 82},
                           {41, 60, {3, 14, 3}, {12, 9, 9, 10}, {12}, 30, 110},
                           {61, 80, {2, 9, 9}, {11, 7, 4, 6, 19}, {12}, 46, 110},
                           {81, 100, {2, 11, 7}, {10, 13, 5, 5, 12}, {3, 12}, 30, 120},
                           {101, 120, {2, 12, 6}, {4, 6, 6, 3, 12, 13}, {5, 4}, 30, 120},
                           {121, 150, {2, 17, 11}, {12, 14, 8, 9, 17, 9}, {5, 6, 21}, 38, 120},
                           {151, 180, {2, 19, 9}, {8, 7, 5, 5, 14, 5, 23}, {10, 13, 14}, 24, 120},
                           {181, 210, {2, 21, 7}, {12, 7, 3, 3, 18, 4, 11, 7}, {7, 14, 10}, 24, 120},
                           {211, 240, {1, 21, 8}, {6, 9, 7, 8, 19, 3, 11, 4}, {7, 12, 13, 6}, 24, 120},
                           {241, 270, {1, 22, 7}, {5, 5, 10, 6, 14, 6, 11, 2, 7}, {7, 15, 9, 3}, 24, 120},
                           {271, 300, {4, 17, 9}, {10, 8, 5, 2, 20, 4, 11, 2, 3}, {11, 10, 7, 1}, 30, 130}};

constexpr int kUltra[] = {57, 74, 96, 118, 143, 167, 186, 212, 238, 257, 274, 293};
constexpr double kTick = 1.0 / 15;
// At 15 ticks a second this is one minute, the longest that PassableZE follows a run.
constexpr int kTicks = 900;
constexpr int kTries = 300, kEaseAfter = 20;

bool Ultra(int level) { return std::ranges::find(kUltra, level) != std::end(kUltra); }
bool Pairs(Kind kind) { return kind == Two || kind == Slalom || kind == Gauntlet; }
// Stepped goes only with the kinds in Pairs. Surging and Steady go with any kind, Halting and
// Swinging with all but Snake and Twin.
bool Fits(Kind kind, Pace pace) {
  return pace == Stepped ? Pairs(kind) : pace == Surging || pace == Steady || (kind != Snake && kind != Twin);
}

// Zero rooms means that the number hasn't been dealt yet; Deal relies on that to skip the levels
// it set beforehand.
struct Plan {
  int level = 0, rooms = 0;
  std::vector<std::pair<Kind, Pace>> chambers = {};
};

// Deal comes first for a band, then Row for each of its plans. All draws come from the one
// generator, so adding, dropping or moving a draw changes every row after it.
class Designer {
 public:
  explicit Designer(SeededGenerator& random) : random(random) {}

  std::vector<Plan> Deal(const Band& band) {
    auto rooms = std::to_array(band.rooms);
    std::vector<int> kinds(std::begin(band.kinds), std::end(band.kinds)),
        paces(std::begin(band.paces), std::end(band.paces));
    std::vector<Plan> plans;
    for (int level = band.from; level <= band.to; ++level) {
      if (!ZELadder::ByHand(level)) {
        plans.push_back({level});
        continue;
      }
      // Levels drawn by hand use up part of the band's share, so that the band as a whole keeps
      // its mix.
      for (const auto& spec : ZELadder::ByHandRows())
        if (spec.n == level) Count(spec, rooms.data(), kinds, paces);
    }
    // Tens and ultras take their three rooms before the rest is dealt. That can push the count
    // below zero, which the max further down turns into no cards.
    for (Plan& plan : plans)
      if (plan.level % 10 == 0 || Ultra(plan.level)) plan.rooms = 3, --rooms[2];
    for (Plan& plan : plans) {
      if (plan.rooms > 0) continue;
      std::vector<int> left;
      // One card for each level still owed: counts of 3, 5 and 2 make ten cards, so two chambers
      // come up half of the time. With no cards left the level gets two chambers.
      for (int r = 0; r < 3; ++r) left.insert(left.end(), std::max(0, rooms[r]), r);
      const int r = left.empty() ? 1 : left[random.Below(int(left.size()))];
      plan.rooms = r + 1;
      --rooms[r];
    }
    for (Plan& plan : plans)
      for (int i = 0; i < plan.rooms; ++i)
        plan.chambers.push_back({Kind(Draw(
                                     kinds, [](int) { return true; }, Weave)),
                                 Steady});
    // Only now, since which pace fits depends on the kind.
    Deal_Paces(plans, paces);
    return plans;
  }

  // A row of the table; empty when none was found.
  std::string Row(const Plan& plan, const Band& band) {
    for (int attempt = 0; attempt < kTries; ++attempt) {
      // Whole-number division makes this go in steps: full speed for the first 20 attempts, 0.93
      // for the next 20, down to about 0.36 for the last. Draft reads it when it picks speeds.
      ease = std::pow(0.93, attempt / kEaseAfter);
      int side = random.Below(2) ? 1 : -1;
      std::vector<Chamber> chambers;
      std::string source;
      for (const auto& [kind, pace] : plan.chambers) {
        // Draft adds the chamber to the list and returns the source text for the same chamber. The
        // list is what gets tested and the text is what gets written, so they have to agree.
        source += (source.empty() ? "" : ", ") + Draft(kind, pace, side, band, Ultra(plan.level), chambers);
        // The next chamber starts on the side where this one lets out.
        side = chambers.back().ExitX > 0 ? 1 : -1;
      }
      const std::string_view role = plan.level % 10 == 0 ? "wall" : Ultra(plan.level) ? "ultra" : "standard";
      if (PassableZE(ZELadder::Build(plan.level, role, chambers)))
        return "{" + Text(plan.level) + ", \"" + std::string(role) + "\", {" + source + "}},\n";
    }
    return {};
  }

 private:
  // Takes a row drawn by hand off the decks. Counts may fall below zero here; the draws treat that
  // as empty.
  static void Count(const ZELadder::Spec& spec, int* rooms, std::vector<int>& kinds, std::vector<int>& paces) {
    --rooms[spec.chambers.size() - 1];
    for (const Chamber& c : spec.chambers) {
      // A '+' in Kind sets a suffix apart from the plain name. Without one, substr keeps the whole
      // string, so the comparison below tells Stepped chambers from the others.
      const std::string_view name = std::string_view(c.Kind).substr(0, c.Kind.find('+'));
      --kinds[std::ranges::find(kNames, name) - std::begin(kNames)];
      // The first rotor speaks for the whole chamber.
      const auto& rotor = c.Rotors.front();
      if (name != c.Kind)
        --paces[Stepped];
      else if (rotor.Run > 0)
        --paces[rotor.Swing ? Swinging : Halting];
      else if (rotor.Surge > 0)
        --paces[Surging];
    }
  }

  // Draws without putting back, weighted by what is left: a deck of 2, 0, 1 lays out cards 0, 0,
  // 2. When nothing fits, it returns the fallback and leaves the deck alone.
  int Draw(std::vector<int>& deck, const std::function<bool(int)>& fits, int otherwise) {
    std::vector<int> cards;
    for (int card = 0; card < int(deck.size()); ++card)
      if (fits(card)) cards.insert(cards.end(), std::max(0, deck[card]), card);
    if (cards.empty()) return otherwise;
    const int card = cards[random.Below(int(cards.size()))];
    --deck[card];
    return card;
  }

  void Deal_Paces(std::vector<Plan>& plans, const std::vector<int>& paces) {
    // Counts down so that Stepped, which fits the fewest kinds, chooses while all chambers are
    // still free. A pace that finds no place is dropped.
    for (int pace = kPaces - 1; pace >= 0; --pace)
      for (int i = 0; i < paces[pace]; ++i) {
        // These pointers hold because no chamber is added while paces are dealt.
        std::vector<std::pair<Kind, Pace>*> free;
        for (Plan& plan : plans)
          for (auto& chamber : plan.chambers)
            if (chamber.second == Steady && Fits(chamber.first, Pace(pace))) free.push_back(&chamber);
        if (!free.empty()) free[random.Below(int(free.size()))]->second = Pace(pace);
      }
  }

  float Any(std::initializer_list<float> values) { return values.begin()[random.Below(int(values.size()))]; }
  // A whole number such as 2 stays bare, because 2f isn't valid C++; 1.35 becomes 1.35f.
  static std::string Number(float value) {
    const std::string text = Text(value);
    return text.find('.') == std::string::npos ? text : text + "f";
  }
  static std::string Shown(const ZELadder::Spokes& spokes) {
    std::string text;
    for (const float spoke : spokes) text += (text.empty() ? "{" : ", ") + Number(spoke);
    return text + "}";
  }

  // Evenly spread, now and then with one missing; the first towards the way in, or anywhere.
  ZELadder::Spokes Spokes(int most, int side, bool first) {
    // Either the full number of places or one fewer. With more than two, one in four goes without
    // a spoke, picked from 1 up so that the first spoke stays.
    const int places = std::max(1, most - random.Below(2)),
              missing = places > 2 && random.Below(4) == 0 ? 1 + random.Below(places - 1) : -1;
    const float turned = first ? 0 : float(5 * random.Below(72));
    ZELadder::Spokes spokes;
    // On side -1 the angles are mirrored: four places give 0, 90, 180, 270 on side 1 and 180, 90,
    // 0, 270 on the other.
    for (int i = 0; i < places; ++i)
      if (i != missing)
        spokes.push_back(
            std::fmod((side > 0 ? turned + 360.0f * i / places : 540 - 360.0f * i / places + turned), 360.0f));
    return spokes;
  }

  std::string Draft(Kind kind, Pace pace, int side, const Band& band, bool fast, std::vector<Chamber>& chambers) {
    // With a band of 30 to 78, plain levels draw from 30 to 68 and ultras from 64 to 84.
    const int low = fast ? band.fastest - 14 : band.slowest, high = fast ? band.fastest + 6 : band.fastest - 10;
    // Easing comes before the floor, so however many attempts fail, no speed drops below 24.
    const auto speed = [&] { return float(std::max(24, int((low + random.Below(high - low + 1)) * ease))); };
    const bool cw = random.Below(2), cw_b = random.Below(2), mid = kind == One && random.Below(3) == 0;
    const bool pair = Pairs(kind) || kind == Twin;
    const auto a = Spokes(pair                          ? 3
                          : kind == One || kind == Rail ? 5
                          : kind == Twin                ? 2
                                                        : 4,
                          side, true),
               b = Spokes(2, 1, false);
    // For a pair, a coin toss decides whether the second rotor copies the speed of the first.
    const float v = speed(), w = pair && random.Below(2) ? v : speed();
    const auto flag = [](bool on) { return std::string(on ? "true" : "false"); };
    const std::string s = Text(side) + ", ", turns = Number(v) + ", " + flag(cw) + ", ",
                      both = turns + Shown(a) + ", " + Number(w) + ", " + flag(cw_b) + ", " + Shown(b) + ")";
    // Captured by reference below: each case must set them before it calls rides or walks, or the
    // text would show zeros.
    float r = 0, ride = 0;
    const auto rides = [&](const char* name) { return name + ("(" + Number(r)) + ", " + s + Number(ride) + ", "; };
    const auto walks = [&](const char* name) { return name + ("(" + Number(r)) + ", " + s; };
    Chamber c;
    std::string text;
    // In each case the builder call and the text carry the same arguments in the same order.
    // Change them together, or the table will hold another chamber than the one that was tested.
    switch (kind) {
      case One:
        r = Any({1.35f, 1.45f, 1.55f, 1.65f, 1.75f});
        c = ZELadder::OneR(r, side, v, cw, mid, a);
        text = walks("OneR") + turns + flag(mid) + ", " + Shown(a) + ")";
        break;
      case Rail:
        r = Any({1.35f, 1.45f, 1.55f, 1.65f});
        ride = Any({1.8f, 2, 2.4f});
        c = ZELadder::RailR(r, side, ride, v, cw, a);
        text = rides("RailR") + turns + Shown(a) + ")";
        break;
      case Two:
        r = Any({1, 1.1f, 1.2f, 1.3f});
        c = ZELadder::TwoR(r, side, v, cw, a, w, cw_b, b);
        text = walks("TwoR") + both;
        break;
      case Over:
        r = Any({1.35f, 1.45f, 1.55f, 1.65f});
        c = ZELadder::Over(r, side, v, cw, a);
        text = walks("Over") + turns + Shown(a) + ")";
        break;
      case Snake:
        r = Any({1.2f, 1.35f, 1.5f});
        ride = Any({1.6f, 2.2f});
        c = ZELadder::Snake(r, side, ride, v, cw, a);
        text = rides("Snake") + turns + Shown(a) + ")";
        break;
      case Slalom:
        r = Any({1, 1.1f, 1.2f});
        c = ZELadder::Slalom(r, side, v, cw, a, w, cw_b, b);
        text = walks("Slalom") + both;
        break;
      case Gauntlet:
        r = Any({1.55f, 1.65f, 1.75f});
        ride = Any({1.8f, 2.4f});
        c = ZELadder::Gauntlet(r, side, ride, v, cw, a, w, cw_b, b);
        text = rides("Gauntlet") + both;
        break;
      case Twin:
        r = Any({1, 1.1f, 1.2f});
        ride = Any({1.8f, 2.4f});
        c = ZELadder::Twin(r, side, ride, v, cw, a, w, cw_b, b);
        text = rides("Twin") + both;
        break;
      default:
        r = Any({1.2f, 1.35f, 1.5f});
        c = ZELadder::Weave(r, side, v, cw, a);
        text = walks("Weave") + turns + Shown(a) + ")";
    }
    // Wraps text and chamber alike, so a steady OneR(...) turns into Halting(OneR(...), 1.2f,
    // 0.6f) in the table.
    const auto timed = [&](const char* name, auto build, float one, float two) {
      text = name + ("(" + text) + ", " + Number(one) + ", " + Number(two) + ")";
      c = build(std::move(c), one, two);
    };
    // Drawn whatever the pace is, though Steady and Swinging make no use of it.
    const bool even = random.Below(2);
    if (pace == Halting) timed("Halting", ZELadder::Halting, even ? 0.8f : 1.2f, even ? 0.8f : 0.6f);
    if (pace == Stepped) timed("Stepped", ZELadder::Stepped, even ? 0.8f : 1.2f, even ? 0.8f : 0.6f);
    if (pace == Swinging) timed("Swinging", ZELadder::Swinging, 1.6f, 0.25f);
    if (pace == Surging) timed("Surging", ZELadder::Surging, even ? 0.85f : 0.6f, even ? 3.2f : 2.4f);
    chambers.push_back(std::move(c));
    return text;
  }

  SeededGenerator& random;
  double ease = 1;
};

}  // namespace

// Stop by stop, all moments at which someone can be there.
bool PassableZE(const ZELadder::Level& level) {
  // One flag per tick: can someone come to the current stop at that moment? The start is reached
  // at tick 0 only.
  std::vector<bool> arrives(kTicks);
  arrives[0] = true;
  for (int stop = 0, next; stop < level.Last(); stop = next) {
    next = ZEMaze::NextStop(level, stop);
    std::vector<bool> then(kTicks);
    const auto& at = level.Stops[stop];
    bool here = false, any = false;
    for (int tick = 0; tick < kTicks; ++tick) {
      // Someone who has come can wait as long as the stop stays Safe. One tick that isn't ends the
      // wait, and it takes a later arrival to begin again.
      here = (here || arrives[tick]) && ZEMaze::At(level, {at.X, at.Y}, tick * kTick).Kind == ZEMaze::Kind::Safe;
      if (!here) continue;
      const auto dash = ZEMaze::Dash(level, stop, tick * kTick);
      // Rounded up to a whole tick, plus one to spare: a dash of 0.25 s is 3.75 ticks, so leaving
      // at tick 10 counts as landing at 15.
      const int lands = tick + int(std::ceil(dash.Seconds / kTick)) + 1;
      // Landings past the last tick don't count, so a maze that takes longer than the minute is
      // turned down.
      if (dash.Kind == ZEMaze::Kind::Arrive && lands < kTicks) any = then[lands] = true;
    }
    if (!any) return false;
    arrives = std::move(then);
  }
  return true;
}

// A level without a row is reported and left out of the table, and the rest are still laid out.
std::string DesignZE(SeededGenerator& random) {
  std::string table;
  Designer designer(random);
  for (const Band& band : kBands)
    for (const Plan& plan : designer.Deal(band)) {
      const std::string row = designer.Row(plan, band);
      if (row.empty()) std::printf("%d: no row found\n", plan.level);
      table += row;
    }
  return table;
}

}  // namespace levels
