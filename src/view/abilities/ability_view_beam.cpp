/*
 * Keeps one pooled beam effect stretched from a caster to its target. A cast takes or keeps the
 * effect and restarts a countdown; Step then moves both ends until the time runs out and the
 * effect is given back.
 */
#include "view/abilities/ability_view_beam.h"

#include "records/config/combat.h"
#include "sim/combat/abilities/ability_spawns.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/tile_entity.h"
#include "view/effects/beam_effects.h"
#include "view/effects/vfx_nodes.h"
#include "view/effects/vfx_utils.h"
#include "view/entities/model.h"
#include "view/world/tile_view_utils.h"

namespace vorn {

void AbilityViewBeam::HandleAbilityCasted(const config::AbilityTemplate& ability,
                                          const CastData& cast) {
  // The effect in hand belongs to the former ability's asset, so it has to go before the test
  // below, which spawns one only if there is none.
  if (std::exchange(ability_, &ability) != &ability) DestroyBeam();
  const config::BeamTemplate& beam = *ability.beamTemplate();
  if (!model_) model_ = VFXUtils::Spawn(beam.beamAsset(), {});
  cast_ = &cast;
  muzzle_ = FindEntityNode(cast.producer, ability.vfxNode);
  killCountdown_ = beam.persistTime;
  UpdateBeamPosition();
}

void AbilityViewBeam::Step(float seconds) {
  killCountdown_ -= seconds;
  killCountdown_ > 0 ? UpdateBeamPosition() : DestroyBeam();
}

void AbilityViewBeam::DestroyBeam() {
  // The handle is emptied first, so a second call finds nothing to release.
  if (SceneObject* model = std::exchange(model_, {})) ReleaseOrDestroy(*model);
}

void AbilityViewBeam::UpdateBeamPosition() {
  auto* beam = model_ ? model_->GetInChildren<TavrinBeamEffect>() : nullptr;
  // After a cancelled cast the countdown may still run with no model; destroying then does
  // nothing. A caster that is gone ends the beam early.
  if (!beam || !cast_->producer) return DestroyBeam();
  beam->SetStartPos(StartPosition());
  beam->SetEndPos(EndPosition());
}

Vector3 AbilityViewBeam::StartPosition() const {
  if (muzzle_) return muzzle_->Position();
  // A draw from the battle's own chance would change how it goes on.
  Vector3 start = GenerateSpawnPosition(*cast_, *ability_, /*deterministic=*/false);
  // Whatever height the generated point has is replaced: the ability's own, plus how high the
  // caster flies.
  start.z = ability_->projectileHeight + cast_->producer->Position().FlightHeight();
  return TileViewUtils::ModelToView(start);
}

Vector3 AbilityViewBeam::EndPosition() const {
  const TileEntity* target = cast_->target;
  if (!target) return TileViewUtils::ModelToView(cast_->targetPosition);
  return target->ViewPosition() + kViewUp * GetProjectileTargetHeight(&target->Template());
}

}  // namespace vorn
