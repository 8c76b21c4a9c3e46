#include "view/buildings/defences/turret_view_component.h"

#include <cstdint>
#include <utility>

#include "content/device/vorn_device.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "records/config/entity.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/world/entity/tile_entity.h"
#include "view/buildings/building_view_utils.h"
#include "view/entities/lod_view.h"

namespace vorn {
namespace {

// The turrets so far that a weak device might have frozen.
struct CostlyTurrets {
  uint32_t count = 0;
};

}  // namespace

REGISTER_COMPONENT(TurretViewComponent);
REGISTER_COMPONENT(TurretViewComponentBot);

// ---- A building's ----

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
  std::optional<Vector3> target = TurretAim::TargetOf(Entity());
  if (!target && IsBeingBuiltOrUpgraded(Entity())) target = TurretAim::RestingTargetOf(Entity());

  // Once it is armed its own clips are playing, which must not be held at their start.
  if (target && !armed_) subView->StopAnimation();
  if (target && subView->TurretNode()) {
    if (!armed_) armed_ = subView->ArmAnimation();
    aim_.Turn(*subView->TurretNode(), Entity(), *target);
  } else if (std::exchange(armed_, false)) {
    subView->DisarmAnimation();
  }
}

// ---- A troop's ----

void TurretViewComponentBot::Declare(Settings& settings) {
  ViewComponent::Declare(settings);
  aim_.Declare(settings);
  settings.Require("turret", turret_);
}

void TurretViewComponentBot::OnLateFrame() {
  if (!IsBound() || !turret_) return;
  const TileEntity& troop = Entity();
  if (troop.IsRemoved() || troop.World().Paused() || troop.World().Setup().IsPeaceful()) return;
  aim_.Turn(*turret_, troop,
            TurretAim::TargetOf(troop).value_or(TurretAim::RestingTargetOf(troop)));
}

}  // namespace vorn
