#pragma once
#include "engine/screen/painter.h"

namespace engine {

void AskForContext();   // OpenGL ES 3, for the next window
Painter& ThePainter();  // made at the first use; needs a current context
void ClosePainter();    // before its context goes

}  // namespace engine
