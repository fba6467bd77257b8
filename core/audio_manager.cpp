/*
 * Plays the game's clips on audio sources that OnEnable makes once, and starts nothing while
 * sounds are off. Dot sounds take turns on four voices so that they can overlap, while success,
 * swoosh and new level share one source and replace each other. All of these go through Start,
 * which skips the silence at the front of a clip and tells the video capture about the source. The
 * music has a source to itself: its stopping place is kept in seconds for a later resume, and
 * OnFrame moves its volume towards background_level.
 */
#include "core/audio_manager.h"

#include <algorithm>
#include <span>

#include "base/numbers.h"
#include "core/preferences.h"
#include "core/reliability.h"
#include "core/video_capture.h"
#include "engine/time.h"
#include "game/rules/dot_cues.h"

namespace QV {
namespace {

constexpr float kShotVolume = 0.85f, kLandingVolume = 0.5f;

// Falls in a straight line: 1.06 without fails, 0.98 after 10, and 0.90 from 20 on, where the
// clamp holds it.
float Success_Pitch(int fails) { return 1.06f - 0.16f * std::clamp(static_cast<float>(fails) / 20, 0.0f, 1.0f); }

}  // namespace

bool QVAudioManager::IsSoundAvailable() const { return qvP && qvP->sound_on; }

void QVAudioManager::Debug(std::string_view message) const {
  if (qvP && qvP->DEBUG_MODE) qvP->Debug("QVAudioManager - " + std::string(message));
}

// Catches what derives from std::exception, and the caller then goes on as if the sound had
// played. Anything else thrown passes through.
template <class Fn>
void QVAudioManager::Logged(std::string_view what, Fn&& fn) const {
  try {
    fn();
  } catch (const std::exception& e) {
    Debug(std::string(what) + "Exception: " + e.what());
  }
}

void QVAudioManager::OnEnable() {
  Debug("Setup");
  // A second enable would otherwise add a whole new set of sources to the object.
  if (audioSource1) return;
  Logged("", [this] {
    for (Source* source : {&audioSource1, &audioSource2, &audioSource3, &audioSource4, &audioSource5})
      *source = object().add<engine::AudioSource>();
    // The first voice is audioSource1 itself, so only three more are made: eight sources in all.
    dot_voices[0] = audioSource1;
    for (Source& voice : std::span(dot_voices).subspan(1)) voice = object().add<engine::AudioSource>();
  });
}

// --- dots

void QVAudioManager::Preload_Dot_Sound() {
  Debug("Preload_Dot_Sound");
  if (dot_sound) dot_sound->Load();
}

// While the board rests, one after the other: made when first heard, they hold up the very frame of the end.
void QVAudioManager::Preload_End_Sounds() {
  float after = 0;
  // Only clips still to be loaded take up a delay: with both missing they load after 0.3 and 0.6
  // seconds, with only the success sound missing it loads after 0.3.
  for (const auto& clip : {fail_sound, success_sound})
    if (clip && !clip->loaded()) After(after += 0.3f, [clip] { clip->Load(); });
}

void QVAudioManager::Play_Dot_Sound() {
  Debug("Play_Dot_Sound");
  if (dot_sound && IsSoundAvailable()) Play_Dot_Voice(1, 1);
}

void QVAudioManager::Play_Dot_Shot(float progress) {
  if (dot_sound && IsSoundAvailable()) Play_Dot_Voice(Policy::DotVoice::ShotPitch(progress), kShotVolume);
}

void QVAudioManager::Play_Dot_Landed(float progress) {
  if (dot_sound && IsSoundAvailable()) Play_Dot_Voice(Policy::DotVoice::LandPitch(progress), kLandingVolume);
}

void QVAudioManager::Play_Dot_Voice(float pitch_scale, float volume) {
  const Source voice = dot_voices[static_cast<std::size_t>(dot_voice_index)];
  // Moves on before the check for an empty voice, so such a voice costs one sound and does not
  // block the turn. A fifth dot comes back to the voice of the first and cuts off what still
  // sounds there.
  dot_voice_index = (dot_voice_index + 1) % DotVoiceCount;
  if (!voice) return;
  Logged("Play_Dot_Voice ", [&] {
    // Both are set for each dot, as a voice keeps the values of its last one: a landing at volume
    // 0.5 may follow a shot at 0.85.
    voice->pitch = Policy::DotVoice::Clamp(pitch_scale);
    voice->volume = std::clamp(volume, 0.0f, 1.0f);
    Start(voice, dot_sound);
  });
}

// --- the others

void QVAudioManager::Start(const Source& source, const engine::ClipPtr& clip) {
  source->clip = clip;
  source->loop = false;
  // Lead_In gives the frame to start from, or 0 for a clip that is not loaded yet.
  source->Play(Lead_In(clip));
  QVVideoCapture::Note_Sound(*source);
}

void QVAudioManager::Play_Alone(std::string_view name, const Source& source, const engine::ClipPtr& clip) {
  Debug(name);
  if (!clip || !IsSoundAvailable()) return;
  Logged("", [&] {
    // The source may still carry another pitch: after a success at 0.90, the new level sound on
    // audioSource3 would be too low.
    source->pitch = 1;
    Start(source, clip);
  });
}

void QVAudioManager::Play_Fail_Sound() { Play_Alone("Play_Fail_Sound", audioSource2, fail_sound); }
void QVAudioManager::Play_Success_Sound() { Play_Alone("Play_Success_Sound", audioSource3, success_sound); }
void QVAudioManager::Play_Swoosh_Sound() { Play_Alone("Play_Swoosh_Sound", audioSource3, swoosh_sound); }
void QVAudioManager::Play_New_Level_Sound() { Play_Alone("Play_New_Level_Sound", audioSource3, new_level_sound); }
void QVAudioManager::Play_Menu_Sound() { Play_Alone("Play_Menu_Sound", audioSource4, menu_sound); }

void QVAudioManager::Play_Success_Sound(int fails_on_this_level) {
  if (!success_sound || !IsSoundAvailable()) return;
  Logged("Play_Success_Sound ", [&] {
    const float pitch = audioSource3->pitch = Success_Pitch(fails_on_this_level);
    Start(audioSource3, success_sound);
    Debug("success pitch " + Policy::Fixed(pitch, 2) + " fails=" + Policy::Text(fails_on_this_level));
  });
}

void QVAudioManager::Preload_Swoosh_Sound() {
  Debug("Load_Swoosh_Sound");
  if (swoosh_sound) swoosh_sound->Load();
}

// The silence before a clip is skipped, so that it is heard with the touch.
int QVAudioManager::Lead_In(const engine::ClipPtr& clip) {
  // This 0 is not stored, so a clip first played before it was loaded is still measured later.
  if (!clip || !clip->loaded()) return 0;
  const auto known = lead_in.find(clip.get());
  if (known != lead_in.end()) return known->second;
  // Measured once for each clip and then looked up by its address. If measuring fails, the
  // fallback 0 is stored as well and not tried again.
  return lead_in[clip.get()] = engine::Guard("QVAudioManager.Lead_In", 0, [&] {
           const std::span samples = clip->samples();
           const auto quarter_second = static_cast<std::size_t>(clip->rate() / 4);
           // Only the first quarter of a second is searched, 11025 samples at a rate of 44100. The
           // smaller of the two sizes is taken because first() must not ask for more samples than
           // the span has.
           return Policy::SoundOnset::LeadInFrames(samples.first(std::min(samples.size(), quarter_second)), 1,
                                                   clip->rate());
         });
}

// --- the music

void QVAudioManager::Play_Background_Sound(bool resume) {
  Debug("Play_Background_Sound");
  if (!background_sound || !IsSoundAvailable() || !audioSource5) return;
  audioSource5->clip = background_sound;
  audioSource5->loop = true;
  // Volume and target are set together, so OnFrame finds nothing to fade and the music starts at
  // full level.
  audioSource5->volume = background_level = 1;
  // The stored seconds become a frame of the clip: 2.5 seconds at 44100 is frame 110250.
  audioSource5->Play(resume ? static_cast<int>(background_stop_track_time * background_sound->rate()) : 0);
  QVVideoCapture::Note_Sound(*audioSource5);
}

void QVAudioManager::Fade_Background_Sound_In(float level) {
  Play_Background_Sound(true);
  // Has to follow Play_Background_Sound, which sets both volume and target to 1. From 0, OnFrame
  // then reaches a level of 0.5 in an eighth of a second.
  if (audioSource5) audioSource5->volume = 0;
  Set_Background_Level(level);
}

void QVAudioManager::Stop_Background_Sound() {
  Debug("Stop_Background_Sound");
  if (!background_sound || !IsSoundAvailable() || !audioSource5 || !audioSource5->playing()) return;
  // Reached only while the music plays, so a second stop keeps the place of the first. The cast
  // keeps the fraction of a second in the division.
  background_stop_track_time = static_cast<double>(audioSource5->sample()) / background_sound->rate();
  audioSource5->Stop();
}

void QVAudioManager::Set_Background_Level(float level) { background_level = Policy::DotVoice::Clamp01(level); }

void QVAudioManager::OnFrame() {
  if (!audioSource5 || audioSource5->volume == background_level) return;
  // The largest step for this frame: at 60 frames a second about 0.067, so a full fade takes a
  // quarter of a second. Unscaled time keeps it going when game time is slowed or halted.
  const float most = BackgroundFadePerSecond * engine::Time::unscaled_delta();
  audioSource5->volume += std::clamp(background_level - audioSource5->volume, -most, most);
}

void QVAudioManager::StopAllSound() {
  Debug("StopAllSound");
  for (const Source& source : {audioSource1, audioSource2, audioSource3, audioSource4, audioSource5})
    if (source) source->loop = false, source->Stop();
}

}  // namespace QV
