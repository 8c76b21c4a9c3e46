// Moves its object by a controller's states: <Animator controller="motion/walker"/>. Code only sets
// parameters. It starts afresh when its object is activated again or the controller is exchanged;
// until then it can still be asked where it was.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/motion/animator_controller.h"
#include "engine/motion/poser.h"
#include "engine/scene/component.h"

namespace vorn {

class Animator : public Component {
 public:
  const AnimatorController* Controller() const { return controller_; }
  void SetController(const AnimatorController* controller);

  float speed = 1;

  // ---- Parameters. Writing one that isn't there, or of another type, gives false ----
  const std::vector<AnimatorParameter>& Parameters();
  bool HasParameter(std::string_view name, AnimatorParameter::Type type);
  bool SetFloat(std::string_view name, float value);
  bool SetInt(std::string_view name, int32_t value);
  bool SetBool(std::string_view name, bool value);
  bool SetTrigger(std::string_view name, bool set = true);  // until a transition uses it
  float GetFloat(std::string_view name);                    // 0 if it isn't there
  int32_t GetInt(std::string_view name) { return static_cast<int32_t>(GetFloat(name)); }
  bool GetBool(std::string_view name) { return GetFloat(name) != 0; }

  // ---- Layers and their states. A layer that isn't there has a nameless state ----
  int LayerCount();
  float LayerWeight(int layer);
  void SetLayerWeight(int layer, float weight);
  AnimatorStateInfo CurrentState(int layer = 0);
  std::optional<AnimatorStateInfo> NextState(int layer = 0);  // during a transition
  // Without a fade; it shows with the next advance. False if there is no such state.
  bool Play(std::string_view state, int layer = 0, float normalizedTime = 0);

  // What each frame does, by hand: also by 0 s, and from inside its own callbacks.
  void Advance(float seconds);
  void Reset();

  void Declare(Settings& settings) override;

 private:
  struct Playing {
    const AnimatorState* state = nullptr;
    double time = 0;  // in lengths
    double timeBefore = 0;
  };
  struct Layer {
    const AnimatorLayer* graph;
    float weight;
    Playing current;
    std::optional<Playing> next;
    float fadedSeconds = 0, fadeSeconds = 0;
  };
  // The one or two clips of a state just now.
  struct Mix {
    const Clip *first = nullptr, *second = nullptr;
    float share = 0;  // of the second
    const Clip* Main() const { return share > 0.5f ? second : first; }
    float Length() const;
  };
  using Callback = void (StateBehaviour::*)(Animator&, const AnimatorStateInfo&);
  // A callback or clip event that is made once the animator is in order again.
  struct Notice {
    StateBehaviour* behaviour = nullptr;
    Callback callback = nullptr;
    AnimatorStateInfo state;
    ClipEvent event;
  };

  void OnAnimate() override;
  void OnDisabled() override;

  void ResetIfDue();
  Layer* LayerAt(int layer);
  AnimatorParameter* FindParameter(std::string_view name);
  bool Set(std::string_view name, AnimatorParameter::Type type, float value);

  void AdvanceLayer(Layer& layer, float seconds);
  void AdvanceState(Layer& layer, Playing& playing, float seconds);
  bool TakeTransition(Layer& layer, const AnimatorNode& from);
  bool IsDue(const AnimatorTransition& transition, const Playing& playing);
  void FinishTransition(Layer& layer);
  Mix MixOf(const AnimatorState& state);
  void Pose(const Playing& playing, float weight);

  AnimatorStateInfo InfoOf(const Layer& layer, const Playing& playing);
  void Note(Callback callback, const AnimatorNode& node, const Layer& layer,
            const Playing& playing);
  void DeliverNotices();

  Handle<const AnimatorController> controller_;
  Handle<const AnimatorController> graph_;  // that the following were made for
  std::vector<AnimatorParameter> parameters_;
  std::vector<Layer> layers_;
  std::map<const StateBehaviour*, std::unique_ptr<StateBehaviour>> behaviours_;
  std::vector<Notice> notices_;
  size_t delivered_ = 0;
  bool delivering_ = false;
  bool wasDeactivated_ = false;
  Poser poser_{Poser::Unused::kReturnsToRest};
};

}  // namespace vorn
