// What a touch does on this board: told to whoever has passed none where it does the same.
#include <algorithm>

#include "core/preferences.h"
#include "core/stored.h"
#include "game/dot_game_manager.h"
#include "game/outcome/game_hud.h"
#include "progress/jump_ahead.h"
#include "progress/midnight.h"

namespace QV {
namespace {

using Policy::JJ2Ladder;

constexpr StoredEach<bool> kLearnt{"learnt_"};  // by its words, wherever the player was

bool Passed_On_Own_Climb(const Ref<QVPreferences>& state, int level) {
  return QVMidnight::Played_Up_To(state, level) == level && !QVJumpAhead::Left_Out(level);
}

bool Teaches(int level, const Mechanic& way, std::string_view lesson) {
  const auto row = JJ2Ladder::For(level);
  return row.Mechanic == way.kind() && way.lesson(row.Source) == lesson;
}

}  // namespace

bool DotGameManager::Has_Learnt(std::string_view words) { return kLearnt.Has(words); }

bool DotGameManager::Knows_Lesson() const {
  const auto lesson = mechanic->lesson(jj2_row.Source);
  if (lesson.empty() || kLearnt.Has(lesson)) return true;
  for (int level = 1; level < std::min(qvP->current_level, JJ2Ladder::kLevels + 1); ++level)
    if (Teaches(level, *mechanic, lesson) && Passed_On_Own_Climb(qvP, level)) return true;
  return false;
}

void DotGameManager::Tell_Lesson() {
  // Hearts stand where the sign for choosing would.
  const bool no_sign = qvP->Whose_Attempt() == Whose::Round && mechanic->chooses(jj2_row.Source);
  if (Knows_Lesson() && !no_sign) return;
  const auto lesson = mechanic->lesson(jj2_row.Source);
  int first = 1;
  while (first < JJ2Ladder::kLevels && !Teaches(first, *mechanic, lesson)) ++first;
  if (qvP->On_Own_Level() && first == jj2_row.Level) return;  // its own card does
  hud->Set_Own_Card(lesson, 0);
  jj2_row.Teaches = true;
}

void DotGameManager::Note_Lesson_Learnt() {
  const bool knew_lesson = Knows_Lesson(), knew_news = hud->news.empty() || Has_Learnt(hud->news);
  if (!knew_lesson) kLearnt.Set(mechanic->lesson(jj2_row.Source), true);
  if (!knew_news) kLearnt.Set(hud->news, true);
  if (!knew_lesson || !knew_news) Stored<bool>::Save();
}

}  // namespace QV
