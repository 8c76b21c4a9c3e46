/*
 * Turns factions into sound event names and into lists of assets to load. Playing and stopping
 * only raise events on the context, with the name as argument. Event names follow the faction of
 * the user at this device, whereas the load lists follow the player passed in.
 */
#include "model/profile/faction_sounds.h"

#include "config/entities/assets.h"
#include "config/entities/same_record.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "records/config/game.h"

namespace vorn {
namespace {

constexpr std::string_view kHomeAmbiance = "amb_home";

void AddVoices(const QueryEnv& env, const std::vector<config::FactionSFXEntry>& entries,
               std::vector<FactionSound>& sounds) {
  for (const config::FactionSFXEntry& entry : entries) {
    // An entry that has no asset for this `env` is left out.
    if (const config::MavelAsset* asset = GetSFXAsset(env, entry.sfx)) {
      // Key and asset point into the config instead of owning a copy, so a FactionSound must not
      // outlive the config's records.
      sounds.push_back({.key = entry.key, .asset = asset, .isVoice = true});
    }
  }
}

}  // namespace

void PostSoundEvent(ModelContext& context, const std::string& eventId, bool voice) {
  if (!eventId.empty()) (voice ? context.events.voice : context.events.sound).Raise(eventId);
}

std::string GetSoundEventId(const ModelContext& context, std::string_view event) {
  const config::FactionConfig* faction = GetUserFaction(context);
  return (faction ? faction->audioPrefix : std::string()) + std::string(event);
}

void StartAmbiance(ModelContext& context) {
  PostSoundEvent(context, GetSoundEventId(context, kHomeAmbiance), /*voice=*/false);
}

void StopAmbiance(ModelContext& context) {
  // The name is built anew from the current faction, so it matches the ambiance that was started
  // only while the faction stays the same.
  context.events.soundStop.Raise(GetSoundEventId(context, kHomeAmbiance));
}

void PlaySquadDependentSoundEvent(ModelContext& context, const config::FactionConfig* squad,
                                  std::string event) {
  // A null squad counts as the user's own. For a squad of another faction "greet" becomes
  // "greet_alt"; no faction prefix is added here.
  if (squad && !SameRecord(squad, GetUserFaction(context))) event += "_alt";
  PostSoundEvent(context, event, /*voice=*/true);
}

std::vector<FactionSound> GetFactionSounds(const QueryEnv& env, const PlayerProfile& player) {
  const config::FactionSFXConfig* sfx = player.Faction().SFXConfig();
  if (!sfx) return {};
  std::vector<FactionSound> sounds;
  if (sfx->canvas()) sounds.push_back({.key = sfx->canvas_id, .asset = sfx->canvas()});
  AddVoices(env, sfx->sfx, sounds);
  return sounds;
}

std::vector<FactionSound> GetAltFactionSounds(const QueryEnv& env, const PlayerProfile& player) {
  const config::FactionSFXConfig* sfx = player.Faction().SFXConfig();
  const config::FactionConfig* faction = player.Faction().Faction();
  std::vector<FactionSound> sounds;
  // Both are checked because SFXConfig() outlasts the faction: it still returns the last sounds
  // after the faction was set to null.
  if (sfx && faction && !player.Troops().GetTroopsUnlocked(faction->rivalFaction_id).empty()) {
    AddVoices(env, sfx->altFactionSfx, sounds);
  }
  return sounds;
}

}  // namespace vorn
