/*
 * Searches at random for a row that meets a wish. Run asks Propose for candidates, drops those
 * whose figure is taken, measures the rest with ForgivesClassic and keeps the hardest that still
 * forgives enough. Propose picks dots, blanks and speed, lets Fill choose the open modifier
 * values, lets Tune correct the speed and has Timed check the countdown. The draws share one
 * generator, so a draw added or moved changes the rows that follow.
 */
#include <algorithm>
#include <cmath>
#include <iterator>

#include "tools/levels/classic.h"

namespace levels {
namespace {

constexpr int kAttempts = 240, kEaseAfter = 40;
constexpr double kTooEasy = 1.4;
constexpr int kMostPlaces = 41;

struct Layout {
  int dots, blanks;
};

// Each archetype is a thought that a player can see: where the dots belong.
bool Mirror(const Layout& l) {
  return l.blanks >= 2 && (l.dots == l.blanks || l.dots == 2 * l.blanks);
}  // same in each gap
bool Clock(const Layout& l) {
  return (l.dots + l.blanks) % 12 == 0 || (l.dots + l.blanks) % 8 == 0;
}  // fills to a dial
bool Crowd(const Layout& l) { return l.blanks <= 2 && l.dots >= 8; }                            // own dots only
bool Needle(const Layout& l) { return l.blanks >= 8 && l.dots <= l.blanks / 2; }                // few, exact
bool Halves(const Layout& l) { return l.blanks >= 2 && l.blanks % 2 == 0 && l.dots % 2 == 0; }  // two like sides
bool Free(const Layout&) { return true; }
// Propose walks round this list, so an archetype that stands here twice gets twice the turns.
constexpr bool (*kArchetypes[])(const Layout&) = {Mirror, Clock, Needle, Crowd, Halves, Mirror, Clock, Free};

class Designer {
 public:
  Designer(const ClassicWish& wish, const std::set<ClassicFigure>& taken, SeededGenerator& random)
      : wish_(wish), taken_(taken), random_(random) {}

  // The row is written only when a candidate is accepted, so it stays untouched on false.
  // Afterwards tries is the index of the attempt that ended the search, 0 for the first, or
  // kAttempts if the search ran to its end, even when it kept a row.
  bool Run(ClassicPatch& row, int& tries) {
    double goal = std::max(wish_.forgives, wish_.floor), best = 1e9;
    for (tries = 0; tries < kAttempts; ++tries) {
      // A goal of 0.1 falls to 0.085 at attempt 40 and to 0.072 at attempt 80; at attempt 200 it
      // is held at a floor of 0.045.
      if (tries > 0 && tries % kEaseAfter == 0) goal = std::max(wish_.floor, goal * 0.85);
      ClassicPatch patch;
      if (!Propose(tries, goal, patch) || taken_.count(FigureOf(patch))) continue;
      const double forgives = ForgivesClassic(LevelOf(patch));
      if (forgives < goal || forgives >= best) continue;
      best = forgives;
      row = patch;
      // Close enough to stop: with a goal of 0.1, up to 0.14. An easier row is kept but the search
      // goes on for a harder one.
      if (forgives <= goal * kTooEasy) return true;
    }
    return best < 1e9;
  }

 private:
  template <class T>
  T OneOf(std::initializer_list<T> values) {
    return *(values.begin() + random_.Below(int(values.size())));
  }
  // Both ends can be drawn.
  int Within(const Range& range) { return range.from + random_.Below(range.to - range.from + 1); }

  bool Propose(int attempt, double goal, ClassicPatch& p) {
    p = wish_.fixed;
    Layout layout{};
    // Level 13 starts at index 5, Mirror, and moves on to Clock after five attempts, so that one
    // thought that suits the ranges badly does not use up the search.
    const auto fits = kArchetypes[(wish_.level + attempt / 5) % std::size(kArchetypes)];
    for (int i = 0; i < 30; ++i) {
      layout = {Within(wish_.dots), Within(wish_.blanks)};
      if (layout.dots + layout.blanks <= kMostPlaces && fits(layout)) break;
    }
    // After 30 misses the last layout is used even if it does not fit the archetype; only these
    // limits are firm.
    if (layout.dots + layout.blanks > kMostPlaces || layout.blanks < (p.diviThru ? 3 : p.expandBlanks ? 2 : 0))
      return false;
    p.totalDots = layout.dots;
    if (p.ppMode)
      p.emptySticks = layout.dots;
    else
      p.blankDots = layout.blanks;
    p.currentSpeed = float(Within(wish_.speed));
    // Fill comes first because Tune measures the row with its modifiers in place; Timed comes last
    // because the time needed depends on the final speed.
    if (!Fill(p)) return false;
    Tune(goal, p);
    return Timed(p);
  }

  // The speed that asks for about the wanted precision, on a beat where one is near.
  void Tune(double goal, ClassicPatch& p) {
    // With an overlapping ring or dropping blanks the speed follows from the other values, and
    // changing it here would break their grid.
    if (p.overlappingCircle || p.newBlankOnTimer || wish_.speed.from == wish_.speed.to) return;
    const double forgives = ForgivesClassic(LevelOf(p));
    if (forgives <= 0) return;
    // Forgiveness is taken to fall as speed rises. Speed 60 that forgives 0.2, with a goal of 0.1,
    // becomes 107; the 1.12 aims a little to the easy side.
    double speed = *p.currentSpeed * forgives / (goal * 1.12);
    const int places = p.blankDots.value_or(0) > 1 ? *p.blankDots : *p.totalDots;
    for (double beat : {0.4, 0.5, 0.6, 0.75, 0.8, 1.0, 1.2, 1.5, 2.0}) {
      // With 6 places and speed 107, a beat of 0.6 seconds gives 100, which is within 15 percent
      // below and is taken.
      const double on_beat = std::round(360.0 / places / beat);
      if (on_beat <= speed && on_beat >= speed * 0.85) speed = on_beat;
    }
    if (speed > 30) speed = speed >= 100 ? std::floor(speed / 5) * 5 : std::floor(speed);
    // Rows held at the edge of their range spread a little.
    const double low = std::min(wish_.speed.to, wish_.speed.from + random_.Below(12));
    const double high = std::max(wish_.speed.from, wish_.speed.to - 5 * random_.Below(6));
    p.currentSpeed = float(speed < low ? low : std::min(std::floor(speed), high));
    // Lengths counted in gaps depend on the speed, so they are drawn anew. The other values change
    // too, which is why Run measures the finished row.
    Fill(p);
  }

  double GapSeconds(const ClassicPatch& p) const {
    const int places = p.blankDots.value_or(0) > 1 ? *p.blankDots : *p.totalDots;
    return 360.0 / std::max(1, places) / std::max(1.0f, *p.currentSpeed);
  }
  // A whole number of gaps, so that the change always comes at the same place.
  float Bars(const ClassicPatch& p, double from, double to) {
    const double gap = GapSeconds(p), wanted = from + random_.Unit() * (to - from);
    // With gaps of 1 second, a wanted 2.7 becomes 3. The limits are applied afterwards and win
    // over the whole number.
    const double bars = std::max(1.0, std::round(wanted / gap)) * gap;
    return float(std::round(std::clamp(bars, from, to) * 20) / 20);
  }

  // Values for the modifiers that the wish only names.
  bool Fill(ClassicPatch& p) {
    // The zeros are looked up in the wish, not in p, where an earlier Fill has already replaced
    // them.
    const ClassicPatch& f = wish_.fixed;
    if (f.speedVary && *f.speedVary == 0) p.speedVary = OneOf({1.25f, 1.5f, 1.75f, 2.0f, 2.0f, 2.5f, 3.0f});
    if (f.speedChange && *f.speedChange == 0) p.speedChange = Bars(p, 0.8, 4);
    if (f.alterVary && *f.alterVary == 0) {
      const double turn = 360 / std::max(1.0f, *p.currentSpeed);
      p.alterVary = float(std::round(std::clamp(turn * OneOf({0.5, 0.75, 1.0, 1.0, 1.5, 2.0}), 1.5, 30.0) * 4) / 4);
    }
    if (f.diviThru && *f.diviThru == 0)
      p.diviThru = OneOf({1.0f, 1.5f, 2.0f, 3.0f, 4.0f, 6.0f, float(std::max(1, *p.blankDots))});
    if (f.canStopVary && *f.canStopVary == 0) p.canStopVary = Bars(p, 0.4, 2.5);
    if (f.slowDownRatio && *f.slowDownRatio == 0) p.slowDownRatio = OneOf({1.25f, 1.5f, 1.5f, 1.75f, 2.0f, 2.0f, 2.5f});
    if (f.expandVary && *f.expandVary == 0) p.expandVary = Bars(p, 0.8, 2);
    if (f.expandNormVary && *f.expandNormVary == 0) p.expandNormVary = OneOf({0.75f, 1.0f, 1.25f, 1.5f});
    if (f.moveInTime && *f.moveInTime == 0) p.moveInTime = OneOf({0.5f, 0.6f, 0.75f});
    if (f.moveInTime2 && *f.moveInTime2 == 0) p.moveInTime2 = OneOf({0.05f, 0.2f, 0.25f, 0.3f, 0.4f, 0.5f});
    if (f.fadeVary && *f.fadeVary == 0) p.fadeVary = OneOf({0.5f, 0.75f, 1.0f, 1.0f, 1.25f, 1.5f, 2.0f, 3.0f});
    if (f.enlargeScaleOnEntry && *f.enlargeScaleOnEntry == 0)
      p.enlargeScaleOnEntry = OneOf({0.6f, 0.7f, 0.75f, 0.8f, 0.9f, 1.05f, 1.1f, 1.2f, 1.5f});
    if (f.dot_queue_y_pos_change && *f.dot_queue_y_pos_change == 0)
      p.dot_queue_y_pos_change = OneOf({1.0f, 1.5f, 2.0f, 2.0f, 2.5f, 3.0f});
    if (f.tapAndHoldForSpeed_move_time && *f.tapAndHoldForSpeed_move_time == 0)
      p.tapAndHoldForSpeed_move_time = OneOf({0.015f, 0.02f, 0.025f, 0.03f});
    if (f.radius && *f.radius == 0) p.radius = OneOf({1.25f, 1.5f, 1.75f});
    if (f.radius_end && *f.radius_end == 0) p.radius_end = OneOf({1.4f, 1.5f, 1.6f, 1.75f});
    if (p.newBlankOnTimer) return DropOnGrid(p);
    if (p.overlappingCircle) return Mesh(p);
    return true;
  }

  // The blanks that drop by the clock stand like the hours; the player fills the halves between.
  bool DropOnGrid(ClassicPatch& p) {
    const double step = OneOf({24.0, 30.0, 36.0, 40.0, 45.0});
    // Beyond a full turn the blanks would drop onto earlier ones.
    if (*p.totalDots * step > 360) return false;
    if (*wish_.fixed.newBlankTime == 0) p.newBlankTime = OneOf({1.0f, 1.2f, 1.5f, 2.0f, 2.5f});
    // The ring turns one step between two drops: 36 degrees in 1.2 seconds is speed 30.
    p.currentSpeed = float(std::round(step / *p.newBlankTime));
    return wish_.speed.Has(*p.currentSpeed);
  }

  // Two rings that turn like gears: their dots keep meeting at the same places, and between them it stays free.
  bool Mesh(ClassicPatch& p) {
    if (*wish_.fixed.overlappingDots == 0) p.overlappingDots = OneOf({2, 3, 4, 5, 6, 8, 10});
    if (*wish_.fixed.overlappingSpeed == 0)
      p.overlappingSpeed = OneOf({10, 12, 15, 18, 20, 24, 25, 30, 36, 40, 45, 50, 60});
    // Six dots at speed 30 give 180; with 4 teeth the ring runs at 45 and turns 90 degrees from
    // one passing dot to the next, so they meet it at 4 places. An uneven division is refused.
    const int passing = *p.overlappingDots * *p.overlappingSpeed, teeth = 1 + random_.Below(6);
    p.currentSpeed = float(passing) / teeth;
    return passing % teeth == 0 && wish_.speed.Has(*p.currentSpeed);
  }

  bool Timed(ClassicPatch& p) {
    if (!p.timeLimit) return true;
    const double needed = SecondsNeeded(LevelOf(p));
    // A need of 11 seconds gives a countdown of 16. A countdown that the wish fixes is kept, but
    // must pass the same test.
    if (*wish_.fixed.countdown == 0) p.countdown = float(std::ceil(needed * 1.4));
    return *p.countdown >= needed * 1.2 && *p.countdown >= 6 && *p.countdown <= 30;
  }

  const ClassicWish& wish_;
  const std::set<ClassicFigure>& taken_;
  SeededGenerator& random_;
};

}  // namespace

ClassicFigure FigureOf(const ClassicPatch& p) { return {*p.totalDots, p.blankDots.value_or(-1), int(*p.currentSpeed)}; }

bool DesignClassic(const ClassicWish& wish, const std::set<ClassicFigure>& taken, SeededGenerator& random,
                   ClassicPatch& row, int& tries) {
  return Designer(wish, taken, random).Run(row, tries);
}

}  // namespace levels
