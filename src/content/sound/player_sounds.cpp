#include "content/sound/player_sounds.h"

#include <string>

#include "content/loading/resource_loader.h"
#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "model/context/model_context.h"
#include "model/profile/faction_sounds.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"

namespace vorn {
namespace {

// Gives whether there were any.
bool LoadAllOf(const std::vector<FactionSound>& sounds) {
  for (const auto& [key, asset, isVoice] : sounds) {
    Service<ResourceLoader>().LoadAudio(std::string(key), asset, isVoice);
  }
  return !sounds.empty();
}

}  // namespace

PlayerSounds::PlayerSounds(ModelContext& context) : context_(context) {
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
  const UserProfile* user = context_.user;
  if (user) LoadAllOf(GetFactionSounds(GetQueryEnv(*user), *user));
  LoadAltFactionSounds();
}

void PlayerSounds::LoadAltFactionSounds() {
  const UserProfile* user = context_.user;
  if (!user || altFactionSFXLoaded_) return;
  altFactionSFXLoaded_ = LoadAllOf(GetAltFactionSounds(GetQueryEnv(*user), *user));
}

}  // namespace vorn
