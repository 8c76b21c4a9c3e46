// Has some of the player's troops stroll about his base, and tells them what happens there: a
// building is finished, an outpost manned, the shuttle leaves or lands, one of them or the player
// himself has risen in level. The walking is their own.
#pragma once

#include <list>
#include <optional>
#include <vector>

#include "foundation/collections/event.h"
#include "records/forward.h"
#include "sim/home/life/conga_set_piece.h"
#include "sim/world/tile_task.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class CanvasTroopNav;
class EntityBuilding;
class ShuttleNavigation;
class TileEntity;
class UserProfile;

class CanvasTroopController : public TileWorldComponent {
 public:
  explicit CanvasTroopController(UserProfile& user) : user_(user) {}
  void InitialEntitiesPopulated() override;
  void Tick(float deltaTime) override;

  const std::vector<CanvasTroopNav*>& Strollers() const { return strollers_; }  // oldest first
  void RemoveTroop(CanvasTroopNav& stroller);
  void AddTroopDebug(TileEntity& troop);  // strolls along from now on
  void StartConga();                      // if that feature is on, and none is under way

 private:
  struct Arrival {
    const config::TroopUpgradePath* line;
    TickRoutine routine;
  };

  void Populate();
  void Repopulate();
  void Listen();
  void UpdateOutposts();
  void HandleBuildingFinished(const EntityBuilding& building);
  void HandleShuttleArriveStart(const ShuttleNavigation& shuttle);
  void HandleShuttleArriveLand(const ShuttleNavigation& shuttle);
  void HandleCoreAssignment(const config::TroopUpgradePath* line);

  bool IsArriving(const config::TroopTemplate& troop) const;
  void StartArrival(const config::TroopTemplate* troop);
  TickRoutine Arrive(const config::TroopTemplate* troop);
  bool MayJoin(const config::TroopTemplate& troop) const;
  CanvasTroopNav* WalkIn(const config::TroopTemplate& troop);
  void ConsiderDespawningExcessTroops(const CanvasTroopNav* exception);

  UserProfile& user_;
  std::vector<CanvasTroopNav*> strollers_;
  std::list<Arrival> arrivals_;  // one for each line at most
  std::optional<CongaSetPiece> conga_;
  std::vector<Subscription> subscriptions_;
};

}  // namespace vorn
