// All entities of a world in the order in which they came. It ticks them from the last to the
// first, and drops a removed one when that walk reaches it.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/collections/event.h"
#include "records/forward.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class WorldEntities : public TileWorldComponent {
 public:
  WorldEntities();
  ~WorldEntities() override;
  void InitialEntitiesPopulated() override { ValidateBuildingPositions(); }
  void Tick(float deltaTime) override;

  void Add(TileEntity& entity);
  // For one that was removed and has left. All its components must be fit to start anew.
  void AddAgain(TileEntity& entity);
  Event<TileEntity&> added;
  Event<TileEntity&> removed;  // not for one that was removed immediately
  // As soon as a building counts as removed, which may be a tick before it leaves.
  Event<TileEntity&> buildingRemoved;
  // The buildings that were destroyed, the first one first.
  const std::vector<TileEntity*>& Fallen() const { return fallen_; }

  // It grows when something spawns: whoever may cause that walks it by index.
  const std::vector<TileEntity*>& All() const { return entities_; }

  // ---- Looking up: the first that fits, or null ----
  TileEntity* GetEntityById(uint32_t id) const;  // never one with a passing id
  TileEntity* GetBuildingEntityById(uint32_t id) const;
  // Never a removed one: until the next tick an upgraded building is there twice under its id.
  TileEntity* FindStandingBuilding(int32_t id) const;
  TileEntity* FindCastle() const;  // also once it is destroyed; after an upgrade the new one
  TileEntity* FindBuildingOfType(config::BuildingType type) const;
  TileEntity* FindShuttle(const config::ShuttleTemplate* shuttle) const;
  int32_t CountBuildings(const config::BuildingSelector* selector) const;

  // ---- Walks from the last to the first, for as long as `visit` gives true ----
  template <class Visit>
  void ForEachEntity(Visit visit, bool ignoreTargetable) const {
    for (size_t i = entities_.size(); i-- > 0;) {
      if (i >= entities_.size()) continue;  // a visit removed some immediately
      TileEntity& entity = *entities_[i];
      if ((ignoreTargetable || entity.Targetable()) && !visit(entity)) return;
    }
  }
  // These two visit the EntityBuilding.
  template <class Visit>
  void ForEachBuilding(Visit visit) const {
    ForEachEntity(
        [&](TileEntity& entity) {
          return !entity.Building() || entity.IsRemoved() || visit(*entity.Building());
        },
        true);
  }
  template <class Visit>
  void ForEachTargetableBuilding(Visit visit) const {
    ForEachEntity(
        [&](TileEntity& entity) {
          return !entity.Building() || !entity.Targetable() || visit(*entity.Building());
        },
        true);
  }

  // Far off the map, where shuttles come from. Null, with a warning, without a model for it.
  TileEntity* CreateShuttle(const config::ShuttleTemplate* shuttle, EntityOwner& shuttleOwner);

  // ---- Buildings that stand where none may are moved ----
  bool IsValidBuildingPosition(const TileEntity& entity) const;
  void ValidateBuildingPositions();
  void SyncValidatedBuildings();  // and the server is told

 private:
  friend TileEntity;  // leaves at once in RemoveImmediately

  void HandleBuildingRemoved(TileEntity& building);
  void LayToRest();
  void CheckBuildingValidity(TileEntity& entity);
  bool MoveToValidPosition(TileEntity& entity);
  template <class Fits>
  TileEntity* FindFirst(Fits fits) const;

  std::vector<TileEntity*> entities_;
  std::vector<TileEntity*> fallen_;
  std::vector<TileEntity*> invalidBuildings_;
  std::vector<model::MoveBuildingTO> validatedBuildings_;
  mutable TileEntity* castle_ = nullptr;
  bool hasTicked_ = false;
};

}  // namespace vorn
