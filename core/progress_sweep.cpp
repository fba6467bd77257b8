/*
 * Drives a looping fill bar from one clock, since: OnEnable empties the bar and starts it, OnFrame
 * redraws it, and Stop_Sweep freezes it where it stands until the next OnEnable.
 */
#include "core/progress_sweep.h"

#include <cmath>

#include "engine/time.h"
#include "policy/rules/press_feel.h"

namespace QV {
namespace {

using From = engine::Image::Fill;

constexpr float kPhase = 0.75f, kRest = 0.2f;

}  // namespace

void AnimateProgressHUD::Show(From from, float amount) {
  loading_image->fill = from;
  loading_image->amount = amount;
}

void AnimateProgressHUD::OnEnable() {
  if (!loading_image) return;
  Show(From::FromLeft, 0);
  since = 0;
  sweeping = true;
}

void AnimateProgressHUD::OnFrame() {
  if (!sweeping) return;
  // The remainder carries over the end of a 1.7 s round: 1.69 + 0.03 begins the next at 0.02.
  since = std::fmod(since + engine::Time::unscaled_delta(), 2 * kPhase + kRest);
  if (since < kPhase)
    Show(From::FromLeft, Policy::ProgressHud::SweepEase(since / kPhase));
  else
    Show(From::FromRight, 1 - Policy::ProgressHud::SweepEase(since / kPhase - 1));
}

void AnimateProgressHUD::Stop_Fill_Total() {
  Stop_Sweep();
  if (loading_image) Show(From::FromLeft, 1);
}

}  // namespace QV
