#include "game/level_best.h"

#include "base/numbers.h"
#include "core/stored.h"
#include "game/outcome/rules/fail_cinematic.h"

namespace QV {
namespace {

using Policy::FailCinematic;

constexpr Stored<int> kRecordLevel{"fail_record_level", -1}, kRecordDots{"fail_record_dots"};
constexpr Stored<int> kBestLevel{"level_best_dots_level", -1}, kBestDots{"level_best_dots"};
constexpr Stored<std::string> kLastCloseness{"last_fail_closeness"};

}  // namespace

bool QVLevelBest::Is_Record(int level, int landed) {
  return FailCinematic::IsRecord(kRecordLevel.Get(), kRecordDots.Get(), level, landed);
}

bool QVLevelBest::Note_Fail(int level, int landed) {
  const bool record = Is_Record(level, landed);
  const int dots = FailCinematic::NextRecordDots(kRecordLevel.Get(), kRecordDots.Get(), level, landed);
  if (dots == kRecordDots.Get() && level == kRecordLevel.Get()) return record;
  kRecordLevel.Set(level);
  kRecordDots.Set(dots);
  kRecordDots.Save();
  return record;
}

void QVLevelBest::Note(int level, int landed, float closeness) {
  kLastCloseness.Set(Policy::Fixed(closeness, 3));
  kBestDots.Set(landed);
  kBestLevel.Set(level);
  kBestLevel.Save();
}

int QVLevelBest::Landed(int level) { return kBestLevel.Get() == level ? kBestDots.Get() : 0; }

}  // namespace QV
