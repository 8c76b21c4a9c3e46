// What he does with his army.

#include <algorithm>

#include "config/entities/levels.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "gateway/support/random_player.h"
#include "model/army/combiners/player_combiners.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core_changes.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/context/home_world.h"
#include "model/profile/player_faction.h"
#include "net/commands/army/combiner_commands.h"
#include "net/commands/army/power_core_commands.h"
#include "net/commands/army/troop_commands.h"
#include "net/online_state.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/tile_entity.h"

namespace vorn {

// Picks one troop and either raises its xp or takes it to the next level. It relies on there being
// at least one troop and one upgrade slot.
void RandomPlayer::TrainTroop() {
  PlayerTroops& troops = user_.Troops();
  const OwnedTroop troop = *Any(troops.GetTroopLevels());
  const config::TroopTemplate& current = *GetTemplate(data_, troop.get());
  const config::TroopTemplate* next = GetNextLevel(data_, &current);
  const int32_t slot = Below(troops.GetUpgradeSlots().size());
  if (!troops.IsAvailableForBattle(&current)) return;

  // With 80 xp of 100 required, or on the last level, he pays for a technique; with exactly 100 he
  // goes on to the next level. No costs means that there is nothing to apply.
  if (!next || troop->xp < next->xpRequired) {
    const std::vector<config::Resource> costs = troops.GetCostApplyUpgradeTechnique(*troop);
    if (costs.empty() || !Afford(costs)) return;
    UpgradeTechniqueCommand::CreateAndEnqueue(online_, current.id);
  } else if (Afford(next->costs)) {
    // A next level without a stage is reached at once; one with a stage is started in the drawn
    // slot and is left for TendWorkshop.
    if (!next->troopStage) return UpgradeTroopInstantCommand::CreateAndEnqueue(online_, current.id);
    StartUpgradeTroopStageCommand::CreateAndEnqueue(online_, current, slot);
  }
}

void RandomPlayer::TendWorkshop() {
  PlayerTroops& troops = user_.Troops();
  troops.AutoUnlockSlots();
  // If something could be finished, that was the deed. Otherwise the same budget covers both
  // skipping an upgrade and unlocking a slot.
  if (troops.TryFinishUpgrades() || !AffordSkipping()) return;
  const auto& slots = troops.GetUpgradeSlots();
  // An empty entry is a slot still locked, and its position is the index to unlock: the third
  // entry gives 2. A running upgrade goes first.
  const auto locked = std::ranges::find_if(slots, [](const auto& slot) { return !slot; });
  if (!troops.GetUpgradingTroopId().empty()) {
    PayToSkipUpgradeTroopStageCommand::StartSequence(online_,
                                                     std::string(troops.GetUpgradingTroopId()));
  } else if (locked != slots.end()) {
    UnlockWorkshopSlotCommand::CreateAndEnqueue(online_,
                                                static_cast<int32_t>(locked - slots.begin()));
  }
}

// Takes one combiner a single step further. The checks go from unlocking through running upgrades
// to new ones, so a later branch can rely on the earlier states being ruled out.
void RandomPlayer::TendCombiner() {
  using Unlock = Combiner::UnlockState;
  using LevelUp = Combiner::LevelUpState;
  using RankUp = Combiner::RankUpState;
  Combiner& combiner = **Any(user_.Combiners().Combiners());
  // The statuses below are read from the combiner, so it is brought up to date first.
  combiner.UpdateState();
  if (combiner.UnlockStatus() == Unlock::Locked || !AffordSkipping()) return;
  // Kept in a local because lab points into this list.
  const std::vector<HomeBuilding> buildings = user_.World()->Buildings();
  const auto* lab =
      Find(buildings, [](auto& each) { return each.building->combinerActivation.get(); });
  const auto* activation = lab ? lab->building->combinerActivation.get() : nullptr;

  if (combiner.UnlockStatus() == Unlock::CanBeUnlocked) {
    if (!Afford(combiner.IdentityTemplate().unlockCosts)) return;
    StartUnlockCombinerCommand::CreateAndEnqueue(online_, combiner);
  } else if (!combiner.Unlocked()) {
    PayToSkipUnlockCombinerCommand::CreateAndEnqueue(online_, combiner);
  } else if (combiner.LevelUpStatus() == LevelUp::LevelingUp ||
             combiner.LevelUpStatus() == LevelUp::ReadyToComplete) {
    FinishLevelUpCombinerCommand::CreateAndEnqueue(online_, combiner);
  } else if (!combiner.ReadyToUse()) {
    FinishRankUpCombinerCommand::CreateAndEnqueue(online_, combiner);
  } else if (activation && user_.Combiners().CanBeActivated() && OneIn(2)) {
    // A missing cost counts as free. When activating, ranking up and levelling up are all
    // possible, their chances are 1/2, 1/4 and 1/4, as each lost toss falls through to the next
    // branch.
    if (!Afford(activation->costDuringReactivationCooldown.get())) return;
    ActivateCombinerLabCommand::CreateAndEnqueue(online_, *activation, &combiner);
  } else if (combiner.RankUpStatus() != RankUp::MaxRank && OneIn(2)) {
    if (!Afford(combiner.GetNextStarLevelTemplate()->costs)) return;
    RankUpCombinerCommand::CreateAndEnqueue(online_, combiner);
  } else if (combiner.GetNextLevelTemplate() && Afford(combiner.GetNextLevelTemplate()->costs)) {
    LevelUpCombinerCommand::CreateAndEnqueue(online_, combiner);
  }
}

void RandomPlayer::TendCore() {
  PlayerPowerCores& cores = user_.PowerCores();
  // Comes before the list is read, because the check for emptiness and both draws depend on what
  // it holds.
  cores.RefreshPowerCoresTimeLimited();
  if (cores.Cores().empty()) return;
  // The pointers are copied, so both cores outlive any change to the list. The two draws may hit
  // the same core, and with a single one they must, which leaves only equipping.
  const std::shared_ptr<PowerCore> core = *Any(cores.Cores());
  const std::shared_ptr<PowerCore> other = *Any(cores.Cores());

  // The other core is given up for its xp, so it mustn't be in use, and the target must still have
  // levels to gain.
  if (other != core && !other->IsEquipped() && !core->IsMaxed() && OneIn(2)) {
    const int32_t xp = other->CurrentLevel()->xpReleasedForFusion;
    const PowerCore::XPGain gain = core->GetCostsToAddXP(xp);
    if (!Afford(gain.costs)) return;
    return FusePowerCoresCommand::Enqueue(online_, *core,
                                          {{other->Id()}, gain.costs, xp, gain.newLevel});
  }
  // Equipping toggles: a core in use is taken off, which the commands below express by an empty
  // path or building 0.
  const bool equips = !core->IsEquipped();
  if (!Afford(equips ? core->Template()->equipCosts : core->Template()->unequipCosts)) return;
  if (core->IsTroopRequirement()) {
    const auto* troop = GetTemplate(data_, Any(user_.Troops().GetTroopLevels())->get());
    AssignPowerCoreToTroopCommand::Enqueue(online_, *core,
                                           equips ? troop->troopUpgradePath_id : "");
  } else {
    // Prefers a building with combat abilities, but gets any other if there is none.
    const auto& tower = AnyBuilding([](auto& each) { return each.Template().combatAbilities(); });
    AssignPowerCoreToBuildingCommand::Enqueue(online_, *core, equips ? tower.Entity().Id() : 0);
  }
}

void RandomPlayer::ChooseSquad() {
  PlayerSquads& squads = user_.Squads();
  squads.UpdateSquadCount();
  // Drawn after the count is updated, so that the index fits the squads he has now.
  const int32_t index = Below(squads.GetSquadCount());
  squads.GetSquadForIndex(index);
  TroopList troops = user_.Troops().GetStrongestSquad(user_.Faction().Faction()->id).troops;
  // The members stay the strongest of his faction; only their order in the saved squad varies.
  std::ranges::shuffle(troops, random_);
  squads.SaveSquadToIndex(index, troops);
  squads.UpdateBattleSetups();
}

}  // namespace vorn
