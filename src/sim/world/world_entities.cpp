/*
 * Keeps the world's entities in one list, ticks it from the back and answers searches by walking
 * it from the front. An entity enters through Add, which also notes buildings that stand on bad
 * ground. Those are moved once the layout is complete, and the moves are kept until
 * SyncValidatedBuildings hands them to the host. An entity that counts as removed can stay listed
 * until Tick reaches it, so a search may still return it unless it tests for that.
 */
#include "sim/world/world_entities.h"

#include <algorithm>

#include "config/entities/building_tags.h"
#include "records/config/entity.h"
#include "records/net/model.h"
#include "sim/battle/setups/world_session.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/host/home_actions.h"
#include "sim/host/world_host.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/space/placement.h"
#include "sim/world/space/tile_map.h"

namespace vorn {

WorldEntities::WorldEntities() = default;
WorldEntities::~WorldEntities() = default;

void WorldEntities::Add(TileEntity& entity) {
  entities_.push_back(&entity);
  entity.SetParent();
  if (entity.TemplateAsBuilding()) CheckBuildingValidity(entity);
  // Raised last, so that listeners already find the entity in the list, with its parent set.
  added.Raise(entity);
}

void WorldEntities::AddAgain(TileEntity& entity) {
  entity.PrepareReturn();
  Add(entity);
}

void WorldEntities::Tick(float deltaTime) {
  const bool atRest = World().AwaitsAttack();
  // What is added meanwhile comes behind the walk, and first ticks next time.
  for (size_t i = entities_.size(); i-- > 0;) {
    TileEntity& entity = *entities_[i];
    // Removal is tested before rest and idleness, so that an entity which no longer ticks can
    // still leave the list.
    if (!entity.IsRemoved()) {
      if ((atRest && entity.restsUntilAttack) || entity.IsIdle()) continue;
      World().CheckDeadline();
      entity.Tick(deltaTime);
      continue;
    }
    World().CheckDeadline();
    // Erased before the handlers run, so that they no longer find it here. Those behind it move up
    // one place, while the smaller indices still to come stay valid: with five entities and i = 2,
    // the ones at 3 and 4 go to 2 and 3, and the walk continues at 1.
    entities_.erase(entities_.begin() + static_cast<ptrdiff_t>(i));
    entity.OnRemoved();
    removed.Raise(entity);
  }
  // The exchange gives false only the first time, so this happens once, after the first walk.
  if (!std::exchange(hasTicked_, true)) LayToRest();
}

void WorldEntities::HandleBuildingRemoved(TileEntity& building) {
  // A building removed while still alive is no loss and stays out of the list, but listeners hear
  // of both kinds.
  if (!building.Status().Alive()) fallen_.push_back(&building);
  buildingRemoved.Raise(building);
}

// All that the base began with. The owners stay awake, for what a script waits for hangs on them,
// and so does whatever it makes from now on.
void WorldEntities::LayToRest() {
  for (TileEntity* entity : entities_) {
    entity->restsUntilAttack = entity != &entity->Owner().Entity();
  }
}

template <class Fits>
TileEntity* WorldEntities::FindFirst(Fits fits) const {
  for (TileEntity* entity : entities_) {
    if (fits(*entity)) return entity;
  }
  return nullptr;
}

TileEntity* WorldEntities::GetEntityById(uint32_t id) const {
  // Compares values across signedness: with plain ==, a 32-bit id of -1 would turn into 4294967295
  // and could match.
  return FindFirst([&](const TileEntity& entity) { return std::cmp_equal(entity.Id(), id); });
}

TileEntity* WorldEntities::GetBuildingEntityById(uint32_t id) const {
  return FindFirst([&](const TileEntity& entity) {
    return std::cmp_equal(entity.Id(), id) && entity.TemplateAsBuilding();
  });
}

TileEntity* WorldEntities::FindStandingBuilding(int32_t id) const {
  return FindFirst([id](const TileEntity& entity) {
    return entity.Id() == id && entity.Building() && !entity.IsRemoved();
  });
}

TileEntity* WorldEntities::FindCastle() const {
  // Searched once and then remembered; while there is no castle, each call searches again.
  if (!castle_) {
    castle_ = FindFirst(
        [](const TileEntity& entity) { return HasTag(&entity.Template(), BuildingTags::Castle); });
  }
  // Follows the replacements to the newest one: a castle replaced twice since the last call is
  // reached in two steps, and the result is remembered for the next.
  while (castle_ && castle_->Building() && castle_->Building()->ReplacedBy()) {
    castle_ = castle_->Building()->ReplacedBy();
  }
  return castle_;
}

TileEntity* WorldEntities::FindBuildingOfType(config::BuildingType type) const {
  return FindFirst([&](const TileEntity& entity) {
    return entity.TemplateAsBuilding() && entity.TemplateAsBuilding()->type == type;
  });
}

TileEntity* WorldEntities::FindShuttle(const config::ShuttleTemplate* shuttle) const {
  if (!shuttle) return nullptr;
  return FindFirst([&](const TileEntity& entity) {
    return entity.shuttleTemplate && entity.shuttleTemplate->id == shuttle->id;
  });
}

int32_t WorldEntities::CountBuildings(const config::BuildingSelector* selector) const {
  return static_cast<int32_t>(std::ranges::count_if(
      entities_, [&](const TileEntity* entity) { return entity->Matches(selector); }));
}

TileEntity* WorldEntities::CreateShuttle(const config::ShuttleTemplate* shuttle,
                                         EntityOwner& shuttleOwner) {
  if (!shuttle || !shuttle->shuttleTemplate()) {
    Logger::Warn("Shuttle template does not exist");
    return nullptr;
  }
  World().WorldSession().RecordLog("CreateShuttle");
  TileEntity& entity =
      World().Factory().Create(*shuttle->shuttleTemplate(), shuttleOwner, 0, shuttle);
  const GameFeatures& tunables = World().Tunables();
  // Placed before Add, so that listeners of `added` see it at its spawn point.
  entity.Position().SetCenterPosition(
      {tunables.Shuttle_SpawnPointX, tunables.Shuttle_SpawnPointY, tunables.Shuttle_SpawnPointZ});
  Add(entity);
  return &entity;
}

bool WorldEntities::IsValidBuildingPosition(const TileEntity& entity) const {
  const config::BuildingTemplate* building = entity.TemplateAsBuilding();
  // Obstacles pass wherever they stand, even off the grid.
  if (building && building->type == config::BuildingType::Obstacle) return true;
  const Vector2 center = ToVector2(entity.CenterPosition());
  // A place given by the setup is binding: the centre must match it exactly, and standing
  // elsewhere on the grid is not enough. Without one, only the centre is tested, not the whole
  // footprint.
  if (const auto fixed = World().Setup().GetValidPosition(entity)) return center == *fixed;
  return World().Tiles().InRange(center.x, center.y);
}

void WorldEntities::CheckBuildingValidity(TileEntity& entity) {
  // Only noted here; the move waits for ValidateBuildingPositions, which InitialEntitiesPopulated
  // calls once the whole layout is there.
  if (!IsValidBuildingPosition(entity)) invalidBuildings_.push_back(&entity);
  if (World().Setup().GetValidPosition(entity) && entity.Selectable() &&
      entity.Selectable()->HasMovableTag()) {
    Logger::WarnCh(
        LogChannels::TileWorld,
        "Found building in with a set position, but is still set to be movable:", entity);
  }
}

void WorldEntities::ValidateBuildingPositions() {
  // Taking the list out leaves it empty, so each entry is handled once and whatever is noted
  // meanwhile waits for the next call.
  for (TileEntity* entity : std::exchange(invalidBuildings_, {})) {
    // It may have come to a valid place since it was noted.
    if (IsValidBuildingPosition(*entity)) continue;
    const Vector3 before = entity->Position().TopLeft();
    // Without free space the building stays where it is, and no move is recorded.
    if (!MoveToValidPosition(*entity)) continue;
    const Vector3 after = entity->Position().TopLeft();
    validatedBuildings_.push_back({.id = entity->Uid(),
                                   .previousX = before.x,
                                   .previousY = before.y,
                                   .newX = after.x,
                                   .newY = after.y});
  }
}

bool WorldEntities::MoveToValidPosition(TileEntity& entity) {
  const WorldSetup& setup = World().Setup();
  EntityPosition& position = entity.Position();
  if (const auto fixed = setup.GetValidPosition(entity)) {
    Logger::WarnCh(LogChannels::TileWorld, "Found building in incorrect position :", entity,
                   "... Moved to:", fmt::format("[{}, {}]", fixed->x, fixed->y));
    position.SetCenterPosition(ToVector3(*fixed));
    return true;
  }
  // The first pair is a quarter of each side, {10, 10} in a world of 40 by 40; the second is the
  // building's own size in tiles.
  const std::optional<TilePosition> free = FindFreeSpaceToFit(
      World(), {setup.width / 4, setup.height / 4}, {position.TileWidth(), position.TileHeight()});
  Logger::WarnCh(LogChannels::TileWorld, "Found invalid building :", entity, "... Moved to:", free);
  if (!free) return false;
  position.SetTopLeftPosition(free->ToVector3());
  return true;
}

void WorldEntities::SyncValidatedBuildings() {
  // Catches what was added since the last validation; moves recorded earlier are still waiting and
  // go out with it.
  ValidateBuildingPositions();
  if (validatedBuildings_.empty()) return;
  // The exchange empties the list, so that no move is sent twice.
  World().Host().Home().MoveBuildings(std::exchange(validatedBuildings_, {}));
}

}  // namespace vorn
