/*
 * Cuts the cost of drawing a model when it is created. On a low performance device LodView hides
 * one object, then unskins, disables and stops what its settings name for a peaceful world or for
 * a battle. UltraLODView removes its object unless the device has isUltraLOD.
 */
#include "view/entities/lod_view.h"

#include "content/device/vorn_device.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/tile_world.h"
#include "view/world/world_view.h"

namespace vorn {

REGISTER_COMPONENT(LodView);
REGISTER_COMPONENT(UltraLODView);

void LodView::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("lowUnskinInFriendly", inFriendly_.unskin);
  settings.Add("lowUnskinInBattle", inBattle_.unskin);
  settings.Add("lowDisableInFriendly", inFriendly_.disable);
  settings.Add("lowDisableInBattle", inBattle_.disable);
  settings.Add("lowStopInFriendly", inFriendly_.stop);
  settings.Add("lowStopInBattle", inBattle_.stop);
  settings.Add("lowHide", lowHide_);
}

void LodView::OnCreated() {
  const WorldView* view = WorldView::Current();
  // Without a current world, the choice between the two sets can't be made, so nothing is changed.
  if (!view || !view->World() || !Service<VornDevice>().isLowPerformance) return;
  SceneObjectUtils::SetActiveIfExists(lowHide_.Get(), false);
  const Savings& savings = view->World()->Setup().IsPeaceful() ? inFriendly_ : inBattle_;
  UnSkin(savings.unskin);
  if (savings.disable) savings.disable->SetEnabled(false);
  if (savings.stop) savings.stop->SetEnabled(false);
}

// Puts a plain renderer in place of the skinned one, with the same mesh, tint, shadows and
// materials, so the model no longer deforms. Without a mesh the skin stays.
void LodView::UnSkin(SkinnedRenderer* skin) {
  if (!skin || !skin->mesh) return;
  skin->Object().Add<MeshRenderer>([&](MeshRenderer& plain) {
    // A mesh that was written in place belongs to the template, which outlives its copies.
    plain.mesh = skin->mesh;
    plain.tint = skin->tint;
    plain.castsShadows = skin->castsShadows;
    for (size_t slot = 0; slot < skin->MaterialCount(); ++slot) {
      plain.SetSharedMaterial(skin->SharedMaterial(slot), slot);
    }
  });
  skin->DestroyNow();
}

void UltraLODView::OnCreated() {
  if (!Service<VornDevice>().isUltraLOD) Object().Destroy();
}

}  // namespace vorn
