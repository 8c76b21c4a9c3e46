// What he does at home.

#include <fmt/format.h>

#include "config/entities/buildings.h"
#include "config/game_data.h"
#include "config/operations/flags.h"
#include "gateway/support/random_player.h"
#include "model/army/troops/player_troops.h"
#include "model/context/player_actions.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/profile/user_rooster_data.h"
#include "model/progress/user_quests.h"
#include "model/rewards/user_records.h"
#include "net/commands/home/building_setting_commands.h"
#include "net/commands/home/building_work_commands.h"
#include "net/commands/home/resource_commands.h"
#include "net/commands/profile/faction_commands.h"
#include "net/commands/profile/flag_command.h"
#include "net/commands/profile/player_commands.h"
#include "net/commands/rewards/reward_commands.h"
#include "net/commands/session/sync_commands.h"
#include "net/online_state.h"
#include "sim/home/editor/world_editor.h"
#include "sim/home/home_base.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_building_charges.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"
#include "sim/world/buildings/troop_assignable_building.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/space/placement.h"

namespace vorn {

// Afford comes last in the check, so it is asked only about a building that he may place.
void RandomPlayer::Build() {
  const config::ShopCategory& category = *Any(data_.shopCategories);
  const config::BuildingTemplate* building = Any(category.items)->building();
  // The one hangar has its fixed place.
  if (!building || ProvidesShuttles(building) || !Afford(building->costs)) return;
  // Each coordinate is from 0 to 39 and is only a wish: the search for free space may find none,
  // and then he builds nothing.
  const TilePosition wanted{Below(40), Below(40)};
  const auto place = FindFreeSpaceToFit(*FindHomeTileWorld(user_), wanted, GetSize(*building));
  // There are two ways to the same end: a restless player sometimes goes through the editor, which
  // has to commit the placement, while otherwise the command is sent directly.
  if (place && isRestless && OneIn(3)) {
    FindWorldEditor(user_)->StartPlacement(*building, *place);
    FindWorldEditor(user_)->AutoResolveAndCommit();
  } else if (place) {
    StartBuildingCommand::CreateAndEnqueue(online_, *building, *place);
  }
}

void RandomPlayer::WorkOnBuilding() {
  // The castle and the stores open up the rest of the game.
  const bool wantsRoom = OneIn(2);
  // The chance for wantsRoom is drawn once, before the search, so that all buildings are judged by
  // the same rule. Drawn in the predicate, it would change from one building to the next.
  EntityBuilding& building = AnyBuilding([&](const EntityBuilding& each) {
    return each.WorkInProgress() || (wantsRoom && each.Template().resourceStorageAmount > 0);
  });
  const config::BuildingTemplate* next = building.FindNextLevel();
  // This is asked before WorkInProgress so that finished work is collected and not paid for.
  if (building.CanFinishWork()) {
    FinishBuildingWorkCommand::Enqueue(online_, building);
  } else if (building.WorkInProgress()) {
    if (AffordSkipping()) PayToSkipBuildingWorkCommand::Enqueue(online_, building, "");
  } else if (next || building.IsRemovableObstacle()) {
    // An obstacle may have no next level. Its removal is then priced by its own template, and the
    // command below gets a null level.
    if (!Afford((next ? *next : building.Template()).costs)) return;
    StartUpgradeBuildingCommand::CreateAndEnqueue(online_, building, next);
  }
}

// The search and the branches below go by the same four features, so a new kind of use has to be
// added to both. A building with several of them is used by the first that matches: harvest,
// guards, charges, then variants.
void RandomPlayer::UseBuilding() {
  const EntityBuilding& building = AnyBuilding([](const EntityBuilding& each) {
    return !each.Template().variants.empty() || !each.Template().charges.empty() ||
           each.Entity().FindComponent<ResourceHarvestEntity>() ||
           each.Entity().FindComponent<TroopAssignableBuilding>();
  });
  const TileEntity& entity = building.Entity();
  if (building.WorkInProgress()) return;
  if (auto* producer = entity.FindComponent<ResourceHarvestEntity>()) {
    // The listener has to be there before the command goes out, or the ledger would miss the
    // amount harvested. It is held in a local, so it lasts for this harvest only.
    const Subscription floatsUp = producer->onHarvest.Subscribe([this](auto& each, int32_t amount) {
      ledger.TellGain({each.ResourceType(), amount});
    });
    if (producer->CanHarvest()) HarvestResourceCommand::CreateAndEnqueue(online_, *producer);
  } else if (const auto* outpost = entity.FindComponent<TroopAssignableBuilding>()) {
    const TroopList guards = user_.Troops().GetTroopsAvailableForOutpost(entity.Id());
    // A restless player sends a null troop when no guard is available, and one time in four even
    // when there are some. Any other player without guards does nothing.
    if (isRestless && (guards.empty() || OneIn(4))) {
      AssignTroopToBuildingCommand::Enqueue(online_, *outpost, nullptr);
    } else if (!guards.empty()) {
      AssignTroopToBuildingCommand::Enqueue(online_, *outpost, *Any(guards));
    }
  } else if (const auto* charges = entity.FindComponent<EntityBuildingCharges>()) {
    const config::BuildingCharge* next = charges->GetNextChargable();
    if (next && Afford(next->costs)) ChargeBuildingCommand::TryAndEnqueue(online_, *charges);
  } else if (const auto* variant = Any(building.Template().variants)) {
    SwitchBuildingVariantCommand::Enqueue(online_, building, variant->name);
  }
}

// The editor is taken through a whole session: edit mode, selection, perhaps a restless extra, a
// move and the commit. The move is made after each of the extras too, even when the selection has
// just gone to the inventory.
void RandomPlayer::MoveBuilding() {
  WorldEditor& editor = *FindWorldEditor(user_);
  editor.StartEditMode();
  editor.Selection().Select(&AnyBuilding(&EntityBuilding::IsMoveable).Entity());
  if (!isRestless) {
    // He only moves it.
  } else if (OneIn(4)) {
    // For a restless player the chances are 1/4 to store everything, 3/16 to store the selection,
    // and 9/16 to try to build more.
    editor.Inventory().MoveAllToInventory();
  } else if (OneIn(4)) {
    editor.Inventory().MoveSelectionToInventory();
  } else if (editor.CanBuildMore() && Afford(editor.GetBuildMoreTemplate()->costs)) {
    editor.BuildMore();
  }
  editor.Mover().StartMoving({0, 0, 0});
  // Each offset is a whole number from -8 to 8, as Below(17) gives 0 to 16. A draw of 3 moves it
  // by -5, and two draws of 8 leave it where it was.
  editor.Mover().UpdateMoving(
      {static_cast<float>(Below(17) - 8), static_cast<float>(Below(17) - 8), 0});
  editor.Mover().StopMoving();
  editor.AutoResolveAndCommit();
}

// At most one branch for faction, name or flag is taken. The quest and the gift below are tried in
// any case.
void RandomPlayer::ChangeProfile() {
  const config::FactionConfig& faction = *user_.Faction().Faction();
  // There are just three names, so he often asks for one that was used before.
  const std::string name = fmt::format("Ada{}", Below(3));
  if (!user_.Info().HasSwitch("faction-confirmed") && user_.Records().recentAttacks.empty()) {
    // He first selects the rival and then confirms either side. The reference was taken before the
    // selection, so confirming faction means going back to the one he started with.
    SelectFactionCommand::CreateAndEnqueue(online_, *faction.rivalFaction());
    ConfirmFactionCommand::CreateAndEnqueue(online_, OneIn(2) ? faction : *faction.rivalFaction());
  } else if (user_.Name().empty() || user_.profileExtra.nameChangesAvailable > 0) {
    NamePlayerCommand::CreateAndEnqueue(online_, name, /*autoGenerated=*/user_.Name().empty());
  } else if (OneIn(2)) {
    SetPersonalFlagCommand::CreateAndEnqueue(online_, RandomPersonalFlag(data_, Below(100)));
  }
  const auto quest = user_.Quests().GetQuestStatus(Any(data_.quests)->get());
  // The status may be missing for a quest that he doesn't have, hence the check before completing
  // it.
  if (quest && quest->CanComplete()) quest->Complete();
  if (const auto* gift = Any(data_.tutorialGifts)) {
    ClaimTutorialGiftCommand::CreateAndEnqueue(online_, *gift);
  }
}

void RandomPlayer::ChangeSettings() {
  switch (Below(6)) {
    case 0:
      user_.Info().SetSwitch("tutorialfinished", !OneIn(4), /*sendToServer=*/true);
      return;
    case 1:
      return user_.RoosterData().SetRoosterToCurrentTime(RoosterType::LogViewTime);
    case 2:
      return OneIn(2) ? user_.ConfirmRateGame() : user_.DismissRateGame();
    case 3:
      return OneIn(2) ? user_.ConfirmPushNotification() : user_.DismissPushNotification();
    case 4:
      // The list is replaced by none or one entry, so a later call can switch the notification on
      // again. It has to be changed before the update, which is handed the whole user.
      user_.snsPreference.disabledNotifications.assign(
          Below(2), config::NotificationPref::StonesNotification);
      return online_.Context().Actions().UpdateDisabledNotifications(user_);
    default:
      // Below(6) gives 0 to 5, so the poll comes up as often as each of the numbered cases.
      PollCommand::Request(online_);
  }
}

}  // namespace vorn
