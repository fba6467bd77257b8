#pragma once
#include <future>

#include "engine/speaker.h"

struct ALCdevice_struct;

namespace engine {

// The machine's own sound device; null when there is none.
std::unique_ptr<Speaker> OpenSpeaker();
// On a device that it closes at its end; with the attributes for its context, ended by 0. Null when it can't be used.
std::unique_ptr<Speaker> SpeakerOn(ALCdevice_struct* device, const int* attributes);

// Follows a device that was unplugged with the next one. To open one may take long and holds up no frame; where there
// is none, it gives up after a few tries until the player comes back.
class Sounding {
 public:
  using Open = std::unique_ptr<Speaker> (*)();  // on another thread
  explicit Sounding(Open open = OpenSpeaker) : open_(open) {}
  ~Sounding();
  void Watch();  // every frame
  void Back() { tries_ = 0; }

 private:
  const Open open_;
  std::future<std::unique_ptr<Speaker>> opening_;
  double next_ = 0;  // real time
  int tries_ = 0;
};

}  // namespace engine
