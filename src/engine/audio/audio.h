// The scene's service that plays sounds by the names that its banks give them. It goes by real
// time, and without a device all is the same but silent.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/sound_bank.h"
#include "engine/audio/sound_device.h"
#include "engine/scene/scene_object.h"
#include "foundation/collections/event.h"

namespace vorn {

class Audio {
 public:
  Audio();

  void SetDevice(std::unique_ptr<SoundDevice> device);  // ends what is playing
  Handle<const SceneObject> listener;

  // Of two things with one name the later bank's counts. A bank's sounds end when it is removed or
  // destroyed.
  void AddBank(const SoundBank& bank);
  void RemoveBank(const SoundBank& bank);

  // ---- Events: global, or on an object, with which a loop ends ----
  // False if no bank has it, or it is a switch that is set to nothing.
  bool Play(std::string_view event, const SceneObject* on = nullptr);
  // Without an object these two mean the event wherever it plays.
  void Stop(std::string_view event, const SceneObject* on = nullptr);
  bool IsActive(std::string_view event, const SceneObject* on = nullptr) const;
  // A switch that is playing goes over to the option. False if there is no such option.
  bool SetSwitch(std::string_view event, std::string_view option);

  // ---- Volumes, from 0 to 1 ----
  void SetGroupVolume(std::string_view group, float volume);  // times that in its bank
  void AddPreset(std::string_view preset) { presets_.emplace(preset); }
  void RemovePreset(std::string_view preset) { presets_.erase(std::string(preset)); }

 private:
  using Clips = std::vector<Handle<const SoundClip>>;
  template <class T>
  struct InBank {
    const SoundBank* bank = nullptr;
    const T* entry = nullptr;
  };
  struct Voice {
    bool Is(std::string_view name, const SceneObject* object) const;

    SoundEvent event;
    Handle<const SoundBank> eventBank, clipBank;
    Handle<const SceneObject> on;
    std::optional<Vector3> position;
    int64_t number = 0;  // in the order of starting
    double secondsLeft = 0;
    float fade = 1;
    float mixed = 1;  // follows the volume of its group, so that nothing clicks
    bool stopping = false;
  };

  template <class T, class Matches>
  InBank<T> FindInBanks(std::vector<T> SoundBank::*list, Matches matches) const;
  InBank<SoundOption> FindOption(std::string_view event, std::string_view option) const;
  template <class Visit>
  void ForEachGroupFrom(std::string_view group, Visit visit) const;

  int ChannelFor(const SoundEvent& event) const;
  void Advance(float seconds);
  bool Advance(Voice& voice, float seconds) const;  // false once it has ended
  float VolumeOf(std::string_view group) const;
  bool IsSounding(std::string_view group) const;
  SoundDevice::Loudness LoudnessOf(const Voice& voice) const;

  std::unique_ptr<SoundDevice> device_;
  std::vector<Handle<const SoundBank>> banks_;
  std::array<std::optional<Voice>, SoundDevice::kChannels> voices_;
  int64_t started_ = 0;
  std::map<std::string, std::string, std::less<>> switches_;
  std::map<std::string, float, std::less<>> groupVolumes_;
  std::set<std::string, std::less<>> presets_;
  Subscription onFrame_, onPause_;
};

}  // namespace vorn
