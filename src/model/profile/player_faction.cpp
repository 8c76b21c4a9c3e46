/*
 * Holds a player's faction and makes the rest of the profile follow when it changes. SetFaction()
 * stores it and then adjusts flag, troops and collections, while loading a record only stores it.
 * The free functions at the end answer for the user of the context.
 */
#include "model/profile/player_faction.h"

#include <vector>

#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "config/operations/flags.h"
#include "model/army/troops/player_troops.h"
#include "model/collections/player_collections.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/profile/player_info.h"
#include "model/profile/player_profile.h"
#include "model/profile/user_profile.h"
#include "system/random/global_random.h"

namespace vorn {

void PlayerFaction::SetFaction(const config::FactionConfig* faction) {
  Store(faction);
  // Needs the faction already stored, and not null, because CheckAvatarFaction() dereferences
  // `faction_`.
  if (faction) CheckAvatarFaction();
  // Runs for a null faction too. Pruning comes first, so that the defaults are ensured on what is
  // left.
  Profile().Troops().PruneInvalidTroops();
  Profile().Troops().EnsureDefaultTroops();
  if (UserProfile* user = User()) user->Collections().CreateCollectionPoints();
}

void PlayerFaction::AssignRandom() {
  // Others, such as that of the raid bases, have no rival.
  std::vector<const config::FactionConfig*> factions;
  for (const config::FactionConfig& faction : Context().Data().factionConfigs) {
    if (faction.rivalFaction()) factions.push_back(&faction);
  }
  // With no candidate the player keeps the faction he had.
  if (factions.empty()) return;
  SetFaction(factions[GlobalRandomInteger(0, static_cast<int32_t>(factions.size()))]);
}

void PlayerFaction::PopulateFromTO(const model::PlayerTO& to) {
  Store(Context().Data().GetFactionConfigById(to.profile->faction));
  // Store() has just emptied the id if the config lacks the faction. Setting it again lets
  // PopulateToTO() write back the id that came in.
  factionId_ = to.profile->faction;
}

void PlayerFaction::PopulateToTO(model::PlayerTO& to) const {
  to.profile->faction = factionId_;
}

void PlayerFaction::Store(const config::FactionConfig* faction) {
  faction_ = faction;
  factionId_ = faction ? faction->id : "";
  // Clearing the faction leaves the last sounds in place.
  if (faction) sfxConfig_ = faction->sfxConfig();
}

void PlayerFaction::CheckAvatarFaction() {
  const GameData& data = Context().Data();
  PlayerInfo& info = Profile().Info();
  if (info.Flag()) {
    const config::AvatarTemplate* avatar = data.GetAvatarById(info.Flag()->avatar_id);
    // A flag is kept only if its avatar is known and belongs to the new faction; otherwise a
    // random one that fits replaces it.
    if (avatar && SameRecord(avatar->faction(), faction_)) return;
  }
  const config::PersonalFlag flag = RandomPersonalFlagForFaction(data, Profile().clide, *faction_);
  // The user's flag goes through the actions; for any other profile it is set directly, as User()
  // is null there.
  if (Profile().IsSessionUser()) {
    Context().Actions().SetPersonalFlag(*User(), flag);
  } else {
    info.SetPersonalFlag(flag);
  }
}

const config::FactionConfig* GetUserFaction(const ModelContext& context) {
  return context.user ? context.user->Faction().Faction() : nullptr;
}

const config::FactionConfig* GetOppositeFaction(const ModelContext& context) {
  const config::FactionConfig* own = GetUserFaction(context);
  return own ? own->rivalFaction() : nullptr;
}

}  // namespace vorn
