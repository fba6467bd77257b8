#pragma once
#include <array>
#include <string_view>
#include <unordered_map>

#include "core/component.h"
#include "core/sounds.h"

namespace QV {

// Every sound of the game, silent while the player has sounds off. Progress runs from 0 to 1 as the queue empties.
class QVAudioManager final : public QVComponent {
 public:
  using Source = Ref<engine::AudioSource>;
  static constexpr int DotVoiceCount = 4;
  static constexpr float BackgroundFadePerSecond = 4;

  engine::ClipPtr dot_sound = Sound("dot"), fail_sound = Sound("fail"), success_sound = Sound("pass"),
                  menu_sound = Sound("click"), background_sound = Sound("music"), new_level_sound = Sound("new_level"),
                  swoosh_sound = Sound("swoosh");
  Source audioSource1, audioSource2, audioSource3, audioSource4,
      audioSource5;                              // dots, fail, pass and moves, menu, music
  std::array<Source, DotVoiceCount> dot_voices;  // dots may overlap; the first is audioSource1
  int dot_voice_index = 0;                       // the next one
  double background_stop_track_time = 0;         // seconds into the music, where it last stopped
  float background_level = 1;                    // where its volume moves to

  bool IsSoundAvailable() const;
  void Preload_Dot_Sound();
  void Preload_End_Sounds();
  void Preload_Swoosh_Sound();  // asleep
  void Play_Dot_Sound();
  void Play_Dot_Shot(float progress);
  void Play_Dot_Landed(float progress);
  void Play_Fail_Sound();
  void Play_Success_Sound();
  void Play_Success_Sound(int fails_on_this_level);  // lower after many
  void Play_Swoosh_Sound();                          // asleep: no scene asks for a swoosh
  void Play_New_Level_Sound();
  void Play_Menu_Sound();
  void Play_Background_Sound(bool resume);
  void Fade_Background_Sound_In(float level);  // from where it stopped
  void Stop_Background_Sound();
  void Set_Background_Level(float level);
  void StopAllSound();  // asleep

 protected:
  void OnEnable() override;
  void OnFrame() override;

 private:
  void Debug(std::string_view message) const;
  template <class Fn>
  void Logged(std::string_view what, Fn&& fn) const;  // a failure is a line in the debug log
  void Play_Dot_Voice(float pitch_scale, float volume);
  void Start(const Source& source, const engine::ClipPtr& clip);
  void Play_Alone(std::string_view name, const Source& source, const engine::ClipPtr& clip);
  int Lead_In(const engine::ClipPtr& clip);
  std::unordered_map<const engine::Clip*, int> lead_in;  // samples
};

}  // namespace QV
