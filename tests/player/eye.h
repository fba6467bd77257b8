#pragma once
#include <cstdint>
#include <unordered_map>
#include <vector>

#include "game/probe.h"

namespace player {

// Something that comes again after the same time, in frames.
class Beat {
 public:
  void Heard(int frame, bool from_the_start);
  void Restart() { last_ = 0, heard_ = false; }
  int Next(int after) const;  // far away when its time is not known

 private:
  int last_ = 0, first_ = 0, period_ = 0;
  bool heard_ = false;  // in this attempt
};

// What a player has learnt of a level by watching it; the next attempt begins with it.
struct Habits {
  Beat pace, direction, stop;
  double pace_factor = 1;        // of the ring's first change of speed; the next one undoes it
  std::vector<double> taps;      // what each of an attempt made of its speed; negative: it turned back
  double swell = 1, growth = 1;  // of blanks from time to time, of dots that have landed
  double flight[2] = {0, 0};     // frames, of every first and every second shot; 0: not seen yet
  double smallest_ring = 0;
  double gap = 0;   // from the ring to the dot that is next, once its queue stands still
  int watched = 0;  // frames
};

// How the ring will turn from now on, in degrees and frames.
struct Forecast {
  std::vector<double> turned;  // after so many frames without a tap
  double tap_factor = 1;       // what the next tap makes of its speed
  bool returns = false;        // it will turn back

  int frames() const { return static_cast<int>(turned.size()) - 1; }
  double At(double frames) const;
  double AfterTap(double tap, double frames) const;  // so long after a tap at that moment
};

// Follows the dots of a ring from frame to frame.
class Eye {
 public:
  struct Dot {
    double at = 0;    // degrees that turn with the ring
    double away = 0;  // from the hub
    double radius = 0, first_radius = 0;
    int since = 0;
    enum Kind { Blank, Landed, FreeStick, Other } kind = Other;
    double stick = 1;
  };
  struct Fired {
    double entry = 270;  // where it meets the ring, as seen on the screen
    double radius = 0;
    double past = 0, share = 1;  // it flies so far past the ring, in that share of the time of a flight
    double away = 0;             // from the hub, in the last frame
    double at = 0;               // its place on the ring, in degrees that turn with it
    int frame = 0, parity = 0;
  };

  void Begin();  // another attempt at the same level
  void See(const QV::GameProbe& board);
  void Tapped(const std::unordered_map<std::uint64_t, Fired>& shots);

  int frame() const { return frame_; }
  double turned() const { return turned_; }
  double speed() const { return speed_; }  // degrees per frame, also while the ring stands
  bool turns() const { return speed_ != 0; }
  bool sure() const { return compared_ > 4; }    // looked at a dot on the ring long enough to tell its speed
  bool surprised() const { return surprised_; }  // the ring did not turn as expected
  bool turns_back() const { return Taps_Turn() || habits_.direction.Next(0) < 1 << 29; }
  double ring() const { return ring_; }  // the smallest it gets
  double flight() const;                 // of the next shot, in frames
  double gap() const { return habits_.gap; }
  double growth() const { return habits_.growth; }
  bool watched() const;  // long enough to know what changes by itself
  const std::unordered_map<std::uint64_t, Dot>& dots() const { return dots_; }
  const std::unordered_map<std::uint64_t, Fired>& flying() const { return flying_; }
  double RadiusOf(const Dot& dot) const;  // at its largest
  Forecast Ahead(int frames) const;

 private:
  void Turn(const QV::GameProbe& board);
  void Compare(double expected, double seen);
  void Learn_Tap(double before, double seen);
  bool Taps_Turn() const;
  double Next_Tap() const;
  void Follow(const QV::GameProbe& board);
  void Measure_Ring(double radius);
  void Measure_Flight(const QV::GameProbe& board);

  Habits habits_;
  std::unordered_map<std::uint64_t, Dot> dots_;
  std::unordered_map<std::uint64_t, double> angles_;  // in the last frame
  std::unordered_map<std::uint64_t, Fired> flying_;
  int frame_ = 0, taps_ = 0, compared_ = 0;
  double turned_ = 0, speed_ = 0, next_pace_ = 1;
  double ring_ = 0, first_ring_ = 0, last_ring_ = 0;
  bool stands_ = false, just_tapped_ = false, surprised_ = false, seen_from_the_start_ = false, shrinking_ = false;
};

}  // namespace player
