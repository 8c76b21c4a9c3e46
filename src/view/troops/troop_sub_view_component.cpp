/*
 * Feeds the animator of one form of a troop with the entity's speed, with named parameters and
 * with changes of form. SetEntity comes first: it ends what the last entity left, picks the
 * controller and resets the animator, after which UpdateAnimation keeps the gait in step with the
 * movement. Parameters set by name pass through RunningAnimator, which turns hidden forms away,
 * and Announce, which tells the hook and lets the animator react at once. Changes of form go to
 * the animator directly.
 */
#include "view/troops/troop_sub_view_component.h"

#include <cmath>

#include "config/access/config.h"
#include "config/entities/assets.h"
#include "config/entities/forms.h"
#include "config/entities/troops.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "foundation/logging/logger.h"
#include "records/config/entity.h"
#include "records/config/view.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/movement/entity_navigation.h"
#include "sim/movement/units/entity_form_change.h"
#include "view/animation/animation_event_hook.h"
#include "view/animation/animator_controller_alternatives.h"
#include "view/animation/animator_state_saver.h"
#include "view/buildings/building_sub_view_component.h"

namespace vorn {
namespace {

using ParameterType = AnimatorParameter::Type;

constexpr std::string_view kToAltTrigger = "transform_to_alt";
constexpr std::string_view kToMainTrigger = "transform_to_main";

// [units/s] at which the feet of each gait's clip keep up with the ground.
constexpr float kWalkClipSpeed = 1.6425f;
constexpr float kJogClipSpeed = 3.2571428f;
constexpr float kRunClipSpeed = 8.1f;
constexpr float kNoticeableSpeedChange = 0.1f;

bool IsForDebugCycle(const AnimatorParameter& parameter) {
  return parameter.type == ParameterType::kTrigger && !parameter.name.starts_with("transform") &&
         !parameter.name.starts_with("random");
}

}  // namespace

int32_t GetFormNumberFromForm(TroopForm form) {
  return form == TroopForm::Alt1 ? 0 : form == TroopForm::Alt2 ? 1 : -1;
}

TroopForm GetFormFromFormNumber(int32_t number) {
  return number == 0 ? TroopForm::Alt1 : number == 1 ? TroopForm::Alt2 : TroopForm::Main;
}

void TroopSubViewComponent::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Action("MakeSound", this, &TroopSubViewComponent::MakeSound);
  settings.Action("AnimationEvent", this, &TroopSubViewComponent::AnimationEvent);
}

void TroopSubViewComponent::OnCreated() {
  Object().GetOrAdd<AnimationEventHook>();
  FindAnimator();
  if (animator_) ownSpeed_ = animator_->speed;
}

void TroopSubViewComponent::FindAnimator() {
  if (!animator_) animator_ = Object().GetInChildren<Animator>(Inactive::kInclude);
}

bool TroopSubViewComponent::IsTitan() const {
  return Object().Get<BuildingSubViewComponent>();
}

void TroopSubViewComponent::SetEntity(TileEntity* entity) {
  SetVFXSet(nullptr, false);
  entity_ = entity;
  // With nothing remembered, the next UpdateAnimation writes even a speed equal to the last one.
  lastSpeed_.reset();
  // Gives back the speed kept by a pause and forgets it. Left in place, it would keep the next
  // pause from noting the speed the animator has then.
  Pause(false);
  if (!entity) return;

  TryReplaceMaterial();
  InitModelAnimation(entity->World().Setup().GetTroopsAnimatorControllerType());
  if (!animator_) return;
  // Comes after the choice of controller, so that the one in use is what starts afresh, and before
  // the speed and the gait are written.
  animator_->Reset();
  animator_->speed = ownSpeed_;  // a state that changed it may never have been left
  UpdateAnimation();
}

// ---- Its animator ----

void TroopSubViewComponent::InitModelAnimation(AnimatorControllerType type) {
  if (debugComponents) LogComponents();
  FindAnimator();
  if (!animator_) return Logger::Warn("Animator not found for", Object().Path());
  auto* alternatives = animator_->Object().Get<AnimatorControllerAlternatives>();
  if (const auto* controller = alternatives ? alternatives->GetController(type) : nullptr) {
    animator_->SetController(controller);
  }
}

void TroopSubViewComponent::LogComponents() const {
  const SceneObject* parent = Object().Parent();
  Logger::Log("TroopComponent =", parent ? parent->name : "NULL");
  for (size_t i = 0; i < Object().Components().size(); ++i) {
    Logger::Log("TroopSubViewComponent component", i, Object().Components()[i]->ClassName());
  }
}

// Null for a hidden form. A disabled animator on an active object still counts as running.
Animator* TroopSubViewComponent::RunningAnimator() const {
  return animator_ && animator_->Object().IsActiveInHierarchy() ? animator_.Get() : nullptr;
}

void TroopSubViewComponent::StartAnimation() {
  if (!animator_) return;
  animator_->SetEnabled(true);
  Announce(true, {});
}

void TroopSubViewComponent::StopAnimation() {
  if (animator_) animator_->SetEnabled(false);
  if (auto* hook = Object().Get<AnimationEventHook>()) hook->animationStopped.Raise();
}

// Several pauses in a row keep the speed of the first: from 1.2 the animator goes to 0, a second
// pause doesn't store that 0, and the resume gives 1.2 again. A titan's speed is noted as well,
// but it plays on.
void TroopSubViewComponent::Pause(bool paused) {
  if (!animator_) return;
  if (paused) {
    if (!prePauseSpeed_) prePauseSpeed_ = animator_->speed;
    if (!IsTitan()) animator_->speed = 0;
  } else if (prePauseSpeed_) {
    animator_->speed = *std::exchange(prePauseSpeed_, std::nullopt);
  }
}

void TroopSubViewComponent::UseStateSaver(bool inUse) {
  auto* saver = animator_ ? animator_->Object().Get<AnimatorStateSaver>() : nullptr;
  if (saver) saver->inUse = inUse;
}

void TroopSubViewComponent::UpdateAnimation() {
  Animator* animator = RunningAnimator();
  const EntityNavigation* navigation = entity_ ? entity_->Navigation() : nullptr;
  if (!animator || !navigation) return;
  const config::TroopView* view = GetView(&entity_->Template());
  // A model twice the size covers twice the ground with a step, so at 6 units per second its clips
  // are told 3. A factor of 0 or less counts as 1, which keeps the division valid.
  const float scale = view && view->scaleFactor > 0 ? view->scaleFactor : 1;
  const float speed = navigation->CalculateSpeedInUnitsPerSecond() / scale;
  // A stop always counts, or a troop that slows down gently would tread on the spot.
  const bool stops = speed == 0 && lastSpeed_ != 0;
  // After 3.00 was written, 3.06 is held back and 3.12 goes through, as the comparison is with the
  // speed last written. From 0.08 to 0 is a small change too, but it passes as a stop. The first
  // call after a reset also passes.
  if (!stops && lastSpeed_ && std::fabs(speed - *lastSpeed_) <= kNoticeableSpeedChange) return;

  lastSpeed_ = speed;
  animator->SetFloat("Speed", speed);
  animator->SetBool("Travelling", navigation->Travelling());
  animator->SetFloat("WalkSpeed", speed / kWalkClipSpeed);
  animator->SetFloat("JogSpeed", speed / kJogClipSpeed);
  animator->SetFloat("RunSpeed", speed / kRunClipSpeed);
}

bool TroopSubViewComponent::Announce(bool written, std::string_view name) {
  if (!written) return false;
  if (auto* hook = Object().Get<AnimationEventHook>()) hook->animationStarted.Raise(name);
  if (animator_) animator_->Advance(0);
  return true;
}

bool TroopSubViewComponent::SetAnimationTrigger(std::string_view name) {
  return Announce(RunningAnimator() && animator_->SetTrigger(name), name);
}

bool TroopSubViewComponent::SetAnimationBool(std::string_view name, bool value) {
  return Announce(RunningAnimator() && animator_->SetBool(name, value), name);
}

bool TroopSubViewComponent::SetAnimationBoolOrTrigger(std::string_view name, bool value) {
  Animator* animator = RunningAnimator();
  if (!animator) return false;
  const bool isFloat = animator->HasParameter(name, ParameterType::kFloat);
  if (isFloat || animator->HasParameter(name, ParameterType::kInt)) {
    Logger::WarnCh(LogChannels::Animation, "Trying to trigger parameter", name, "but it is a",
                   isFloat ? "Float" : "Int");
    return false;
  }
  // A bool is tried first. Only if none was written and the value is true does a trigger fire, so
  // switching off something that is a trigger does nothing and gives false.
  return SetAnimationBool(name, value) || (value && SetAnimationTrigger(name));
}

// ---- Changes of form ----

bool TroopSubViewComponent::ContainsTransformAnimations() const {
  return animator_ && animator_->HasParameter(kToAltTrigger, ParameterType::kTrigger) &&
         animator_->HasParameter(kToMainTrigger, ParameterType::kTrigger);
}

// Writes without asking whether the form is shown and without telling the hook. From Main to Alt2
// it fires transform_to_alt and transform, with nextForm 1 and previousForm -1.
void TroopSubViewComponent::TriggerChangeFormAnimation(TroopForm fromForm, TroopForm toForm) {
  if (!animator_) return;
  animator_->SetTrigger(IsAltForm(toForm) ? kToAltTrigger : kToMainTrigger);
  animator_->SetTrigger("transform");
  animator_->SetInt(kNextFormParameter, GetFormNumberFromForm(toForm));
  animator_->SetInt(kPreviousFormParameter, GetFormNumberFromForm(fromForm));
}

void TroopSubViewComponent::PlayChangeFormAnimation(const FormChange& change, float seconds) {
  if (!entity_ || !animator_) return;
  float speed = ChangeFormSpeed(change, seconds);
  const GameFeatures& tunables = entity_->World().Tunables();
  // For a technique's change into another form the speed is divided by the tick rate: at a rate of
  // 2, a speed of 3 becomes 1.5. TroopViewComponent::UpdateFormChange divides the time of its
  // countdown in the same way.
  if (change.forTechnique && IsAltForm(change.toForm) && tunables.Technique_TickRateEnabled) {
    speed /= tunables.Technique_TickRate;
  }
  TriggerChangeFormAnimation(change.fromForm, change.toForm);
  animator_->SetFloat(IsAltForm(change.toForm) ? "TransformToAltSpeed" : "TransformToMainSpeed",
                      speed);
  // Lets the animator take up the triggers, the numbers and the speed in this frame, so they have
  // to be set by now.
  animator_->Advance(SceneClock().DeltaTime());
}

// How long the clips are is told by the config that was packaged with them.
float TroopSubViewComponent::ChangeFormSpeed(const FormChange& change, float seconds) const {
  const config::TroopIdentityTemplate* current = GetTroopIdentity(entity_->TemplateAsTroop());
  if (!current) return 1;
  const auto* identity = Config::SharedBaked().GetTroopIdentityById(current->id);
  if (!identity) {
    Logger::WarnCh(LogChannels::Animation, "Failed to find baked troop identity for", current->id);
    return 1;
  }
  const float clipSeconds = entity_->World().Setup().IsPeaceful()
                                ? GetHeroTransformTime(identity, change.fromForm, change.toForm)
                                : GetTransformTime(identity, change.fromForm, change.toForm);
  // A clip of 3 seconds that has 1.5 to run plays at 2. The seconds must be above 0, which
  // TroopViewComponent::PlayFormChange sees to; with no clip length the speed is 1.
  return clipSeconds > 0 ? clipSeconds / seconds : 1;
}

std::string TroopSubViewComponent::DebugCycleAnimationEvents(bool forwards) {
  if (!RunningAnimator()) return {};
  const std::vector<AnimatorParameter> parameters = animator_->Parameters();
  const size_t count = parameters.size();
  size_t index = lastDebugParameter_.value_or(forwards ? count - 1 : 0);
  for (size_t tried = 0; tried < count; ++tried) {
    // The index is unsigned, so a step back is count - 1 steps forwards: of 5 parameters, 0 leads
    // to 4. The remainder also brings an index kept from a longer list back into range.
    index = (index + (forwards ? 1 : count - 1)) % count;
    if (!IsForDebugCycle(parameters[index])) continue;
    lastDebugParameter_ = index;
    SetAnimationTrigger(parameters[index].name);
    return parameters[index].name;
  }
  return {};
}

REGISTER_COMPONENT(TroopSubViewComponent);

}  // namespace vorn
