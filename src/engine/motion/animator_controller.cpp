/*
 * Reads animator controllers and refuses at load those whose states, transitions or parameters
 * don't fit together. The Declare methods and ParseSetting fill the structs; OnRead then goes
 * through the layers with CheckTransitions and CheckParameter and throws a Mistake at the first
 * thing that doesn't fit. The rest are lookups along the chain of bases: Graph goes to its far end
 * for the layers, while Replaced begins at the controller that is asked, so that the nearest
 * replacement wins. Clips joins the two.
 */
#include "engine/motion/animator_controller.h"

#include <algorithm>

#include "engine/templates/settings.h"
#include "foundation/collections/lists.h"

namespace vorn {

void AnimatorParameter::Declare(Settings& settings) {
  settings.Require("name", name);
  settings.Require("type", type);
  settings.Add("value", value);
}

bool AnimatorCondition::HoldsFor(float value) const {
  if (test == Test::kLess) return value < number;
  if (test == Test::kGreater) return value > number;
  // Equal and unequal share this line: the comparison must come out as the test wants it. A plain
  // "armed" is kUnequal with number 0, so a value of 1 gives false == false and holds.
  return (value == number) == (test == Test::kEqual);
}

void ParseSetting(std::string_view text, AnimatorCondition& condition) {
  // The "!" turns the default test, unequal to 0, into equal to 0. With three words the test and
  // number are read from the text instead: "speed > 1" gives kGreater and 1.
  if (TakeWord(text, "!")) condition.test = AnimatorCondition::Test::kEqual;
  const auto words = Words(text);
  if (words.size() != 1 && words.size() != 3) {
    throw Mistake("a condition is written like \"armed\", \"!armed\" or \"speed > 1\"");
  }
  condition.parameter = words[0];
  if (words.size() == 1) return;
  ParseSetting(words[1], condition.test);
  ParseSetting(words[2], condition.number);
}

void AnimatorTransition::Declare(Settings& settings) {
  settings.Require("state", state);
  settings.Add("when", when);
  settings.Add("at", at);
  settings.Add("seconds", seconds);
}

void AnimatorNode::Declare(Settings& settings) {
  settings.Add("name", name);
  settings.Add("to", transitions);
}

// Tries a child element as a behaviour by its name; false leaves it unclaimed. Keep takes the
// behaviour over, and the node holds just a handle to it.
bool AnimatorNode::ReadElement(const Element& element, Reading& reading) {
  auto behaviour = StateBehaviour::Make(element.name);
  if (!behaviour) return false;
  behaviours.emplace_back(&reading.Keep(std::move(behaviour)))->ReadXml(element);
  return true;
}

void AnimatorState::Blend::Declare(Settings& settings) {
  settings.Require("clip", clip);
  settings.Require("at", at);
}

void AnimatorState::Declare(Settings& settings) {
  AnimatorNode::Declare(settings);
  settings.Add("clip", clip);
  settings.Add("blend", blends);
  settings.Add("blendBy", blendBy);
  settings.Add("speed", speed);
  settings.Add("speedBy", speedBy);
}

void AnimatorLayer::Declare(Settings& settings) {
  AnimatorNode::Declare(settings);
  settings.Add("weight", weight);
  settings.Require("state", states);
}

const AnimatorState* AnimatorLayer::FindState(std::string_view state) const {
  return Find(states, [&](const AnimatorState& other) { return other.name == state; });
}

void AnimatorController::Replacement::Declare(Settings& settings) {
  settings.Require("clip", clip);
  settings.Require("with", with);
}

void AnimatorController::Declare(Settings& settings) {
  settings.Add("parameter", parameters);
  settings.Add("layer", layers);
  settings.Add("base", base);
  settings.Add("replace", replacements);
}

// Parameters and layers of a controller that has a base are passed over here.
const AnimatorController& AnimatorController::Graph() const {
  return base ? base->Graph() : *this;
}

// If this controller puts "limp" for "walk" and its base puts "run" for "walk", the answer is
// "limp", which isn't looked up again in the base. A clip that nobody replaces comes back as it
// is.
const Clip* AnimatorController::Replaced(const Clip* clip) const {
  if (!clip) return nullptr;
  for (const Replacement& replacement : replacements) {
    if (replacement.clip == clip->name) return replacement.with;
  }
  return base ? base->Replaced(clip) : clip;
}

std::vector<const Clip*> AnimatorController::Clips() const {
  std::vector<const Clip*> clips;
  for (const AnimatorLayer& layer : Graph().layers) {
    for (const AnimatorState& state : layer.states) {
      clips.push_back(Replaced(state.clip));
      for (const auto& blend : state.blends) clips.push_back(Replaced(blend.clip));
    }
  }
  // States without a clip left nulls. A clip that two states play stays in the list twice.
  std::erase(clips, nullptr);
  return clips;
}

void AnimatorController::OnRead(Reading& /*reading*/) {
  // Graph and Replaced recurse along the bases and would never return from a ring.
  for (const AnimatorController* above = base; above; above = above->base) {
    if (above == this) throw Mistake("it is its own base");
  }
  for (const AnimatorLayer& layer : layers) {
    if (layer.states.empty()) throw Mistake("a layer needs a state");
    CheckTransitions(layer, layer);
    for (const AnimatorState& state : layer.states) {
      CheckTransitions(layer, state);
      if (!state.speedBy.empty()) CheckParameter(state.speedBy);
      if (!state.blends.empty()) CheckParameter(state.blendBy);
      if (!std::ranges::is_sorted(state.blends, {}, &AnimatorState::Blend::at)) {
        throw Mistake("the blends of \"" + state.name + "\" are not in order");
      }
    }
  }
}

void AnimatorController::CheckParameter(const std::string& parameter) const {
  // A doubled name is refused like a missing one, as a lookup by name couldn't tell the two apart.
  // Only this controller's own list counts, not that of a base.
  if (std::ranges::count(parameters, parameter, &AnimatorParameter::name) != 1) {
    throw Mistake("there must be one parameter \"" + parameter + '"');
  }
}

void AnimatorController::CheckTransitions(const AnimatorLayer& layer,
                                          const AnimatorNode& from) const {
  for (const AnimatorTransition& transition : from.transitions) {
    if (!layer.FindState(transition.state)) {
      throw Mistake("there is no state \"" + transition.state + '"');
    }
    for (const AnimatorCondition& condition : transition.when) CheckParameter(condition.parameter);
  }
}

REGISTER_ASSET(AnimatorController, "animator");

}  // namespace vorn
