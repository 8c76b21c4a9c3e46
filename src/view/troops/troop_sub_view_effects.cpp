/*
 * Shows a form's effects on the nodes of its model: the lasting ones, the trail, footsteps and
 * hits, and also the material of a power core. SetVFXSet stops what plays, changes the set and
 * looks for feet anew; the methods that spawn read that set, so it comes first. StartVFX replaces
 * what it spawned before, while UpdateVFX is told in each frame whether the troop moves and acts
 * on the changes.
 */
#include "config/entities/assets.h"
#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "model/profile/player_profile.h"
#include "records/config/entity.h"
#include "records/config/view.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/replays/replay_world_setup.h"
#include "sim/battle/setups/visits/visit_world_setup.h"
#include "sim/combat/abilities/attack_data.h"
#include "sim/world/buildings/entity_power_core.h"
#include "sim/world/entity/entity_owner.h"
#include "view/cameras/iso_camera.h"
#include "view/effects/vfx_fade_out.h"
#include "view/effects/vfx_nodes.h"
#include "view/effects/vfx_utils.h"
#include "view/troops/footstep_effect_spawner.h"
#include "view/troops/troop_sub_view_component.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

using NodeType = config::VFXNodeType;

constexpr float kTrailLingerSeconds = 1;

// A masked player's troops don't show which cores they carry.
bool HidesPowerCoreOf(const TileEntity& troop) {
  const WorldSetup& setup = troop.World().Setup();
  const EntityOwner* attacker = troop.World().OffensiveOwner();
  // The attacker's own side shows its cores, even in a masked replay. After that a replay goes by
  // its own flag alone, and a masked defender counts only in PVP and on visits.
  if (attacker && attacker->IsFriendly(troop)) return false;
  if (const auto* replay = dynamic_cast<const ReplayWorldSetup*>(&setup)) return replay->masked;
  const PlayerProfile* defender = setup.Defender() ? setup.Defender()->profile : nullptr;
  return defender && defender->masked &&
         (dynamic_cast<const PVPWorldSetup*>(&setup) ||
          dynamic_cast<const VisitWorldSetup*>(&setup));
}

}  // namespace

VFXNodeHolder* TroopSubViewComponent::NodeHolder() const {
  return Object().Get<VFXNodeHolder>();
}

const config::FactionConfig* TroopSubViewComponent::Faction() const {
  return entity_ ? entity_->Owner().Faction() : nullptr;
}

void TroopSubViewComponent::TryReplaceMaterial() {
  // The former materials go back on first; otherwise those of the last core would be saved as the
  // model's own. SetEntity calls this only with an entity.
  MaterialUtils::SetMaterials(std::exchange(ownMaterials_, {}));
  const auto* core = entity_->PowerCore() ? entity_->PowerCore()->PowerCoreTemplate() : nullptr;
  if (!core || !core->LOD1TroopMaterial() || HidesPowerCoreOf(*entity_)) return;
  ownMaterials_ = MaterialUtils::GetMaterials(Object());
  MaterialUtils::SetReplacementMaterial(&Object(), core->LOD1TroopMaterial(), /*justShader=*/false);
}

// ---- Effects that last ----

void TroopSubViewComponent::SetVFXSet(const config::VFXSetTemplate* set, bool spawnNow) {
  StopVFX();
  vfxSet_ = set;
  WatchFeet();
  if (spawnNow) StartVFX();
}

void TroopSubViewComponent::StartVFX() {
  if (!vfxSet_) return;
  // Both SetVFXSet and a change of the shown form can lead here, so the earlier effects go before
  // a second lot is spawned.
  StopContinualVFX();
  continualEffects_ = VFXUtils::SpawnVFXForType(vfxSet_, NodeHolder(), NodeType::Continual,
                                                Faction(), /*onlyOne=*/false);
}

void TroopSubViewComponent::StopVFX() {
  StopTrailVFX();
  StopContinualVFX();
}

void TroopSubViewComponent::StopContinualVFX() {
  for (SceneObject* effect : std::exchange(continualEffects_, {}))
    VFXFadeOut::FadeOrDestroy(effect);
}

void TroopSubViewComponent::UpdateVFX(bool isMoving) {
  if (!isMoving) return StopTrailVFX();
  // The next trail waits until the last one is gone.
  if (isMoving_ || trail_) return;
  // Set even if nothing is spawned below, so that the search isn't repeated in each frame of a
  // movement.
  isMoving_ = true;
  const auto spawned = VFXUtils::SpawnVFXForType(vfxSet_, NodeHolder(), NodeType::VehicleTrail,
                                                 Faction(), /*onlyOne=*/true);
  if (!spawned.empty()) trail_ = spawned.front();
}

void TroopSubViewComponent::StopTrailVFX() {
  // Only the first call after a movement starts the release. trail_ isn't emptied here, and as
  // long as it holds the old trail UpdateVFX spawns no new one.
  if (std::exchange(isMoving_, false) && trail_) {
    VFXAutoReleaser::ReleaseAfter(*trail_.Get(), kTrailLingerSeconds);
  }
}

// ---- Hits and steps ----

void TroopSubViewComponent::ReceivedAttack(const AttackData& attack) {
  const auto* faction = attack.attacker ? attack.attacker->Owner().Faction() : nullptr;
  const auto hit = VFXUtils::FindAssetAndNodeByString(vfxSet_, NodeHolder(), attack.type, faction);
  if (hit) VFXUtils::SpawnOn(hit->asset, hit->node);
}

void TroopSubViewComponent::WatchFeet() {
  if (auto* spawner = Object().Get<FootstepEffectSpawner>()) spawner->ClearFeet();
  if (!vfxSet_ || !NodeHolder()) return;
  for (SceneObject* node : NodeHolder()->FxNodes()) {
    if (!node || GetNodeTypeFromNodeId(node->name) != NodeType::TroopWalk) continue;
    auto& spawner = Object().GetOrAdd<FootstepEffectSpawner>();
    spawner.AddFoot(*node);
    // Assigned again for each foot, so that one subscription serves them all and a step is heard
    // once, not once per foot.
    onFootstep_ = spawner.stepped.Subscribe([this](SceneObject& foot) { SpawnFootstepVFX(foot); });
  }
}

void TroopSubViewComponent::SpawnFootstepVFX(const SceneObject& foot) const {
  IsoCamera* camera = WorldView::Current() ? WorldView::Current()->camera.Get() : nullptr;
  if (!camera || !entity_) return;
  const TileWorld& world = entity_->World();
  // With the camera too high up, the effect and the sound are left out, but the shake below still
  // comes.
  if (camera->CameraHeight() < world.Tunables().Camera_ShowFootStepVfx) {
    VFXUtils::Spawn(VFXUtils::FindAssetByType(vfxSet_, NodeType::TroopWalk, Faction()),
                    foot.Position());
    const config::TroopView* view = GetView(&entity_->Template());
    if (view && !view->walkSFX.empty()) Service<Sound>().PostEvent(view->walkSFX, &foot);
  }
  if (const ScreenShake shake = GetShakeValue(world.Data(), &entity_->Template())) {
    camera->Shake(shake.intensity, shake.duration);
  }
}

}  // namespace vorn
