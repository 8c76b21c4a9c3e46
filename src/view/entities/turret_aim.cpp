/*
 * Eases a turret's rotation towards a target, frame by frame.
 */
#include "view/entities/turret_aim.h"

#include "engine/scene/scene.h"
#include "engine/templates/settings.h"

namespace vorn {

void TurretAim::Declare(Settings& settings) {
  settings.Add("rotationOffsetY", rotationOffsetY_);
  settings.Add("rotationOffsetZ", rotationOffsetZ_);
}

void TurretAim::Turn(SceneObject& turret, Vector3 target, float pace) const {
  const Vector3 way = target - turret.Position();
  // The height difference is dropped, so a higher target doesn't tilt the turret.
  const Quaternion aim = LookRotation({way.x, 0, way.z}) * AngleAxis(rotationOffsetY_, kViewUp) *
                         AngleAxis(rotationOffsetZ_, kViewForward);
  // At pace 5 and 0.02 s a frame, a tenth of the remaining turn is made, so it slows towards the
  // end.
  turret.SetRotation(Slerp(turret.Rotation(), aim, pace * SceneClock().DeltaTime()));
}

}  // namespace vorn
