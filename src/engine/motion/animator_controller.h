// What an Animator goes by: states that play clips, and the ways from one to another.
//
//   <animator>
//     <parameter name="speed" type="float"/>
//     <parameter name="hit" type="trigger"/>
//     <layer>
//       <state name="idle" clip="clips/idle"><to state="walk" when="speed > 0.1"/></state>
//       <state name="walk" clip="clips/walk" speedBy="speed"><to state="idle" when="speed =
//       0"/></state> <state name="flinch" clip="clips/flinch"><Blink/><to state="idle"
//       at="1"/></state> <to state="flinch" when="hit" seconds="0.05"/>   from any other state
//     </layer>
//   </animator>
//
// A layer begins in its first state. <Blink/> is a StateBehaviour. Another controller can take all
// that over with clips of its own:
//
//   <animator base="motion/walker"><replace clip="walk" with="clips/limp"/></animator>
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/motion/clip.h"
#include "engine/motion/state_behaviour.h"

namespace vorn {

struct AnimatorParameter {
  enum class Type { kFloat, kInt, kBool, kTrigger };
  friend constexpr std::string_view NamesOf(Type) { return "float int bool trigger"; }
  void Declare(Settings& settings);

  std::string name;
  Type type = Type::kFloat;
  float value = 0;  // 1 for true
};

// "armed", "!armed", or a comparison by <, >, = or !=.
struct AnimatorCondition {
  enum class Test { kLess, kGreater, kEqual, kUnequal };
  friend constexpr std::string_view NamesOf(Test) { return "< > = !="; }
  bool HoldsFor(float value) const;

  std::string parameter;
  Test test = Test::kUnequal;
  float number = 0;
};
void ParseSetting(std::string_view text, AnimatorCondition& condition);

struct AnimatorTransition {
  void Declare(Settings& settings);

  std::string state;
  std::vector<AnimatorCondition> when;  // all of them; a trigger is used up
  std::optional<float> at;              // not before this share of the state's length
  float seconds = 0.1f;                 // of the cross-fade
};

// What states and layers both have.
struct AnimatorNode : Declared {
  void Declare(Settings& settings) override;
  bool ReadElement(const Element& element, Reading& reading) override;

  std::string name;
  std::vector<AnimatorTransition> transitions;  // the first that holds is taken
  std::vector<Handle<StateBehaviour>> behaviours;
};

struct AnimatorState final : AnimatorNode {
  // Between two of these the parameter `blendBy` mixes.
  struct Blend {
    void Declare(Settings& settings);

    Handle<const Clip> clip;
    float at = 0;
  };
  void Declare(Settings& settings) override;

  Handle<const Clip> clip;  // none: it moves nothing and lasts a second
  std::vector<Blend> blends;
  std::string blendBy;
  float speed = 1;
  std::string speedBy;  // a parameter that multiplies it
};

struct AnimatorLayer final : AnimatorNode {
  void Declare(Settings& settings) override;
  const AnimatorState* FindState(std::string_view state) const;

  float weight = 1;
  std::vector<AnimatorState> states;
};

class AnimatorController : public Asset {
 public:
  struct Replacement {
    void Declare(Settings& settings);

    std::string clip;  // its name
    Handle<const Clip> with;
  };

  std::vector<AnimatorParameter> parameters;
  std::vector<AnimatorLayer> layers;

  Handle<const AnimatorController> base;
  std::vector<Replacement> replacements;

  // The one whose parameters and layers count: the last base, or itself.
  const AnimatorController& Graph() const;
  const Clip* Replaced(const Clip* clip) const;
  std::vector<const Clip*> Clips() const;  // all that it may play

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  void CheckParameter(const std::string& parameter) const;
  void CheckTransitions(const AnimatorLayer& layer, const AnimatorNode& from) const;
};

}  // namespace vorn
