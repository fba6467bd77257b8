// The climb's rows between those made by hand. What stands in a row follows from its note; numbers are drawn until a
// search finds a way up.
#include <algorithm>
#include <array>
#include <cstdio>
#include <vector>

#include "base/numbers.h"
#include "tests/player/gear_climb.h"
#include "tools/levels/gear.h"

namespace levels {
namespace {

using QV::Policy::GearLadder, QV::Policy::SeededGenerator, QV::Policy::Text;

// Tries for each plan, and how many of them pass before the spin is eased again. The last easing
// falls on the very last try, with a factor of 0.97^5, about 0.86.
constexpr int kAttempts = 200, kEaseAfter = 40;
constexpr double kSlower = 0.97;  // each time when it is eased

// What is fixed by hand for one row. The colours, the directions and the speeds of the parts are
// left to Design, which reads `parts` from left to right. `parts` must not be empty, since Level
// looks at its last character.
struct Plan {
  int n;
  std::string_view name, note;
  // Obstacles from the bottom up: R ring, N narrow ring, D double, W twins, C cross, X twin crosses, Q square, T
  // triangle, B bar, U narrow bar, G gear with spokes, O bare gear. After one: f it turns back, w it surges, t there is
  // no stopping below it. Pickups: * star, o star inside, s switcher, S switcher inside. A G at the end crowns the top.
  std::string_view parts;
  double pace, spin;
  double window, attempts;
  std::string_view card = {};
};

constexpr Plan kPlans[] = {
#include "tools/levels/gear_plans.inc"
};

using Marks = std::array<int, 4>;

// One draw of a plan. The constructor makes all the random choices, and Level and Line then give
// the same draw as a playable level and as source text. The generator is shared by reference, so a
// new Design of the same plan comes out differently.
class Design {
 public:
  Design(const Plan& plan, int mark, double ease, SeededGenerator& random)
      : plan_(plan), start_(mark), mark_(mark), spin_(plan.spin * ease), random_(random) {
    // Each character is passed on with the one after it. In "Rf" the ring is built with f as its
    // `how`; the f then comes up by itself and falls through to the default case.
    for (std::size_t i = 0; i < plan.parts.size(); ++i)
      if (plan.parts[i] != ' ') Add(plan.parts[i], i + 1 < plan.parts.size() ? plan.parts[i + 1] : ' ');
  }

  GearLadder::Level Level() const {
    GearLadder::Level level;
    level.Pace = plan_.pace;
    level.Spin = Rounded(spin_);
    level.StartMark = start_;
    std::vector<GearLadder::Part> parts = parts_;
    parts.insert(parts.begin(), GearLadder::Start(0));
    // A plan that doesn't end in G is closed with a bare gear that stands still. Neither this gear
    // nor the start is in source_, so Line doesn't write them.
    if (plan_.parts.back() != 'G') parts.push_back(GearLadder::Gear(0, 0));
    level.Set_Parts(std::move(parts));
    return level;
  }

  std::string Line() const {
    std::string line = "{.n = " + Text(plan_.n) + ", .name = \"" + std::string(plan_.name) + "\", .note = \"" +
                       std::string(plan_.note) + "\"";
    if (!plan_.card.empty()) line += ", .card = \"" + std::string(plan_.card) + "\", .milestone = true";
    // The spin is rounded here just as in Level, so the written row has the spin that was climbed.
    line += ", .window = " + Text(plan_.window) + ", .attempts = " + Text(plan_.attempts) +
            ", .pace = " + Text(plan_.pace) + ", .spin = " + Text(Rounded(spin_)) + ", .mark = " + Text(start_) +
            ",\n .parts = {";
    return line + QV::Policy::Join(source_, ", ") + "}},\n";
  }

 private:
  static double Rounded(double value) { return std::round(value * 100) / 100; }
  double Speed(int from, int to) {
    // A multiple of 5 with either sign. Speed(70, 95) takes 14 plus 0 to 5, which gives 70, 75 and
    // so on up to 95, or the same below zero.
    return (random_.Below(2) ? 5 : -5) * (from / 5 + random_.Below((to - from) / 5 + 1));
  }

  // All four colours, the player's own first.
  Marks Mix() {
    Marks marks{0, 1, 2, 3};
    std::swap(marks[0], marks[mark_]);
    // Shuffles places 1 to 3 only, so marks[0] stays the player's colour. Pair and the builders'
    // text rely on that order.
    for (int i = 3; i > 1; --i) std::swap(marks[i], marks[1 + random_.Below(i)]);
    return marks;
  }

  static std::string Shown(const auto& values) {
    std::vector<std::string> all;
    for (const auto& value : values) all.push_back(Text(value));
    return "{" + QV::Policy::Join(all, ", ") + "}";
  }

  static std::string Shown(const GearLadder::More& more) {
    std::vector<std::string> all;
    const auto add = [&](const char* name, double value) {
      if (value != 0) all.push_back("." + std::string(name) + " = " + Text(value));
    };
    // Zero values are left out. The names become designated initializers in the written source,
    // and C++ wants those in the order in which the fields are declared, so keep this order.
    add("phase", more.phase), add("wobble", more.wobble), add("period", more.period), add("flip", more.flip);
    if (!more.spans.empty()) all.push_back(".spans = " + Shown(more.spans));
    add("air", more.air), add("reach", more.reach);
    return all.empty() ? "" : ", {" + QV::Policy::Join(all, ", ") + "}";
  }

  // The only place that adds to source_ and parts_, so that the text and the level can't drift
  // apart.
  void Take(const std::string& builder, const std::string& arguments, GearLadder::Part part) {
    source_.push_back(builder + "(" + arguments + ")");
    parts_.push_back(std::move(part));
  }

  void Add(char what, char how) {
    GearLadder::More more;
    if (how == 'w') more.wobble = 0.5, more.period = 2;
    if (how == 'f') more.flip = 4.8;
    if (how == 't') more.air = 0.9;
    switch (what) {
      case '*':
      case 'o':
        return Take("Star", what == 'o' ? "true" : "", GearLadder::Star(what == 'o'));
      case 's':
      case 'S':
        // Adds 1 to 3 and wraps round, so the colour does change: from 2 it goes to 3, 0 or 1.
        // Parts added later are built for the new mark_.
        mark_ = (mark_ + 1 + random_.Below(3)) % 4;
        return Take("Switch", Text(mark_) + (what == 'S' ? ", true" : ""), GearLadder::Switch(mark_, what == 'S'));
      case 'R':
      case 'N':
        if (what == 'N') more.spans = {65, 100, 95, 100};
        return Whole("Ring", GearLadder::Ring, Speed(70, 95), more);
      case 'Q':
        more.phase = 45;
        return Whole("Square", GearLadder::Square, Speed(65, 90), more);
      case 'B':
      case 'U':
        if (what == 'U') more.spans = {0.9, 1.25, 1.25, 1.25};
        if (how == 'f') more.flip = 3;
        if (how == 't') more.phase = -0.5;
        // With t the bar keeps the speed of the bar before it, or 1.6 if there was none, and is
        // set off by its phase. Otherwise a new speed is drawn, 1.2 to 1.8 in either direction,
        // and remembered for the next one.
        return Whole("Bar", GearLadder::Bar, how == 't' ? last_bar_ : last_bar_ = Rounded(Speed(60, 90) / 50), more);
      case 'C':
        more.reach = 0.3;
        return Beside("Cross", GearLadder::Cross, Side(), Mix(), Speed(70, 95), more);
      case 'T':
        more.reach = 0.3;
        // Two of the three sides have the player's colour.
        return Beside("Triangle", GearLadder::Triangle, Side(), GearLadder::Marks{mark_, mark_, (mark_ + 1) % 4},
                      Speed(70, 90), more);
      case 'X':
        return Pair("TwinCross", GearLadder::TwinCross, 180, more);
      case 'W':
        return Pair("Twin", GearLadder::Twin, 90, more);
      case 'D':
        return Pair(
            "Double",
            [](int side, const auto& marks, double speed, const auto& with) {
              return GearLadder::Double(side > 0, marks, speed, with);
            },
            90, more);
      case 'G':
      case 'O': {
        const double speed = Speed(50, 75);
        const int spokes = what == 'G' ? 3 : 0;
        return Take("Gear", Text(spokes) + ", " + Text(speed) + Shown(more), GearLadder::Gear(spokes, speed, more));
      }
      default:
        return;  // how the last one moves
    }
  }

  // Crosses and triangles share this, so they take turns on both sides, beginning with -1.
  int Side() { return side_ = -side_; }

  static GearLadder::Marks Few(const Marks& marks) { return {marks[0], marks[1], marks[2], marks[3]}; }
  static const GearLadder::Marks& Few(const GearLadder::Marks& marks) { return marks; }

  void Whole(const char* name, auto build, double speed, const GearLadder::More& more) {
    const Marks marks = Mix();
    Take(name, Shown(marks) + ", " + Text(speed) + Shown(more), build(Few(marks), speed, more));
  }

  void Beside(const char* name, auto build, int side, const auto& marks, double speed, const GearLadder::More& more) {
    // Double's builder takes a bool where the others take -1 or 1, and the text has to match.
    const std::string which = std::string_view(name) == "Double" ? side > 0 ? "true" : "false" : Text(side);
    Take(name, which + ", " + Shown(marks) + ", " + Text(speed) + Shown(more), build(side, Few(marks), speed, more));
  }

  // Two that mirror each other, so that both show the player's colour at once.
  void Pair(const char* name, auto build, double mirrored, GearLadder::More more) {
    const Marks marks = Mix();
    // The direction is fixed here because the second of the pair turns the other way. Its marks
    // run in reverse too, {0, 1, 2, 3} becoming {0, 3, 2, 1}, and its phase is counted back from
    // `mirrored`.
    const double speed = std::abs(Speed(75, 95));
    Beside(name, build, -1, marks, speed, more);
    more.phase = mirrored - more.phase;
    Beside(name, build, 1, Marks{marks[0], marks[3], marks[2], marks[1]}, -speed, more);
  }

  const Plan& plan_;
  int start_, mark_, side_ = 1;
  double spin_, last_bar_ = 1.6;
  SeededGenerator& random_;
  std::vector<GearLadder::Part> parts_;
  std::vector<std::string> source_;
};

}  // namespace

std::string DesignGear(SeededGenerator& random) {
  // So often each colour still begins a level.
  int left[4] = {2, 15, 15, 21};
  std::string table;
  for (const Plan& plan : kPlans) {
    // If the drawn colour is used up, the next one that has any left is taken. The counts add up
    // to 53, and with more plans than that the search for a colour would never end.
    int mark = random.Below(4);
    while (left[mark] == 0) mark = (mark + 1) % 4;
    --left[mark];
    bool done = false;
    double ease = 1;
    for (int i = 0; i < kAttempts && !done; ++i) {
      if (i % kEaseAfter == kEaseAfter - 1) ease *= kSlower;
      const Design design(plan, mark, ease, random);
      // Each try draws the whole row anew; only the colour at the start stays. The first row that
      // the climber gets up within its 40 seconds is written.
      if (!(done = player::Climb(design.Level(), {.seconds = 40}).found)) continue;
      table += design.Line();
    }
    if (!done) std::printf("%d: no row found\n", plan.n);
  }
  return table;
}

}  // namespace levels
