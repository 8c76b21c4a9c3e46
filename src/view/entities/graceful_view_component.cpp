/*
 * Keeps a view bound after its entity is removed, until a delay and, if wanted, the last particles
 * have passed. The removal event starts Linger, which releases the view at its end. OnRelease then
 * restores what was hidden, so that the model can be used again.
 */
#include "view/entities/graceful_view_component.h"

#include <algorithm>

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "sim/world/entity/tile_entity.h"
#include "view/entities/entity_view.h"

namespace vorn {

REGISTER_COMPONENT(GracefulViewComponent);

void GracefulViewComponent::Declare(Settings& settings) {
  ViewComponent::Declare(settings);
  settings.Add("emittersToStopWhenRemoved", emittersToStopWhenRemoved_);
  settings.Add("objectsToHideWhenRemoved", objectsToHideWhenRemoved_);
  settings.Add("secondsUntilDestruction", secondsUntilDestruction_);
  settings.Add("destroyAfterAllParticlesAreDead", destroyAfterAllParticlesAreDead_);
}

void GracefulViewComponent::OnInit() {
  ListenWhileBound(Entity().removed, [this](TileEntity&) {
    Object().SetActive(true);
    // An inactive parent would keep the routine from running, so the view is released now.
    if (!Object().IsActiveInHierarchy()) return View().Release();
    lingering_ = true;
    ShowAlive(false);
    Start(Linger());
  });
}

FrameRoutine GracefulViewComponent::Linger() {
  co_await Seconds(secondsUntilDestruction_);
  const auto isSmoking = [](const Particles* emitter) { return emitter && emitter->LiveCount(); };
  // With 2 seconds set and particles still alive then, it looks again each frame until no emitter
  // has any.
  while (destroyAfterAllParticlesAreDead_ &&
         std::ranges::any_of(emittersToStopWhenRemoved_, isSmoking)) {
    co_await NextFrame();
  }
  View().Release();
}

// Hiding the world ends the routine, after which nobody would release the view.
void GracefulViewComponent::OnDisabled() {
  if (lingering_) View().Release();
}

void GracefulViewComponent::OnRelease() {
  // Clearing the flag also keeps a later OnDisabled from releasing twice.
  if (std::exchange(lingering_, false)) ShowAlive(true);
}

void GracefulViewComponent::ShowAlive(bool alive) {
  for (Particles* emitter : emittersToStopWhenRemoved_) {
    if (emitter) emitter->emits = alive;
  }
  SceneObjectUtils::SetAllActive(alive, objectsToHideWhenRemoved_);
}

}  // namespace vorn
