/*
 * Keeps three sets of effects in step with what stands around a charged building. Events from the
 * building and from the tiles beside it only set a flag and call wake_; the effects change later,
 * in Update. Moving also picks new tiles to watch. End drops the subscriptions and takes all three
 * sets away.
 */
#include "sim/world/buildings/building_adjacent_effect_charge.h"

#include <utility>

#include "records/config/entity.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

TileEntity* BuildingOn(const TileContainer* tile) {
  return tile ? tile->GetBuilding() : nullptr;
}

}  // namespace

BuildingAdjacentEffectCharge::BuildingAdjacentEffectCharge(
    TileEntity& building, const config::BuildingChargeAdjacentEffect& charge,
    std::function<void()> wake)
    : building_(building),
      charge_(charge),
      wake_(std::move(wake)),
      forNeighbours_(building),
      forCastle_(building),
      forSelf_(building) {
  // The handlers hold `this`, so the object must stay in place while they are subscribed. An
  // Update has to come after this handler, as the wake goes out before the new sides are known.
  onMoved_ = building.Position().moved.Subscribe([this](EntityPosition&) {
    Invalidate();
    WatchNeighbours();
  });
  const auto onWork = [this](const config::BuildingTemplate*) { Invalidate(); };
  onWorkStarted_ = building.Building()->workStarted.Subscribe(onWork);
  onWorkFinished_ = building.Building()->workFinished.Subscribe(onWork);
  WatchNeighbours();
}

void BuildingAdjacentEffectCharge::Invalidate() {
  invalidated_ = true;
  wake_();
}

void BuildingAdjacentEffectCharge::WatchNeighbours() {
  const TileMap& tiles = building_.World().Tiles();
  const EntityPosition& position = building_.Position();
  const Vector3 corner = position.TopLeft();
  const Vector3 center = position.Center();
  // Just outside the footprint: with the corner at x = 10 and a width of 3, these are columns 9
  // and 13. A building that touches a side but misses its middle is not seen.
  sides_ = {tiles.Get(corner.x - 1, center.y),
            tiles.Get(corner.x + static_cast<float>(position.TileWidth()), center.y),
            tiles.Get(center.x, corner.y - 1),
            tiles.Get(center.x, corner.y + static_cast<float>(position.TileHeight()))};
  const auto onChanged = [this](TileContainer&) { Invalidate(); };
  for (size_t i = 0; i < kSides; ++i) {
    onNeighbourChanged_[i] =
        sides_[i] ? sides_[i]->buildingChanged.Subscribe(onChanged) : Subscription();
  }
}

void BuildingAdjacentEffectCharge::Update() {
  // The flag is cleared first, so a change that comes while the effects are applied counts for the
  // next Update.
  if (!std::exchange(invalidated_, false)) return;
  SmallVector<TileEntity*, kSides> neighbours;
  // A busy building gives its neighbours nothing; the other effects stay as they are.
  if (!building_.Status().Busy()) {
    ApplyToSelfAndCastle();
    for (const TileContainer* side : sides_) {
      TileEntity* neighbour = BuildingOn(side);
      if (neighbour && neighbour->HasAnyOptionalTag(charge_.targetableFlags)) {
        neighbours.push_back(neighbour);
      }
    }
  }
  // Runs for a busy building too; the empty list is what withdraws the effects.
  forNeighbours_.Update(neighbours, charge_.effectsForAdjacentBuildings());
}

void BuildingAdjacentEffectCharge::ApplyToSelfAndCastle() {
  const TileWorld& world = building_.World();
  if (charge_.affectsChargedBuilding) {
    TileEntity* const self[] = {BuildingOn(world.Tiles().Get(building_.CenterPosition()))};
    forSelf_.Update(self, charge_.effectForChargedBuilding());
  }
  if (charge_.affectsHq) {
    TileEntity* const castle[] = {world.Entities().FindCastle()};
    forCastle_.Update(castle, charge_.effectForHq());
  }
}

void BuildingAdjacentEffectCharge::End() {
  // With the subscriptions gone first, removing the effects can't wake it again. No Update may
  // follow while the flag is set, or it would apply them anew.
  onMoved_.Reset();
  onWorkStarted_.Reset();
  onWorkFinished_.Reset();
  onNeighbourChanged_ = {};
  forNeighbours_.RemoveAll();
  forCastle_.RemoveAll();
  forSelf_.RemoveAll();
}

}  // namespace vorn
