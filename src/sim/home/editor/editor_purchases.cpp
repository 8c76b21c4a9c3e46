// The part of the WorldEditor that places, buys and upgrades.
#include <fmt/core.h>

#include <optional>
#include <utility>
#include <vector>

#include "config/operations/entity_levels.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "model/requirements/insufficient_event.h"
#include "model/requirements/requirements.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/home/home_base.h"
#include "sim/host/home_actions.h"
#include "sim/host/world_host.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/space/placement.h"
#include "sim/world/world_player_info.h"

namespace vorn {
namespace {

using config::BuildingTemplate;

// Follows three pointers without a test: the world needs a defensive owner whose player has a
// profile with a user.
UserProfile& Buyer(const TileWorld& world) {
  return *world.DefensiveOwner()->PlayerInfo().profile->User();
}

// The answer may come after dialogs, when the player has another base and with it another editor.
template <class Proceed>
void WhenAffordable(UserProfile& buyer, const BuildingTemplate& building, int32_t count,
                    Proceed proceed) {
  // The buyer is held by reference and has to outlive the dialogs, while `proceed` is copied. The
  // editor is looked up only when the answer comes; without one, or without success, nothing
  // happens.
  const auto done = [&buyer, proceed](RequirementActionResult result) {
    WorldEditor* editor = FindWorldEditor(buyer);
    if (result.success && editor) proceed(*editor);
  };
  Requirements::Act(building, buyer, done, count);
}

void LogNoSpaceFor(const BuildingTemplate& building) {
  Logger::ErrorCh(LogChannels::TileWorld, 20, "Unable to find space for", building.id,
                  fmt::format("{}x{}", building.width, building.height));
}

}  // namespace

// ---- Placing ----

void WorldEditor::StartPlacement(const BuildingTemplate& building, TilePosition place) {
  // Keeps it to one placeholder at a time, since only `placingEntity_` leads to it.
  CancelPlacement();
  TileEntity& entity =
      World().Factory().Add(building, *World().DefensiveOwner(), 0, place.ToVector3());
  // Set before the edit begins and the selection changes, so that handlers of those events find it
  // through PlacingEntity.
  placingEntity_ = &entity;
  entity.Status().ReleaseTargetable();
  // This flag keeps it out of the journal and the inventory.
  entity.Selectable()->placeholder = true;
  entity.Status().AddBusyLocker(*entity.Selectable());
  // Does nothing during an edit, so the journal of the moves so far is kept.
  StartEditMode(&entity);
  selection_.Select(&entity);
}

void WorldEditor::CancelPlacement() {
  // Cleared first, so handlers called from here on see no placement, and a second call returns at
  // once.
  TileEntity* placeholder = std::exchange(placingEntity_, nullptr);
  if (!placeholder) return;
  mover_.Forget(*placeholder);
  placeholder->Position().GiveUpTiles();  // now, for it leaves the world only at the next tick
  placeholder->Remove();
  // Goes by IsRemoved, so it has to follow Remove.
  selection_.DropRemoved();
}

void WorldEditor::TryCommitPlacement() {
  TileEntity* placeholder = placingEntity_;
  if (!placeholder) return;
  // Otherwise the placeholder would stand in the way of its own search.
  placeholder->Position().GiveUpTiles();
  const bool fits = MoveToNearestFreePlace(*placeholder);
  // Frees the tiles again, for the building that is bought is to stand right there. Without a fit
  // the placement ends here, and nothing is bought. The entity can still be read below, as it
  // leaves the world only at the next tick.
  CancelPlacement();
  if (!fits) return;
  // `beginsEdit` is false because a commit ends the edit right after this, and an answer that
  // comes late must not open another.
  TryBuy(*placeholder->TemplateAsBuilding(), placeholder->Position().Tile(), /*beginsEdit=*/false);
  World().Host().Context().events.sound.Raise("construction_start");
}

// ---- Buying ----

void WorldEditor::TryBuy(const BuildingTemplate& building, TilePosition place, bool beginsEdit) {
  UserProfile& buyer = Buyer(World());
  // A reference, so the id is written into the buyer's context. It stands there only until
  // WhenAffordable returns.
  std::string& transactionId = buyer.Context().transactionId;
  transactionId = NewTransactionId({buyer});
  // `building` is captured by reference and has to last until the answer, which may come long
  // after this call.
  WhenAffordable(buyer, building, 1, [&building, place, beginsEdit](WorldEditor& editor) {
    editor.Buy(building, place, beginsEdit);
  });
  transactionId.clear();
}

// The place may have been taken while the player made up his mind.
void WorldEditor::Buy(const BuildingTemplate& building, TilePosition around, bool beginsEdit) {
  const std::optional<TilePosition> place = FindFreeSpaceToFit(World(), around, GetSize(building));
  if (!place) return LogNoSpaceFor(building);
  TileEntity& bought = World().Host().Home().StartBuilding(Buyer(World()), building, *place);
  // Has to precede Welcome: starting an edit clears the journal, which would lose the newcomer's
  // entry, and Welcome does nothing outside an edit.
  if (beginsEdit) StartEditMode(&bought);
  Welcome(bought);
}

void WorldEditor::Welcome(TileEntity& building) {
  if (!editMode_.Active()) return;
  journal_.NoteNewcomer(building);
  selection_.Select(&building);
}

bool WorldEditor::CanBuildMore() const {
  const TileEntity* wall = selection_.Only();
  if (!wall || !wall->IsWall() || !wall->Selectable()->IsValid()) return false;
  if (placingEntity_ && placingEntity_ != wall) return false;  // for it would be bought, too
  const auto result = Requirements::EvalBuilding({Buyer(World()), &wall->Template()});
  // A lack of means alone doesn't forbid it, for TryBuy leaves that to Requirements::Act, which
  // may settle it with the player.
  return result.passed || result.IsCostRelatedRequirementOnly();
}

const BuildingTemplate* WorldEditor::GetBuildMoreTemplate() const {
  const TileEntity* anchor = selection_.Only();
  const auto* line = anchor ? anchor->Building()->Template().buildingUpgradePath() : nullptr;
  // A new wall begins at the bottom of the same upgrade path: next to a wall of level 5 comes one
  // of level 1.
  return line ? GetBuildingLevel(World().Data(), *line, 1) : nullptr;
}

void WorldEditor::BuildMore() {
  mover_.StopMoving();
  // A wall bought here at once is selected by Welcome, and so becomes the one to continue from.
  TryCommitPlacement();
  selection_.DropRemoved();
  // If the placeholder was all that was selected and its purchase still waits for an answer,
  // nothing is selected now, and it ends here. It also ends, before any move is sent, when
  // something floating finds no room.
  if (!mover_.AutoResolve() || !selection_.Only()) return;
  // The place found below is free only with these moves made, so they are sent before the
  // purchase.
  TryCommitMovements();

  const BuildingTemplate* first = GetBuildMoreTemplate();
  if (!first) return;
  const std::optional<TilePosition> place =
      FindPlacementNearEntity(World(), *first, selection_.Only());
  if (!place) return LogNoSpaceFor(*first);
  TryBuy(*first, *place);
}

// ---- Upgrading ----

const BuildingTemplate* WorldEditor::GetBatchUpgradeTemplate() const {
  const std::vector<TileEntity*>& walls = selection_.Selections();
  if (walls.size() < 2) return nullptr;
  const BuildingTemplate* next = walls.front()->Building()->FindNextLevel();
  for (const TileEntity* wall : walls) {
    const bool exists = wall != placingEntity_;
    // Templates are compared by address. Three walls of level 3 on one path share level 4; with
    // one of level 4 among them the result is null. A placeholder rules it out, since it isn't
    // built yet.
    if (!exists || !wall->IsWall() || wall->Building()->FindNextLevel() != next) return nullptr;
  }
  return next;
}

// The answer may come after dialogs, which clear the selection.
void WorldEditor::PerformBatchUpgrade() {
  selection_.DropRemoved();
  const BuildingTemplate* target = GetBatchUpgradeTemplate();
  if (!target) return;
  std::vector<int32_t> walls;
  // Ids instead of pointers, because entities may be removed or replaced while the dialogs are
  // open.
  for (const TileEntity* wall : selection_.Selections()) walls.push_back(wall->Id());
  // Taken before the list is moved into the callback, which leaves `walls` without its contents.
  const auto count = static_cast<int32_t>(walls.size());
  WhenAffordable(Buyer(World()), *target, count,
                 [target, walls = std::move(walls)](WorldEditor& editor) {
                   editor.UpgradeWalls(walls, *target);
                 });
}

void WorldEditor::UpgradeWalls(const std::vector<int32_t>& ids, const BuildingTemplate& target) {
  UserProfile& buyer = Buyer(World());
  for (const int32_t id : ids) {
    const TileEntity* wall = FindHomeBuilding(buyer, id);
    // Looks at each wall anew: one that is gone, or whose next level is no longer the target, is
    // passed over, and the rest go on.
    if (wall && wall->Building()->FindNextLevel() == &target) {
      World().Host().Home().StartUpgrade(buyer, *wall->Building(), target);
    }
  }
}

}  // namespace vorn
