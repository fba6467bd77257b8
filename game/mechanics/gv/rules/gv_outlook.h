#pragma once
#include <vector>

#include "game/mechanics/gv/rules/gv_board.h"
#include "game/rules/outlook.h"

namespace QV::Policy {

// For the player in code, a snake level at one moment. Each shooter is a choice, also when it has fired: it can only do
// harm then.
class GVOutlook final : public Outlook {
 public:
  // The board must outlive it. `riding`: arc positions at clock 0.
  GVOutlook(const GVBoard& board, double clock, std::vector<double> riding, std::vector<bool> fired,
            const Foresight& known);
  bool Harms(double seconds, int choice) const override;

 private:
  double Travelled(double seconds) const;
  double Off(double place, int i) const;
  bool Touches(int shooter, double seconds) const;

  const GVBoard& board;
  double clock;
  std::vector<double> riding;  // sorted
  std::vector<bool> fired;
  std::vector<double> ahead;  // how far the train will be, as someone expects who foresees only what is known
};

}  // namespace QV::Policy
