/*
 * Turns the amount in a store into a number of visible pieces. OnInit adds the pile, shows the
 * present amount and then listens for changes, each of which sets all the pieces anew. A later
 * gain also plays an effect at the building.
 */
#include "view/buildings/economy/storage_view_component.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "foundation/math/rounding.h"
#include "records/config/entity.h"
#include "sim/world/buildings/stores/entity_resource_storage.h"
#include "sim/world/entity/tile_entity.h"
#include "view/buildings/building_view_utils.h"

namespace vorn {

bool StorageViewComponent::NeedsStorageVisuals(const config::BuildingTemplate* building) {
  return building && building->resourceStorageAmount >= 1 && building->resourcePrefab();
}

void StorageViewComponent::ActivateBasedOnFullness(SceneObject& pile, int32_t amount, int32_t cap) {
  const auto pieces = static_cast<int32_t>(pile.Children().size());
  // Without pieces or a cap there is no share to show, and the pile stays as it is.
  if (pieces == 0 || cap <= 0) return;
  // Halves go to the even number: 5 pieces at 500 of 1000 make 2.5 and show 2. A little can show
  // nothing: 90 of 1000 makes 0.45, which hides the pile.
  const int32_t shown =
      RoundToEvenInt(pieces * std::clamp(static_cast<float>(amount) / cap, 0.f, 1.f));
  pile.SetActive(shown > 0);
  for (int32_t i = 0; i < pieces; ++i) pile.Children()[i]->SetActive(i < shown);
}

void StorageViewComponent::OnInit() {
  const config::BuildingTemplate* building = Entity().TemplateAsBuilding();
  auto* storage = Entity().FindComponent<EntityResourceStorage>();
  if (!storage || !NeedsStorageVisuals(building)) return;

  firstChangeOccurred_ = false;
  pile_ = AddToModel(Object(), building->resourcePrefab());
  Show(storage->resources.Get(building->resourceStorageType));
  ListenWhileBound(storage->resources.changed, [this, building](config::ResourceType type,
                                                                int32_t amount, int32_t change) {
    // Must come before the exchange below, or a change of another resource would use up the first
    // one.
    if (type != building->resourceStorageType) return;
    Show(amount);
    // The exchange gives the old value, so the first change is silent. It stands before the test
    // of the change so that a first loss counts as well.
    if (std::exchange(firstChangeOccurred_, true) && change > 0) {
      ShowInWorld(Entity().World().Data().WorldConfig().goldStoringEffect(), Object().Position());
    }
  });
}

void StorageViewComponent::OnRelease() {
  if (pile_) pile_->Destroy();
}

// There is no pile if its asset didn't load.
void StorageViewComponent::Show(int32_t amount) {
  if (!pile_) return;
  ActivateBasedOnFullness(*pile_, amount, Entity().TemplateAsBuilding()->resourceStorageAmount);
}

}  // namespace vorn
