/*
 * Finds a node in steps: the current world view, the entity's view, the holder on its active
 * model, then the node by type and cycle position. A step that finds nothing makes the result
 * null.
 */
#include "view/effects/entity_nodes.h"

#include "view/effects/vfx_nodes.h"
#include "view/entities/entity_view.h"
#include "view/world/world_view.h"

namespace vorn {

SceneObject* FindEntityNode(const TileEntity* entity, config::VFXNodeType type,
                            int32_t cyclePosition) {
  const WorldView* worldView = WorldView::Current();
  const EntityView* view = worldView ? worldView->FindView(entity) : nullptr;
  // The other forms and variants are inactive.
  VFXNodeHolder* nodes = view ? view->ModelObject().GetInChildren<VFXNodeHolder>() : nullptr;
  if (type == config::VFXNodeType::NoType) type = config::VFXNodeType::ProjectileSpawn;
  return nodes ? nodes->GetNodeOfType(type, cyclePosition) : nullptr;
}

}  // namespace vorn
