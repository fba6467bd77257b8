#pragma once
#include "engine/engine.h"

// The scenes of tools/look.cpp.
namespace look {

void RingLevel(engine::Colour ground, engine::Colour ink, engine::Colour paper, float shadow);
void Menu(const char* level, engine::Colour ink, engine::Colour paper);

}  // namespace look
