#pragma once
#include <string>

#include "engine/app.h"
#include "engine/draw.h"

namespace engine {

// Launches the game in a portrait window that fits the desktop, and runs it until it is closed, at its target rate,
// with mouse, touch and keys. Answers the program's exit code; without a display it says so and answers 1.
int RunWindow(const std::string& title, App::Options options, const PicturePtr& icon = nullptr);

}  // namespace engine
