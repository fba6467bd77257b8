#pragma once
#include <map>
#include <vector>

#include "game/mechanics/gear/rules/gear_flight.h"
#include "game/rules/outlook.h"

namespace player {

using QV::Policy::GearBoard, QV::Policy::GearFlight, QV::Policy::GearLadder;

// How likely an ordinary player still reaches the top, from every height and moment of a climb: each tap misses a
// little, and every next one is aimed as well as possible. Worked out backwards from the end, on the centre line.
class GearChances {
 public:
  explicit GearChances(const GearLadder::Level& level);
  // After a tap at that height and time; while riding, for whoever waits for the best moment.
  double Tapped(double y, double t) const;
  double Riding(int gear, double t) const;
  const GearBoard& board() const { return board_; }

 private:
  int Row(double y) const;
  double& At(int frame, int row) { return tapped_[static_cast<std::size_t>(frame) * rows_ + row]; }
  double At(int frame, int row) const { return tapped_[static_cast<std::size_t>(frame) * rows_ + row]; }
  void Find_Blocked();
  double Best(int frame, int row) const;

  GearBoard board_;
  std::size_t rows_;
  std::vector<double> rise_;      // above the tap, after so many frames
  std::vector<double> patience_;  // what so many frames leave of a chance
  std::vector<bool> blocked_;
  std::vector<int> gear_;  // whose orbit lies at that height; -1: none
  std::vector<double> tapped_;
  std::vector<std::vector<double>> riding_;
};

// A climb as its player expects it to go on: until changes are foreseen, what turns goes on as it does.
class GearExpectations {
 public:
  explicit GearExpectations(const GearLadder::Level& level) : level_(level) {}
  const GearChances& At(double now, const QV::Policy::Foresight& known);

 private:
  struct Expected {
    explicit Expected(const GearLadder::Level& expected) : level(expected) {}
    GearLadder::Level level;
    GearChances chances{level};
  };
  GearLadder::Level level_;
  std::map<std::vector<int>, Expected> expected_;  // by how often each part has turned back
};

// A climb as it stands. A tap does harm when it costs chances that a better moment would have kept.
class GearOutlook final : public QV::Policy::Outlook {
 public:
  GearOutlook(const GearChances& chances, const GearFlight& flight, double now);
  bool Harms(double seconds, int choice = 0) const override;

 private:
  std::vector<double> kept_;  // by a tap in each frame from now on, of the best one's chances
};

}  // namespace player
