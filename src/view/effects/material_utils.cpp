/*
 * Swaps the materials of all meshes below a root, either whole or only by shader. The functions
 * that take an asset load it first and change nothing if that fails. To undo a whole swap, call
 * GetMaterials before it and hand the result to SetMaterials afterwards.
 */
#include "view/effects/material_utils.h"

#include "config/access/config.h"
#include "content/loading/resource_loader.h"
#include "engine/scene/scene.h"
#include "records/config/ui.h"
#include "records/config/view.h"
#include "session/client.h"
#include "view/effects/vfx_utils.h"

namespace vorn::MaterialUtils {
namespace {

std::vector<MeshRenderer*> MeshesOf(const SceneObject& root) {
  return root.GetAllInChildren<MeshRenderer>(Inactive::kInclude);
}

void TakeShader(Material& material, const Material& from) {
  material.shader = from.shader;
  for (const PropertyName texture : {"_Base", "_Stripe"}) {
    // Only textures that the material already has a property for are taken; its other properties
    // stay as they are.
    if (material.Has(texture)) material.Set(texture, from.GetTexture(texture));
  }
}

}  // namespace

void ReplaceMaterials(SceneObject& root, Material& replacement, bool justShader) {
  for (MeshRenderer* mesh : MeshesOf(root)) {
    for (size_t slot = 0; slot < mesh->MaterialCount(); ++slot) {
      if (!justShader) {
        // All slots then share the one replacement, so a later change to it shows on each of these
        // meshes.
        mesh->SetSharedMaterial(&replacement, slot);
      } else if (Material* own = mesh->OwnMaterial(slot)) {
        // Changes the mesh's own copy, since a new shader on the shared material would show on
        // other models too.
        TakeShader(*own, replacement);
      }
    }
  }
}

void SetReplacementMaterial(SceneObject* root, const config::MavelAsset* material,
                            bool justShader) {
  if (!root || !material) return;
  if (auto* loaded = Service<ResourceLoader>().Load<Material>(material)) {
    ReplaceMaterials(*root, *loaded, justShader);
  }
}

void SetRemoteShader(SceneObject* root) {
  if (!Tunables().UI_RemoteHoloShader) return;
  const auto& entries = Config::UIConfig().lockedTroopMaterial;
  if (entries.empty()) return;
  const config::FactionConfig* faction = Config::Instance().player.faction();
  // Without a faction the first entry serves, which is there because an empty list has returned
  // above.
  const config::MavelAsset* material =
      faction ? VFXUtils::ForFaction(entries, faction, nullptr) : entries.front().prefab();
  SetReplacementMaterial(root, material, /*justShader=*/true);
}

SavedMaterials GetMaterials(const SceneObject& root) {
  SavedMaterials saved;
  for (MeshRenderer* mesh : MeshesOf(root)) {
    MeshMaterials& worn = saved.emplace_back();
    worn.mesh = mesh;
    for (size_t slot = 0; slot < mesh->MaterialCount(); ++slot) {
      // The index in the list is the slot, and SetMaterials relies on that order.
      worn.slots.emplace_back(mesh->SharedMaterial(slot));
    }
  }
  return saved;
}

void SetMaterials(const SavedMaterials& materials) {
  for (const auto& [mesh, slots] : materials) {
    // A mesh that has gone since it was saved is passed over.
    for (size_t slot = 0; mesh && slot < slots.size(); ++slot) {
      mesh->SetSharedMaterial(slots[slot], slot);
    }
  }
}

void SetReplacementMaterial(const SavedMaterials& meshes, const config::MavelAsset* material) {
  auto* loaded = material ? Service<ResourceLoader>().Load<Material>(material) : nullptr;
  if (!loaded) return;
  for (const auto& [mesh, slots] : meshes) {
    for (size_t slot = 0; mesh && slot < slots.size(); ++slot) {
      mesh->SetSharedMaterial(loaded, slot);
    }
  }
}

}  // namespace vorn::MaterialUtils
