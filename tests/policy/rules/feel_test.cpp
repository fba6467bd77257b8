/*
 * Checks small pure rules behind how the game feels: frame timing, effects that arrive over the
 * first days, sound, flashes, presses, the progress display and toasts. The rules get times, sizes
 * and counts as arguments and read no clock or screen, so exact results can be compared.
 * `FrameSmoothing` is the exception that keeps state between calls, and its steps must run in the
 * order written. Many cases sit on a limit or feed zero, negative or NaN input, where the rule
 * must still return something usable.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <numeric>

#include "core/rules/toast_queue.h"
#include "game/rules/core_feel.h"
#include "game/rules/dot_cues.h"
#include "policy/rules/core_policy.h"
#include "policy/rules/frame_pacing.h"
#include "policy/rules/press_feel.h"

namespace QV::Policy {
namespace {

TEST(FramePacing, AsksAndJudges) {
  CorePolicy core;
  // Without a policy the target is 60 even when both flags are true. The higher rate needs the
  // flags and the setting together, as the next two checks show.
  EXPECT_EQ(QVFramePacing::TargetFpsFor(true, true, nullptr), 60);
  core.ios_120_fps = true;
  EXPECT_EQ(QVFramePacing::TargetFpsFor(true, true, &core), 120);
  EXPECT_EQ(QVFramePacing::TargetFpsFor(false, false, &core), 60);
  // The smaller positive value wins, as with 90 and 120. A zero or negative value counts as
  // unknown and leaves the decision to the other one.
  EXPECT_EQ(QVFramePacing::ExpectedFps(-1, 60), 60);
  EXPECT_EQ(QVFramePacing::ExpectedFps(90, 120), 90);
  EXPECT_EQ(QVFramePacing::ExpectedFps(120, 0), 120);
  EXPECT_EQ(QVFramePacing::FpsRatio(30, 60), 0.5f);
  // An expected rate of 0 gives 0 instead of a division by zero.
  EXPECT_EQ(QVFramePacing::FpsRatio(30, 0), 0);
  // The scale is the frame time times 60, so 0.008 gives 0.48. A slow frame of 0.05 would give 3
  // and is held at 1.
  EXPECT_FLOAT_EQ(QVFramePacing::PerFrameScale(0.008f), 0.48f);
  EXPECT_EQ(QVFramePacing::PerFrameScale(0.05f), 1);
  // At 60 fps a refresh takes about 16.67 ms: 16.7 and 33 are close to one and two refreshes,
  // while 25 falls halfway between. The second argument limits how many frames are read; 99 is
  // more than there are and must not read past the end.
  const float frames[] = {16.7f, 33, 25, 5, 3.9f};
  EXPECT_EQ(QVFramePacing::CountImpossibleAt(frames, 99, 60), 2);
  EXPECT_EQ(QVFramePacing::CountImpossibleAt(frames, 3, 60), 1);
  EXPECT_EQ(QVFramePacing::CountImpossibleAt(frames, 99, 0), 0);
}

TEST(FrameSmoothing, ForgetsAfterFiveFrames) {
  FrameSmoothing smoothing;
  for (int i = 0; i < 5; ++i) smoothing.Push(0.02f);
  // The average covers the last five frames, so one old value has dropped out: (4 * 0.02 + 0.07) /
  // 5 = 0.03.
  EXPECT_FLOAT_EQ(smoothing.Push(0.07f), 0.03f);
  smoothing.Reset();
  // A negative time counts as 0 but still takes a place, which is why the next push averages two
  // values: (0 + 0.02) / 2 = 0.01.
  EXPECT_EQ(smoothing.Push(-0.5f), 0);
  EXPECT_FLOAT_EQ(smoothing.Push(0.02f), 0.01f);
}

TEST(CoreFeel, GainsItsEffectsOverTheFirstDays) {
  // With the first flag false the day has no influence: the full effects are there on day 0.
  const CoreFeel full = CoreFeel::For(false, nullptr, 0);
  EXPECT_TRUE(full.PassChoreography && full.FailZoom && full.WallEntryPulse);
  EXPECT_FALSE(full.ClassicShake || full.FlatPassHold || full.TapToSkip);

  const CoreFeel first = CoreFeel::For(true, nullptr, 0);
  EXPECT_TRUE(first.FlatPassHold && first.ClassicShake && first.ClassicDotFeel && first.FastFailHold);
  EXPECT_FALSE(first.PassChoreography || first.WallEntryPulse || first.FailZoom);
  EXPECT_TRUE(CoreFeel::For(true, nullptr, 1).PassChoreography);
  const CoreFeel third = CoreFeel::For(true, nullptr, 3);
  EXPECT_TRUE(third.WallEntryPulse && third.FailZoom && !third.ClassicLabels);
  // An unknown effect gives -1, which cannot be mistaken for day 0.
  EXPECT_EQ(CoreFeel::RevealDay("other", nullptr), -1);
}

TEST(CoreFeel, GuidesTheLevel) {
  EXPECT_TRUE(MedalHeader::Visible(false, nullptr, 1, false, false, true));
  EXPECT_FALSE(MedalHeader::Visible(true, nullptr, 29, false, false, false));
  EXPECT_TRUE(MedalHeader::Visible(true, nullptr, 30, false, false, false));
  EXPECT_FALSE(MedalHeader::Visible(true, nullptr, 30, false, false, true));
  EXPECT_EQ(EnlargeOnLand::Scale(0.9f, nullptr), 0.9f);
  // The scale is capped at 1.05. A 0 counts as not set and gives the cap too, since scaling by 0
  // would make the dot vanish.
  EXPECT_EQ(EnlargeOnLand::Scale(1.2f, nullptr), 1.05f);
  EXPECT_EQ(EnlargeOnLand::Scale(0, nullptr), 1.05f);
  // The lean is largest at the start, 5 * (1 - 0.02) = 4.9, and is gone once 10 of 10 is reached.
  EXPECT_FLOAT_EQ(ProgressLean::SizeFor(5, 10, 0, 0.02f, 1), 4.9f);
  EXPECT_EQ(ProgressLean::SizeFor(5, 10, 10, 0.02f, 1), 5);
  // Positions grow upward on a screen 2000 high. For these three safe areas the border is 1900,
  // the top 5 percent: 1500 is too low to be believed and 2000 reserves nothing. The 1800 checked
  // after the loop is accepted and lowers the border.
  for (float safe_area_top : {1900.f, 1500.f, 2000.f}) {
    EXPECT_TRUE(TapZone::InReservedTop(1901, 2000, safe_area_top));
    EXPECT_FALSE(TapZone::InReservedTop(1899, 2000, safe_area_top));
  }
  EXPECT_TRUE(TapZone::InReservedTop(1801, 2000, 1800));
}

TEST(DotVoice, RisesAsTheQueueEmpties) {
  EXPECT_EQ(DotVoice::ShotProgress(10, 10), 0);
  EXPECT_EQ(DotVoice::ShotProgress(10, 1), 1);
  // With a single dot there are no steps to divide by, so progress is 0. Otherwise ten dots with
  // one left have made all nine steps and give 1.
  EXPECT_EQ(DotVoice::ShotProgress(1, 1), 0);
  EXPECT_EQ(DotVoice::ShotPitch(0), 1);
  EXPECT_EQ(DotVoice::ShotPitch(1), 1.08f);
  EXPECT_EQ(DotVoice::ShotPitch(NAN), 1);
  EXPECT_EQ(DotVoice::BackgroundLevel(0.5f), 0.75f);
}

TEST(SoundOnset, StartsJustBeforeTheFirstLoudSample) {
  // With two channels, sample 1000 belongs to frame 500. The result 412 lies 88 frames earlier,
  // about 2 ms at 44100, so the attack of the sound is not clipped. The loud sample is negative,
  // so loudness must be judged by magnitude.
  std::vector<float> clip(4000, 0.005f);
  EXPECT_EQ(SoundOnset::LeadInFrames(clip, 2, 44100), 0);
  clip[1000] = -0.5f;
  EXPECT_EQ(SoundOnset::LeadInFrames(clip, 2, 44100), 412);
  // Zero channels would mean a division by zero; the answer is no lead-in.
  EXPECT_EQ(SoundOnset::LeadInFrames(clip, 0, 44100), 0);
}

TEST(OverlapFlash, FitsTheCut) {
  FailCore core;
  const auto fitted = OverlapFlash::FitTo(1, false, core);
  EXPECT_EQ(fitted.Count, 5);
  EXPECT_NEAR(fitted.On, 0.0935f, 1e-4);
  EXPECT_NEAR(fitted.Total(), 0.8f, 1e-5);
  const auto brief = OverlapFlash::FitTo(0.2f, false, core);
  EXPECT_EQ(brief.Count, 3);
  EXPECT_EQ(brief.Off, 0.045f);
  EXPECT_EQ(OverlapFlash::FitTo(1, true, core).Count, 3);
  // Changes the shared `core`, so this has to stay after the checks that rely on its defaults. A
  // shortest flash of 1 cannot fit into the cut, and then there is none at all.
  core.overlap_flash_min = 1;
  EXPECT_EQ(OverlapFlash::FitTo(1, false, core).Count, 0);
  // One cycle is 0.09 on and 0.08 off, 0.17 together. So 0.1 falls in the first gap and 0.2 is
  // 0.03 into the second flash. After the last flash, or with no flashes, the overlap stays
  // visible.
  EXPECT_FALSE(OverlapFlash::VisibleAt(0.1f, 5, 0.09f, 0.08f));
  EXPECT_TRUE(OverlapFlash::VisibleAt(0.2f, 5, 0.09f, 0.08f));
  EXPECT_TRUE(OverlapFlash::VisibleAt(10, 5, 0.09f, 0.08f));
  EXPECT_TRUE(OverlapFlash::VisibleAt(0.1f, 0, 0, 0));
}

TEST(PressFeel, SpringsBack) {
  const struct {
    // The scales fit 1 - 8 / width: 100 gives 0.92 and 200 gives 0.96. A width of 1200 would
    // barely move and is held at 0.97, and an unknown size gives 0.95.
    float width, height, scale;
  } cases[] = {{100, 40, 0.92f}, {200, 600, 0.96f}, {1200, 100, 0.97f}, {0, 0, 0.95f}};
  for (const auto& c : cases) EXPECT_FLOAT_EQ(PressFeel::PressedScaleFor(c.width, c.height), c.scale);
  EXPECT_EQ(PressFeel::LookFor(false, true), PressFeel::ScaleOnly);
  EXPECT_EQ(PressFeel::LookFor(false, false), PressFeel::StateLayer);
  EXPECT_TRUE(PressFeel::LayerIsWhiteFor(1, 0, 0));
  EXPECT_FALSE(PressFeel::LayerIsWhiteFor(0, 1, 0));
  EXPECT_EQ(PressFeel::ReleaseAt(0.95f, 0), 0.95f);
  EXPECT_NEAR(PressFeel::ReleaseAt(0.95f, 0.1f), 0.9946f, 1e-4);
  // The release overshoots 1 before it settles, and it must end on exactly 1 so that no slight
  // scale remains.
  EXPECT_NEAR(PressFeel::ReleaseAt(0.95f, 0.2f), 1.0092f, 1e-4);
  EXPECT_EQ(PressFeel::ReleaseAt(0.95f, 0.4f), 1);
}

TEST(ProgressHud, StaysAsLongAsItShould) {
  EXPECT_EQ(ProgressHud::StyleFor(ProgressHud::KindFor("", "Ad in 3")).ScrimAlpha, 0.97f);
  EXPECT_EQ(ProgressHud::StyleFor(ProgressHud::KindFor("", "Loading")).ScrimAlpha, 0.6f);
  EXPECT_EQ(ProgressHud::ToastSecondsFor(std::string(10, 'x')), 2);
  EXPECT_FLOAT_EQ(ProgressHud::ToastSecondsFor(std::string(50, 'x')), 4.15f);
  EXPECT_EQ(ProgressHud::ToastSecondsFor(std::string(100, 'x')), 5);
  // The arguments are the start, the present time and the last tick. A gap of 3 since that tick
  // restarts the clock, so time spent suspended does not count; a gap of 1 keeps the start, and -1
  // means there was no tick yet. With the flag false the clock restarts at once.
  EXPECT_EQ(ProgressHud::WatchdogClockStart(100, 130, 127, true), 130);
  EXPECT_EQ(ProgressHud::WatchdogClockStart(100, 130, 129, true), 100);
  EXPECT_EQ(ProgressHud::WatchdogClockStart(100, 130, -1, true), 100);
  EXPECT_EQ(ProgressHud::WatchdogClockStart(100, 130, 129, false), 130);
  // The limit is inclusive: 145 - 100 is exactly 45.
  EXPECT_TRUE(ProgressHud::WatchdogExpired(100, 145, 45));
}

TEST(ToastQueue, NeverPilesUpOrRepeats) {
  const std::vector<std::string> none, one{"A"}, two{"A", "B"};
  EXPECT_EQ(ToastQueue::Decide(false, "", none, ""), "drop_empty");
  // Surrounding spaces are ignored when looking for a repeat, but case is not: "hi" is a new
  // message.
  EXPECT_EQ(ToastQueue::Decide(true, "Hi", none, " Hi "), "drop_duplicate");
  EXPECT_EQ(ToastQueue::Decide(true, "Hi", none, "hi"), "queue");
  EXPECT_EQ(ToastQueue::Decide(false, "", none, "C"), "show_now");
  // Nothing is showing, yet one toast is waiting, so the new one lines up behind it and the order
  // is kept.
  EXPECT_EQ(ToastQueue::Decide(false, "", one, "C"), "queue");
  EXPECT_EQ(ToastQueue::Decide(true, "Hi", two, "C"), "queue_evict_oldest");
  // Repeats are looked for before the full queue is trimmed; otherwise "B" would push out "A" only
  // to stand there twice.
  EXPECT_EQ(ToastQueue::Decide(true, "Hi", two, "B"), "drop_duplicate");
  EXPECT_TRUE(ToastQueue::IsStale(10, 22));
  EXPECT_FLOAT_EQ(ToastQueue::NextAttemptDelay(0.34f), 0.44f);
  // A negative wait counts as 0, and 0.1 is added in either case.
  EXPECT_FLOAT_EQ(ToastQueue::NextAttemptDelay(-5), 0.1f);
}

}  // namespace
}  // namespace QV::Policy
