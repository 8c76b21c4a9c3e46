// The navigation of a troop for as long as it is on a journey as a vehicle. It picks the kind of
// driving, and says when the journey is over: at its end or, unless it flies, at a wall.
#pragma once

#include <memory>
#include <span>

#include "sim/movement/entity_navigation.h"
#include "sim/movement/journeys/queued_journey.h"
#include "sim/movement/vehicles/banking.h"
#include "sim/movement/vehicles/vehicle_sub_navigation.h"

namespace vorn {

class VehicleSubNavigationCanvas;

class CanvasChangedFormNav : public EntityNavigation {
 public:
  explicit CanvasChangedFormNav(const config::CanvasVehicleFormTemplate& form) : form_(form) {}
  void Tick(float deltaTime) override { ApplyNavigation(deltaTime); }
  void ApplyNavigation(float deltaTime) override;
  bool ReachedTargetPosition() const override;
  bool ShouldHideOverlay() const override { return Travelling(); }

  void StartJourney(const QueuedJourney& journey);
  void StartDispatchJourney(std::span<const Vector3> dispatchPath);
  void RerouteJourney(const QueuedJourney& journey);  // nothing for an aimless one

  bool IsComplete() const { return isFinished_; }
  void QueuedEndJourney() { SetTravelling(false); }
  void EndJourney();  // the troop is back at its own height

 protected:
  Vector3 GetProjectedViewPosInternal(float deltaTime) const override;
  Quaternion GetProjectedViewOrientationInternal(float deltaTime) const override;

 private:
  void SetOff();
  VehicleSubNavigationCanvas& PathedDriving();

  const config::CanvasVehicleFormTemplate& form_;
  // Given up at the end: a home base lasts for hours, and sees thousands of journeys.
  std::unique_ptr<VehicleSubNavigation> subNavigation_;
  bool isFinished_ = false;
  bool banks_ = false;
  Banking banking_{/*radiansPerSecond=*/1};
};

}  // namespace vorn
