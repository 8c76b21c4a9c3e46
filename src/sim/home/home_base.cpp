/*
 * Ties the profile of a player to the tile world built from his layout. InstallHomeBases hands the
 * context a maker of such worlds, and the Find functions lead from a profile back to the world,
 * its editor or a building. HomeBase answers the rules of the player from standing entities, their
 * owner and the counts, and passes rewards, troops and power cores on to the entities. Buildings
 * in the editor's inventory don't stand in the world, so the layout and the resource cap add them
 * separately. What the config doesn't know is held in kept_ from reading to writing.
 */
#include "sim/home/home_base.h"

#include <algorithm>
#include <memory>
#include <span>
#include <utility>

#include "config/game_data.h"
#include "foundation/math/rounding.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_profile.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/home/canvas_world_setup.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/host/world_host.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_power_core.h"
#include "sim/world/buildings/troop_assignable_building.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/space/placement.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

// Where a building waits that has no place, until a world of this layout finds room for it.
TilePosition OffTheBase(TileSize size) {
  // A building of 3 by 2 gets the corner (-3, -2) and so ends just before tile 0 both ways. A size
  // of 0 still gives -1, which keeps the corner off the base.
  return {-std::max(size.width, 1), -std::max(size.height, 1)};
}

// The tiles that an entry of a layout covers, from its corner cut to whole tiles. An entry that is
// no known building keeps the default size.
struct Footprint {
  Footprint(const GameData& data, const config::LayoutEntity& entity)
      : corner(TilePosition::Truncated({entity.x, entity.y, 0})) {
    if (const auto* building = data.GetBuildingById(entity.entityId)) size = GetSize(*building);
  }

  // Far edges are exclusive, so neighbours don't overlap. With widths of 2 at x = 0 and x = 2, 0 <
  // 4 holds but 2 < 2 doesn't.
  bool Overlaps(const Footprint& other) const {
    return corner.x < other.corner.x + other.size.width && other.corner.x < corner.x + size.width &&
           corner.y < other.corner.y + other.size.height && other.corner.y < corner.y + size.height;
  }

  TilePosition corner;
  TileSize size;
};

constexpr const config::BuildingSelector* kAnyBuilding = nullptr;

// The player is the defender of his own base. That is why DefensiveOwner leads to him here, in
// HomeEffects and in CanvasDirector, which reads the profile back from it.
std::unique_ptr<WorldSetup> MakeSetup(WorldHost& host, const config::VillageLayout& layout,
                                      PlayerProfile& profile) {
  WorldPlayerInfo player{.index = WorldSetup::DEFENDER_IDX};
  player.SetProfile(profile);
  return std::make_unique<CanvasWorldSetup>(host, layout, std::vector{player});
}

// The template is pointed to, not copied. The price of a skip is asked for only while work is
// running.
HomeBuilding Describe(const EntityBuilding& building) {
  return {.id = building.Entity().Id(),
          .building = &building.Template(),
          .workInProgress = building.WorkInProgress(),
          .beingUpgraded = building.BeingUpgraded(),
          .beingRemoved = building.BeingRemoved(),
          .workStartTime = building.WorkStartTime(),
          .workFinishTime = building.WorkFinishTime(),
          .skipWorkCost = building.WorkInProgress() ? building.GetSkipWorkCost() : 0};
}

}  // namespace

void InstallHomeBases(WorldHost& host) {
  host.Context().ports.makeHomeWorld = [&host](const config::VillageLayout& layout,
                                               PlayerProfile& profile) {
    return std::make_unique<HomeBase>(host, layout, profile);
  };
}

TileWorld* FindHomeTileWorld(const PlayerProfile& profile) {
  // Gives null both for a profile without a world and for a world that is no HomeBase.
  auto* base = dynamic_cast<HomeBase*>(profile.World());
  return base ? &base->World() : nullptr;
}

WorldEditor* FindWorldEditor(const PlayerProfile& profile) {
  const TileWorld* world = FindHomeTileWorld(profile);
  return world ? world->FindComponent<WorldEditor>() : nullptr;
}

TileEntity* FindHomeBuilding(const PlayerProfile& profile, int32_t id) {
  const TileWorld* world = FindHomeTileWorld(profile);
  return world ? world->Entities().FindStandingBuilding(id) : nullptr;
}

bool StandsInHomeBase(const PlayerProfile& profile, const TileEntity& building) {
  return FindHomeBuilding(profile, building.Id()) == &building;
}

// Members are set up in the order of the class, not of this list. The owner and the editor are
// references into world_, so it must stay declared first. The subscriptions are declared last and
// therefore go first, while the owner that they listen to still exists.
HomeBase::HomeBase(WorldHost& host, const config::VillageLayout& layout, PlayerProfile& profile)
    : world_(MakeSetup(host, layout, profile)),
      owner_(*world_.DefensiveOwner()),
      editor_(*world_.FindComponent<WorldEditor>()),
      counts_(world_, editor_.Mode()),
      onBuildingFinished_(owner_.ownedBuildingFinished.Subscribe(
          [this](const EntityBuilding& building) { buildingFinished.Raise(Describe(building)); })),
      onFactionChosen_(profile.Faction().chosen.Subscribe(
          [this, &profile] { owner_.PlayerInfo().faction = profile.Faction().Faction(); })) {
  // The test holds for entries that this world can build. A building with an unknown id fails it
  // and is kept aside, so that WriteLayout can put it back instead of losing it.
  kept_.Read(world_.Setup().layout.entities, [this](const config::LayoutEntity& stored) {
    return stored.type != config::LayoutEntityType::Building ||
           world_.Data().GetBuildingById(stored.entityId);
  });
}

// ---- What stands there ----

std::vector<HomeBuilding> HomeBase::Buildings() const {
  std::vector<HomeBuilding> buildings;
  for (const TileEntity* entity : world_.Entities().All()) {
    if (entity->Matches(kAnyBuilding) && !entity->IsWallSlave()) {
      buildings.push_back(Describe(*entity->Building()));
    }
  }
  return buildings;
}

int32_t HomeBase::CountMatching(const config::BuildingSelector& selector) const {
  return counts_.Matching(selector);
}

int32_t HomeBase::CountByUpgradePath(const config::BuildingUpgradePath& upgradePath) const {
  return counts_.ByUpgradePath(upgradePath.id);
}

bool HomeBase::HasBuildingOfType(config::BuildingType type) const {
  return std::ranges::any_of(world_.Entities().All(), [type](const TileEntity* entity) {
    const config::BuildingTemplate* building = entity->TemplateAsBuilding();
    // A building that is still being built doesn't count. BeingBuilt is the sole state asked
    // about, so one that is being upgraded isn't ruled out by that.
    return building && building->type == type && !entity->Building()->BeingBuilt();
  });
}

config::VillageLayout HomeBase::WriteLayout() const {
  // A building that the player is still placing isn't his yet, so it stays out of the layout.
  config::VillageLayout layout = world_.Factory().PopulateLayoutTO(
      [this](const TileEntity& entity) { return &entity != editor_.PlacingEntity(); });
  std::vector<config::LayoutEntity>& entities = layout.entities;
  const std::vector<config::LayoutEntity>& putAside = editor_.Mode().InventoryItems();
  // Added before the journal is reverted, so that RevertIn sees the inventory along with the
  // standing buildings.
  entities.insert(entities.end(), putAside.begin(), putAside.end());
  // What has come since makes way for what stood there before.
  for (size_t i = editor_.Journal().RevertIn(entities); i < entities.size(); ++i) {
    const Footprint newcomer(world_.Data(), entities[i]);
    // Compared with all entries before it, earlier newcomers included. If RevertIn returns 8 for
    // 10 entries, entry 8 is tested against 0 to 7, and entry 9 against 0 to 8, with 8 already
    // where it will stay.
    const bool hasItsPlace =
        std::ranges::none_of(std::span(entities).first(i), [&](const config::LayoutEntity& other) {
          return newcomer.Overlaps(Footprint(world_.Data(), other));
        });
    if (hasItsPlace) continue;
    const Vector2 place = OffTheBase(newcomer.size).ToVector2();
    entities[i].x = place.x;
    entities[i].y = place.y;
  }
  // Comes after the overlap test, so entries that the config doesn't know can't push a newcomer
  // off the base.
  kept_.AddTo(layout.entities);
  // The profile says where his cores are. One in a layout would go to all buildings of that kind.
  for (config::LayoutEntity& entity : layout.entities) {
    if (!entity.building) continue;
    entity.building->powerCore.clear();
    // Takes the default from a fresh BuildingState, so the entry looks as if it had never held a
    // core.
    entity.building->powerCoreLevel = config::BuildingState().powerCoreLevel;
  }
  return layout;
}

// ---- Its owner ----

const config::FactionConfig* HomeBase::Faction() const {
  return owner_.Faction();
}

int32_t HomeBase::CastleLevel() const {
  return owner_.CastleLevel();
}

int32_t HomeBase::NumBuilders() const {
  return owner_.NumBuilders();
}

int32_t HomeBase::NumBuildersInUse() const {
  return owner_.NumBuildersInUse();
}

// A store that the editor has put aside keeps its contents, which the next purchase would cut off.
int32_t HomeBase::GetResourceCap(config::ResourceType type) const {
  int64_t cap = owner_.GetResourceCap(type);
  // A negative cap is no amount to add to, so it is passed on as -1 whatever is in the inventory.
  if (cap < 0) return -1;
  for (const config::LayoutEntity& item : editor_.Mode().InventoryItems()) {
    const config::BuildingTemplate* building = world_.Data().GetBuildingById(item.entityId);
    // A building whose upgrade target is its own template is still in its first construction and
    // stores nothing yet. With a cap of 5000, a finished store of 2000 in the inventory makes
    // 7000, and an unfinished one leaves 5000.
    const bool isBuilt = item.building && item.building->upgradeTargetId != item.entityId;
    if (isBuilt && building->resourceStorageType == type) cap += building->resourceStorageAmount;
  }
  return Saturate(cap);
}

void HomeBase::OnResourceGained(config::ResourceType type, int32_t change) {
  // CanvasDirector listens to this event and refills the stores on its next tick.
  owner_.resourceGained.Raise(type, change);
}

// ---- Changes ----

PlacedBuilding HomeBase::PlaceReward(const config::BuildingTemplate& building) {
  const TilePosition middle{world_.Setup().width / 2, world_.Setup().height / 2};
  // Searches from the middle of the base. A reward can't be refused for lack of room, so without
  // any it waits off the base.
  const TilePosition place =
      FindFreeSpaceToFit(world_, middle, GetSize(building)).value_or(OffTheBase(GetSize(building)));
  const int32_t id = world_.Factory().GenerateId();
  TileEntity& entity = world_.Factory().Add(building, owner_, id, place.ToVector3());
  world_.Entities().ValidateBuildingPositions();  // some belong in one place only
  // A reward skips the timed job that a purchase goes through, and no costs are taken here.
  entity.Building()->SetBuildingReadyForCompletion(building);
  editor_.Welcome(entity);
  // Read back from the entity, since the validation above may have moved it away from the place
  // that was found.
  const TilePosition corner = entity.Position().Tile();
  return {.id = id,
          .position = {.x = corner.x, .y = corner.y},
          .workStartTime = entity.Building()->WorkStartTime()};
}

void HomeBase::SetAssignedTroop(int32_t building, const config::TroopTemplate* troop) {
  const TileEntity* entity = world_.Entities().FindStandingBuilding(building);
  auto* outpost = entity ? entity->FindComponent<TroopAssignableBuilding>() : nullptr;
  // An unknown building, or one that can't hold a troop, is passed over without an error, while
  // the request in HomeEffects throws.
  if (outpost) outpost->SetAssignedTroop(troop);
}

void HomeBase::SetPowerCore(int32_t building, std::shared_ptr<PowerCore> core) {
  TileEntity* entity = world_.Entities().FindStandingBuilding(building);
  if (!entity) return;
  // If no component comes of the core, the one that is fitted is taken off. With neither, nothing
  // happens.
  if (auto* fitted = EntityPowerCore::CreateComponentFromPowerCore(*entity, std::move(core))) {
    entity->AddComponent(*fitted, &entity->Effects());
  } else if (entity->PowerCore()) {
    entity->RemoveComponent(*entity->PowerCore());
  }
}

void HomeBase::CancelEditMode() {
  editor_.CancelEditMode();
}

}  // namespace vorn
