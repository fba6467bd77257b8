#pragma once
#include <array>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace QV::Policy {

// The level table of the Thread mechanic: a dot is dragged past pegs to one goal after another and must never cross the
// thread that it lays. Lengths are board units, x to the right and y up; times are seconds.
struct ThreadLadder {
  enum class Kind : int {
    Peg,
    Slider,  // swings along a line
    Orbit,   // pegs on a turning ring, whose radius may breathe
    Blink,   // solid for the first part of each cycle
    Goal,    // the red dot to be reached, never an obstacle; still, or swinging
    Spoke    // a bar of pegs that turns about a hub
  };

  // What a kind does not use is 0.
  struct Part {
    ThreadLadder::Kind Kind = ThreadLadder::Kind::Peg;
    double X = 0, Y = 0;    // the peg itself, or the middle of its motion
    double DX = 0, DY = 0;  // half the swing; of an orbit, DX is how deep its radius breathes
    double Period = 0;      // of a swing, a blink, a breath; 0: none
    double Phase = 0;       // radians of a swing, a share of a blink's cycle, degrees of a ring or bar
    double Radius = 0;      // of the ring; from the hub to a bar's first peg
    int Count = 0;
    double Span = 0;   // degrees from the ring's first peg to its last; units from one peg of a bar to the next
    double Speed = 0;  // degrees per second
    double On = 0;     // the solid share of a blink's cycle

    bool operator==(const Part&) const = default;
  };

  struct Level {
    int Number = 0;
    std::string_view Name;
    std::string_view Card;         // empty: none
    bool CardIsMilestone = false;  // leaves by itself and greets a level once
    std::string_view Twist;        // what this level introduces; empty: nothing
    std::string Note;              // the designer's
    double Rating = 0;
    double StartX = 0, StartY = 0;
    bool TrailWall = false;   // the thread is an obstacle
    std::vector<Part> Parts;  // goals are reached in the order in which they stand here

    int Goals() const;
  };

  static constexpr int kLevels = 100;
  static constexpr std::array<std::string_view, 10> Chapters = {
      "FIRST THREAD", "THE LOOM", "CLOCKWORK", "PATROL", "RELAY", "CHASE", "BREATH", "NEEDLE", "GAUNTLET", "THE KNOT"};
  static constexpr std::array<int, 11> Peaks = {10, 20, 30, 40, 50, 60, 70, 80, 90, 95, 100};
  static constexpr std::array<std::string_view, 7> Twists = {"slider", "orbit", "blink", "relay",
                                                             "spoke",  "mover", "breath"};

  static Level For(int level);                    // the nearest one that exists
  static inline std::optional<Level> on_trial{};  // while values are tried out: played in place of every level

  static Part Peg(double x, double y);
  static Part Goal(double x, double y);
  static Part Mover(double x, double y, double dx, double dy, double period, double phase = 0);  // a swinging goal
  static Part Slider(double x, double y, double dx, double dy, double period, double phase = 0);
  static Part Orbit(double x, double y, double radius, int count, double span, double speed, double phase = 0,
                    double breath = 0, double breath_period = 0);
  static Part Blink(double x, double y, double period, double on, double phase = 0);
  static Part Spoke(double x, double y, double radius, int count, double spacing, double speed, double phase = 0);
  static std::vector<Part> Pegs(std::initializer_list<double> xy);  // x, y, x, y …

  // One list of single parts and lists of parts, in their order.
  template <class... Items>
  static std::vector<Part> Parts(const Items&... items) {
    std::vector<Part> all;
    (Append(all, items), ...);
    return all;
  }

 private:
  static void Append(std::vector<Part>& all, const Part& part) { all.push_back(part); }
  static void Append(std::vector<Part>& all, const std::vector<Part>& parts) {
    all.insert(all.end(), parts.begin(), parts.end());
  }
};

}  // namespace QV::Policy
