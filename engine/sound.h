#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/object.h"

namespace engine {

class Clip {  // one channel of samples
 public:
  static std::shared_ptr<const Clip> FromSamples(std::vector<float> samples, int rate = 44100);
  static std::shared_ptr<const Clip> Load(std::string_view resource);  // "Sounds/dot"; null when there is none
  const std::vector<float>& samples() const { return samples_; }
  int rate() const { return rate_; }
  float seconds() const { return static_cast<float>(samples_.size()) / static_cast<float>(rate_); }
  std::uint64_t id() const { return id_; }

 private:
  std::vector<float> samples_;
  int rate_ = 44100;
  std::uint64_t id_ = 0;
};
using ClipPtr = std::shared_ptr<const Clip>;

// Plays one clip at a time; an object may have several.
class AudioSource final : public Component {
 public:
  ClipPtr clip;
  float volume = 1, pitch = 1;  // may change while it plays
  bool loop = false;
  void Play(int from_sample = 0);
  void Pause();
  void Resume();
  void Stop();
  bool playing() const;
  int sample() const;  // where it is
  void OnDisable() override;
  void OnDestroy() override;
  AudioSource();
  ~AudioSource() override;

 private:
  friend struct Speaker;
  struct Voice;
  std::unique_ptr<Voice> voice_;
};

struct Listener {
  static float volume();
  static void set_volume(float volume);
};

// What was played since last asked, for tests: one entry a start.
struct PlayedSound {
  ClipPtr clip;
  float volume, pitch;
  int from_sample;
};
std::vector<PlayedSound> TakePlayedSounds();

}  // namespace engine
