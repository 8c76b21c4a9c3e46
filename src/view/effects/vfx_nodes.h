// The places on a model where effects appear: muzzles, feet, the rear of a vehicle. A node is an
// empty object, and the config's vfxNodeConfig tells by its name what type it is.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/scene/scene_object.h"
#include "records/config/enums.h"

namespace vorn {

class TileEntity;

class VFXNodeHolder : public Component {
 public:
  static constexpr int32_t kAnyNode = -1;

  // All objects that the template has below this one, and what was added since.
  const std::vector<Handle<SceneObject>>& FxNodes();
  void AddFxNode(SceneObject& node);           // unless it has it
  void AggregateHolder(VFXNodeHolder& other);  // such as that of a weapon

  // Rising positions take the nodes of that type in turn; kAnyNode draws one. Null without one.
  SceneObject* GetNodeOfType(config::VFXNodeType type, int32_t cyclePosition = 0);

 private:
  void OnCreated() override { FxNodes(); }  // before anything is hung on the model

  std::vector<Handle<SceneObject>> fxNodes_;
  bool gathered_ = false;
};

// Of an entity in the shown world, on the form or variant that is shown. NoType stands for the
// muzzle. Null without such a node, a view or an entity.
SceneObject* FindEntityNode(const TileEntity* entity, config::VFXNodeType type,
                            int32_t cyclePosition = 0);

// NoType for a name that the config doesn't list.
config::VFXNodeType GetNodeTypeFromNodeId(std::string_view nodeName);

}  // namespace vorn
