#pragma once
#include <array>
#include <initializer_list>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace QV::Policy {

// At most eight values, kept in place: the table below is built of thousands.
template <class T>
class Few {
 public:
  Few() = default;
  [[gnu::noinline]] Few(std::initializer_list<T> given) {
    for (const T& value : given) values.at(count++) = value;
  }
  std::size_t size() const { return count; }
  bool empty() const { return count == 0; }
  T operator[](std::size_t i) const { return values[i]; }
  const T* begin() const { return values.data(); }
  const T* end() const { return values.data() + count; }

 private:
  std::array<T, 8> values{};
  std::size_t count = 0;
};

struct GearMore {  // what few parts need
  double phase = 0, wobble = 0, period = 0, flip = 0;
  Few<double> spans{};
  double air = 0;
  double reach = 0;  // crosses and triangles: how far they come past the centre line; 0: 0.15
  bool dotted = false;
  Few<double> at{};
};

// The level table of the Gear mechanic. A level is a column of parts, read from the bottom up: the dot starts on the
// first gear, jumps through turning pieces of its own colour and must reach the last gear. Lengths are units of the
// board, x to the right of the centre line, y up from the first gear's centre; angles are degrees, counter-clockwise
// from the right. A mark is one of four colours, 0 to 3.
struct GearLadder {
  enum class Kind : int {
    Gear,      // the dot can ride its orbit, between spokes that carry dots
    Ring,      // coloured arcs
    Switch,    // gives the dot its mark
    Cross,     // coloured arms
    Square,    // coloured sides
    Triangle,  // likewise
    Bar,       // a row of coloured pieces that slides sideways and never ends
    Star
  };

  struct Part {
    GearLadder::Kind Kind = GearLadder::Kind::Gear;
    double Y = 0;  // written by Stack
    double X = 0;  // 0 is the centre line
    double Radius = 0;
    bool Beside = false;  // at the height of the part before it, and no obstacle of its own
    bool Inside = false;  // pickups: at the centre of the obstacle below, instead of in the air above it
    bool Dotted = false;  // rings: drawn as a string of pearls
    double Air = 0;       // free height below it; 0: the usual one
    int Spokes = 0;
    Few<double> At;     // angles of the spokes; none: evenly spread
    Few<int> Marks;     // of each piece
    Few<double> Spans;  // of each piece, degrees or, in bars, units; none: all alike
    int Mark = 0;
    double Speed = 0;               // degrees, in bars units, per second; above 0 angles grow
    double Phase = 0;               // turned at time 0
    double Wobble = 0, Period = 0;  // the speed swings by that share of itself, once in so many seconds
    double Flip = 0;                // seconds after which it turns back, again and again
  };

  class Level {
   public:
    int Number = 0;
    std::string_view Name;
    double Window = 0;  // design figures: the hardest moment, seconds,
    double Pace = 1;    // of the dot's jump
    double Spin = 1;    // of the turning of every part
    int StartMark = 0;
    std::string_view Card;
    bool CardIsMilestone = false;
    std::string_view Twist;  // what it introduces
    double Attempts = 0;     // and what the level costs a careless player
    std::string_view Note;

    const std::vector<Part>& Parts() const { return parts; }
    void SetParts(std::vector<Part> parts);  // and stacks them
    int Hops() const;                        // obstacles to pass
    int Stars() const;
    double JumpSpeed() const { return 6 * Pace; }
    double Gravity() const { return 18 * Pace * Pace; }  // a jump from rest rises 1 unit
    double CentreTime() const { return 0.25 / Pace; }    // from a gear to the centre line

   private:
    std::vector<Part> parts;
  };

  // --- one builder for each form of part. A side is -1, left, or 1, right.
  using More = GearMore;
  using Marks = Few<int>;
  static Part Start(double speed);
  static Part Gear(int spokes, double speed, const More& more = {});
  static Part Ring(Marks marks, double speed, const More& more = {});
  static Part Double(bool inner, Marks marks, double speed, const More& more = {});  // two rings, the outer one first
  static Part Twin(int side, Marks marks, double speed, const More& more = {});      // two rings, the left one first
  static Part Cross(int side, Marks marks, double speed, const More& more = {});
  static Part TwinCross(int side, Marks marks, double speed, const More& more = {});
  static Part Square(Marks marks, double speed, const More& more = {});
  static Part Triangle(int side, Marks marks, double speed, const More& more = {});
  static Part Bar(Marks marks, double speed, const More& more = {});
  static Part Switch(int mark, bool inside = false);
  static Part Star(bool inside = false);

  static bool IsPickup(const Part& part) { return part.Kind == Kind::Switch || part.Kind == Kind::Star; }
  static bool Scores(const Part& part) { return !IsPickup(part) && !part.Beside; }
  static double Extent(const Part& part);  // above and below its centre
  static void Stack(std::span<Part> parts);

  static constexpr int kLevels = 100;
  static const Level& For(int level);             // the table's own
  static inline std::optional<Level> on_trial{};  // while values are tried out: played in place of every level
  static const std::vector<Level>& Levels();
  static std::span<const std::string_view> Chapters();  // of ten levels each; asleep

  // A row of the table. The first gear, and the last one where it is plain, go without saying.
  struct Spec {
    int n = 0;
    std::string_view name{}, note{}, card{}, twist{};
    bool milestone = false;
    double window = 0, attempts = 0, pace = 1, spin = 1;
    int mark = 0;
    std::initializer_list<Part> parts{};
  };
  static Level Row(const Spec& spec);
  static std::vector<Level> RowsByHand();  // those that the master sequence reaches, and the chapters' models
  static std::vector<Level> RowsDesigned();
};

}  // namespace QV::Policy
