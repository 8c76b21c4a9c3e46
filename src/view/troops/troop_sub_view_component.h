// One form of a troop's model, robot or vehicle: its animator, and the effects on its nodes. Its
// clips may send the events "MakeSound" and "AnimationEvent".
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "content/pools/pooled_handle.h"
#include "engine/scene/component.h"
#include "records/config/enums.h"
#include "records/forward.h"
#include "view/effects/material_utils.h"

namespace vorn {

class Animator;
class TileEntity;
class VFXNodeHolder;
enum class AnimatorControllerType : uint8_t;
struct AttackData;
struct FormChange;

using TroopForm = config::TransformedFormType;

inline constexpr std::string_view kNextFormParameter = "nextForm";
inline constexpr std::string_view kPreviousFormParameter = "previousForm";

// How an animator's parameters name a form: -1 for the main one, else its place among the others.
int32_t GetFormNumberFromForm(TroopForm form);
TroopForm GetFormFromFormNumber(int32_t number);

class TroopSubViewComponent : public Component {
 public:
  Animator* ModelAnimator() const { return animator_; }  // may be null
  VFXNodeHolder* NodeHolder() const;                     // likewise
  bool IsTitan() const;                                  // it is a building's look as well

  // Begins afresh, for a new entity or, with null, for none.
  void SetEntity(TileEntity* entity);

  // ---- Its animator ----
  void InitModelAnimation(AnimatorControllerType type);  // chooses the controller
  void StartAnimation();
  void StopAnimation();
  void Pause(bool paused);
  void UseStateSaver(bool inUse);
  void UpdateAnimation();  // tells it how fast the entity moves

  // Each gives whether it wrote: only while the form is shown, and to a parameter of that type. The
  // animator reacts inside the call, and may have another form shown.
  bool SetAnimationTrigger(std::string_view name);
  bool SetAnimationBool(std::string_view name, bool value);
  bool SetAnimationBoolOrTrigger(std::string_view name, bool value);

  bool ContainsTransformAnimations() const;
  void TriggerChangeFormAnimation(TroopForm fromForm, TroopForm toForm);
  void PlayChangeFormAnimation(const FormChange& change, float seconds);  // the same, in that time

  // With the argument of the clip's event.
  Event<std::string_view> soundEvent;
  Event<std::string_view> animationEvent;

  // For developers: each names its neighbours in the log when its animator starts.
  static inline bool debugComponents = false;
  // Fires the next or the previous trigger, and gives its name; empty for none.
  std::string DebugCycleAnimationEvents(bool forwards);

  // ---- Its effects ----
  void SetVFXSet(const config::VFXSetTemplate* set, bool spawnNow);
  void StartVFX();  // the continual ones
  void StopVFX();
  void UpdateVFX(bool isMoving);  // the trail
  void ReceivedAttack(const AttackData& attack);

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnEnabled() override { lastSpeed_.reset(); }  // the animator has forgotten it

  void FindAnimator();
  void LogComponents() const;
  Animator* RunningAnimator() const;
  bool Announce(bool written, std::string_view name);
  float ChangeFormSpeed(const FormChange& change, float seconds) const;
  void MakeSound(const std::string& event) { soundEvent.Raise(event); }
  void AnimationEvent(const std::string& event) { animationEvent.Raise(event); }

  // In troop_sub_view_effects.cpp.
  const config::FactionConfig* Faction() const;
  void TryReplaceMaterial();
  void WatchFeet();
  void SpawnFootstepVFX(const SceneObject& foot) const;
  void StopTrailVFX();
  void StopContinualVFX();

  Handle<Animator> animator_;  // the first on or below its object
  float ownSpeed_ = 1;         // the animator's, as the template has it
  TileEntity* entity_ = nullptr;
  std::optional<float> lastSpeed_;      // that the animator was told
  std::optional<float> prePauseSpeed_;  // while it is paused
  std::optional<size_t> lastDebugParameter_;

  MaterialUtils::SavedMaterials ownMaterials_;  // while it wears those of a power core
  const config::VFXSetTemplate* vfxSet_ = nullptr;
  std::vector<PooledHandle> continualEffects_;
  PooledHandle trail_;
  bool isMoving_ = false;
  Subscription onFootstep_;
};

}  // namespace vorn
