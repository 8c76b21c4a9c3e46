/*
 * Swaps the model on the stage whenever the troop, its visible power core or its lock state
 * changes. SetupTroop removes the old model and loads the next, at once or in the background; Show
 * then places a copy in the container, Dress gives it its look, and StartAnimators readies the
 * animator of each form. Between removal and Show there is no view, and calls that need one do
 * nothing.
 */
#include "screens/showcase/troop_3d_container.h"

#include "config/entities/assets.h"
#include "config/entities/forms.h"
#include "config/entities/same_record.h"
#include "config/entities/troops.h"
#include "content/loading/resource_loader.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"
#include "session/client.h"
#include "session/session.h"
#include "sim/battle/setups/world_setup.h"
#include "view/effects/material_utils.h"
#include "view/troops/attachment_view_component.h"
#include "view/troops/troop_view_component.h"

namespace vorn {
namespace {

const config::PowerCoreTemplate* VisibleCoreOf(const config::TroopTemplate* troop) {
  if (!troop || !Session::HasProfile()) return nullptr;
  const auto core = User().PowerCores().FindPowerCoreAssignedTroop(troop);
  // A core that leaves the look alone counts as none, so assigning one doesn't make SetupTroop
  // reload the model.
  return core && core->HasVisualChanges() ? core->Template() : nullptr;
}

float StageScaleOf(const config::TroopTemplate& troop) {
  const config::TroopIdentityTemplate* identity = GetTroopIdentity(&troop);
  const config::TroopView* view = Tunables().UI_TroopScale ? GetView(&troop) : nullptr;
  // A missing record counts as 1. A portrait scale of 1.5 and a view factor of 0.8 give 1.2, or
  // 1.5 with the tunable off.
  return (identity ? identity->ui3DPortraitScale : 1) * (view ? view->scaleFactor : 1);
}

// From robot to vehicle, to the second vehicle if there is one, and back.
TroopForm FormAfter(TroopForm form, int32_t count) {
  const int32_t next = GetFormNumberFromForm(form) + 1;
  return next + 1 < count ? GetFormFromFormNumber(next) : TroopForm::Main;
}

}  // namespace

void Troop3DContainer::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("container", container_);
}

void Troop3DContainer::OnCreated() {
  if (!container_) container_ = &Object();
}

bool Troop3DContainer::SetupTroop(const config::TroopTemplate* troop, const TroopShow& how) {
  const config::PowerCoreTemplate* core = VisibleCoreOf(troop);
  // Only troop, lock and core are compared. A call that differs just in lowDetail or instant keeps
  // the present model, and a new trigger is played on it.
  if (troop && troop_ && troop->id == troop_->id && how.locked == how_.locked &&
      (core == core_ || (core && core_ && SameRecord(core, core_)))) {
    if (!how.trigger.empty()) SetAnimationTrigger(how.trigger);
    return false;
  }

  if (loadedTroop_) loadedTroop_->Destroy();
  loadedTroop_ = nullptr;
  view_ = nullptr;
  troop_ = troop;
  core_ = core;
  how_ = how;
  // Raised before the early return, so that emptying the container also makes a running load
  // stale. If one troop loads as 1 and the next as 2, the first finds 2 on arrival and is dropped.
  const int32_t load = ++loads_;
  const config::MavelAsset* asset =
      troop ? GetUiPrefabAsset(GetQueryEnv(User()), troop, how.lowDetail) : nullptr;
  if (!asset) return true;

  ResourceLoader& loader = Service<ResourceLoader>();
  if (how.instant) {
    if (const auto* model = loader.Load<ObjectTemplate>(asset)) Show(*model);
    return true;
  }
  // The container may be destroyed while the load runs, hence the handle instead of a plain
  // `this`.
  loader.LoadAsync(asset->id, [self = Handle<Troop3DContainer>(this), load](Asset* loaded) {
    const auto* model = dynamic_cast<const ObjectTemplate*>(loaded);
    if (model && self && self->loads_ == load) self->Show(*model);
  });
  return true;
}

void Troop3DContainer::Show(const ObjectTemplate& model) {
  if (!container_) return;
  SceneObject& shown = model.Instantiate(container_, [this](SceneObject& copy) {
    copy.SetLocalPosition({});
    copy.SetLocalRotation({});
    copy.SetLocalScale(Vector3{1, 1, 1} * StageScaleOf(*troop_));
  });
  loadedTroop_ = &shown;
  shown.SetLayerOfSubtree(container_->layer);
  // Comes before the view is looked up, so a model without a TroopViewComponent is dressed as
  // well.
  Dress(shown);

  view_ = shown.Get<TroopViewComponent>();
  if (!view_) return;
  if (const auto* identity = GetTroopIdentity(troop_)) {
    view_->SetFormTypeWithTransformAnimations(GetFormWithTransformAnimations(identity));
  }
  view_->playEventSounds = true;
  StartAnimators();
  // StartAnimators has set the limit once; a change of subview sets it again.
  onSubviewChanged_ = view_->subviewChanged.Subscribe([this] { LimitIdleAnims(); });
  if (!how_.trigger.empty()) SetAnimationTrigger(how_.trigger);
}

// What the player can't have now is a hologram that holds still.
void Troop3DContainer::Dress(SceneObject& model) {
  if (how_.locked) {
    // Inactive children are included, so that forms not on show hold still too. The return below
    // also leaves out the core's material and the attachments.
    for (auto* player : model.GetAllInChildren<ClipPlayer>(Inactive::kInclude)) player->Stop();
    return MaterialUtils::SetRemoteShader(&model);
  }
  if (core_) {
    const config::MavelAsset* material =
        how_.lowDetail ? core_->LOD1TroopMaterial() : core_->LOD0TroopMaterial();
    MaterialUtils::SetReplacementMaterial(&model, material, /*justShader=*/false);
  }
  if (auto* attachments = model.Get<AttachmentViewComponent>()) {
    attachments->SetUpFromTroopTemplate(*troop_, core_);
  }
}

void Troop3DContainer::StartAnimators() {
  // All forms are prepared now, not just the visible one, since a tap only switches between them.
  // Those the troop lacks are skipped.
  for (const TroopForm form : {TroopForm::Main, TroopForm::Alt1, TroopForm::Alt2}) {
    TroopSubViewComponent* subView = view_->GetSubView(form);
    if (!subView || !subView->ModelAnimator()) continue;
    subView->InitModelAnimation(AnimatorControllerType::UI);
    subView->SetAnimationBool("unlocked", !how_.locked);
  }
  LimitIdleAnims();
  if (Animator* animator = MainAnimator()) animator->Advance(0);
}

void Troop3DContainer::LimitIdleAnims() {
  Animator* animator = MainAnimator();
  // Left unset, the animator keeps its own number.
  if (animator && numIdleAnims) animator->SetInt("numIdleAnims", *numIdleAnims);
}

// ---- Its forms ----

void Troop3DContainer::HandleTap() {
  // Runs a copy, because assigning tapIntercept from inside the call would destroy the function
  // while it is running.
  if (tapIntercept) return std::function(tapIntercept)();  // which may replace itself
  // The test of view_ has to come first, as IsTransforming dereferences it. A tap during a
  // transformation is dropped, not kept for later.
  if (!view_ || !view_->CanChangeForm(troop_) || IsTransforming()) return;
  TroopSubViewComponent* from = view_->ActiveSubView();
  const TroopForm next = FormAfter(view_->Form(), view_->GetNumForms());
  view_->SetNextFormOnAnimator(next);
  view_->PostSoundEvent(view_->GetFormChangeSFXEventName(next));
  if (from) from->SetAnimationTrigger("uiTap");
}

bool Troop3DContainer::IsTransforming() const {
  const TroopSubViewComponent* shown = view_->ActiveSubView();
  Animator* animator = shown ? shown->ModelAnimator() : nullptr;
  return animator && animator->GetBool("is_transforming");
}

// ---- Its animations ----

Animator* Troop3DContainer::MainAnimator() const {
  const TroopSubViewComponent* main = view_ ? view_->MainSubView() : nullptr;
  return main ? main->ModelAnimator() : nullptr;
}

// Lost if no model is there yet. For a troop still to be loaded, pass the trigger in TroopShow,
// and Show fires it.
void Troop3DContainer::SetAnimationTrigger(std::string_view name) {
  if (TroopSubViewComponent* main = view_ ? view_->MainSubView() : nullptr) {
    main->SetAnimationTrigger(name);
  }
}

void Troop3DContainer::PlayLevelledUp() {
  if (Animator* animator = MainAnimator()) animator->SetFloat("idleRandom", 0);
  SetAnimationTrigger("levelledUp");
}

void Troop3DContainer::SetSpeed(float speed) {
  // Reaches only the present model's animator and isn't stored, so it has to be set again after
  // another troop is shown.
  if (Animator* animator = MainAnimator()) animator->speed = speed;
}

REGISTER_COMPONENT(Troop3DContainer);

}  // namespace vorn
