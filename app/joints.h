#pragma once

namespace QV {

// Connects what lower rooms tell with the upper ones that listen.
void Join_Rooms();

}  // namespace QV
