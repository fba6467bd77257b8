#pragma once

namespace QV {

// Builds the root object, which starts everything else: engine::App::Launch({.boot = QV::Boot}).
void Boot();

}  // namespace QV
