// The sounds that depend on the user's faction: which events play, and what must be loaded for
// them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "records/forward.h"

namespace vorn {

class ModelContext;
class PlayerProfile;
struct QueryEnv;

// ---- Events ----

// Nothing for an empty name.
void PostSoundEvent(ModelContext& context, const std::string& eventId, bool voice);

// With the prefix of the user's faction, if there is one: "lum_amb_home".
std::string GetSoundEventId(const ModelContext& context, std::string_view event);

// Of the home base.
void StartAmbiance(ModelContext& context);
void StopAmbiance(ModelContext& context);

// A squad of another faction than the user's speaks with its own voice. `squad` may be null.
void PlaySquadDependentSoundEvent(ModelContext& context, const config::FactionConfig* squad,
                                  std::string event);

// ---- What to load ----

struct FactionSound {
  std::string_view key;
  const config::MavelAsset* asset = nullptr;
  bool isVoice = false;
};

// The faction's bank and its voices, in the language of `env`.
std::vector<FactionSound> GetFactionSounds(const QueryEnv& env, const PlayerProfile& player);
// The voices of the rival faction; none until the player has unlocked one of its troops.
std::vector<FactionSound> GetAltFactionSounds(const QueryEnv& env, const PlayerProfile& player);

}  // namespace vorn
