#pragma once

namespace QV {

// Measures frames and the time from a touch to its picture, in builds made for that.
struct QVPerfProbe {
  static void Mark_Input();
};

}  // namespace QV
