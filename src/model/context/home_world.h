// The player's home base as the rules of the player see it. The simulation's world fills this in;
// buildings go by the id of their entity. A profile without a world has none of this.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "foundation/collections/event.h"
#include "foundation/time/date_time.h"
#include "records/config/entity.h"

namespace vorn {

class PowerCore;

struct HomeBuilding {
  int32_t id = 0;
  const config::BuildingTemplate* building = nullptr;

  // Construction, an upgrade or the removal is running.
  bool workInProgress = false;
  bool beingUpgraded = false;
  bool beingRemoved = false;
  DateTime workStartTime{};
  DateTime workFinishTime{};
  int32_t skipWorkCost = 0;  // [premium currency] to finish the work now
};

// Where a building came to stand.
struct PlacedBuilding {
  int32_t id = 0;
  config::Position position;  // [tiles]
  DateTime workStartTime{};
};

class HomeWorld {
 public:
  virtual ~HomeWorld() = default;

  // Raised when construction or an upgrade is done.
  Event<const HomeBuilding&> buildingFinished;

  // Placeholders and removed ones are left out. In the order in which they came into the world.
  virtual std::vector<HomeBuilding> Buildings() const = 0;
  // How many match, and how many the player has of a line, with those put aside while the base is
  // rearranged. Requirements ask often: without a change neither may walk the base again.
  virtual int32_t CountMatching(const config::BuildingSelector& selector) const = 0;
  virtual int32_t CountByUpgradePath(const config::BuildingUpgradePath& upgradePath) const = 0;
  virtual bool HasBuildingOfType(config::BuildingType type) const = 0;  // that has been finished

  virtual const config::FactionConfig* Faction() const = 0;
  virtual int32_t CastleLevel() const = 0;
  virtual int32_t NumBuilders() const = 0;
  virtual int32_t NumBuildersInUse() const = 0;

  // -1 for a type that has no storage.
  virtual int32_t GetResourceCap(config::ResourceType type) const = 0;
  virtual void OnResourceGained(config::ResourceType type, int32_t change) = 0;

  // Puts a won building near the middle of the base, built and waiting for its completion. An open
  // editor selects it.
  virtual PlacedBuilding PlaceReward(const config::BuildingTemplate& building) = 0;

  // Shows the troop that guards an outpost; null for none.
  virtual void SetAssignedTroop(int32_t building, const config::TroopTemplate* troop) = 0;
  // Fits the core into a building; null takes the present one out.
  virtual void SetPowerCore(int32_t building, std::shared_ptr<PowerCore> core) = 0;

  // With all that is his, and as it stood before an edit that is under way. What the config lacks
  // is as it came.
  virtual config::VillageLayout WriteLayout() const = 0;
  virtual void CancelEditMode() = 0;  // if there is room for what is put aside

  // It is about to be freed. Its profile is still whole, and still has it as its world.
  virtual void End() {}
};

}  // namespace vorn
