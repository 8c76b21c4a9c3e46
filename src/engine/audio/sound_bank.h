// What the names of sounds mean. Several banks can be in use at once:
//
//   <sounds>
//     <group name="Music" volume="0.6" duckedBy="Voice"/>
//     <preset name="Indoors" group="Ambience" volume="0.2"/>
//     <event name="hit" clip="sounds/hit-1, sounds/hit-2" group="Sfx" range="30"/>
//     <event name="Music" group="Music" loop="true" fadeSeconds="0.5"/>   without clips: a switch
//     <option of="Music" name="Battle" clip="sounds/battle"/>
//   </sounds>
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/audio/sound_clip.h"

namespace vorn {

struct SoundGroup {
  void Declare(Settings& settings);

  std::string name;
  std::string within;  // another group, whose volume counts too
  float volume = 1;
  std::string duckedBy;   // while a sound of that group plays...
  float duckedTo = 0.4f;  // ...this one has so much of its volume
};

// While the preset is on, the group has so much of its volume. A preset may have several of these.
struct SoundPreset {
  void Declare(Settings& settings);

  std::string name;
  std::string group;
  float volume = 1;
};

struct SoundEvent {
  void Declare(Settings& settings);

  std::string name;
  std::vector<Handle<const SoundClip>> clips;  // one of them by chance
  std::string group;
  float volume = 1;
  bool loop = false;
  float fadeSeconds = 0;  // in and out
  int32_t voices = 4;     // at once; one more ends the oldest
  float range = 0;  // [units] on an object: silent so far from the listener. 0: the same everywhere
};

// What a switch event plays while it is set to this name.
struct SoundOption {
  void Declare(Settings& settings);

  std::string of;
  std::string name;
  std::vector<Handle<const SoundClip>> clips;
};

class SoundBank : public Asset {
 public:
  std::vector<SoundGroup> groups;
  std::vector<SoundPreset> presets;
  std::vector<SoundEvent> events;
  std::vector<SoundOption> options;

  void Declare(Settings& settings) override;
};

}  // namespace vorn
