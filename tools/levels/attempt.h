#pragma once
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "game/rules/level_table.h"
#include "game/rules/outlook.h"
#include "game/rules/ring_outlook.h"

namespace levels {

// A level as it is played in the mind: by the game's rules, without the game.
class Attempt {
 public:
  virtual ~Attempt() = default;
  virtual std::unique_ptr<QV::Policy::Outlook> Look() const = 0;  // none: everything has landed
  virtual int Choices() const { return 1; }
  virtual void Fire(double seconds, int choice) = 0;  // after so long; the next look is when the shot has landed
};
constexpr double kBetweenTaps = 0.3;  // seconds

// Can a player who needs every tap to forgive so many seconds, early or late, land all dots? Within a time limit, if
// there is one.
bool Passable(const std::function<std::unique_ptr<Attempt>()>& begin, double forgives, double time_limit = 0);

// Dots from queues that are shot at turning rings.
class RingAttempt final : public Attempt {
 public:
  using Fired = std::span<const int>;
  struct Level {
    std::vector<QV::Policy::RingBoard::Ring> rings{};
    std::vector<int> counts{};                                   // of dots, for each queue
    std::function<std::vector<std::vector<int>>(Fired)> next{};  // the queues that fire together, for each choice
    std::function<QV::Policy::RingBoard::Shot(int queue, int dot)> shot{};
    double flight = 0.1, flight_alt = 0;  // of every second volley, if above 0
  };
  explicit RingAttempt(const Level& level);
  std::unique_ptr<QV::Policy::Outlook> Look() const override;
  int Choices() const override { return static_cast<int>(board_.next.size()); }
  void Fire(double seconds, int choice) override;

 private:
  void Line_Up();
  void Turn(double seconds);

  const Level& level_;
  QV::Policy::RingBoard board_;
  std::vector<int> fired_;
};

// How a ring of that speed turns on a level from its start on; negative: clockwise.
QV::Policy::Course CourseOf(const QV::Policy::LevelRow& level, double speed);

}  // namespace levels
