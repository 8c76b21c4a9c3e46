/*
 * Answers what a troop would do at a point by making a real one in the live world and asking its
 * own entrance or navigation code. Both previews take the same path: AllowsPreviews decides
 * whether to try at all, a DeterminismPause covers everything from the making of the troop to the
 * answer, and MakeThrowAwayTroop hands over a troop that has already been taken out of the world
 * but stands at the wanted position.
 */
#include "sim/battle/troop_preview.h"

#include "sim/movement/entity_navigation.h"
#include "sim/movement/units/entity_entrance.h"
#include "sim/movement/units/entrance_navigation.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/space/landing.h"
#include "sim/world/world_determinism.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

class DeterminismPause {
 public:
  explicit DeterminismPause(TileWorld& world) : determinism_(world.Determinism()) {
    determinism_.PauseAndSaveDeterminism();
  }
  DeterminismPause(const DeterminismPause&) = delete;
  DeterminismPause& operator=(const DeterminismPause&) = delete;
  // Runs on each way out, also at the early return for a troop without an entrance, and only after
  // the value to return has been worked out.
  ~DeterminismPause() { determinism_.ResumeDeterminism(); }

 private:
  WorldDeterminism& determinism_;
};

// MakeThrowAwayTroop dereferences the offensive owner, so this has to be asked first.
bool AllowsPreviews(const TileWorld& world) {
  return world.TickNumber() > 0 && !world.WithinEngine() && world.HasOffensiveOwner();
}

// It joins the world far off the map, so that its components are set up, and leaves it at once.
TileEntity& MakeThrowAwayTroop(TileWorld& world, const config::TroopTemplate& troop,
                               Vector3 position) {
  constexpr Vector3 kOffTheMap{-100, -100, 0};
  TileEntity& entity = world.Factory().Create(troop, *world.OffensiveOwner(), /*id=*/0);
  entity.viewRepresentable = false;
  entity.Position().SetCenterPosition(kOffTheMap);
  world.Entities().Add(entity);
  entity.Status().AddBusyLocker(entity.Position());
  entity.Position().ReleaseCollider();
  entity.Position().GiveUpTiles();
  entity.Status().ReleaseTargetable();
  entity.RemoveImmediately();
  // It gets the real spot only now that its collider and tiles are given up, so that it takes no
  // room there.
  entity.Position().SetCenterPosition(position);
  return entity;
}

}  // namespace

std::vector<Vector2> PreviewEntrancePath(TileWorld& world, const config::TroopTemplate& troop,
                                         Vector2 point, float resolution) {
  if (!AllowsPreviews(world)) return {};
  const DeterminismPause pause(world);
  const Vector3 landing = GetShuttleSpawnPointForTroop(troop, world, point.x, point.y);
  EntityEntrance* entrance = MakeThrowAwayTroop(world, troop, landing).Entrance();
  if (!entrance) return {};
  entrance->StartEntrance(point.x, point.y);
  // RunningEntrance is read after both starts. It may still be null, which gives an empty path.
  entrance->DoStartEntrance();
  EntranceNavigation* drive = entrance->RunningEntrance();
  return drive ? drive->GetPath(resolution) : std::vector<Vector2>();
}

TileEntity* PreviewFirstTarget(TileWorld& world, const config::TroopTemplate& troop,
                               Vector2 point) {
  if (!AllowsPreviews(world)) return nullptr;
  const DeterminismPause pause(world);
  EntityNavigation* navigation =
      MakeThrowAwayTroop(world, troop, {point.x, point.y, 0}).Navigation();
  return navigation ? navigation->PredictTargetForUi() : nullptr;
}

}  // namespace vorn
