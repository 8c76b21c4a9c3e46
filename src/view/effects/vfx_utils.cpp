/*
 * Turns config records into effects in the scene. The lookups choose an entry of a set or group
 * and its asset, where a faction's own asset goes before the general one; the node comes from the
 * model's VFXNodeHolder. Spawn then asks the current EntityModelFactory for a model from a
 * registered pool, and the other spawning functions go through it. Missing records, nodes or
 * models lead to null or empty results, which callers have to expect.
 */
#include "view/effects/vfx_utils.h"

#include <algorithm>

#include "config/access/config.h"
#include "config/entities/entity_common.h"
#include "config/entities/factions.h"
#include "content/device/vorn_device.h"
#include "engine/scene/scene.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/text/letter_case.h"
#include "records/config/view.h"
#include "view/effects/attachment.h"
#include "view/effects/vfx_fade_out.h"
#include "view/effects/vfx_nodes.h"
#include "view/entities/entity_model_factory.h"
#include "view/entities/model.h"

namespace vorn::VFXUtils {
namespace {

const config::MavelAsset* AssetOf(const config::VFXTemplate& vfx,
                                  const config::FactionConfig* faction) {
  return ForFaction(vfx.factionPrefab, faction, vfx.vfxEffect());
}

// Without specific nodes, the effect's type decides and there is at most one node. Otherwise the
// result follows the holder's order, not the config's: if the record names "left" and "right" but
// the holder lists "right" first, onlyOne gives "right". Without onlyOne, several nodes of the
// same name all count.
std::vector<SceneObject*> NodesFor(const config::VFXTemplate& vfx, VFXNodeHolder& holder,
                                   bool onlyOne) {
  std::vector<SceneObject*> nodes;
  if (vfx.specificNodes.empty()) {
    if (SceneObject* node = holder.GetNodeOfType(vfx.vfxType)) nodes.push_back(node);
    return nodes;
  }
  for (SceneObject* node : holder.FxNodes()) {
    if (!node || std::ranges::count(vfx.specificNodes, node->name) == 0) continue;
    nodes.push_back(node);
    if (onlyOne) break;
  }
  return nodes;
}

}  // namespace

SceneObject* Spawn(const config::MavelAsset* asset, Vector3 position, Quaternion rotation) {
  EntityModelFactory* factory = EntityModelFactory::Instance();
  if (!asset || !factory) return nullptr;
  // With this flag the factory doesn't register an unknown asset, so no template gets loaded in
  // the middle of play.
  Model* model = factory->GetModelForAsset(asset, position, /*returnNullIfNotAvailable=*/true);
  if (!model) {
    // A registered asset without a model to spare is an ordinary case and stays silent. An
    // unregistered one is reported, except on devices of low performance.
    if (!factory->IsRegistered(*asset) && !Service<VornDevice>().isLowPerformance) {
      Logger::WarnCh(LogChannels::Asset, "No pool was made for the effect", asset->id);
    }
    return nullptr;
  }
  model->Object().SetRotation(rotation);
  return &model->Object();
}

SceneObject* SpawnOn(const config::MavelAsset* asset, SceneObject* node) {
  SceneObject* effect = node ? Spawn(asset, node->Position()) : nullptr;
  if (effect) Attachment::AttachTo(*effect, node);
  return effect;
}

// ---- Effect sets ----

const config::MavelAsset* FindAssetByType(const config::VFXSetTemplate* set,
                                          config::VFXNodeType type,
                                          const config::FactionConfig* faction) {
  if (!set) return nullptr;
  // The first entry of the type decides. If it has no asset, later entries of that type aren't
  // tried.
  const auto* vfx = Find(set->vfx, [&](const auto& entry) { return entry.vfxType == type; });
  return vfx ? AssetOf(*vfx, faction) : nullptr;
}

std::optional<AssetAndNode> FindAssetAndNodeByType(const config::VFXSetTemplate* set,
                                                   VFXNodeHolder* nodes, config::VFXNodeType type,
                                                   const config::FactionConfig* faction) {
  const config::MavelAsset* asset = FindAssetByType(set, type, faction);
  // The node is searched only when there is an asset, so a single check of the node covers both.
  SceneObject* node = asset && nodes ? nodes->GetNodeOfType(type) : nullptr;
  if (!node) return std::nullopt;
  return AssetAndNode{asset, node};
}

std::optional<AssetAndNode> FindAssetAndNodeByString(const config::VFXSetTemplate* set,
                                                     VFXNodeHolder* nodes,
                                                     std::string_view typeName,
                                                     const config::FactionConfig* faction) {
  if (!set) return std::nullopt;
  const auto* vfx = Find(set->vfx, [&](const config::VFXTemplate& entry) {
    return EqualsIgnoreCase(Name(entry.vfxType), typeName);
  });
  // Hands on the type rather than the entry. The second search stops at the same entry, since that
  // is the first of its type.
  return vfx ? FindAssetAndNodeByType(set, nodes, vfx->vfxType, faction) : std::nullopt;
}

// One effect per matching entry and node: two entries with two nodes each give up to four. Those
// that Spawn can't provide are left out, so the result may be shorter and its positions don't
// correspond to nodes.
std::vector<PooledHandle> SpawnVFXForType(const config::VFXSetTemplate* set, VFXNodeHolder* nodes,
                                          config::VFXNodeType type,
                                          const config::FactionConfig* faction, bool onlyOne) {
  std::vector<PooledHandle> spawned;
  if (!set || !nodes) return spawned;
  for (const config::VFXTemplate& vfx : set->vfx) {
    if (vfx.vfxType != type) continue;
    for (SceneObject* node : NodesFor(vfx, *nodes, onlyOne)) {
      SceneObject* effect = Spawn(AssetOf(vfx, faction), node->Position(), node->Rotation());
      if (!effect) continue;
      // An effect with a releaser stays where the node was at this moment, while a lasting one has
      // to move along with the model.
      if (!effect->Get<VFXAutoReleaser>()) Attachment::AttachTo(*effect, node);
      spawned.emplace_back(effect);
    }
  }
  return spawned;
}

// ---- Other records ----

const config::MavelAsset* ForFaction(const std::vector<config::FactionPrefab>& entries,
                                     const config::FactionConfig* faction,
                                     const config::MavelAsset* general) {
  const std::string_view id = ResolveId(entries, faction);
  // An id for which no asset is found falls back to the general asset as well, just like a faction
  // without an entry.
  const config::MavelAsset* own = id.empty() ? nullptr : Config::Shared().GetMavelAssetById(id);
  return own ? own : general;
}

const config::MavelAsset* FindFeedback(const config::FeedbackGroup* group,
                                       const config::EntityTemplate& entity) {
  // The entity's layer is the key: the first item with the same layer id is taken, and an entity
  // without a layer gets no feedback.
  const config::FeedbackLayer* layer = GetFeedbackLayer(&entity);
  if (!group || !layer) return nullptr;
  const auto* item = Find(group->feedbacks, [&](const config::FeedbackItem& entry) {
    return entry.feedbackLayer_id == layer->id;
  });
  return item ? item->vfx() : nullptr;
}

}  // namespace vorn::VFXUtils
