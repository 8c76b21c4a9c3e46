/*
 * Keeps on the user's profile one attack that was begun and not yet saved, and builds its world
 * again from it. A search or a campaign start replaces the kept attack, payment and recordings add
 * to it, and a save clears it. Restoring reads the same record: a campaign battle goes straight to
 * RestoreBattle, while a player battle is rebuilt on a newly made setup.
 */
#include "net/commands/battle/offline_attack.h"

#include "config/game_data.h"
#include "config/operations/battle_results.h"
#include "config/settings/device_settings.h"
#include "model/battle/ongoing_attack.h"
#include "net/online_state.h"
#include "sim/battle/restored_battle.h"
#include "sim/battle/setups/attacks/debug_battle_setup.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/world/tile_world.h"

namespace vorn {

std::unique_ptr<PVPWorldSetup> MakeOfflineBattle(OnlineState& online) {
  auto setup = CreateDebugBattleSetup<PVPWorldSetup>(online.Host(), online.User(),
                                                     online.Settings().savedVillageName.Get());
  setup->battleId = "offline-" + std::to_string(online.NowMs());  // in the log each has its own
  return setup;
}

void FollowOfflineAttack(UserProfile& user, const VornServiceReq& request) {
  veskel::Box<commands::PlayerToAttackTO>& attack = user.offlineAttack;
  switch (request.type) {
    case ReqRepType::FindPlayerToAttack: {
      const commands::ReqFindPlayerToAttack& search = *request.findPlayerToAttack;
      attack = commands::PlayerToAttackTO{.battleType = search.battleType,
                                          .battleZoneId = search.battleZoneId,
                                          .initialBattleSetup = search.battleSetup};
      break;
    }
    case ReqRepType::StartCampaignBattle:
      attack = BeginCampaignAttack(*request.startCampaignBattle);
      break;
    case ReqRepType::PayForBattle:
      // Payment and recordings count only for an attack already kept; without one they are
      // dropped.
      if (attack) attack->paid = true;
      break;
    case ReqRepType::RecordOngoingBattleStart:
      if (attack) KeepBattleStart(*attack, *request.recordOngoingBattleStart);
      break;
    case ReqRepType::RecordOngoingBattleInput:
      if (attack) KeepBattleInputs(*attack, *request.recordOngoingBattleInput);
      break;
    case ReqRepType::SaveBattle:
    case ReqRepType::SaveCampaignBattle:
      attack = nullptr;
      break;
    default:
      break;
  }
}

std::unique_ptr<TileWorld> RestoreOfflineAttack(OnlineState& online) {
  const commands::PlayerToAttackTO* attack = online.User().offlineAttack.get();
  const auto& mayRestore = online.Data().Features().restoreOngoingBattle;
  if (!attack || !online.Context().device.resolve(mayRestore)) return nullptr;
  // Answered before the test of `paid`: EnqueueForCampaign sends no payment for a free battle, so
  // the mark could be missing there.
  if (attack->battleType == config::BattleType::BTCampaign) {
    return RestoreBattle(online.Host(), *attack);
  }
  if (!attack->paid) return nullptr;  // he only looked for an opponent
  auto setup = MakeOfflineBattle(online);
  setup->PrepRewards(FindBattleZone(setup->Data(), attack->battleZoneId, attack->battleType));
  // The new setup's own shuttle and combiner are cleared first, so that nothing of them is left
  // when SetUpTroops takes the stored attack.
  setup->shuttle.reset();
  setup->combiner = nullptr;
  setup->SetUpTroops(*attack);
  setup->previousProgress = attack->progress;
  return CreateRestoredWorld(std::move(setup));
}

}  // namespace vorn
