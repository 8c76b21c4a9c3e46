/*
 * Saves a model's own materials once and starts each new look from them, so that one core's
 * replacement never builds on another's.
 */
#include "screens/shared/showcase/troop_material_switcher.h"

#include "records/config/entity.h"

namespace vorn {

TroopMaterialSwitcher::TroopMaterialSwitcher(const SceneObject& model, bool lowDetail)
    : own_(MaterialUtils::GetMaterials(model)), lowDetail_(lowDetail) {}

void TroopMaterialSwitcher::Wear(const config::PowerCoreTemplate* core) {
  MaterialUtils::SetMaterials(own_);
  if (!core) return;
  MaterialUtils::SetReplacementMaterial(
      own_, lowDetail_ ? core->LOD1TroopMaterial() : core->LOD0TroopMaterial());
}

}  // namespace vorn
