// Which components the entities of each kind of world get.
#pragma once

#include "sim/world/factories/entity_factory.h"

namespace vorn {

// Battles and replays.
class BattleEntityFactory : public EntityFactory {
 protected:
  void SetupEntity(TileEntity& entity, const config::ShuttleTemplate* shuttle) override;
  bool ShouldIgnoreBuilding(const config::BuildingTemplate& building) const override;

  virtual void SetupBuilding(TileEntity& entity, const config::BuildingTemplate& building);
  virtual void AddBuildingPowerCore(TileEntity& entity);
  virtual void AddTroopNav(TileEntity& entity, const config::ShuttleTemplate* shuttle);

 private:
  void SetupTroop(TileEntity& entity, const config::ShuttleTemplate* shuttle);
};

// Another player's base: its troops stroll about.
class VisitEntityFactory : public BattleEntityFactory {
 protected:
  bool ShouldIgnoreBuilding(const config::BuildingTemplate&) const override { return false; }
  void AddTroopNav(TileEntity& entity, const config::ShuttleTemplate* shuttle) override;
};

// The player's own: he can also harvest and use its buildings.
class CanvasEntityFactory : public VisitEntityFactory {
 protected:
  void SetupBuilding(TileEntity& entity, const config::BuildingTemplate& building) override;
};

// The base of an alliance raid, which keeps its troops and power cores to itself.
class VisitRaidEntityFactory : public VisitEntityFactory {
 protected:
  bool ShouldIgnoreTroops() const override { return true; }
  void AddBuildingPowerCore(TileEntity&) override {}
};

}  // namespace vorn
