// His battles.

#include "config/entities/techniques.h"
#include "config/game_data.h"
#include "gateway/game/battles/squad_tactics.h"
#include "gateway/support/random_player.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "model/events/points_event_config.h"
#include "model/progress/user_campaign.h"
#include "model/rewards/user_boosts.h"
#include "net/commands/battle/attack_player_command.h"
#include "net/commands/battle/campaign_commands.h"
#include "net/commands/battle/payment_commands.h"
#include "net/online_state.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/input_provider.h"
#include "sim/battle/restored_battle.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/entity/tile_entity.h"

namespace vorn {

// He needs a squad with troops before anything is paid or searched for. The battle itself is made
// in the handler of the search, and only if he goes through with it and the reply yields a setup.
void RandomPlayer::Attack() {
  const TroopShuttle* squad = user_.Squads().GetActiveShuttle();
  if (!squad || squad->Troops().empty() || !AffordSkipping()) return;
  // Each troop that can't be used yet gets a command of its own at 1 Premium, so a squad with
  // three such troops queues three commands before the search begins.
  for (const config::TroopTemplate* troop : squad->TroopTemplates()) {
    if (CanTroopBeUsed(user_.Troops(), troop->troopUpgradePath())) continue;
    const config::Resource price{config::ResourceType::Premium, 1};
    PayToSkipTroopReturnTimeCommand::CreateAndEnqueue(online_, troop->id, &price, 0);
  }
  const bool forPoints =
      online_.Context().PointsEvents().GetCurrentRunningPointsEvent() && OneIn(3);
  // OneIn(5) serves as an index here: a hit picks zone 1 and a miss zone 0, so the config needs at
  // least two battle zones.
  auto search = forPoints
                    ? FindPlayerToAttackPvPCommand(online_, data_.eventBattleZoneConfig.front())
                    : FindPlayerToAttackPvPCommand(online_, &data_.battleZoneConfig[OneIn(5)]);
  if (!Afford(search.Cost())) return;
  // The handler holds its own copy of the command, since the local one ends with this call.
  Await(search.Execute(), [this, search](const VornServiceResult& result) mutable {
    if (OneIn(8)) return;  // he thinks better of it
    auto setup = search.MakeWorldSetup(result);
    if (setup) battle_ = std::make_unique<TileWorld>(std::move(setup));
  });
}

void RandomPlayer::PlayCampaign() {
  if (!OneIn(3)) return;
  PlayerCampaignNode* node =
      user_.Campaign().FindOrAddGroup(data_.campaignGroups.front()).GetCurrentNode();
  // Without a current node there is nothing to play. Unlike Attack, this waits for no reply: the
  // battle stands as soon as the command has loaded it.
  if (!node || !Afford(node->GetCostToPlay())) return;
  battle_ = std::make_unique<TileWorld>(StartCampaignCommand::LoadCampaign(
      online_, *node, StartCampaignCommand::CreateInitialBattleSetup(*node)));
}

void RandomPlayer::GoOnWith(const commands::PlayerToAttackTO& attack) {
  battle_ = RestoreBattle(online_.Host(), attack);
}

// One call makes one move and then lets the battle run on, so a battle takes several calls. It
// needs battle_ to be set, as nothing here checks it.
void RandomPlayer::Fight() {
  BattleDirector& director = *battle_->BattleDirector();
  const WorldAttackerState& attacker = *battle_->AttackerState();
  const std::span<const OwnedBoost> boosts = attacker.GetAvailableBoosts();
  if (director.Stage() == BattleDirectorStage::NotStarted && attacker.Shuttle() &&
      !attacker.Shuttle()->Troops().empty()) {
    TickBattle(*battle_, Below(100));  // he looks round first, which a replay leaves out
    // The cast keeps this from being an integer division: 37 becomes 0.37, where 37 / 100 would be
    // 0.
    DeploySquad(*battle_, static_cast<float>(Below(101)) / 100);
  } else if (!director.HasDeployedTroops() || OneIn(12)) {
    director.Retreat();
  } else if (attacker.CanSpendBoost() && !boosts.empty() && OneIn(3)) {
    battle_->InputProvider()->AddBoostDeploy(21, 21, *Any(boosts)->boost);
  } else {
    const config::TroopTemplate* troop = Any(attacker.Shuttle()->Troops())->troop;
    const config::TechniqueTemplate* technique = GetTechnique(troop, 0);
    const TileEntity* entity = director.GetDeployedTroop(troop);
    if (entity && technique && attacker.HasEnoughManaForTechnique(entity, technique->id)) {
      battle_->InputProvider()->AddTechnique(troop->id, 21, 21, technique->id);
    }
  }
  if (!TickBattle(*battle_, 200)) return;
  // The director, the attacker and the boosts belong to this battle, so nothing may use them after
  // the reset.
  battle_.reset();
  ledger.Forget();
}

}  // namespace vorn
