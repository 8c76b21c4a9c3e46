#include "content/sound/player_sounds.h"

#include <string>
#include <utility>

#include "content/loading/resource_loader.h"
#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "model/context/model_context.h"
#include "model/profile/faction_sounds.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"

namespace vorn {

PlayerSounds::PlayerSounds(ModelContext& context)
    : context_(context), loads_(Scene::Current().Routines()) {
  Sound& sound = Service<Sound>();
  ModelEvents& events = context.events;
  const auto listen = [this](auto& event, auto handler) {
    subscriptions_.push_back(event.Subscribe(handler));
  };
  listen(events.sound, [&sound](const std::string& event) { sound.PostEvent(event); });
  listen(events.voice, [&sound](const std::string& line) { sound.PostVOEvent(line); });
  listen(events.soundStop, [&sound](const std::string& event) { sound.PostStopEvent(event); });
  listen(events.factionSoundsWanted, [this] { LoadFactionSounds(); });
  sound.leavesGapBeforeMusic = true;
}

PlayerSounds::~PlayerSounds() {
  Service<Sound>().leavesGapBeforeMusic = false;
}

void PlayerSounds::LoadFactionSounds() {
  // Both factions' lines have the same ids, and those of the other may still be on their way.
  loads_.StopAll();
  for (const std::string& line : std::exchange(lines_, {})) Service<Sound>().RemoveVoice(line);
  altFactionSFXLoaded_ = false;

  const UserProfile* user = context_.user;
  if (user) LoadAllOf(GetFactionSounds(GetQueryEnv(*user), *user));
  LoadAltFactionSounds();
}

void PlayerSounds::LoadAltFactionSounds() {
  const UserProfile* user = context_.user;
  if (!user || altFactionSFXLoaded_) return;
  altFactionSFXLoaded_ = LoadAllOf(GetAltFactionSounds(GetQueryEnv(*user), *user));
}

bool PlayerSounds::LoadAllOf(const std::vector<FactionSound>& sounds) {
  for (const FactionSound& sound : sounds) {
    const auto arrived = [id = std::string(sound.key), isVoice = sound.isVoice](Asset* audio) {
      Service<Sound>().AddAudioPrefab(id, audio, isVoice);
    };
    if (sound.isVoice) lines_.emplace_back(sound.key);
    loads_.Start(Service<ResourceLoader>().LoadSoundTask(sound.asset->id, arrived));
  }
  return !sounds.empty();
}

}  // namespace vorn
