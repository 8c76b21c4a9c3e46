// Sends a troop on a journey as a vehicle: it changes into one of its vehicle forms, another
// navigation drives it, and at the end it changes back and has its own navigation again. At home
// that is for show; in a battle it is the way to a far target.
#pragma once

#include <optional>
#include <span>

#include "sim/movement/journeys/queued_journey.h"
#include "sim/world/entity/entity_component.h"

namespace vorn {

class CanvasChangedFormNav;

class EntityCanvasChangeForm : public EntityComponent {
 public:
  EntityCanvasChangeForm() { SetTicking(false); }
  void Tick(float deltaTime) override;

  // The troop stands still for about a second first. A journey under way is rerouted. Whoever asks
  // a troop without a vehicle form will find it where it was.
  void StartJourney(float x, float y) { Queue({.destination = {x, y}}); }
  void StartAimlessJourney() { Queue({.isAimless = true}); }
  // At once, through these points.
  void StartDispatchJourney(std::span<const Vector3> dispatchPath);
  void CancelJourney();  // it is itself again, wherever it was
  bool IsInProgress() const { return queuedStartJourney_ || vehicleNavigation_; }

 private:
  void Queue(QueuedJourney journey);
  bool CountDown(float deltaTime);
  void DoStartJourney(const QueuedJourney& journey);
  bool BoardRandomVehicle();
  void QueueEnd();
  void EndJourney();
  void ChangeForm(bool toAlt);

  float countDown_ = 0;  // [s] until what is queued happens
  std::optional<QueuedJourney> queuedStartJourney_;
  bool queuedEndJourney_ = false;

  // During a journey.
  const config::CanvasVehicleFormForTransformedFormTemplate* vehicleForm_ = nullptr;
  CanvasChangedFormNav* vehicleNavigation_ = nullptr;
  EntityNavigation* prevNavigation_ = nullptr;
  bool couldAutoCast_ = false;
};

}  // namespace vorn
