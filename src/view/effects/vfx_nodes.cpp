/*
 * Finds the object on a model where an effect belongs, by matching object names against the
 * config's lists of names per node type. A holder gathers the objects below it once and keeps them
 * as handles, which may become empty, so its users check each one. Nodes of other holders can be
 * added later. FindEntityNode leads from an entity through its view to the holder and asks that
 * for a node.
 */
#include "view/effects/vfx_nodes.h"

#include <algorithm>

#include "config/access/config.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"
#include "foundation/collections/small_vector.h"
#include "records/config/view.h"
#include "view/entities/entity_view.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

void ListAllBelow(const SceneObject& object, std::vector<Handle<SceneObject>>& all) {
  for (const auto& child : object.Children()) {
    all.emplace_back(child.get());
    ListAllBelow(*child, all);
  }
}

const config::VFXNodeNames* NamesOfNodeType(config::VFXNodeType type) {
  // Goes through the whole list, so of two entries for one type the later one counts.
  const config::VFXNodeNames* last = nullptr;
  for (const config::VFXNodeNames& names : Config::VFXNodeConfig().vfxNodeNames) {
    if (names.type == type) last = &names;
  }
  return last;
}

}  // namespace

REGISTER_COMPONENT(VFXNodeHolder);

const std::vector<Handle<SceneObject>>& VFXNodeHolder::FxNodes() {
  if (!std::exchange(gathered_, true)) ListAllBelow(Object(), fxNodes_);
  return fxNodes_;
}

void VFXNodeHolder::AddFxNode(SceneObject& node) {
  // Gathers first: otherwise a node added early, if it hangs below this object, would be listed
  // again by the later gathering.
  FxNodes();
  // Attachments come and go with each use of a pooled model.
  std::erase_if(fxNodes_, [](const SceneObject* known) { return !known; });
  if (std::ranges::count(fxNodes_, &node, &Handle<SceneObject>::Get) == 0) {
    fxNodes_.emplace_back(&node);
  }
}

void VFXNodeHolder::AggregateHolder(VFXNodeHolder& other) {
  // AddFxNode changes the list, which must not happen while the loop below walks that same list.
  if (&other == this) return;
  for (SceneObject* node : other.FxNodes()) {
    if (node) AddFxNode(*node);
  }
}

SceneObject* VFXNodeHolder::GetNodeOfType(config::VFXNodeType type, int32_t cyclePosition) {
  const config::VFXNodeNames* names = NamesOfNodeType(type);
  if (!names) return nullptr;
  // Ordered by the config's names first, and by fxNodes_ within a name. With three candidates,
  // position 4 gives 4 % 3 = 1, the second of them.
  SmallVector<SceneObject*, 8> candidates;
  for (const std::string& name : names->nodeNames) {
    for (SceneObject* node : FxNodes()) {
      if (node && node->name == name) candidates.push_back(node);
    }
  }
  // Also keeps the remainder below from dividing by zero.
  if (candidates.empty()) return nullptr;
  if (cyclePosition < 0) return *Scene::Current().chance.PickOne(candidates);
  return candidates[cyclePosition % candidates.size()];
}

SceneObject* FindEntityNode(const TileEntity* entity, config::VFXNodeType type,
                            int32_t cyclePosition) {
  const WorldView* worldView = WorldView::Current();
  const EntityView* view = worldView ? worldView->FindView(entity) : nullptr;
  // The other forms and variants are inactive.
  VFXNodeHolder* nodes = view ? view->ModelObject().GetInChildren<VFXNodeHolder>() : nullptr;
  if (type == config::VFXNodeType::NoType) type = config::VFXNodeType::ProjectileSpawn;
  return nodes ? nodes->GetNodeOfType(type, cyclePosition) : nullptr;
}

config::VFXNodeType GetNodeTypeFromNodeId(std::string_view nodeName) {
  for (const config::VFXNodeNames& names : Config::VFXNodeConfig().vfxNodeNames) {
    // A name listed under several types yields the first of them.
    if (std::ranges::count(names.nodeNames, nodeName) > 0) return names.type;
  }
  return config::VFXNodeType::NoType;
}

}  // namespace vorn
