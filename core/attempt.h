#pragma once

namespace QV {

// Whose attempt is it? Chosen before the game opens and kept until the next choice; QVPreferences holds the answer.
// Only the own level has books, walls, bests, offers and a screen to come back to.
enum class Whose { OwnLevel, Replay, Daily, JumpAhead, Round };

}  // namespace QV
