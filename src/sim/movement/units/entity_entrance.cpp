/*
 * A requested entrance is only stored at first; the next tick, or a direct call of
 * DoStartEntrance, puts the drive in as the entity's navigation. Later ticks poll the drive, and
 * once it is complete EndEntrance puts the former navigation back. In between, the entity carries
 * a tag, has its vehicle form and has auto-casting switched off. A combiner has no drive: its next
 * tick just changes it to its main form.
 */
#include "sim/movement/units/entity_entrance.h"

#include <utility>

#include "config/entities/troops.h"
#include "records/config/entity.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/movement/units/entity_form_change.h"
#include "sim/movement/units/entrance_navigation.h"

namespace vorn {
namespace {

using Form = config::TransformedFormType;

constexpr std::string_view kEnteringTag = "entering";

void ChangeFormForEntrance(const TileEntity& entity, const config::FormChangeTemplate* change,
                           Form vehicle, bool toVehicle) {
  if (!change || !entity.FormChange()) return;
  entity.FormChange()->ChangeForm(change, toVehicle ? Form::Main : vehicle,
                                  toVehicle ? vehicle : Form::Main, /*forTechnique=*/false,
                                  /*forEntrance=*/true);
}

}  // namespace

void EntityEntrance::StartEntrance(float x, float y) {
  queuedStartEntrance_ = {x, y};
  SetTicking(true);
}

void EntityEntrance::Tick(float /*deltaTime*/) {
  DoStartEntrance();
  if (entranceNavigation_ && entranceNavigation_->IsComplete()) EndEntrance();
  // Goes on while a drive runs. If the template has no entrance, the request is dropped and
  // ticking ends after this one tick.
  SetTicking(IsEntering());
}

void EntityEntrance::DoStartEntrance() {
  if (!queuedStartEntrance_) return;
  if (const config::EntranceTemplate* entrance = GetEntrance(&Entity().Template())) {
    Entity().AddEffectAddedTag(kEnteringTag);
    // Has to be read before the drive is added, which takes its place as the entity's navigation.
    prevNavigation_ = Navigation();
    entranceNavigation_ = &Entity().Add<EntranceNavigation>(*entrance);
    entranceNavigation_->StartEntrance(*queuedStartEntrance_);
    ChangeForm(true);
    // Keeps the former value, so that an entity that couldn't auto-cast before doesn't gain it at
    // the end.
    couldAutoCast_ = std::exchange(Abilities().canAutoCast, false);
  }
  queuedStartEntrance_.reset();
}

void EntityEntrance::EndEntrance() {
  if (prevNavigation_) {
    Entity().AddComponent(*prevNavigation_);
    prevNavigation_->CheapenWalls();
    prevNavigation_->ResetNavigation();
  }
  TileEntity* enemy = entranceNavigation_->EndEntrance();
  // Comes after ResetNavigation, which may clear the target, as a robot's does.
  if (enemy && prevNavigation_) prevNavigation_->SetTargetEntity(enemy);
  entranceNavigation_ = nullptr;
  ChangeForm(false);

  Abilities().canAutoCast = couldAutoCast_;
  Abilities().ResetState();
  if (const auto* troop = Entity().TemplateAsTroop()) {
    Abilities().queuedInstantAbility = troop->abilityAfterEntrance();
  }
  Entity().RemoveEffectAddedTag(kEnteringTag);
}

void EntityEntrance::ChangeForm(bool toAlt) {
  // Needs a template with an entrance. DoStartEntrance has checked that, and EndEntrance runs only
  // after a drive was started.
  const config::EntranceTemplate& entrance = *GetEntrance(&Entity().Template());
  ChangeFormForEntrance(Entity(), entrance.changeForm(), entrance.transformedForm, toAlt);
}

void EntityEntranceCombiner::StartEntrance() {
  triggerEntrance_ = true;
  SetTicking(true);
}

void EntityEntranceCombiner::Tick(float /*deltaTime*/) {
  SetTicking(false);
  // The flag is cleared before the change, so one request gives one change.
  if (std::exchange(triggerEntrance_, false)) CompleteEntrance();
}

void EntityEntranceCombiner::ChangeForm(bool toAlt) {
  ChangeFormForEntrance(Entity(), GetBattleFormChange(Entity()), Form::Alt1, toAlt);
}

}  // namespace vorn
