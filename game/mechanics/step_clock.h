#pragma once

namespace QV {

// Frame time in whole steps of one length, so that a board plays alike at every frame rate. What is left over waits for
// the next frame.
class StepClock {
 public:
  explicit StepClock(double step) : step(step) {}
  const double step;  // seconds

  void Add(double seconds) { bank += seconds; }
  int Due() const { return static_cast<int>((bank + kRounding) / step); }
  bool Take() {  // one step, when it is due
    if (bank < step - kRounding) return false;
    bank -= step;
    return true;
  }
  void Empty() { bank = 0; }

 private:
  static constexpr double kRounding = 1e-12;
  double bank = 0;
};

}  // namespace QV
