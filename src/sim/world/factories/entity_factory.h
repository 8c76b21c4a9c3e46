// Makes every entity of a world and hands out their ids; reads and writes the world's layout. Which
// components an entity gets depends on the kind of world, and so on the kind of factory.
#pragma once

#include <cstdint>
#include <functional>

#include "foundation/math/vector3.h"
#include "records/config/entity.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class EntityOwner;
class TileEntity;
struct WorldPlayerInfo;

class EntityFactory : public TileWorldComponent {
 public:
  EntityFactory();

  // ---- Ids: lasting ones count up from those of the layout, weak ones down from -1000 ----
  int32_t GenerateId() { return static_cast<int32_t>(nextUniqueIndex_++); }
  void ReserveId(int32_t id);  // a lasting one that was chosen elsewhere
  int32_t GenerateWeakId() { return nextWeakIndex_--; }
  int32_t GetLastUniqueIndex() const { return static_cast<int32_t>(nextUniqueIndex_ - 1); }
  int32_t GetLastWeakIndex() const { return nextWeakIndex_ + 1; }

  // ---- Entities; the id 0 asks for a weak one ----
  // Not yet in the world: place it, then add it to the world's entities.
  TileEntity& Create(const config::EntityTemplate& entityTemplate, EntityOwner& owner, int32_t id,
                     const config::ShuttleTemplate* shuttle = nullptr);
  // `position` is the top-left corner of a building, the centre of anything else.
  TileEntity& Add(const config::EntityTemplate& entityTemplate, EntityOwner& owner, int32_t id,
                  Vector3 position);
  // The owner is a component of an entity of its own, off the map.
  EntityOwner& CreatePlayerEntity(WorldPlayerInfo& player);

  const config::BuildingTemplate& GetLargeWallSlaveTemplate() const { return slaveTemplate_; }

  // ---- The layout ----
  // An id that comes twice, or leaves none above it, is mended, also in the layout. Unknown
  // templates are passed over.
  void PopulateFromLayoutTO(config::VillageLayout& layout);
  config::VillageLayout PopulateLayoutTO(
      const std::function<bool(const TileEntity&)>& include = {}) const;
  // Puts what an attacker can take into the buildings.
  void ApplyRaidableResources(const model::RaidableTO& raidable);

 protected:
  virtual void SetupEntity(TileEntity& entity, const config::ShuttleTemplate* shuttle) = 0;
  virtual bool ShouldIgnoreBuilding(const config::BuildingTemplate&) const { return false; }
  virtual bool ShouldIgnoreTroops() const { return false; }  // they don't even use up their ids

 private:
  const config::EntityTemplate* TemplateOf(const config::LayoutEntity& to) const;
  void AddEntity(const config::LayoutEntity& to);

  const config::EntityTemplate ownerTemplate_{};
  config::BuildingTemplate slaveTemplate_;
  uint32_t nextUniqueIndex_ = 1;
  int32_t nextWeakIndex_ = -1000;
};

}  // namespace vorn
