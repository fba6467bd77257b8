/*
 * Gathers measurements of the device and of input: when the launch reached certain points, how
 * long frames take, and where shots and fails came from. Launch marks are set once and read by
 * First_Playable_Json. Frames are counted in memory until Flush_Frame_Samples adds them to the
 * saved histogram, while shots and fails are raised under a key of their own for each known code.
 */
#include "core/stored.h"
#include "engine/time.h"
#include "journal/journal_store.h"
#include "journal/rules/journal_texts.h"
#include "journal/rules/measures.h"

namespace QV {
namespace {

using namespace Journal;
using Policy::FirstPlayable, Policy::FrameRate, Policy::InputProvenance, Policy::JsonMembers;

constexpr Stored<std::string> kFrameTimes{"fps_hist"};

constexpr int kFramesNotCounted = 60;  // the first of each process
constexpr float kMenuSettleSeconds = 1;

void Mark_Once(float& mark) {
  // Below 0 means not marked yet. The first call wins, so a second tap does not move the time of
  // the first.
  if (mark < 0) mark = QVJourneyFunnel::Launch_Mark();
}

}  // namespace

// --- launch marks

float QVJourneyFunnel::Launch_Mark() { return static_cast<float>(engine::Time::real_now()); }
void QVJourneyFunnel::Note_App_Open_Shown_Mark() { Mark_Once(App_Open_Shown_At); }
void QVJourneyFunnel::Note_App_Open_Dismissed_Mark() { Mark_Once(App_Open_Dismissed_At); }
void QVJourneyFunnel::Note_Config_Resolved_Mark() { Mark_Once(Config_Resolved_At); }
void QVJourneyFunnel::Note_Menu_Interactive_Mark() { Mark_Once(Menu_Interactive_At); }
void QVJourneyFunnel::Note_First_Tap_Mark() { Mark_Once(First_Tap_At); }

std::string QVJourneyFunnel::First_Playable_Json() {
  return Guard("QVJourneyFunnel.First_Playable_Json", std::string("{}"), [] {
    JsonMembers members;
    // The current time goes in beside the marks, so the outcome can differ between two calls even
    // when no mark has changed.
    members.AddText("outcome", FirstPlayable::Classify(First_Tap_At, App_Open_Shown_At, App_Open_Dismissed_At,
                                                       Menu_Interactive_At, Launch_Mark(), kMenuSettleSeconds));
    const std::pair<std::string_view, float> marks[] = {{"ad_shown_ms", App_Open_Shown_At},
                                                        {"ad_gone_ms", App_Open_Dismissed_At},
                                                        {"config_ms", Config_Resolved_At},
                                                        {"menu_ms", Menu_Interactive_At},
                                                        {"tap_ms", First_Tap_At}};
    // Marks that were not reached are left out instead of being written as negative times. Seconds
    // become whole milliseconds, so 1.25 is written as 1250.
    for (const auto& [name, seconds] : marks)
      if (seconds >= 0) members.Add(name, static_cast<std::int64_t>(seconds * 1000));
    return members.Object();
  });
}

// --- frame times

void QVJourneyFunnel::Note_Frame(float unscaled_seconds) {
  // Frame 61 is the first to be counted. The counter stops at 60, so it cannot overflow in a long
  // run.
  if (memory->fps_frames_seen < kFramesNotCounted) {
    ++memory->fps_frames_seen;
    return;
  }
  // Runs for each frame, so it touches memory only; saving is left to Flush_Frame_Samples.
  ++memory->fps_bucket_counts[FrameRate::BucketFor(unscaled_seconds)];
}

void QVJourneyFunnel::Flush_Frame_Samples() {
  Guard("QVJourneyFunnel.Flush_Frame_Samples", [] {
    // Takes the counts and leaves zeros in one step, so a second flush cannot add the same frames
    // again. When no frame was counted, nothing is written.
    const auto counted = std::exchange(memory->fps_bucket_counts, {});
    if (counted == decltype(counted){}) return;
    auto histogram = Fps_Hist();
    // Buckets are paired by index with those saved by earlier runs. Changing the limits in
    // BucketFor would mix frames of different lengths in one count.
    for (std::size_t i = 0; i < histogram.size(); ++i) histogram[i] = Policy::LevelCurve::Sat(histogram[i], counted[i]);
    kFrameTimes.Set(Policy::CountsText(histogram));
    ZSecurePrefs::Save();
  });
}

std::array<int, 8> QVJourneyFunnel::Fps_Hist() { return Policy::ReadCounts<8>(kFrameTimes.Get()); }
// Reads the saved histogram, so frames counted since the last flush are not in it yet.
int QVJourneyFunnel::Sustained_Fps() { return FrameRate::SustainedFps(Fps_Hist()); }

// --- what shots and fails came from

// Not saved: the next save of anything carries it.
void QVJourneyFunnel::Note_Shot_Provenance(std::string_view code) {
  if (InputProvenance::IsKnown(code)) Raise(InputProvenance::ShotKey(code));
}

void QVJourneyFunnel::Note_Fail_Provenance(std::string_view code) {
  // An unknown code is dropped before a key is made from it, because Input_Provenance_Json reads
  // the known codes only.
  if (!InputProvenance::IsKnown(code)) return;
  Raise(InputProvenance::FailKey(code));
  ZSecurePrefs::Save();
}

std::string QVJourneyFunnel::Input_Provenance_Json() {
  JsonMembers codes;
  for (const std::string_view code : InputProvenance::All) {
    const int shots = Stored<int>(InputProvenance::ShotKey(code)).Get();
    const int fails = Stored<int>(InputProvenance::FailKey(code)).Get();
    // A code is left out only when both counts are 0; with 5 shots and no fails it is written with
    // both numbers.
    if (shots <= 0 && fails <= 0) continue;
    JsonMembers counts;
    counts.Add("shots", shots);
    counts.Add("fails", fails);
    codes.AddObject(code, counts);
  }
  return codes.Object();
}

}  // namespace QV
