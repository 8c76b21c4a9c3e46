/*
 * Fills a battle setup from local data alone. Both seats, the user's squad and his combiner come
 * first, and then the base is chosen: a known level id takes the level's base, triggers and loot,
 * otherwise the home base is used with the defender's resources. In both cases the layout is set
 * before the raidable stock, which is computed from it.
 */
#include "sim/battle/setups/attacks/debug_battle_setup.h"

#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "model/context/home_world.h"
#include "model/profile/user_profile.h"
#include "sim/battle/resource_distribution.h"
#include "sim/battle/setups/attacks/battle_world_setup.h"
#include "sim/battle/setups/setup_queries.h"
#include "sim/host/battle_host.h"
#include "sim/host/world_host.h"

namespace vorn {
namespace {

// The defender may be the user himself, so only his seat gets another name and id.
void SeatDebugPlayers(WorldSetup& setup, PlayerProfile& defenderProfile) {
  WorldPlayerInfo& defender = setup.players[WorldSetup::DEFENDER_IDX];
  defender.SetProfile(defenderProfile);
  // Goes to the seat and not to the profile, and after SetProfile, so that filling the seat can't
  // overwrite it.
  defender.clide = "FAKE FAKE";
  if (defender.name.empty()) defender.name = setup.Host().Battle().MakePlayerName();

  WorldPlayerInfo& attacker = setup.players[WorldSetup::ATTACKER_IDX];
  attacker.SetProfile(*setup.User());
  if (attacker.name.empty()) attacker.name = Lang::Tran("myname-placeholder", "You");
}

void TakeLevel(WorldSetup& setup, const config::CampaignLevel& level) {
  if (level.layout) setup.layout = *level.layout;
  // The level's triggers join those already in the setup, whereas its layout replaces the one
  // there.
  setup.triggers.insert(setup.triggers.end(), level.triggers.begin(), level.triggers.end());
  StoredResources loot;
  loot.Add(level.loot);
  for (const config::ResourceTemplate& resource : setup.Data().resourceTemplates) {
    Logger::InfoCh(LogChannels::TileWorld, "Loot (", Name(resource.type),
                   ") in village: ", loot.Get(resource.type));
  }
  setup.raidable = CreateDistributedRaidable(setup.Data(), setup.layout, loot, false);
}

}  // namespace

void FillDebugBattleSetup(BattleWorldSetup& setup, PlayerProfile& defender,
                          std::string_view levelId) {
  UserProfile& user = *setup.User();
  SeatDebugPlayers(setup, defender);
  PopulateToBattleSetup(user.Squads(), setup);
  PopulateToBattleSetup(user.Combiners(), setup);

  if (const auto* level = setup.Data().GetCampaignLevelById(levelId))
    return TakeLevel(setup, *level);
  // Without a home world the setup keeps its layout, and the stock is distributed over that.
  if (user.World()) setup.layout = user.World()->WriteLayout();
  setup.raidable = CreateDistributedRaidable(setup.Data(), setup.layout, defender.resources, false);
}

}  // namespace vorn
