/*
 * Plays the clips of one look and ties it to a building. Bind subscribes to the building's hits
 * and, for a store, to its resources; those events set triggers on the animator or a new target
 * for the fill. OnUpdate then moves the shown fullness towards that target bit by bit. The clip
 * methods share one player with the fill pose, so they have to put it back after a rewind and it
 * has to wait while another clip plays.
 */
#include "view/buildings/building_sub_view_component.h"

#include <algorithm>
#include <utility>

#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "records/config/entity.h"
#include "sim/world/buildings/stores/entity_resource_storage.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"
#include "view/animation/animation_event_hook.h"
#include "view/buildings/building_view_utils.h"
#include "view/effects/vfx_nodes.h"
#include "view/troops/troop_sub_view_component.h"

namespace vorn {
namespace {

constexpr std::string_view kFillClip = "fill";
constexpr std::string_view kArmClip = "Arm";

}  // namespace

REGISTER_COMPONENT(BuildingSubViewComponent);

void BuildingSubViewComponent::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("turret", turret_);
}

VFXNodeHolder* BuildingSubViewComponent::Nodes() const {
  return Object().Get<VFXNodeHolder>();
}

ClipState* BuildingSubViewComponent::FindClip(std::string_view name) const {
  return Player() ? Player()->Find(name) : nullptr;
}

Animator* BuildingSubViewComponent::FindAnimator() const {
  return Object().GetInChildren<Animator>();
}

// ---- Following the building ----

void BuildingSubViewComponent::Bind(TileEntity* entity) {
  // First of all, so that an animator stopped under the old binding gets its speed back and the
  // next one starts unpaused.
  Pause(false);
  // The old subscriptions hold pointers to the former building's storage, so they must go before
  // another entity is taken.
  binding_.clear();
  fullnessTarget_.reset();
  entity_ = entity;
  if (!entity) return;
  FollowHits();
  FollowStorage();
}

void BuildingSubViewComponent::FollowHits() {
  // Held by handle, since the animator may be gone by the time a hit arrives.
  const Handle<Animator> animator = FindAnimator();
  if (!animator || entity_->IsWall()) return;
  binding_.push_back(
      entity_->Status().receivedAttack.Subscribe([animator](EntityStatus& status, AttackData&) {
        if (!animator) return;
        animator->SetTrigger("DamageReceived");
        animator->SetFloat("HealthRatio", status.HealthRatio());
      }));
}

void BuildingSubViewComponent::FollowStorage() {
  const config::BuildingTemplate* building = entity_->TemplateAsBuilding();
  auto* storage = entity_->FindComponent<EntityResourceStorage>();
  ClipState* fill = FindClip(kFillClip);
  if (!building || building->resourceStorageAmount <= 0 || !storage || !fill) return;

  // The clip serves as a scale, not a movement: it stands still, and its normalized time is the
  // fullness.
  fill->speed = 0;
  const auto aim = [this, building, storage](auto...) {
    const auto amount = static_cast<float>(storage->resources.Get(building->resourceStorageType));
    // With room for 1200, an amount of 300 gives 0.25, and 1500 is held at 1.
    fullnessTarget_ = std::clamp(amount / building->resourceStorageAmount, 0.0f, 1.0f);
  };
  binding_.push_back(storage->resources.changed.Subscribe(aim));
  // The event tells of changes only, so the amount already there is taken once by hand.
  aim();
}

void BuildingSubViewComponent::OnUpdate() {
  constexpr float kFillPerSecond = 0.5f;
  ClipState* fill = fullnessTarget_ ? FindClip(kFillClip) : nullptr;
  if (!fill) return;
  const float step = SceneClock().DeltaTime() * kFillPerSecond;
  // At 0.2 with a target of 0.6, a frame of 0.1 s has a step of 0.05: 0.6 is clamped to between
  // 0.15 and 0.25, which gives 0.25. Once the target lies within a step, the clamp returns it
  // exactly, so the comparison below is sure to succeed.
  fullness_ = std::clamp(*fullnessTarget_, fullness_ - step, fullness_ + step);
  if (fullness_ == *fullnessTarget_) fullnessTarget_.reset();
  fill->SetNormalizedTime(fullness_);
  // A pose stays as it was last shown, so the clip gives way to any other.
  if (!Player()->IsPlaying()) Player()->Play(kFillClip);
}

void BuildingSubViewComponent::Pause(bool paused) {
  Animator* animator = FindAnimator();
  // A held speed means paused. Pausing twice would otherwise store the 0 set by the first time,
  // and the animator would stay still after resuming.
  if (!animator || paused == prePauseSpeed_.has_value()) return;
  if (!paused) {
    animator->speed = *std::exchange(prePauseSpeed_, std::nullopt);
    return;
  }
  prePauseSpeed_ = animator->speed;
  // A look that is a troop's form as well goes by the troops' rules.
  if (!Object().Get<TroopSubViewComponent>()) animator->speed = 0;
}

// ---- Its clips ----

bool BuildingSubViewComponent::PlayAnimation(std::string_view name, ClipWrap wrap, From from,
                                             bool force) {
  // Without an entity, as before a binding, clips play freely.
  if (entity_ && IsBeingBuiltOrUpgraded(*entity_)) {
    StopAnimation();
    return false;
  }
  ClipState* clip = FindClip(name);
  if (!clip) return false;
  // Its wrap and time are left as they are, even if the call asks for others.
  if (!force && IsPlayingAnimation(name)) return true;

  if (from == From::kAnywhere) clip->SetNormalizedTime(Scene::Current().chance.GetFloat());
  clip->wrap = wrap;
  Player()->Play(name);
  Player()->Sample();  // or the next clip might take its place before it was ever seen
  Object().GetOrAdd<AnimationEventHook>().animationStarted.Raise(name);
  return true;
}

bool BuildingSubViewComponent::IsPlayingAnimation(std::string_view name) const {
  return Player() && Player()->IsPlaying(name);
}

void BuildingSubViewComponent::StopAnimation() {
  ClipPlayer* player = Player();
  if (!player || !player->IsPlaying() || player->IsPlaying("Attack")) return;
  player->Rewind();
  // The rewind takes the fill clip back too. OnUpdate might not mend that, as it does nothing once
  // the target is reached.
  if (ClipState* fill = FindClip(kFillClip)) fill->SetNormalizedTime(fullness_);
  Object().GetOrAdd<AnimationEventHook>().animationStopped.Raise();
}

bool BuildingSubViewComponent::ArmAnimation() {
  constexpr float kFadeSeconds = 0.1f;
  ClipState* arm = FindClip(kArmClip);
  if (!arm) {
    StopAnimation();
    return false;
  }
  // DisarmAnimation leaves the speed at -1, which would run the clip backwards here.
  arm->speed = 1;
  return Player()->CrossFade(kArmClip, kFadeSeconds);
}

void BuildingSubViewComponent::DisarmAnimation() {
  constexpr float kFadeSeconds = 0.25f;
  ClipPlayer* player = Player();
  if (ClipState* arm = FindClip(kArmClip)) {
    // Disarming is the same clip in reverse. If it is still playing, it turns round where it is;
    // otherwise it is set to its end first, as from 0 there would be nothing to play back. A clip
    // was found, so there is a player as well.
    arm->speed = -1;
    if (player->IsPlaying(kArmClip)) return;
    arm->SetNormalizedTime(1);
    player->Play(kArmClip);
  } else if (player && !player->IsPlaying(player->DefaultClip())) {
    player->CrossFade(player->DefaultClip(), kFadeSeconds);
  }
}

void BuildingSubViewComponent::ForceDisableAnimation() {
  // No method of this class enables them again.
  if (ClipPlayer* player = Player()) player->SetEnabled(false);
  if (Animator* animator = FindAnimator()) animator->SetEnabled(false);
}

}  // namespace vorn
