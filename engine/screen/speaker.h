#pragma once
#include "engine/speaker.h"

struct ALCdevice_struct;

namespace engine {

// The machine's own sound device; null when there is none.
std::unique_ptr<Speaker> OpenSpeaker();
// On a device that it closes at its end; with the attributes for its context, ended by 0. Null when it can't be used.
std::unique_ptr<Speaker> SpeakerOn(ALCdevice_struct* device, const int* attributes);

}  // namespace engine
