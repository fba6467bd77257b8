#pragma once
#include <exception>
#include <string>
#include <string_view>

#include "core/preferences.h"

namespace QV {

// For what may fail without harm: a failure ends fn alone and is a line in the debug log. True when it ran to its end.
template <class Fn>
bool Logged(const Ref<QVPreferences>& state, std::string_view what, Fn&& fn) {
  try {
    fn();
    return true;
  } catch (const std::exception& e) {
    if (state) state->Debug(std::string(what) + " Exception: " + e.what());
    return false;
  }
}

}  // namespace QV
