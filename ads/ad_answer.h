#pragma once
#include <functional>

namespace QV {

// What a rewarded ad is watched for. One in passing earns nothing.
enum class AdPurpose { Continue, Streak_Repair, Rounds_Revive, Skip_Level, In_Passing };

// How a call for a full-screen ad ends, once, on the main thread. An interstitial knows no reward.
enum class AdAnswer { Rewarded, Closed, Not_Shown };
using AdDone = std::function<void(AdAnswer)>;

}  // namespace QV
