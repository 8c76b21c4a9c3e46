// A player's home base: the world of his layout, and the answers that the rules of the player get
// from it.
#pragma once

#include "model/context/home_world.h"
#include "model/profile/kept_records.h"
#include "records/config/entity.h"
#include "sim/home/building_counts.h"
#include "sim/world/tile_world.h"

namespace vorn {

class PlayerProfile;
class WorldEditor;
class WorldHost;

// From now on the profiles of the host's context get a HomeBase. The host must outlive them.
void InstallHomeBases(WorldHost& host);

// The world of the profile's HomeBase, to be shown and ticked; null without one.
TileWorld* FindHomeTileWorld(const PlayerProfile& profile);
// Its editor and one of its buildings; null for none.
WorldEditor* FindWorldEditor(const PlayerProfile& profile);
TileEntity* FindHomeBuilding(const PlayerProfile& profile, int32_t id);
// Not one that is removed or replaced, nor one of the same id in another world.
bool StandsInHomeBase(const PlayerProfile& profile, const TileEntity& building);

class HomeBase : public HomeWorld {
 public:
  HomeBase(WorldHost& host, const config::VillageLayout& layout, PlayerProfile& profile);

  TileWorld& World() { return world_; }

  std::vector<HomeBuilding> Buildings() const override;
  int32_t CountMatching(const config::BuildingSelector& selector) const override;
  int32_t CountByUpgradePath(const config::BuildingUpgradePath& upgradePath) const override;
  bool HasBuildingOfType(config::BuildingType type) const override;

  const config::FactionConfig* Faction() const override;
  int32_t CastleLevel() const override;
  int32_t NumBuilders() const override;
  int32_t NumBuildersInUse() const override;

  int32_t GetResourceCap(config::ResourceType type) const override;
  void OnResourceGained(config::ResourceType type, int32_t change) override;

  PlacedBuilding PlaceReward(const config::BuildingTemplate& building) override;
  void SetAssignedTroop(int32_t building, const config::TroopTemplate* troop) override;
  void SetPowerCore(int32_t building, std::shared_ptr<PowerCore> core) override;

  config::VillageLayout WriteLayout() const override;
  void CancelEditMode() override;
  void End() override { world_.End(); }

 private:
  TileWorld world_;
  EntityOwner& owner_;
  WorldEditor& editor_;
  mutable BuildingCounts counts_;
  KeptRecords<config::LayoutEntity> kept_;
  Subscription onBuildingFinished_, onFactionChosen_;
};

}  // namespace vorn
