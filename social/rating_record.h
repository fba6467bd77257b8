#pragma once

namespace QV {

class QVPreferences;

// When the player was asked to rate the game. QVPromos decides whether to ask, QVRateManager takes them there.
struct QVRating {
  static int Asks_Made(int window_days);
  static int Days_Since_Last_Ask();  // -1 before the first
  static void Note_Ask(QVPreferences& state);
  static void Note_Rated(QVPreferences& state);

  // --- the store's sheet, which the store itself shows once in a while only
  static int Days_Since_Sheet();
  static void Note_Sheet();
};

}  // namespace QV
