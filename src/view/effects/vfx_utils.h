// From the config's effect records to effects in the shown world. They come out of the pools that
// were filled for it: what has none, or whose pool is empty, isn't shown. Any pointer may be null.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "content/pools/pooled_handle.h"
#include "records/config/enums.h"
#include "records/forward.h"

namespace vorn {
class VFXNodeHolder;
}

namespace vorn::VFXUtils {

// Null if none is to be had. End it with VFXFadeOut::FadeOrDestroy, unless it ends by itself.
SceneObject* Spawn(const config::MavelAsset* asset, Vector3 position, Quaternion rotation = {});
// The same, and it follows the node.
SceneObject* SpawnOn(const config::MavelAsset* asset, SceneObject* node);

// ---- Effect sets ----
// Of the set's first effect of that type: the faction's own asset, or else the general one.
const config::MavelAsset* FindAssetByType(const config::VFXSetTemplate* set,
                                          config::VFXNodeType type,
                                          const config::FactionConfig* faction);

struct AssetAndNode {
  const config::MavelAsset* asset;
  SceneObject* node;  // the first of the type
};
// Empty unless both are there. The second takes the type's name, in upper or lower case.
std::optional<AssetAndNode> FindAssetAndNodeByType(const config::VFXSetTemplate* set,
                                                   VFXNodeHolder* nodes, config::VFXNodeType type,
                                                   const config::FactionConfig* faction);
std::optional<AssetAndNode> FindAssetAndNodeByString(const config::VFXSetTemplate* set,
                                                     VFXNodeHolder* nodes,
                                                     std::string_view typeName,
                                                     const config::FactionConfig* faction);

// All of the set's effects of that type, each on the nodes that it names (with `onlyOne` the first
// of them), or else on the first of the type. One that ends by itself doesn't follow its node.
std::vector<PooledHandle> SpawnVFXForType(const config::VFXSetTemplate* set, VFXNodeHolder* nodes,
                                          config::VFXNodeType type,
                                          const config::FactionConfig* faction, bool onlyOne);

// ---- Other records ----
// The faction's entry, or else `general`.
const config::MavelAsset* ForFaction(const std::vector<config::FactionPrefab>& entries,
                                     const config::FactionConfig* faction,
                                     const config::MavelAsset* general);
// What the group shows on an entity of that kind.
const config::MavelAsset* FindFeedback(const config::FeedbackGroup* group,
                                       const config::EntityTemplate& entity);

}  // namespace vorn::VFXUtils
