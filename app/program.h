#pragma once

namespace QV {

// The game with its own services, in its window, until that is closed; for testers with their panel and test ads.
// Answers the program's exit code.
int Run_Program(bool for_testers);

}  // namespace QV
