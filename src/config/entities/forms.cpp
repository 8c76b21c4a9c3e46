/*
 * Answers questions about a troop's forms from its identity, its techniques and the record of a
 * form change. The four time queries run through one search for a pair of forms and differ in the
 * list searched and in the value used when the pair isn't listed. The other queries either scan
 * techniques or vehicles for one that fits, or read a single field with a default for a missing
 * record.
 */
#include "config/entities/forms.h"

#include "config/entities/query_env.h"
#include "config/entities/techniques.h"
#include "config/entities/troops.h"
#include "foundation/collections/lists.h"
#include "records/config/combat.h"
#include "records/config/entity.h"

namespace vorn {

using config::TransformedFormType;

namespace {

// The pair has a direction: an entry from Main to Alt1 says nothing about the way back. Of several
// entries for one pair the first counts.
float FindTime(const std::vector<config::TransformedTypeTimeTemplate>& times,
               TransformedFormType fromForm, TransformedFormType toForm, float otherwise) {
  const auto* found = Find(times, [&](const config::TransformedTypeTimeTemplate& time) {
    return time.fromForm == fromForm && time.toForm == toForm;
  });
  return found ? found->time : otherwise;
}

}  // namespace

float GetTransformTime(const config::TroopIdentityTemplate* identity, TransformedFormType fromForm,
                       TransformedFormType toForm) {
  return identity ? FindTime(identity->transformTimes, fromForm, toForm, 0) : 0;
}

float GetHeroTransformTime(const config::TroopIdentityTemplate* identity,
                           TransformedFormType fromForm, TransformedFormType toForm) {
  return identity ? FindTime(identity->transformHeroTimes, fromForm, toForm, 0) : 0;
}

float GetChangeToTime(const config::FormChangeTemplate* change, TransformedFormType fromForm,
                      TransformedFormType toForm) {
  if (!change) return 0;
  // Without an entry for the pair only the target form matters. Main to Alt1 then takes
  // ChangeToAltTime, and Alt1 to Main takes ChangeToMainTime.
  return FindTime(change->ChangeTimes, fromForm, toForm,
                  IsAltForm(toForm) ? change->ChangeToAltTime : change->ChangeToMainTime);
}

float GetChangeToPauseTime(const config::FormChangeTemplate* change, TransformedFormType fromForm,
                           TransformedFormType toForm) {
  if (!change) return 0;
  // Chosen like the time of the change, but from lists and defaults of its own, so the pause may
  // differ from the change in length.
  return FindTime(change->ChangePauseTimes, fromForm, toForm,
                  IsAltForm(toForm) ? change->ChangeToAltPauseTime : change->ChangeToMainPauseTime);
}

const config::TechniqueTemplate* GetTechniqueForForm(const config::TroopUpgradePath* upgradePath,
                                                     TransformedFormType form) {
  for (const config::TechniqueTemplate* technique : GetTechniques(upgradePath)) {
    // The list can hold nulls, hence the check. The first technique of the form wins.
    if (technique && technique->transformedForm == form) return technique;
  }
  return nullptr;
}

TransformedFormType GetTransformedForm(const config::TechniqueTemplate* technique) {
  return technique ? technique->transformedForm : TransformedFormType::Alt1;
}

TransformedFormType GetTransformedForm(const config::EntranceTemplate* entrance) {
  return entrance ? entrance->transformedForm : TransformedFormType::Main;
}

bool HasChangeForm(const config::TroopTemplate* troop) {
  for (const config::TechniqueTemplate* technique : GetTechniques(troop)) {
    if (technique && technique->changeForm()) return true;
  }
  return false;
}

std::vector<const config::CanvasVehicleFormForTransformedFormTemplate*>
GetAvailableCanvasVehicleFormData(const config::TroopIdentityTemplate* identity) {
  std::vector<const config::CanvasVehicleFormForTransformedFormTemplate*> available;
  if (!identity) return available;
  // Has to be a reference: the result keeps the addresses of these elements, and a copy would be
  // gone after each round. The pointers hold as long as the identity's list does.
  for (const auto& vehicle : identity->canvasVehicleBehaviours) {
    const config::CanvasVehicleFormTemplate* behaviour = vehicle.canvasVehicleBehaviour();
    // A vehicle counts only if its behaviour exists and has a form change.
    if (behaviour && behaviour->changeForm()) available.push_back(&vehicle);
  }
  return available;
}

bool HasCanvasVehicleFormToChangeTo(const config::TroopTemplate* troop) {
  return !GetAvailableCanvasVehicleFormData(GetTroopIdentity(troop)).empty();
}

TransformedFormType GetFormWithTransformAnimations(const config::TroopIdentityTemplate* identity) {
  return identity ? identity->formWithTransformAnimations : TransformedFormType::Main;
}

TransformedFormType GetFormTypeForSpaceBridgeArrival(
    const QueryEnv& env, const config::TroopIdentityTemplate* identity) {
  // The identity's choice needs the client feature switched on; with it off, or without an
  // identity, the arrival is in Alt1.
  return identity && env.spaceBridgeArrivalForm ? identity->formToAppearAsInSpaceBridge
                                                : TransformedFormType::Alt1;
}

}  // namespace vorn
