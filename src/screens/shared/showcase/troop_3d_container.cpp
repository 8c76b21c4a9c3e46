/*
 * Fills one place on a stage with the 3D model of an entity and drives it. Setup clears the old
 * model, Load fetches the template, Show instantiates and dresses it and starts its animators, and
 * troopLoaded follows a frame later. A load may end after another Setup, so each request has a
 * number and a stale result is dropped. Forms change through the model's view, at a tap, by a
 * request that waits for OnFrame, or at the end of an arrival. While a core is given, events in
 * the clips set the pace through OnAnimationEvent.
 */
#include "screens/shared/showcase/troop_3d_container.h"

#include <algorithm>
#include <array>
#include <utility>

#include "config/entities/forms.h"
#include "config/entities/same_record.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "content/sound/sound.h"
#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/component_class.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "foundation/collections/lists.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "records/config/game.h"
#include "screens/shared/showcase/power_core_3d_object.h"
#include "session/session.h"
#include "sim/battle/setups/world_setup.h"
#include "view/troops/attachment_view_component.h"
#include "view/troops/troop_view_component.h"

namespace vorn {
namespace {

// In the order of PowerCoreAnimationEventType, because OnAnimationEvent casts the index found here
// to it: "CoreRemoved" is at 3 and becomes the fourth value.
constexpr std::array<std::string_view, 5> kPowerCoreEvents{"RaiseCore", "CoreRaised", "Complete",
                                                           "CoreRemoved", "ShowUI"};

bool LooksTheSame(const IEntity3DView& a, const IEntity3DView& b) {
  const config::PowerCoreTemplate *one = a.GetVisualPowerCore(), *other = b.GetVisualPowerCore();
  return a.TroopId() == b.TroopId() && (one == other || (one && other && SameRecord(one, other)));
}

const config::TroopIdentityTemplate* IdentityOf(const IEntity3DView* entity) {
  return GetTroopIdentity(entity ? entity->AsTroopTemplate() : nullptr);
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

// ---- What it shows ----

bool Troop3DContainer::SetupTroop(const config::TroopTemplate* troop, const TroopShow& how) {
  return Setup(troop ? std::make_shared<TroopEntity3DView>(*troop) : nullptr, how);
}

// With the same look and lock state the model stays, and only the trigger is played. The other
// options aren't compared, so a change of lowDetail alone loads nothing. Null takes the long way
// even in an empty place, and returns true.
bool Troop3DContainer::Setup(std::shared_ptr<const IEntity3DView> entity, const TroopShow& how) {
  if (entity && entity_ && how.locked == how_.locked && LooksTheSame(*entity, *entity_)) {
    if (!how.trigger.empty()) SetAnimationTrigger(how.trigger);
    return false;
  }
  // Ends an Arrive that is still waiting, or it would go on with the next model.
  StopRoutines();
  if (loadedTroop_) {
    loadedTroop_->SetActive(false);  // or both would be drawn once
    loadedTroop_->Destroy();
  }
  loadedTroop_ = nullptr;
  view_ = nullptr;
  targetForm_.reset();
  entity_ = std::move(entity);
  how_ = how;
  // Counted even when the place is emptied, so that a load still under way finds another number
  // and shows nothing.
  ++loads_;
  if (entity_) Load();
  return true;
}

void Troop3DContainer::Load() {
  ResourceLoader& loader = Service<ResourceLoader>();
  // Serves however the load ends. The handle covers this component's being destroyed meanwhile,
  // the number a newer Setup. With null or an asset of another type nothing is shown, yet
  // TellLoaded still starts, so listeners hear of a failure too.
  const auto show = [self = Handle<Troop3DContainer>(this), load = loads_](Asset* loaded) {
    if (!self || self->loads_ != load) return;
    if (const auto* model = dynamic_cast<const ObjectTemplate*>(loaded)) self->Show(*model);
    Service<ResourceLoader>().Start(TellLoaded(self, load));
  };
  const config::MavelAsset* asset = entity_->GetUiPrefabAsset(how_.lowDetail);
  if (!asset || how_.instant) return show(loader.Load(asset));
  loader.LoadAsync(asset->id, show, {}, [show](const auto&...) { show(nullptr); });
}

FrameRoutine Troop3DContainer::TellLoaded(Handle<Troop3DContainer> self, int32_t load) {
  // Lets a caller subscribe to troopLoaded after Setup returns, even if the load was instant.
  co_await NextFrame();
  if (self && self->loads_ == load) self->troopLoaded.Raise();
}

void Troop3DContainer::Show(const ObjectTemplate& model) {
  if (!container_) return;
  SceneObject& shown = model.Instantiate(container_, [this](SceneObject& copy) {
    copy.SetLocalPosition({});
    copy.SetLocalRotation({});
    copy.SetLocalScale(Vector3{1, 1, 1} * entity_->GetUi3DPortraitScale());
  });
  loadedTroop_ = &shown;
  entity_->Prepare(shown);
  Dress(shown);
  // After Dress, so that the attachments mounted there get the stage's layer too.
  shown.SetLayerOfSubtree(container_->layer);

  view_ = shown.Get<TroopViewComponent>();
  if (!view_) return;
  const config::TroopIdentityTemplate* identity = IdentityOf(entity_.get());
  if (identity) view_->SetFormTypeWithTransformAnimations(GetFormWithTransformAnimations(identity));
  view_->SetCombiner(!entity_->AsTroopTemplate());
  view_->playEventSounds = true;
  StartAnimators();
  onSubviewChanged_ = view_->subviewChanged.Subscribe([this] { LimitIdleAnims(); });
  onAnimationEvent_ =
      view_->animationEvent.Subscribe([this](std::string_view name) { OnAnimationEvent(name); });
  if (how_.transformFromAlt && Object().IsActiveInHierarchy()) Start(Arrive());
  if (!how_.trigger.empty()) SetAnimationTrigger(how_.trigger);
}

// What the player can't have now is a hologram that holds still.
void Troop3DContainer::Dress(SceneObject& model) {
  if (how_.locked) {
    for (auto* player : model.GetAllInChildren<ClipPlayer>(Inactive::kInclude)) player->Stop();
    return MaterialUtils::SetRemoteShader(&model);
  }
  // Made before the attachments are mounted, or the switcher would count their materials as the
  // troop's own and recolour them.
  materialSwitcher_ = TroopMaterialSwitcher(model, how_.lowDetail);
  // A troop that receives a core starts in the look of the previous one, or his own if that is
  // null. The new look waits for CoreRaised in OnAnimationEvent.
  materialSwitcher_.Wear(how_.receivesCore ? how_.previousCore : entity_->GetVisualPowerCore());
  if (auto* attachments = model.Get<AttachmentViewComponent>()) {
    attachments->SetUpAttachments(entity_->GetAttachments(), entity_->GetFaction());
  }
}

void Troop3DContainer::StartAnimators() {
  for (const TroopForm form : {TroopForm::Main, TroopForm::Alt1, TroopForm::Alt2}) {
    TroopSubViewComponent* subView = view_->GetSubView(form);
    if (!subView || !subView->ModelAnimator()) continue;
    subView->InitModelAnimation(AnimatorControllerType::UI);
    subView->SetAnimationBool("unlocked", !how_.locked);
  }
  LimitIdleAnims();
  if (Animator* animator = MainAnimator()) animator->Advance(0);
}

// Unset, numIdleAnims leaves the animator's own value. It is written at load and when the subview
// changes, so a number assigned later waits for the next of these.
void Troop3DContainer::LimitIdleAnims() {
  Animator* animator = MainAnimator();
  if (animator && numIdleAnims) animator->SetInt("numIdleAnims", *numIdleAnims);
}

// Prefers an object named "centre" in the shown form. Otherwise it reckons from the ground: half
// of kViewUp for a flyer, else one and a half plus half the view's own offset. A view raised by
// one kViewUp gives 1.5 + 0.5 = 2, an empty place 1.5.
Vector3 Troop3DContainer::GetBodyCentre() const {
  const TroopSubViewComponent* shown = view_ ? view_->ActiveSubView() : nullptr;
  if (shown) {
    if (auto* centre = SceneObjectUtils::FindByName(shown->Object(), "centre")) {
      return centre->Position();
    }
  }
  const Vector3 ground = Object().Position();
  if (Flies()) return ground + kViewUp * 0.5f;
  return ground + kViewUp * 1.5f + (view_ ? view_->Object().LocalPosition() / 2 : Vector3());
}

// ---- Its forms ----

bool Troop3DContainer::CanChangeForm() const {
  // A second model isn't enough: one of the techniques must change the form. view_ is set only
  // while entity_ is, so testing it covers both.
  return view_ && view_->HasAltSubview() &&
         std::ranges::any_of(entity_->GetTechniques(), [](const auto* technique) {
           return technique && technique->changeForm();
         });
}

int32_t Troop3DContainer::NumAltForms() const {
  return view_ ? view_->GetNumForms() - 1 : 0;
}

bool Troop3DContainer::IsTransforming() const {
  const TroopSubViewComponent* shown = view_ ? view_->ActiveSubView() : nullptr;
  Animator* animator = shown ? shown->ModelAnimator() : nullptr;
  return animator && animator->GetBool("is_transforming");
}

void Troop3DContainer::HandleTap() {
  if (tapIntercept) return std::function(tapIntercept)();  // which may replace itself
  // A tap during a change is dropped, while SetChangeFormState would wait for the end.
  if (!CanChangeForm() || IsTransforming()) return;
  ChangeForm(FormAfter(view_->Form(), view_->GetNumForms()));
}

// Remembers one form for OnFrame; a second call replaces the first. Before the model is loaded
// CanChangeForm is false and the request isn't kept.
void Troop3DContainer::SetChangeFormState(TroopForm form) {
  if (CanChangeForm()) targetForm_ = form;
}

void Troop3DContainer::SetRobotView() {
  // Or OnFrame would soon change the robot into the form still waiting.
  targetForm_.reset();
  if (view_) view_->SetActiveSubview(RobotForm());
}

void Troop3DContainer::OnFrame() {
  if (!targetForm_ || !view_ || IsTransforming()) return;
  const TroopForm form = *std::exchange(targetForm_, std::nullopt);
  if (form != view_->Form()) ChangeForm(form);
}

// Callers make sure that view_ is set. The next form must be known to the animator before "uiTap"
// sets the change going. The view's sound is posted only if the clips bring none, or two would be
// heard.
void Troop3DContainer::ChangeForm(TroopForm form) {
  TroopSubViewComponent* from = view_->ActiveSubView();
  view_->SetNextFormOnAnimator(form);
  if (!MakesItsOwnSounds()) view_->PostSoundEvent(view_->GetFormChangeSFXEventName(form));
  if (from) from->SetAnimationTrigger("uiTap");
}

// Flyers rise from below, others drive in place for a while. Who comes as a robot only shows it.
FrameRoutine Troop3DContainer::Arrive() {
  const TroopForm form =
      GetFormTypeForSpaceBridgeArrival(GetQueryEnv(User()), IdentityOf(entity_.get()));
  if (form == TroopForm::Main || !view_->GetSubView(form)) {
    SetAnimationTrigger("spacebridge");
    co_return;
  }
  view_->SetActiveSubview(form);
  if (Flies()) {
    SceneObject& flyer = view_->Object();
    // The flyer starts one kViewUp too low. The tween isn't awaited, so the change of form begins
    // at 0.5 s, while the rise runs from 1 s to 2.5 s. Others change at 2 s.
    flyer.SetLocalPosition(-kViewUp);
    co_await Seconds(0.5f);
    TweenTo(flyer, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, {}, 1.5f)
        .Delayed(0.5f);
  } else {
    co_await Seconds(2);
  }
  if (view_) ChangeForm(TroopForm::Main);
}

// Judged by the present form: the same troop may fly as an aeroplane and stand on the ground as a
// robot. A form without an entry doesn't fly.
bool Troop3DContainer::Flies() const {
  const config::TroopIdentityTemplate* identity = view_ ? IdentityOf(entity_.get()) : nullptr;
  if (!identity) return false;
  const auto* entry = Find(identity->modelTypes,
                           [&](const auto& candidate) { return candidate.form == view_->Form(); });
  return entry && (entry->modelType == config::TroopModelType::Aeroplane ||
                   entry->modelType == config::TroopModelType::Helicopter);
}

bool Troop3DContainer::MakesItsOwnSounds() const {
  const Animator* animator = MainAnimator();
  const AnimatorController* controller = animator ? animator->Controller() : nullptr;
  if (!controller) return false;
  return std::ranges::any_of(controller->Clips(), [](const Clip* clip) {
    return Find(clip->events, [](const ClipEvent& event) { return event.action == "MakeSound"; });
  });
}

// ---- Its animations ----

Animator* Troop3DContainer::MainAnimator() const {
  const TroopSubViewComponent* main = view_ ? view_->MainSubView() : nullptr;
  return main ? main->ModelAnimator() : nullptr;
}

void Troop3DContainer::SetAnimationTrigger(std::string_view name) {
  if (TroopSubViewComponent* main = view_ ? view_->MainSubView() : nullptr) {
    main->SetAnimationTrigger(name);
  }
}

bool Troop3DContainer::IsAnimationPlaying(std::string_view state) const {
  Animator* animator = MainAnimator();
  return animator && animator->CurrentState().name == state;
}

void Troop3DContainer::PlayLevelledUp() {
  if (Animator* animator = MainAnimator()) animator->SetFloat("idleRandom", 0);
  SetAnimationTrigger("levelledUp");
}

void Troop3DContainer::SetSpeed(float speed) {
  if (Animator* animator = MainAnimator()) animator->speed = speed;
}

// ---- A power core ----

TroopForm Troop3DContainer::RobotForm() const {
  const config::TroopIdentityTemplate* identity = IdentityOf(entity_.get());
  return identity ? identity->robotForm : TroopForm::Main;
}

SceneObject* Troop3DContainer::GetAttachmentSocket(std::string_view name) const {
  auto* attachments = loadedTroop_ ? loadedTroop_->Get<AttachmentViewComponent>() : nullptr;
  return attachments ? attachments->GetAttachmentSocket(name) : nullptr;
}

void Troop3DContainer::SetPowerCoreAttachments(const config::PowerCoreTemplate& core) {
  RemovePowerCoreAttachments();
  const std::string& socketName = Data().Globals().powerCoreEquipAnimSocketName;
  SceneObject* socket = GetAttachmentSocket(socketName);
  auto* shown = socket ? PowerCore3DObject::Load(core, *socket) : nullptr;
  if (!shown) return;
  powerCoreObject_ = &shown->Object();
  const config::PowerCoreColourTemplate* colours = core.colourTemplate();
  const auto* glow =
      Service<ResourceLoader>().Load<ObjectTemplate>(colours ? colours->coreGlowFX() : nullptr);
  if (glow) glow->Instantiate(powerCoreObject_);
  loadedTroop_->Get<AttachmentViewComponent>()->ReplaceAttachmentsOnSocket(socketName,
                                                                           powerCoreObject_);
}

void Troop3DContainer::RemovePowerCoreAttachments() {
  // Emptied first, so that a second call, from the clips or by hand, does nothing.
  SceneObject* core = std::exchange(powerCoreObject_, nullptr);
  if (!core) return;
  core->Destroy();
  loadedTroop_->Get<AttachmentViewComponent>()->RestoreAttachmentsOnSocket(
      Data().Globals().powerCoreEquipAnimSocketName);
}

// Goes to the robot's own subview, since robotForm needn't be Main, the form that
// SetAnimationTrigger addresses.
void Troop3DContainer::PlayPowerCoreEquipped() {
  TroopSubViewComponent* robot = view_ ? view_->GetSubView(RobotForm()) : nullptr;
  if (!robot) return;
  if (Animator* animator = robot->ModelAnimator()) animator->SetFloat("idleRandom", 0);
  robot->SetAnimationTrigger("equipPowerCore");
}

// Other names are ignored. This class does its own part before it raises the event, so listeners
// already find the new look or the freed socket.
void Troop3DContainer::OnAnimationEvent(std::string_view name) {
  const auto found = std::ranges::find(kPowerCoreEvents, name);
  if (found == kPowerCoreEvents.end()) return;
  const auto event = static_cast<PowerCoreAnimationEventType>(found - kPowerCoreEvents.begin());
  if (event == PowerCoreAnimationEventType::RaiseCore) {
    Service<Sound>().PostEvent("powercore_equip_bot");
  } else if (event == PowerCoreAnimationEventType::CoreRaised) {
    materialSwitcher_.Wear(entity_->GetVisualPowerCore());
  } else if (event == PowerCoreAnimationEventType::CoreRemoved) {
    RemovePowerCoreAttachments();
  }
  powerCoreAnimationEvent.Raise(event);
}

REGISTER_COMPONENT(Troop3DContainer);

}  // namespace vorn
