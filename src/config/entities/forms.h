// The forms of a troop, such as robot and vehicle: which there are, and how long a change takes.
#pragma once

#include <cstdint>
#include <vector>

#include "records/config/enums.h"

namespace vorn {

struct QueryEnv;

inline bool IsAltForm(config::TransformedFormType form) {
  return form != config::TransformedFormType::Main;
}

// ---- Times of a change [s] ----

// Of its animation, in battles and in peaceful worlds; 0 when the identity doesn't tell.
float GetTransformTime(const config::TroopIdentityTemplate* identity,
                       config::TransformedFormType fromForm, config::TransformedFormType toForm);
float GetHeroTransformTime(const config::TroopIdentityTemplate* identity,
                           config::TransformedFormType fromForm,
                           config::TransformedFormType toForm);

// Of the change itself, and of the pause that it forces on the entity.
float GetChangeToTime(const config::FormChangeTemplate* change,
                      config::TransformedFormType fromForm, config::TransformedFormType toForm);
float GetChangeToPauseTime(const config::FormChangeTemplate* change,
                           config::TransformedFormType fromForm,
                           config::TransformedFormType toForm);

// ---- What changes the form ----

// The technique that belongs to the form; null when there is none.
const config::TechniqueTemplate* GetTechniqueForForm(const config::TroopUpgradePath* upgradePath,
                                                     config::TransformedFormType form);

// The form of a technique, or of a troop that drives in. Main without an entrance, but Alt1 without
// a technique.
config::TransformedFormType GetTransformedForm(const config::TechniqueTemplate* technique);
config::TransformedFormType GetTransformedForm(const config::EntranceTemplate* entrance);

// Whether any of the troop's techniques changes its form.
bool HasChangeForm(const config::TroopTemplate* troop);

// The vehicles in which a troop can drive about the home base.
std::vector<const config::CanvasVehicleFormForTransformedFormTemplate*>
GetAvailableCanvasVehicleFormData(const config::TroopIdentityTemplate* identity);
bool HasCanvasVehicleFormToChangeTo(const config::TroopTemplate* troop);

// ---- What depends on the form ----

// The form whose model has the animations of all changes.
config::TransformedFormType GetFormWithTransformAnimations(
    const config::TroopIdentityTemplate* identity);

config::TransformedFormType GetFormTypeForSpaceBridgeArrival(
    const QueryEnv& env, const config::TroopIdentityTemplate* identity);

}  // namespace vorn
