#include "view/buildings/defences/turret_view_component.h"

#include <algorithm>
#include <cstdint>
#include <optional>
#include <utility>

#include "content/device/vorn_device.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"
#include "view/buildings/building_view_utils.h"
#include "view/entities/lod_view.h"

namespace vorn {
namespace {

// The turrets so far that a weak device might have frozen.
struct CostlyTurrets {
  uint32_t count = 0;
};

// In the view's space. Empty for none.
std::optional<Vector3> TargetOf(const TileEntity& building) {
  const TileEntity* target = building.TargetEntity();
  if (target && target->Status().Alive()) return target->ViewPosition();
  if (IsBeingBuiltOrUpgraded(building)) return building.ViewPosition() + Vector3{-5, 0, -5};
  return std::nullopt;
}

// [1/s] the share of the way that it turns; whatever casts quickly has to turn quickly.
float TurningSpeedOf(const TileEntity& building) {
  constexpr float kTurnSpeed = 180;
  const config::AbilityTemplate* ability = building.Abilities().PrimaryAbility();
  const float forCast = ability && ability->castTime > 0 ? kTurnSpeed / ability->castTime : 0;
  return std::max(forCast, building.TemplateAsBuilding()->turningSpeed);
}

}  // namespace

REGISTER_COMPONENT(TurretViewComponent);

void TurretViewComponent::Declare(Settings& settings) {
  BuildingAspect::Declare(settings);
  aim_.Declare(settings);
}

void TurretViewComponent::OnInit() {
  if (!SubView()) return;
  EntityAbilities& abilities = Entity().Abilities();
  ListenWhileBound(abilities.onStartCast, [this](auto&, auto&) { Play("Cast", ClipWrap::kOnce); });
  ListenWhileBound(abilities.casted, [this](auto&, auto&) { Play("Attack", ClipWrap::kOnce); });
  ListenWhileBound(Entity().onVariantChanged, [this](auto) { BeginIdle(); });
  BeginIdle();
  if (ShouldFreeze()) Freeze();
}

void TurretViewComponent::BeginIdle() {
  armed_ = false;
  SubView()->StopAnimation();
  SubView()->PlayAnimation("Idle", ClipWrap::kLoop, BuildingSubViewComponent::From::kAnywhere,
                           /*force=*/true);
}

// Every second one of the higher levels, where nothing is fought.
bool TurretViewComponent::ShouldFreeze() const {
  constexpr int32_t kLastCheapLevel = 3;
  return Entity().World().Setup().IsPeaceful() && Service<VornDevice>().isLowPerformance &&
         Entity().Template().level > kLastCheapLevel && Service<CostlyTurrets>().count++ % 2 == 0;
}

void TurretViewComponent::Freeze() {
  SubView()->ForceDisableAnimation();
  LodView::UnSkin(Object().GetInChildren<SkinnedRenderer>());
  SubView()->Object().SetRotation(Euler(0, Scene::Current().chance.GetFloat() * 360, 0));
}

void TurretViewComponent::OnLateFrame() {
  BuildingSubViewComponent* subView = IsRunning() ? SubView() : nullptr;
  if (!subView) return;
  const std::optional<Vector3> target = TargetOf(Entity());

  // Once it is armed its own clips are playing, which must not be held at their start.
  if (target && !armed_) subView->StopAnimation();
  if (target && subView->TurretNode()) {
    if (!armed_) armed_ = subView->ArmAnimation();
    aim_.Turn(*subView->TurretNode(), *target, TurningSpeedOf(Entity()));
  } else if (std::exchange(armed_, false)) {
    subView->DisarmAnimation();
  }
}

}  // namespace vorn
