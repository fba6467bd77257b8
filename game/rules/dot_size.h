#pragma once

namespace QV::Policy {

// How large dots are, on every board.
constexpr double kDotRadius = 1.495;                       // at a scale of 1
constexpr float kDotScale = 0.1f;                          // where no level gives one
constexpr float kSwollenBlank = 1.5f, kSwollenDot = 1.1f;  // on the classic ring, of their own size
constexpr float kPulseSwell = 1.4f;                        // of the dots that other rings began with

}  // namespace QV::Policy
