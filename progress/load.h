#pragma once

namespace QV {

class QVPreferences;

// At each launch, before anyone asks: the stored fields of the state object, then what the launch itself changes.
void Load_Player(QVPreferences& state);

}  // namespace QV
