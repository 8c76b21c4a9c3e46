// The scene's service through which the whole client makes sound: effects and voices by the names
// of their events, and music. It obeys the player's switches. The built-in bank "audio/Audio" has
// the groups and the switch events "Music" and "VOSwitch"; all else is added as it is loaded.
//
//   Service<Sound>().PostEvent("gold_collect");
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "content/sound/own_sound_bank.h"
#include "engine/audio/audio.h"
#include "foundation/collections/event.h"
#include "system/routines/routine_scheduler.h"

namespace vorn {

class DeviceSettings;

enum class Music : uint8_t {
  Canvas,
  Battle,
  Spaceship,
  BattleSelect,
  Visit,
  TroopSelect,
  RaidVisit,
  RaidBattle
};
std::string_view Name(Music music);  // its key in the audio config

class Sound {
 public:
  Sound();

  // The settings outlive the scene. Without them, as in a tool, music and effects are off.
  void RestoreDeviceSettings(DeviceSettings& settings);
  bool EnsureInitialized();  // false, with an error logged, if the built-in bank doesn't load
  SceneObject& Listener();   // for the camera to move

  // ---- Effects and voices. False for what isn't loaded, and while effects are off ----
  bool PostEvent(std::string_view event, const SceneObject* on = nullptr);
  bool PostPrefixed(std::string_view prefix, std::string_view event);  // nothing without either
  bool PostVOEvent(std::string_view voiceLine);
  void PostStopEvent(std::string_view event, const SceneObject* on = nullptr);
  bool IsEventActive(std::string_view event, const SceneObject* on = nullptr) const;

  // ---- Music ----
  // False while the track has yet to be loaded; it plays when it arrives.
  bool SwitchMusic(Music music);
  void AddMusicToCache(Music music) { LoadTrack(std::string(Name(music)), false); }
  void ResumeMusic();  // from its start
  void StopMusic();
  void PlaySting(std::string_view event);  // in the place of the music
  bool IsMusicActive() const { return !lastMusic_.empty(); }
  bool leavesGapBeforeMusic = false;  // a second of silence; for a session with a player

  // ---- The player's choices ----
  bool MusicEnabled() const { return musicEnabled_; }
  bool SfxEnabled() const { return sfxEnabled_; }
  void SetMusicEnabled(bool enabled);
  void SetSfxEnabled(bool enabled);
  // From 0 to 1; of what is on. They are heard at once, and stored with the next save.
  void SetMusicVolume(float volume);
  void SetSfxVolume(float volume);
  Event<bool> sfxSettingChanged;

  // ---- The mix; volumes go from 0 to 1 ----
  void SetGroupVolume(std::string_view group, float volume) {
    audio_.SetGroupVolume(group, volume);
  }
  void AddPreset(std::string_view preset) { audio_.AddPreset(preset); }
  void RemovePreset(std::string_view preset) { audio_.RemovePreset(preset); }

  // ---- What is loaded ----
  // A bank, or a single clip, which is a voice line named by the id. False for an id that it has.
  bool AddAudioPrefab(std::string_view audioId, const Asset* asset, bool intendedVO);
  void RemoveVoice(const std::string& audioId) { voices_.erase(audioId); }
  void LoadUISFX();
  void RemoveAllDynamicAudio();  // for a restart; the music stays

 private:
  using Banks = std::map<std::string, std::unique_ptr<OwnSoundBank>, std::less<>>;

  bool AddTo(Banks& banks, std::string_view switchEvent, std::string_view id, const Asset* asset);
  void LoadTrack(std::string track, bool thenPlay);
  bool PlayTrack(const std::string& track);
  FrameRoutine StartMusic();

  Audio& audio_;
  DeviceSettings* settings_ = nullptr;
  std::unique_ptr<OwnSoundBank> root_;
  Handle<SceneObject> listener_;
  Banks tracks_, effects_, voices_;
  bool musicEnabled_ = false;
  bool sfxEnabled_ = false;
  std::string lastMusic_;
  RoutineHandle startingMusic_;
  RoutineOwner routines_;
};

}  // namespace vorn
