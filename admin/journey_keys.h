#pragma once
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace QV {

// The stored keys that make up a player's journey: a test parks, wipes and restores them together.
std::vector<std::string> JourneyKeys();        // of what is stored now
std::span<const std::string_view> ModeKeys();  // among them, the choices of the modes tab

}  // namespace QV
