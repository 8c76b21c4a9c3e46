#include "sim/movement/journeys/entity_canvas_change_form.h"

#include <utility>

#include "config/entities/forms.h"
#include "config/entities/troops.h"
#include "records/config/entity.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/movement/journeys/canvas_changed_form_nav.h"
#include "sim/movement/units/entity_form_change.h"

namespace vorn {
namespace {

// [s] before it sets off, so that a group doesn't change form all at once.
constexpr float kShortestWait = 0.5f;
constexpr float kLongestWait = 1.5f;

}  // namespace

void EntityCanvasChangeForm::Tick(float deltaTime) {
  if (queuedStartJourney_) {
    if (CountDown(deltaTime)) DoStartJourney(*std::exchange(queuedStartJourney_, std::nullopt));
  } else if (queuedEndJourney_) {
    if (CountDown(deltaTime)) EndJourney();
  } else if (vehicleNavigation_ && vehicleNavigation_->IsComplete()) {
    QueueEnd();
  }
  SetTicking(IsInProgress());
}

// The entity stands still until it has run out.
bool EntityCanvasChangeForm::CountDown(float deltaTime) {
  countDown_ -= deltaTime;
  if (countDown_ >= 0) return false;
  Entity().UnpauseForComponent(*this);
  return true;
}

// ---- Setting off ----

void EntityCanvasChangeForm::Queue(QueuedJourney journey) {
  Entity().PauseForComponent(*this);
  countDown_ = World().Random("EntityCanvasChangeForm::Queue").Range(kShortestWait, kLongestWait);
  queuedStartJourney_ = journey;
  SetTicking(true);
}

void EntityCanvasChangeForm::DoStartJourney(const QueuedJourney& journey) {
  if (vehicleNavigation_) {
    Abilities().canAutoCast = false;
    vehicleNavigation_->RerouteJourney(journey);
  } else if (BoardRandomVehicle()) {
    Abilities().canAutoCast = false;
    vehicleNavigation_->StartJourney(journey);
    ChangeForm(true);
  }
}

void EntityCanvasChangeForm::StartDispatchJourney(std::span<const Vector3> dispatchPath) {
  if (!BoardRandomVehicle()) return;
  if (std::exchange(queuedEndJourney_, false) && !queuedStartJourney_) {
    Entity().UnpauseForComponent(*this);
  }
  vehicleNavigation_->StartDispatchJourney(dispatchPath);
  ChangeForm(true);
  SetTicking(true);
}

// False for a troop that has none. What is to come back afterwards is noted only by the first of
// several journeys in a row.
bool EntityCanvasChangeForm::BoardRandomVehicle() {
  const auto forms =
      GetAvailableCanvasVehicleFormData(GetTroopIdentity(Entity().TemplateAsTroop()));
  const auto* chosen = World().Random("EntityCanvasChangeForm::BoardRandomVehicle").PickOne(forms);
  if (!chosen) return false;

  if (!vehicleNavigation_) {
    prevNavigation_ = Navigation();
    couldAutoCast_ = Abilities().canAutoCast;
  }
  vehicleForm_ = *chosen;
  vehicleNavigation_ = &Entity().Add<CanvasChangedFormNav>(*vehicleForm_->canvasVehicleBehaviour());
  return true;
}

// ---- Arriving ----

// The change of form pauses the entity after this component does, so it is waited for.
void EntityCanvasChangeForm::QueueEnd() {
  vehicleNavigation_->QueuedEndJourney();
  Entity().PauseForComponent(*this);
  ChangeForm(false);
  queuedEndJourney_ = true;
}

void EntityCanvasChangeForm::CancelJourney() {
  queuedStartJourney_.reset();
  Entity().UnpauseForComponent(*this);
  if (!vehicleNavigation_) return;
  if (!queuedEndJourney_) ChangeForm(false);
  EndJourney();
}

void EntityCanvasChangeForm::EndJourney() {
  queuedEndJourney_ = false;
  if (prevNavigation_) Entity().AddComponent(*prevNavigation_).ResetNavigation();
  vehicleNavigation_->EndJourney();
  vehicleNavigation_ = nullptr;
  vehicleForm_ = nullptr;
  Abilities().canAutoCast = couldAutoCast_;
  Abilities().ResetState();
}

void EntityCanvasChangeForm::ChangeForm(bool toAlt) {
  constexpr auto kMain = config::TransformedFormType::Main;
  const config::FormChangeTemplate* change = vehicleForm_->canvasVehicleBehaviour()->changeForm();
  if (!change || !Entity().FormChange()) return;
  Entity().FormChange()->ChangeForm(change, toAlt ? kMain : vehicleForm_->form,
                                    toAlt ? vehicleForm_->form : kMain,
                                    /*forTechnique=*/false, /*forEntrance=*/false);
}

}  // namespace vorn
