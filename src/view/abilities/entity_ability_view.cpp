/*
 * Listens to an entity's abilities and turns their casts into sounds, effects, a beam and camera
 * shake. A looping sound is held in a map by its key: starts of a cast push its end further away,
 * and OnUpdate stops it once that time has passed. Other sounds are posted once and not kept. A
 * filter decides whether a sound or a feedback effect may be played at all, and is told of a sound
 * only once it has been posted. The beam is driven by the same events and stepped in OnUpdate.
 */
#include "view/abilities/entity_ability_view.h"

#include "config/entities/assets.h"
#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "records/config/combat.h"
#include "session/client.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/entity_technique.h"
#include "view/cameras/iso_camera.h"
#include "view/effects/vfx_nodes.h"
#include "view/effects/vfx_utils.h"
#include "view/effects/world_view_filter.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// Strength and length come from the tunables. A scale that is not listed gives an empty shake,
// which HandleCasted tests for before it touches the camera.
ScreenShake ShakeOfCast(config::ScreenShakeScale scale) {
  const GameFeatures& of = Tunables();
  switch (scale) {
    case config::ScreenShakeScale::LowShake:
      return {of.Battle_AbilityScreenShakeIntensityLow, of.Battle_AbilityScreenShakeTimeLow};
    case config::ScreenShakeScale::MidShake:
      return {of.Battle_AbilityScreenShakeIntensityMed, of.Battle_AbilityScreenShakeTimeMed};
    case config::ScreenShakeScale::HighShake:
      return {of.Battle_AbilityScreenShakeIntensityHigh, of.Battle_AbilityScreenShakeTimeHigh};
    default:
      return {};
  }
}

}  // namespace

void EntityAbilityView::OnInit() {
  // With battle effects switched off nothing is listened to, so the map and the beam stay empty
  // and the other overrides find nothing to do.
  if (!Entity().World().Tunables().Display_BattleEffects) return;
  EntityAbilities& abilities = Entity().Abilities();
  ListenWhileBound(abilities.onStartCast, [this](const Ability& ability, CastData& cast) {
    HandleOnStartCastAbility(ability, cast);
  });
  ListenWhileBound(abilities.casted,
                   [this](const Ability& ability, CastData& cast) { HandleCasted(ability, cast); });
  ListenWhileBound(abilities.onCancelCast,
                   [this](const Ability& ability) { HandleCancelCast(ability); });
}

void EntityAbilityView::OnUpdate() {
  StopLoops(/*all=*/false);
  beam_.Step(SceneClock().DeltaTime());
}

// Release comes through here too, so neither a loop nor a beam outlasts the view.
void EntityAbilityView::OnKilled() {
  StopLoops(/*all=*/true);
  beam_.DestroyBeam();
}

// Without `all`, only loops past their end are stopped: a last counted shot at 10 s ends the loop
// in the first update after 10.5 s. The entry goes together with the sound, so that the next cast
// can start the loop anew. The clock must be the unscaled one, as it is in PlayCastSound.
void EntityAbilityView::StopLoops(bool all) {
  std::erase_if(burstByEvent_, [&](const auto& entry) {
    const auto& [event, burst] = entry;
    if (!all && !burst.ShouldFinishLoop(SceneClock().UnscaledTime())) return false;
    Service<Sound>().PostStopEvent(event, &Object());
    return true;
  });
}

// ---- A cast starts ----

void EntityAbilityView::HandleOnStartCastAbility(const Ability& ability, const CastData& cast) {
  PlayCastSound(ability);
  ShowCastOverlay(ability, cast);

  if (!cast.target) return;
  const auto* feedback = VFXUtils::FindFeedback(ability.feedbackGroup(), cast.target->Template());
  // The filter is asked only when there is an effect to show.
  if (feedback && Service<WorldViewFilter>().TryTrigger(WorldVFXType::StartCast)) {
    SpawnEffect(feedback, cast, cast.targetPosition);
  }
}

void EntityAbilityView::PlayCastSound(const Ability& ability) {
  const std::string& key = ability.soundKey;
  auto burst = burstByEvent_.find(key);
  WorldViewFilter& filter = Service<WorldViewFilter>();
  // A loop that is already in the map is not posted again; the filter has a say in the start of a
  // sound, not in how long it goes on.
  if (burst == burstByEvent_.end() && filter.CanTrigger(WorldVFXType::CastedSound)) {
    Sound& sound = Service<Sound>();
    const bool loops = key.ends_with("_loop");
    // One shot is expected for each post-cast time. With three of them, the first three starts
    // each move the end of the loop, and a fourth leaves it where it is. With none, the next
    // update ends the loop.
    if (loops) burst = burstByEvent_.try_emplace(key, ability.postCastTimes.size()).first;
    // A loop is posted under its bare key and on this object, because StopLoops names the same
    // pair to stop it.
    if (loops ? sound.PostEvent(key, &Object()) : sound.PostPrefixed(key, "_start")) {
      filter.Triggered(WorldVFXType::CastedSound);
    }
  }
  // This counts the shot that has just created the entry as well as later ones.
  if (burst != burstByEvent_.end()) burst->second.ShotFired(SceneClock().UnscaledTime());
}

void EntityAbilityView::ShowCastOverlay(const Ability& ability, const CastData& cast) const {
  const config::MavelAsset* overlay = ability.castOverlay();
  if (!overlay) return;
  if (!ability.castOverlayAtCaster || !cast.producer) {
    return SpawnEffect(overlay, cast, cast.targetPosition);
  }
  // On a node the overlay is attached to it; an entity without that node gets it at the caster's
  // centre.
  if (SceneObject* node = FindEntityNode(&Entity(), ability.vfxNode)) {
    VFXUtils::SpawnOn(overlay, node);
  } else {
    SpawnEffect(overlay, cast, cast.producer->CenterPosition());
  }
}

// What a charging vehicle does, it does with its ram.
void EntityAbilityView::SpawnEffect(const config::MavelAsset* asset, const CastData& cast,
                                    Vector3 position) const {
  const EntityTechnique* technique = cast.producer ? cast.producer->Technique() : nullptr;
  const SceneObject* ram = technique && technique->TechniqueIsInProgress()
                               ? FindEntityNode(&Entity(), config::VFXNodeType::VehicleRam)
                               : nullptr;
  // The ram's node is already in view coordinates, while the given position is the model's and has
  // to be converted.
  if (ram) {
    VFXUtils::Spawn(asset, ram->Position(), ram->Rotation());
  } else {
    VFXUtils::Spawn(asset, TileViewUtils::ModelToView(position));
  }
}

// ---- It lands, or is cancelled ----

void EntityAbilityView::HandleCasted(const Ability& ability, const CastData& cast) {
  WorldViewFilter& filter = Service<WorldViewFilter>();
  // The filter hears of the sound only if it was really posted, so a key without a hit sound does
  // not count.
  if (filter.CanTrigger(WorldVFXType::AttackedSound) &&
      Service<Sound>().PostPrefixed(ability.soundKey, "_hit")) {
    filter.Triggered(WorldVFXType::AttackedSound);
  }
  // The beam reads its template without a test, so an ability without one must not get there.
  if (ability.beamTemplate()) beam_.HandleAbilityCasted(ability, cast);

  const ScreenShake shake = ShakeOfCast(ability.screenShake);
  const WorldView* worldView = WorldView::Current();
  if (shake && worldView && worldView->camera) {
    worldView->camera->Shake(shake.intensity, shake.duration);
  }
}

void EntityAbilityView::HandleCancelCast(const Ability& ability) {
  if (const auto burst = burstByEvent_.find(ability.soundKey); burst != burstByEvent_.end()) {
    // The loop is not cut off: later shots no longer prolong it, and it runs out at the end set by
    // the last one, at most half a second after that shot.
    burst->second.Cancelled();
  } else {
    Service<Sound>().PostPrefixed(ability.soundKey, "_death");
  }
  beam_.DestroyBeam();
}

}  // namespace vorn
