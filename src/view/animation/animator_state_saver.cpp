/*
 * Saves an animator's states and parameters when its object is disabled and puts them back when it
 * is enabled. At the first enabling nothing has been saved yet, so the animator starts as usual.
 */
#include "view/animation/animator_state_saver.h"

#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "engine/templates/component_class.h"

namespace vorn {
namespace {

void RestoreParameter(Animator& animator, const AnimatorParameter& saved) {
  using enum AnimatorParameter::Type;
  // Saved values are all read from one number, so an integer is cast back and a switch or trigger
  // is on if it is not 0.
  if (saved.type == kFloat) animator.SetFloat(saved.name, saved.value);
  if (saved.type == kInt) animator.SetInt(saved.name, static_cast<int32_t>(saved.value));
  if (saved.type == kBool) animator.SetBool(saved.name, saved.value != 0);
  if (saved.type == kTrigger) animator.SetTrigger(saved.name, saved.value != 0);
}

}  // namespace

void AnimatorStateSaver::OnDisabled() {
  Animator* animator = Object().Get<Animator>();
  // Without a controller there is nothing to read, and what was saved earlier is kept.
  if (!inUse || !animator || !animator->Controller()) return;
  states_.clear();
  for (int layer = 0; layer < animator->LayerCount(); ++layer) {
    // In the middle of a transition the state it leads to is saved, so the animator comes back in
    // that one and not in the blend.
    const AnimatorStateInfo state =
        animator->NextState(layer).value_or(animator->CurrentState(layer));
    states_.push_back({std::string(state.name), state.normalizedTime});
  }
  parameters_ = animator->Parameters();
}

void AnimatorStateSaver::OnEnabled() {
  Animator* animator = Object().Get<Animator>();
  if (!inUse || !animator) return;
  for (int layer = 0; layer < std::ssize(states_); ++layer) {
    // Layers are restored by their index, in the order in which they were saved.
    animator->Play(states_[layer].name, layer, states_[layer].normalizedTime);
  }
  for (const AnimatorParameter& parameter : parameters_) RestoreParameter(*animator, parameter);
}

REGISTER_COMPONENT(AnimatorStateSaver);

}  // namespace vorn
