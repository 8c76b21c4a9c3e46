/*
 * Flies a thrown minion's model along a parabola from its origin to its entity's place. While
 * path_ is set, OnUpdate moves the model and the troop view is disabled; arrival or death ends
 * both through EndFlight.
 */
#include "view/troops/minion_view_component.h"

#include "engine/scene/scene.h"
#include "sim/combat/entity_minion.h"
#include "view/troops/troop_view_component.h"
#include "view/world/tile_view_utils.h"

namespace vorn {
namespace {

constexpr float kThrowHeight = 3;     // [tiles]
constexpr float kLandSeconds = 0.5f;  // before it arrives

void SetTroopViewEnabled(const SceneObject& model, bool enabled) {
  if (auto* troop = model.Get<TroopViewComponent>()) troop->SetEnabled(enabled);
}

}  // namespace

void MinionViewComponent::OnInit() {
  path_.reset();
  // The model may have served a minion before, and now one of its kind that wasn't thrown.
  const auto* minion = Entity().FindComponent<EntityMinion>();
  // With path_ empty, OnUpdate does nothing and the troop view keeps the model.
  if (!minion) return;

  SetTroopViewEnabled(Object(), false);
  const Vector3 origin = TileViewUtils::ModelToView(minion->Origin());
  Object().SetPosition(origin);
  path_.emplace(origin, Entity().ViewPosition(), kThrowHeight);
  path_->dontApplyRotation = true;
  travelSeconds_ = minion->TravelTime();
  flownSeconds_ = 0;
  isLanding_ = false;
  Entity().onAnimationEvent.Raise("MinionSpin");
}

void MinionViewComponent::OnUpdate() {
  if (!path_) return;
  const Vector3 away = Object().Position() - Entity().ViewPosition();
  // The model faces away from its landing place. Height is dropped so that it doesn't tilt, and
  // straight above the target there is no direction to take.
  if (const Vector3 level{away.x, 0, away.z}; !NearlyEqual(level, {})) {
    Object().SetRotation(LookRotation(level));
  }
  flownSeconds_ += SceneClock().DeltaTime();
  // The entity may move during the flight, so the end of the path follows it.
  path_->UpdateTargetPosition(Entity().ViewPosition());
  path_->Tick(Object(), travelSeconds_, flownSeconds_);

  const float secondsLeft = travelSeconds_ - flownSeconds_;
  // Raised once; a flight shorter than kLandSeconds gets it in the first update.
  if (secondsLeft < kLandSeconds && !std::exchange(isLanding_, true)) {
    Entity().onAnimationEvent.Raise("MinionLand");
  }
  if (secondsLeft <= 0) EndFlight();
}

void MinionViewComponent::EndFlight() {
  path_.reset();
  SetTroopViewEnabled(Object(), true);
}

}  // namespace vorn
