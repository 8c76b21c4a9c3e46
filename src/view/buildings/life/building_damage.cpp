/*
 * Shows the harm done to a building as hit effects, shaking, smoke and finally rubble. The
 * constructor subscribes to the entity's status: attacks lead to hits and shakes, and changes of
 * health choose the smoke. UpdateShake has to be called on each frame to move the model, while
 * ShowFall ends the smoke and plays the destruction. The building has to outlive this object,
 * which keeps a reference to it.
 */
#include "view/buildings/life/building_damage.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "config/entities/buildings.h"
#include "config/game_data.h"
#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "records/config/entity.h"
#include "records/config/view.h"
#include "sim/combat/abilities/attack_data.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"
#include "view/buildings/building_view_utils.h"
#include "view/cameras/camera_shakes.h"
#include "view/effects/vfx_fade_out.h"
#include "view/effects/vfx_utils.h"
#include "view/effects/world_view_filter.h"
#include "view/world/world_view.h"

namespace vorn {

// A record with an effect group uses that group's rubble, and only one without a group uses the
// global one. If the choice is empty, the baseplate's is tried, and the result may still be null.
const config::MavelAsset* GetRubble(const TileEntity& building) {
  const config::BuildingTemplate& record = *building.TemplateAsBuilding();
  const config::MavelAsset* own = record.fxGroup()
                                      ? record.fxGroup()->destroyed()
                                      : building.World().Data().Globals().buildingDestroyed();
  return own || !record.baseplate() ? own : record.baseplate()->destroyedPrefab();
}

void ShowRubble(const TileEntity& building) {
  if (!building.World().Tunables().Display_BattleEffects) return;
  if (SceneObject* rubble = ShowInWorld(GetRubble(building), building.ViewPosition())) {
    // Or a row of fallen walls would be a row of equal heaps.
    rubble->SetRotation(Euler(0, 90.0f * Scene::Current().chance.Range(0, 4), 0));
  }
}

// The model's rotation at this moment is what every shake swings around, so it has to be at rest
// here.
BuildingDamage::BuildingDamage(TileEntity& building, SceneObject& model)
    : building_(building),
      model_(&model),
      fx_(building.TemplateAsBuilding()->fxGroup()),
      atRest_(model.LocalRotation()) {
  onAttack_ = building.Status().receivedAttack.Subscribe(
      [this](EntityStatus&, AttackData& attack) { HandleReceivedAttack(attack); });
  if (IsAtHome(building.World())) return;  // where it repairs itself
  onHealth_ = building.Status().healthChanged.Subscribe([this](EntityStatus&) { ShowSmoke(); });
  // A building can already be damaged when its view is made, so this doesn't wait for a change of
  // health.
  ShowSmoke();
}

void BuildingDamage::HandleReceivedAttack(const AttackData& attack) {
  constexpr double kSecondsBetweenHits = 0.2;
  const GameFeatures& tunables = building_.World().Tunables();
  if (attack.damage > 0 && Service<WorldViewFilter>().TryTrigger(WorldVFXType::Attacked) &&
      tunables.Display_BattleEffects) {
    const double now = SceneClock().Time();
    if (lastHitTime_ && now - *lastHitTime_ <= kSecondsBetweenHits) return;
    // The time moves only when a hit is shown, so steady fire can't hold the effect back: of hits
    // at 0, 0.15 and 0.25 seconds, the first and the third show.
    lastHitTime_ = now;
    ShowHit();
  }
  if (attack.shake > 0) {
    // A new shake replaces the strength and time of the one still running; they don't add up.
    shakeStrength_ = building_.TemplateAsBuilding()->shakeFactor * attack.shake;
    shakeSecondsLeft_ = tunables.BuildingShake_Time;
  }
}

void BuildingDamage::ShowHit() {
  const Vector3 place = building_.ViewPosition();
  const config::Globals& globals = building_.World().Data().Globals();
  VFXUtils::Spawn(fx_ && fx_->onDamage() ? fx_->onDamage() : globals.buildingDamage(), place);
}

void BuildingDamage::ShowSmoke() {
  const EntityStatus& status = building_.Status();
  // A dead building gets no new smoke; what it still has is ended by ShowFall.
  if (!status.Alive() || !building_.World().Tunables().Display_BattleEffects) return;
  const float health = status.HealthRatio();
  // The bounds belong to the milder level: 0.75 gives 0, 0.25 gives 1, and 0.2 gives 2.
  const int32_t level = health < 0.25f ? 2 : health < 0.75f ? 1 : 0;
  // Health changes far more often than the level, and without this each change would restart the
  // smoke. Healing passes here too, so going from 0.7 to 0.8 ends it.
  if (level == std::exchange(damageLevel_, level)) return;
  EndSmoke();
  if (fx_ && level > 0) {
    smoke_ = VFXUtils::Spawn(level == 2 ? fx_->damagedHigh() : fx_->damagedLow(),
                             building_.ViewPosition());
  }
}

void BuildingDamage::EndSmoke() {
  // The handle is emptied at the same time, so the same smoke isn't ended twice.
  VFXFadeOut::FadeOrDestroy(std::exchange(smoke_, {}));
}

void BuildingDamage::UpdateShake() {
  const WorldView* view = WorldView::Current();
  // While the tick rate is 0 the model holds its pose and the remaining time is kept; this also
  // guards the division below.
  if (shakeSecondsLeft_ <= 0 || !view || view->GetTickRate() <= 0) return;
  const float rate = view->GetTickRate();
  // Stopping at exactly 0 matters: every sine is then 0, the tremble is no rotation, and the last
  // step leaves the model at rest.
  shakeSecondsLeft_ = std::max(0.0f, shakeSecondsLeft_ - SceneClock().DeltaTime() / rate);

  const auto swing = [&](float period, float magnitude) {
    return rate * std::sin(shakeStrength_ * period * shakeSecondsLeft_) * shakeStrength_ *
           magnitude;
  };
  const GameFeatures& tunables = building_.World().Tunables();
  const Vector3 axis{swing(tunables.BuildingShake_PeriodX, tunables.BuildingShake_MagnitudeX),
                     swing(tunables.BuildingShake_PeriodY, tunables.BuildingShake_MagnitudeY),
                     swing(tunables.BuildingShake_PeriodZ, tunables.BuildingShake_MagnitudeZ)};
  // The axis with a w of 1, brought to unit length, is a rotation whose half angle has the axis'
  // length as its tangent: 0.1 gives about 11.4 degrees.
  const float length = std::sqrt(SqrMagnitude(axis) + 1);
  const Quaternion tremble{axis.x / length, axis.y / length, axis.z / length, 1 / length};
  // Starts from the resting rotation, not the current one, or the swings would pile up over the
  // frames.
  model_->SetLocalRotation(tremble * atRest_);
}

void BuildingDamage::ShowFall() {
  constexpr int32_t kLeastWidthThatShakes = 3;  // [tiles]
  // Stands before the check of the tunable, so that smoke ends even where battle effects are off.
  EndSmoke();
  if (!building_.World().Tunables().Display_BattleEffects) return;
  if (GetBuildingType(*building_.TemplateAsBuilding()) == config::BuildingType::Castle) {
    Service<Sound>().PostEvent("castle_win");
  }
  if (fx_) {
    VFXUtils::Spawn(fx_->onDeath(), building_.ViewPosition());
    const int32_t width = building_.Position().TileWidth();
    // A shake named by the group comes first. AutoShake goes by width: 2 tiles don't shake the
    // camera, while 4 shake it with 4.
    if (fx_->destroyedShake != config::ScreenShakeScale::AutoShake) {
      ShakeWorldCamera(fx_->destroyedShake);
    } else if (width >= kLeastWidthThatShakes) {
      ShakeWorldCamera(width, width);
    }
  }
  ShowRubble(building_);
}

}  // namespace vorn
