// Empty until engine/interface.cpp lands; whoever lands it deletes this file.
#include "engine/interface.h"
#include "engine/world.h"

namespace engine {

void DispatchPointers() {}
void ArrangeInterface() {}

}  // namespace engine
