#pragma once
#include <initializer_list>
#include <string_view>
#include <utility>
#include <vector>

#include "game/mechanics/thread/rules/thread_ladder.h"

namespace QV::Policy {

// The hundred levels: a plan of all of them, and for each one where its parts stand.
struct ThreadLadderRows {
  using Part = ThreadLadder::Part;

  struct Plan {
    int number = 0;
    std::string_view name, layout;
    double start_x = 0, rating = 0;
    int pegs = 0, sliders = 0, orbits = 0, blinks = 0, spokes = 0, goals = 0, movers = 0;
  };
  struct Placed {
    int number = 0;
    double hardness = 0;  // 0 … 1
    int tries = 0;        // until it was found
    std::string_view idea;
    std::vector<Part> parts;
  };

  static ThreadLadder::Level Row(int n);  // throws std::out_of_range when there is none
  static const Plan& PlanOf(int n);
  static ThreadLadder::Level Made(const Plan& plan, const Placed& placed);

  // Shapes that many levels share.
  static std::vector<Part> Wall(double y, double gap);  // seven pegs less the one at x = gap
  static std::vector<Part> Corridor(double width);      // two columns below a closed top
  static std::vector<Part> Fence(int count, double x, double y, double to_x, double to_y);  // evenly
  static std::vector<Part> Dial(double x, double y, double radius);  // a ring that is open at twelve
  static std::vector<Part> Both(std::vector<Part> pegs);             // and their mirror image
  // Blinks that take turns: the open place moves along the run, against it when sign is -1.
  static std::vector<Part> Run(int count, double x, double y, double step, double period, double on, double phase,
                               int sign = 1);
  static std::vector<Part> Rows(std::initializer_list<std::pair<double, std::initializer_list<double>>> rows);  // y, xs
};

}  // namespace QV::Policy
