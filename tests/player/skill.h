#pragma once
#include <memory>
#include <optional>
#include <string_view>
#include <unordered_map>

#include "tests/player/eye.h"

namespace player {

constexpr int kHorizon = 1500;   // frames that are thought ahead
constexpr double kSkin = 0.004;  // what the eye keeps between dots

// What a player means to do next. Frames count from the one that is about to be played.
struct Aim {
  double at = 0;                                        // frames until the tap
  double window = 0;                                    // frames in which the tap must fall
  std::optional<engine::Vec2> touch;                    // a place on the board; none: anywhere
  std::optional<engine::Vec2> lift;                     // where the finger leaves it, when it drags
  double hold = 0;                                      // frames until then
  std::unordered_map<std::uint64_t, Eye::Fired> shots;  // what will fly, and where it should land
};

// Frames worth waiting for a moment that forgives more: a limited time is shared among the dots that are left.
double Patience(const QV::GameProbe& board);

// Between a moment that serves and one that does not.
template <class Serves>
double Edge(double good, double bad, const Serves& serves) {
  for (int i = 0; i < 5; ++i) {
    const double middle = (good + bad) / 2;
    (serves(middle) ? good : bad) = middle;
  }
  return good;
}

// How to play one mechanic, and what has been learnt of the level that is played. It sees the board, nothing else.
class Skill {
 public:
  virtual ~Skill() = default;
  virtual void Begin() = 0;                          // another attempt at the same level
  virtual void See(const QV::GameProbe& board) = 0;  // once in each frame
  virtual bool surprised() const { return false; }   // it did not go on as foreseen: think again
  // The next aim; none: nothing to do now. `margin`: frames by which a tap may miss its moment without harm, if
  // possible.
  virtual std::optional<Aim> Next(const QV::GameProbe& board, double margin) = 0;
  virtual void Tapped(const Aim& aim) = 0;  // the finger has moved
  virtual void Ended(bool /*passed*/) {}
};

// Boards of a single ring: an eye follows it.
class RingWatcher : public Skill {
 public:
  void Begin() override { eye.Begin(); }
  void See(const QV::GameProbe& board) override { eye.See(board); }
  bool surprised() const override { return eye.surprised(); }
  void Tapped(const Aim& aim) override { eye.Tapped(aim.shots); }

 protected:
  Eye eye;
};

std::unique_ptr<Skill> Ring_Skill();     // dots that must find room on a ring: classic and KK
std::unique_ptr<Skill> Stick_Skill();    // dots that must meet a free stick: PP
std::unique_ptr<Skill> Lane_Skill();     // lanes that creep, faster while held: YV
std::unique_ptr<Skill> Volley_Skill();   // queues that feed several rings: WW
std::unique_ptr<Skill> Outlook_Skill();  // whatever Look() understands, as long as single taps play it
std::unique_ptr<Skill> Gear_Skill();     // a climb between turning pieces: VV
std::unique_ptr<Skill> Drawing_Skill();  // a thread past pegs: T77

// By the name that the board gives its mechanic; null: nobody has learnt it yet.
std::unique_ptr<Skill> Skill_For(std::string_view mechanic);

}  // namespace player
