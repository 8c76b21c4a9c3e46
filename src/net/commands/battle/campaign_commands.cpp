/*
 * Starts a campaign battle and, when it is over, settles and saves it. For the start, the troops
 * and combiner are gathered into a battle setup that goes into a queued request, while the world
 * setup is built on the device from the node's level. For the end, the world's outcome is settled
 * while the save request is being filled, and the queue is flushed. The node links the two: it
 * gives the ids, the level and the rewards, and is marked as started.
 */
#include "net/commands/battle/campaign_commands.h"

#include <vector>

#include "config/settings/device_settings.h"
#include "foundation/logging/logger.h"
#include "model/army/combiners/player_combiners.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/progress/user_campaign.h"
#include "model/rewards/user_records.h"
#include "net/commands/battle/battle_analytics.h"
#include "net/commands/battle/save_battle_command.h"
#include "net/online_state.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"
#include "sim/battle/setups/results/attack_settlement.h"

namespace vorn {
namespace {

bool ChoosesTroops(const config::CampaignLevel* level) {
  return HasForcedTroops(level) || HasTroopList(level);
}

// The troops come from a local TroopShuttle built on the given template. A level with both a list
// and forced troops goes by the list, since that is tested first; only the list looks at which of
// the user's troops are available for battle.
std::vector<model::BattleTroopTO> TroopsChosenBy(const config::CampaignLevel& level,
                                                 UserProfile& user,
                                                 const config::ShuttleTemplate* shuttle) {
  const config::FactionConfig* faction = user.Faction().Faction();
  TroopShuttle squad(shuttle);
  if (HasTroopList(&level)) {
    for (const config::TroopTemplate* troop : GetAvailableTroopsFromList(
             user.Context().Data(), user.Troops().GetTroopsAvailableForBattle(), level, faction)) {
      squad.AddTroop(*troop, &user);
    }
  } else {
    squad.ForceTroops(GetForcedTroops(level, faction));
  }
  return squad.BattleTroopTOs();
}

}  // namespace

bool StartCampaignCommand::OffersTroopSelection(const PlayerCampaignNode& node) {
  return !node.Group().User().Info().HasSwitch("tutorial-noTroopSelect") &&
         !ChoosesTroops(node.Template().campaignLevel());
}

model::BattleSetupTO StartCampaignCommand::CreateInitialBattleSetup(
    const PlayerCampaignNode& node) {
  UserProfile& user = node.Group().User();
  model::BattleSetupTO setup = user.Squads().CreateBattleSetupTO();
  if (const auto* combiner = user.Combiners().ActiveCombinerLevelTemplate()) {
    setup.selectedCombinerLevelTemplateId = combiner->id;
  }
  const config::CampaignLevel* level = node.Template().campaignLevel();
  const TroopShuttle* active = user.Squads().GetActiveShuttle();
  // Without an active shuttle there is no template to fill, so the level's choice is left out and
  // the troops stay as CreateBattleSetupTO gave them.
  if (active && ChoosesTroops(level)) {
    setup.troops = TroopsChosenBy(*level, user, active->ShuttleTemplate());
  }
  return setup;
}

std::unique_ptr<CampaignWorldSetup> StartCampaignCommand::LoadCampaign(
    OnlineState& online, PlayerCampaignNode& node, const model::BattleSetupTO& initialBattleSetup) {
  constexpr int32_t kMissingConfig = 63;
  const config::CampaignLevel* level = node.Template().campaignLevel();
  // Tested before anything is changed, so a node without a level leaves the settings, the queue
  // and the node's started mark as they were.
  if (!level) {
    Logger::ErrorCh(LogChannels::Config, kMissingConfig, "Campaign node", node.Template().id,
                    "has no level");
    return nullptr;
  }
  online.Settings().unsavableBattle.Set({});  // it may have had the same name
  online.Settings().unseenBattle.Set({});
  online.Settings().Save();
  online.Enqueue(ReqRepType::StartCampaignBattle, [&](VornServiceReq& req) {
    node.started = true;
    req.startCampaignBattle.Ensure() = {.campaignGroupId = node.Group().Template().id,
                                        .campaignNodeId = node.Template().id,
                                        .initialBattleSetup = initialBattleSetup};
  });
  auto setup = std::make_unique<CampaignWorldSetup>(online.Host(), *level, &node);
  TrackCampaignStart(node);
  return setup;
}

void SaveCampaignCommand::CreateAndEnqueue(OnlineState& online, PlayerCampaignNode& node,
                                           TileWorld& world) {
  // BeginSaving is an argument here, so the battle is marked as being saved before Enqueue can run
  // the callback that settles it.
  online.Enqueue(ReqRepType::SaveCampaignBattle,
                 [&](VornServiceReq& req) {
                   auto& log = req.saveCampaignBattle.Ensure().battleLog;
                   // Settled first, since the log's attackerWon decides below whether rewards are
                   // granted.
                   log = SettleCampaignBattle(world, node);
                   TrackCampaignEnd(world, node);
                   // Otherwise the server sends them as notifications.
                   if (online.Mocked() && log->attackerWon) {
                     online.User().Records().Grant(
                         node.Template().winRewards,
                         {config::RewardSourceType::CampaignReward, node.Template().id});
                   }
                 },
                 {.onResponse = BeginSaving(world)});
  online.FlushASAP();
}

}  // namespace vorn
