/*
 * Shows one troop through a root object that carries position and scale and a sub view per form,
 * of which the active one carries the heading. OnInit places it, shows the main form and then
 * creates binding_, which UpdateFormChange and OnKilled, among others, rely on. Each frame
 * OnUpdate follows the entity and counts down a change of form or, once OnKilled has set
 * secondsToFall, counts down the fall instead. Changes of form from the simulation and from the
 * end of an entrance meet in ShowFormChange.
 */
#include "view/troops/troop_view_component.h"

#include <algorithm>

#include "config/entities/assets.h"
#include "config/entities/forms.h"
#include "config/entities/troops.h"
#include "content/sound/sound.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "foundation/logging/logger.h"
#include "records/config/entity.h"
#include "records/config/view.h"
#include "sim/battle/setups/attacks/battle_world_setup.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/movement/units/entity_form_change.h"
#include "sim/world/entity/entity_status.h"
#include "view/entities/entity_view.h"
#include "view/entities/model_factory.h"

namespace vorn {
namespace {

// Of what is left of its way and of its turn, in each frame.
constexpr float kFollowShare = 0.25f, kTurnShare = 0.125f;
constexpr float kSnapDistance = 5;  // [tiles] from farther away it doesn't glide
constexpr float kTitanDeathSeconds = 4.5f;

}  // namespace

void TroopViewComponent::Declare(Settings& settings) {
  ViewComponent::Declare(settings);
  settings.Add("mainSubView", mainSubView_);
  settings.Add("altSubViews", altSubViews_);
  settings.Add("formNumber", formNumber_);
}

void TroopViewComponent::OnCreated() {
  // There is a main sub view from here on. OnInit builds on that: it shows Main and then uses
  // activeSubView_ without a test.
  if (!mainSubView_) {
    Logger::Warn("No main sub view component on", Object().name);
    mainSubView_ = &Object().Add<TroopSubViewComponent>();
  }
  SetActiveSubview(GetFormFromFormNumber(formNumber_));
  // Kept before any binding scales the object. SetUpScaleAndEffectSets starts from it, so a factor
  // of 1.2 stays 1.2 on the next use and doesn't grow to 1.44.
  originalScale_ = Object().LocalScale();
  for (TroopSubViewComponent* subView : SubViews()) {
    Listen(subView->soundEvent, [this](std::string_view event) {
      if (playEventSounds) PostSoundEvent(event);
    });
    Listen(subView->animationEvent,
           [this](std::string_view event) { animationEvent.Raise(event); });
  }
}

// ---- Its forms ----

TroopSubViewComponent* TroopViewComponent::GetSubView(TroopForm form) const {
  if (form == TroopForm::Main) return mainSubView_;
  const int32_t index = GetFormNumberFromForm(form);
  // With a single other form, Alt1 is index 0 and is found, while Alt2 is index 1, out of range,
  // and gives null.
  return index >= 0 && index < std::ssize(altSubViews_) ? altSubViews_[index].Get() : nullptr;
}

std::vector<TroopSubViewComponent*> TroopViewComponent::SubViews() const {
  std::vector<TroopSubViewComponent*> all{mainSubView_};
  all.insert(all.end(), altSubViews_.begin(), altSubViews_.end());
  std::erase(all, nullptr);
  return all;
}

bool TroopViewComponent::IsAltView(const TroopSubViewComponent* subView) const {
  return subView &&
         std::ranges::any_of(altSubViews_, [&](const auto& alt) { return alt == subView; });
}

int32_t TroopViewComponent::GetNumForms() const {
  return static_cast<int32_t>(SubViews().size());
}

bool TroopViewComponent::CanChangeForm(const config::TroopTemplate* troop) const {
  return HasAltSubview() && HasChangeForm(troop);
}

bool TroopViewComponent::IsCombiner() const {
  return isCombiner_.value_or(IsBound() && Entity().TemplateAsCombiner());
}

std::optional<TroopForm> TroopViewComponent::GetFormTypeWithTransformAnimations() const {
  const auto* identity = IsBound() ? GetTroopIdentity(Entity().TemplateAsTroop()) : nullptr;
  return transformingForm_ || !identity ? transformingForm_
                                        : GetFormWithTransformAnimations(identity);
}

// Settles the old form before the new one: effects and state saver off, then the heading handed
// over, objects switched, effects started and the animator told. If the model lacks the form,
// form_ changes all the same while the sub view shown before stays.
void TroopViewComponent::SetActiveSubview(TroopForm form, bool restartAnimator,
                                          bool preferTransformingView) {
  const std::optional<TroopForm> transforming = GetFormTypeWithTransformAnimations();
  const TroopForm previous =
      std::exchange(form_, preferTransformingView ? transforming.value_or(form) : form);

  TroopSubViewComponent* before = activeSubView_;
  if (before) {
    before->StopVFX();
    before->UseStateSaver(false);
  }
  if (TroopSubViewComponent* next = GetSubView(form_)) {
    activeSubView_ = next;
    // Off while the parameters are written; StartAnimation switches it on again at the end if
    // restartAnimator asks for it.
    if (Animator* animator = ActiveAnimator()) animator->SetEnabled(false);
    // Face turns the sub view and not the root, so a new form would otherwise appear with a
    // heading of its own.
    if (before) next->Object().SetLocalRotation(before->Object().LocalRotation());
  }
  for (TroopSubViewComponent* subView : SubViews()) {
    // A form on the root itself would take the others with it.
    if (&subView->Object() != &Object()) subView->Object().SetActive(activeSubView_ == subView);
  }
  if (activeSubView_) activeSubView_->StartVFX();

  if (Animator* animator = ActiveAnimator()) {
    if (transforming) {
      animator->SetInt("formNumberOfTransformLayer", GetFormNumberFromForm(*transforming));
    }
    animator->SetInt("numForms", GetNumForms());
    animator->SetInt(kNextFormParameter, GetFormNumberFromForm(form));
    animator->SetInt(kPreviousFormParameter, GetFormNumberFromForm(previous));
    activeSubView_->UseStateSaver(true);
    if (restartAnimator) activeSubView_->StartAnimation();
  }
  subviewChanged.Raise();
}

// ---- The animator, and sounds ----

Animator* TroopViewComponent::ActiveAnimator() const {
  return activeSubView_ ? activeSubView_->ModelAnimator() : nullptr;
}

void TroopViewComponent::SetNextFormOnAnimator(TroopForm form) {
  SetAnimationParameter(kNextFormParameter, GetFormNumberFromForm(form));
}

void TroopViewComponent::SetAnimationParameter(std::string_view name, int32_t value) {
  if (Animator* animator = ActiveAnimator()) animator->SetInt(name, value);
}

void TroopViewComponent::SetAnimationParameter(std::string_view name, bool value) {
  if (Animator* animator = ActiveAnimator()) animator->SetBool(name, value);
}

void TroopViewComponent::SetAnimationTrigger(std::string_view name) {
  if (Animator* animator = ActiveAnimator()) animator->SetTrigger(name);
}

std::string_view TroopViewComponent::GetFormChangeSFXEventName(TroopForm toForm) const {
  if (IsAltForm(toForm)) return "change_des";
  return IsCombiner() ? "change_combiner_asc" : "change_asc";
}

void TroopViewComponent::PostSoundEvent(std::string_view event) const {
  // In battle, unless the tunable says otherwise, the sound is posted on no object; elsewhere it
  // is posted on the troop.
  const bool fromEverywhere = IsBound() &&
                              dynamic_cast<const BattleWorldSetup*>(&Entity().World().Setup()) &&
                              !Entity().World().Tunables().Battle_Change_SFX_On_Troop;
  Service<Sound>().PostEvent(event, fromEverywhere ? nullptr : &Object());
}

// ---- Binding ----

void TroopViewComponent::OnInit() {
  TileEntity& entity = Entity();
  SetEnabled(true);
  Object().SetPosition(entity.ProjectedViewPosition());
  Object().SetRotation({});
  for (TroopSubViewComponent* subView : SubViews()) subView->SetEntity(&entity);
  SetActiveSubview(TroopForm::Main);
  if (const Quaternion facing = entity.ProjectedViewOrientation(); IsValid(facing)) {
    activeSubView_->Object().SetRotation(facing);
  }
  ListenWhileBound(entity.World().pauseChanged, [this](bool paused) {
    for (TroopSubViewComponent* subView : SubViews()) subView->Pause(paused);
  });

  SetUpScaleAndEffectSets();
  // SetUpFormChange writes to binding_, so it has to exist by then.
  binding_.emplace(*this, entity);
  SetUpFormChange();
}

void TroopViewComponent::SetUpScaleAndEffectSets() {
  const config::TroopView* view = GetView(&Entity().Template());
  Object().SetLocalScale(originalScale_ * (view ? view->scaleFactor : 1));
  if (!view) return;
  const auto assign = [this](TroopForm form, const config::VFXSetTemplate* set) {
    TroopSubViewComponent* subView = GetSubView(form);
    if (subView) subView->SetVFXSet(set, activeSubView_ == subView);
  };
  for (const auto& entry : GetVFXSets(Entity().TemplateAsTroop())) {
    assign(entry.form, entry.vfxSet());
  }
  if (const auto* set = GetMainVFXSet(Entity().TemplateAsCombiner())) assign(TroopForm::Main, set);
}

void TroopViewComponent::OnRelease() {
  // What is tied to the entity ends while the sub views still hold it.
  binding_.reset();
  for (TroopSubViewComponent* subView : SubViews()) subView->SetEntity(nullptr);
}

// ---- Changes of form ----

void TroopViewComponent::SetUpFormChange() {
  TileEntity& entity = Entity();
  const config::TroopTemplate* troop = entity.TemplateAsTroop();
  EntityFormChange* formChange = entity.FormChange();
  const bool changesForm = formChange && formChange->CanChangeForm();
  if (changesForm) {
    if (troop && !CanChangeForm(troop)) {
      Logger::WarnCh(LogChannels::Animation, troop->id,
                     "requires changeform, but view does not provide one");
    }
    ListenWhileBound(formChange->changedForm, [this](const FormChange& change, float seconds) {
      // A troop that is falling keeps the form it died in.
      if (!binding_->secondsToFall) ShowFormChange(change, seconds);
    });
  }

  const config::EntranceTemplate* entrance = GetEntrance(troop);
  if (entity.IsEntering() && entrance && entrance->changeForm()) {
    SetActiveSubview(GetTransformedForm(entrance));
    // A troop that changes form by itself leaves the entrance form through changedForm; for the
    // others UpdateFormChange does it when the entrance is over.
    binding_->leavesEntranceForm = !changesForm;
  }
}

void TroopViewComponent::LeaveEntranceForm() {
  binding_->leavesEntranceForm = false;
  const FormChange change{GetEntrance(&Entity().Template())->changeForm(), form_, TroopForm::Main};
  ShowFormChange(change, GetChangeToTime(change.changeTemplate, change.fromForm, change.toForm));
}

void TroopViewComponent::ShowFormChange(const FormChange& change, float seconds) {
  if (Entity().TemplateAsCombiner()) return PlayFormChange(change, seconds);  // on its one model
  // Nothing to do if the form is shown and no change is running. With a change from Main to Alt1
  // under way form_ may still be Main, and a call back to Main has to pass to replace it.
  if (change.toForm == form_ && binding_->change.secondsLeft <= 0) return;

  SetNextFormOnAnimator(change.toForm);
  // With no time or no clips the other model appears at once. Otherwise the old one plays its clip
  // and the switch waits for the countdown.
  if (seconds <= 0 || !activeSubView_->ContainsTransformAnimations()) {
    SetActiveSubview(change.toForm);
  }
  // The sub views are compared after a possible switch, so the last value is true only while
  // another model has yet to appear.
  binding_->change = {change.toForm, seconds, activeSubView_ != GetSubView(change.toForm)};
  PlayFormChange(change, seconds);
}

void TroopViewComponent::PlayFormChange(const FormChange& change, float seconds) {
  if (seconds <= 0) return;
  if (Entity().TemplateAsCombiner() || !Entity().IsEntering()) {
    PostSoundEvent(GetFormChangeSFXEventName(change.toForm));
  }
  activeSubView_->PlayChangeFormAnimation(change, seconds);
}

void TroopViewComponent::UpdateFormChange(float deltaTime) {
  // Comes before the countdown, since it may begin the change that is counted below in the same
  // frame.
  if (binding_->leavesEntranceForm && !Entity().IsEntering()) LeaveEntranceForm();
  Change& change = binding_->change;
  if (change.secondsLeft <= 0) return;
  const GameFeatures& tunables = Entity().World().Tunables();
  // At a tick rate of 2, a frame of 0.1 seconds takes 0.05 off, so the change lasts twice as long.
  if (tunables.Technique_TickRateEnabled) deltaTime /= tunables.Technique_TickRate;
  change.secondsLeft -= deltaTime;
  // Unless the animator has seen to it.
  if (change.secondsLeft <= 0 && change.switchesSubView && form_ != change.toForm) {
    SetActiveSubview(change.toForm);
  }
}

// ---- Each frame ----

void TroopViewComponent::OnUpdate() {
  const float deltaTime = SceneClock().DeltaTime();
  std::optional<float>& secondsToFall = binding_->secondsToFall;
  if (secondsToFall) {
    *secondsToFall -= deltaTime;
    // Returns at once: a release empties binding_, which the last line of this method uses.
    if (*secondsToFall <= 0) return CompleteDeath();
  } else if (!Entity().IsRemoved() && !Entity().World().Paused()) {
    UpdateFormChange(deltaTime);
    const Vector3 target = Entity().ProjectedViewPosition();
    // Asked before Follow, since after a jump to the target the two would be equal and the trail
    // would miss the movement.
    const bool isMoving = !NearlyEqual(target, Object().Position());
    Follow(target);
    Face();
    activeSubView_->UpdateVFX(isMoving);
    activeSubView_->UpdateAnimation();
    binding_->effects.UpdateReadyMark(target);
  }
  binding_->effects.MoveTrackingOverlay();
}

void TroopViewComponent::Follow(Vector3 target) {
  const Vector3 position = Object().Position(), way = target - position;
  const bool isNear = SqrMagnitude(way) <= kSnapDistance * kSnapDistance;
  // From 4 tiles away it moves 1, then 0.75, slowing as it closes in; from 6 it jumps. The share
  // is per frame, whatever the frame's length.
  Object().SetPosition(isNear ? position + way * kFollowShare : target);
}

void TroopViewComponent::Face() {
  if (binding_->isSpawning) {
    // The heading is left alone until the status is no longer busy; turning begins in the frame
    // after that.
    binding_->isSpawning = Entity().Status().BusyFor(&Entity().Abilities());
    return;
  }
  const Quaternion facing = Entity().ProjectedViewOrientation();
  if (!IsValid(facing)) return;
  SceneObject& shown = activeSubView_->Object();
  // Of a turn of 80 degrees the first frame makes 10 and the next 8.75.
  shown.SetRotation(Slerp(shown.Rotation(), facing, kTurnShare));
}

// ---- Its fall ----

bool TroopViewComponent::Removable() const {
  return !binding_ || binding_->secondsToFall.value_or(0) <= 0;
}

float TroopViewComponent::DeathDelay() const {
  if (!IsActiveAndEnabled()) return 0;  // nobody would count it down
  if (activeSubView_->IsTitan()) return kTitanDeathSeconds;
  const config::TroopView* view = GetView(&Entity().Template());
  return view ? view->deathRemovalDelay : 0;
}

void TroopViewComponent::OnKilled() {
  // A second call would start the countdown again.
  if (binding_->secondsToFall) return;
  SetAnimationParameter("Defeated", true);
  binding_->secondsToFall = DeathDelay();
  binding_->effects.ShowDeath();
  // With no delay it goes out of sight now, without waiting for an update that a disabled view
  // wouldn't get.
  if (*binding_->secondsToFall <= 0) Object().SetPosition(Constants::OFFSCREEN_LOCATION);
}

// An entity that is still in its world takes the view with it when it goes.
void TroopViewComponent::CompleteDeath() {
  Object().SetPosition(Constants::OFFSCREEN_LOCATION);
  // secondsToFall stays at or below 0, so while the entity isn't removed yet OnUpdate comes back
  // here in each frame and asks again.
  if (Entity().IsRemoved()) View().Release();
}

REGISTER_COMPONENT(TroopViewComponent);

}  // namespace vorn
