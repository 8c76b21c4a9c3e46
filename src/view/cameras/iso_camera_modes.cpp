// How the IsoCamera hands itself to a special mode. It keeps the latest one only.

#include "session/client.h"
#include "session/session.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/world_entities.h"
#include "view/cameras/camera_modes.h"
#include "view/cameras/iso_camera.h"

namespace vorn {

// A mode that is easing back still counts as active. One that has ended stays in specialCamera_
// until the next replaces it, so the pointer alone does not tell.
bool IsoCamera::HasActiveSpecialCamera() const {
  return specialCamera_ && specialCamera_->IsRunning();
}

// The old mode has to go back at once, and first: the new one notes the camera's pose as it
// starts, and would otherwise take the old mode's view for the player's.
void IsoCamera::StartMode(std::unique_ptr<SpecialCamera> mode, const TileEntity& entity) {
  CancelMode(/*immediate=*/true);
  specialCamera_ = std::move(mode);
  specialCamera_->StartFollowingEntity(entity);
  // The mode holds a bare pointer to the entity, so it must not outlast the entity's world.
  onWorldEnding_ = entity.World().ending.Subscribe([this] { RemoveSpecialCamerasImmediately(); });
}

void IsoCamera::CancelMode(bool immediate) {
  if (!HasActiveSpecialCamera()) return;
  specialCamera_->CancelCamera(immediate);
  smoothPos_ = Position();  // or it would go back to where the mode had taken it
}

void IsoCamera::RemoveSpecialCamerasImmediately() {
  CancelMode(/*immediate=*/true);
}

void IsoCamera::StartFollowingEntityForTechnique(const TileEntity& entity) {
  if (!Tunables().TechniqueCam_Enabled) return;
  StartMode(std::make_unique<TechniqueCamera>(*theCamera), entity);
}

void IsoCamera::StopFollowingEntityForTechnique(const TileEntity& entity) {
  auto* technique = dynamic_cast<TechniqueCamera*>(specialCamera_.get());
  // Cancelling again on the way back would start the full return time afresh.
  if (technique && !technique->IsReturning()) {
    technique->StopFollowingEntity(entity, /*immediate=*/false);
  }
}

void IsoCamera::EditModeStarted(const TileEntity* entity) {
  if (!Tunables().Camera_EditCamEnabled || HasActiveSpecialCamera()) return;
  const TileWorld* world = PrimaryWorld();
  // Without an entity the castle stands in, and EditCamera is told which of the two it got. If
  // there is neither, no mode starts.
  const TileEntity* target = entity || !world ? entity : world->Entities().FindCastle();
  if (target) StartMode(std::make_unique<EditCamera>(*theCamera, entity != nullptr), *target);
}

void IsoCamera::EditModeEnded() {
  CancelMode(/*immediate=*/false);
}

// A running mode of another kind is left alone, yet still returned. The result can also be null,
// or a mode that has ended.
SpecialCamera* IsoCamera::StartFollowingEntityForCanvasZoom(const TileEntity* selected) {
  if (!HasActiveSpecialCamera()) {
    if (selected) StartMode(std::make_unique<CanvasCloseUpCamera>(*theCamera), *selected);
  } else if (dynamic_cast<CanvasCloseUpCamera*>(specialCamera_.get())) {
    selected ? specialCamera_->StartFollowingEntity(*selected) : CancelMode(/*immediate=*/false);
  }
  return specialCamera_.get();
}

void IsoCamera::StartCanvasIntro(const TileEntity& castle) {
  StartMode(std::make_unique<CanvasIntroCamera>(*theCamera), castle);
}

}  // namespace vorn
