/*
 * Runs a controller's graph of states and poses the object with their clips. For each layer,
 * Advance moves the playing times on, takes a transition that is due and adds the weighted clips
 * to the poser; then it writes the pose and delivers the notices gathered on the way. Access to
 * parameters and layers goes through ResetIfDue, so a new graph or a reactivated object starts
 * afresh before anything is read. Callbacks may call back into the animator, which is why they
 * wait in a queue.
 */
#include "engine/motion/animator.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/templates/settings.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"

namespace vorn {

using ParameterType = AnimatorParameter::Type;

void Animator::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("controller", controller_);
  settings.Add("speed", speed);
}

void Animator::SetController(const AnimatorController* controller) {
  if (controller_ == controller) return;
  controller_ = controller;
  Reset();
}

void Animator::OnDisabled() {
  // Switching off this component alone keeps its states; only an inactive object makes them start
  // over.
  if (Object().IsActiveInHierarchy()) return;
  wasDeactivated_ = true;
  // Drops what is still waiting. The delivered ones stay, because DeliverNotices may be in the
  // middle of the list and counts by position.
  notices_.resize(delivered_);
}

void Animator::ResetIfDue() {
  const AnimatorController* graph = controller_ ? &controller_->Graph() : nullptr;
  // Without a graph, layers that are left over count as a change, since they point to states of
  // one.
  const bool graphChanged = graph_ != graph || (!graph && !layers_.empty());
  if (graphChanged || (wasDeactivated_ && Object().IsActiveInHierarchy())) Reset();
}

void Animator::Reset() {
  // Cleared before any Note, as graph_ is set before: Note can ask for parameters, and ResetIfDue
  // would otherwise come back here without end.
  wasDeactivated_ = false;
  notices_.resize(delivered_);
  // One of them may be calling.
  for (auto& [original, copy] : behaviours_) Scene::Current().Retire(std::move(copy));
  behaviours_.clear();
  parameters_.clear();
  layers_.clear();
  graph_ = controller_ ? &controller_->Graph() : nullptr;
  if (!graph_) return;

  parameters_ = graph_->parameters;
  for (const AnimatorLayer& graph : graph_->layers) {
    // A layer starts in its first state, so it must have one.
    layers_.push_back({&graph, graph.weight, {&graph.states.front()}});
    const Layer& layer = layers_.back();
    Note(&StateBehaviour::OnEnter, graph, layer, layer.current);
    Note(&StateBehaviour::OnEnter, *layer.current.state, layer, layer.current);
  }
}

// ---- Parameters ----

const std::vector<AnimatorParameter>& Animator::Parameters() {
  ResetIfDue();
  return parameters_;
}

AnimatorParameter* Animator::FindParameter(std::string_view name) {
  ResetIfDue();
  return Find(parameters_, [&](const AnimatorParameter& other) { return other.name == name; });
}

bool Animator::HasParameter(std::string_view name, ParameterType type) {
  const AnimatorParameter* parameter = FindParameter(name);
  return parameter && parameter->type == type;
}

bool Animator::Set(std::string_view name, ParameterType type, float value) {
  // Name and type must both fit: SetFloat leaves an int parameter alone and returns false.
  if (!HasParameter(name, type)) return false;
  FindParameter(name)->value = value;
  return true;
}

bool Animator::SetFloat(std::string_view name, float value) {
  return Set(name, ParameterType::kFloat, value);
}

bool Animator::SetInt(std::string_view name, int32_t value) {
  // Kept as a float, which holds each whole number only up to 16,777,216.
  return Set(name, ParameterType::kInt, static_cast<float>(value));
}

bool Animator::SetBool(std::string_view name, bool value) {
  return Set(name, ParameterType::kBool, value);
}

bool Animator::SetTrigger(std::string_view name, bool set) {
  return Set(name, ParameterType::kTrigger, set);
}

float Animator::GetFloat(std::string_view name) {
  const AnimatorParameter* parameter = FindParameter(name);
  // The type doesn't matter here: a bool that is true reads as 1, and an unknown name as 0.
  return parameter ? parameter->value : 0;
}

// ---- Layers and their states ----

int Animator::LayerCount() {
  ResetIfDue();
  return static_cast<int>(layers_.size());
}

Animator::Layer* Animator::LayerAt(int layer) {
  // LayerCount may rebuild the layers, so it has to run before an address is taken.
  return layer >= 0 && layer < LayerCount() ? &layers_[layer] : nullptr;
}

float Animator::LayerWeight(int layer) {
  return LayerAt(layer) ? layers_[layer].weight : 0;
}

void Animator::SetLayerWeight(int layer, float weight) {
  if (LayerAt(layer)) layers_[layer].weight = weight;
}

AnimatorStateInfo Animator::CurrentState(int layer) {
  const Layer* found = LayerAt(layer);
  return found ? InfoOf(*found, found->current) : AnimatorStateInfo();
}

std::optional<AnimatorStateInfo> Animator::NextState(int layer) {
  const Layer* found = LayerAt(layer);
  return found && found->next ? std::optional(InfoOf(*found, *found->next)) : std::nullopt;
}

AnimatorStateInfo Animator::InfoOf(const Layer& layer, const Playing& playing) {
  // The index comes from the address, so `layer` must be the element of layers_ itself, not a
  // copy.
  return {playing.state->name, static_cast<int>(&layer - layers_.data()),
          MixOf(*playing.state).Length(), static_cast<float>(playing.time)};
}

bool Animator::Play(std::string_view state, int layer, float normalizedTime) {
  Layer* found = LayerAt(layer);
  const AnimatorState* chosen = found ? found->graph->FindState(state) : nullptr;
  if (!chosen) return false;
  // Ends a running fade first, so that the state it led to becomes current and gets its own OnExit
  // below.
  if (found->next) FinishTransition(*found);
  found->next = {chosen, normalizedTime, normalizedTime};
  FinishTransition(*found);
  Note(&StateBehaviour::OnEnter, *chosen, *found, found->current);
  return true;
}

// ---- Advancing ----

void Animator::OnAnimate() {
  Advance(SceneClock().DeltaTime());
}

void Animator::Advance(float seconds) {
  if (!Object().IsActiveInHierarchy()) return;
  ResetIfDue();
  for (Layer& layer : layers_) {
    AdvanceLayer(layer, seconds * speed);
    // No division by zero: TakeTransition finishes a fade of no length at once. After 0.1 of 0.4
    // seconds the next state has a share of 0.25, the current one 0.75.
    const float share = layer.next ? layer.fadedSeconds / layer.fadeSeconds : 0;
    Pose(layer.current, 1 - share);
    if (layer.next) Pose(*layer.next, share);
    poser_.EndLayer(layer.weight);
  }
  poser_.Write();
  // Last, because a callback may replace the layers that the loop above walks through.
  DeliverNotices();
}

void Animator::AdvanceLayer(Layer& layer, float seconds) {
  AdvanceState(layer, layer.current, seconds);
  if (layer.next) {
    AdvanceState(layer, *layer.next, seconds);
    // A fade goes forward even when a negative speed plays the clips backwards.
    layer.fadedSeconds += std::fabs(seconds);
    if (layer.fadedSeconds >= layer.fadeSeconds) FinishTransition(layer);
  }
  // Only a way from any state cuts a transition short.
  if (!TakeTransition(layer, *layer.graph) && !layer.next) {
    TakeTransition(layer, *layer.current.state);
  }
}

void Animator::AdvanceState(Layer& layer, Playing& playing, float seconds) {
  const AnimatorState& state = *playing.state;
  const Mix mix = MixOf(state);
  const float pace = state.speed * (state.speedBy.empty() ? 1 : GetFloat(state.speedBy));
  // Time counts in laps, not seconds: half a second at pace 1 adds 0.25 to a clip of two seconds.
  playing.timeBefore = std::exchange(playing.time, playing.time + seconds * pace / mix.Length());
  // One clip speaks for a blend, so its events don't come twice, and a layer without weight sends
  // none.
  if (const Clip* clip = mix.Main(); clip && layer.weight > 0) {
    std::vector<ClipEvent> due;
    clip->CollectEvents(playing.timeBefore * clip->length, playing.time * clip->length, clip->wrap,
                        due);
    for (ClipEvent& event : due) notices_.push_back({.event = std::move(event)});
  }
  // Not from inside a callback, or an update that advances would never end.
  if (!delivering_) Note(&StateBehaviour::OnUpdate, state, layer, playing);
}

bool Animator::TakeTransition(Layer& layer, const AnimatorNode& from) {
  for (const AnimatorTransition& transition : from.transitions) {
    // During a fade the state it leads to is the one that is judged.
    const Playing& leading = layer.next ? *layer.next : layer.current;
    // Otherwise a way from any state would enter its target again in each frame in which its
    // conditions hold.
    if (&from == layer.graph && transition.state == leading.state->name) continue;
    if (!IsDue(transition, leading)) continue;

    // Uses up the triggers, now that the transition is certain. SetTrigger refuses other types, so
    // bools and numbers keep their values.
    for (const AnimatorCondition& condition : transition.when)
      SetTrigger(condition.parameter, false);
    if (layer.next) FinishTransition(layer);
    // A copy, since FinishTransition empties layer.next when the transition takes no time. Then
    // OnExit is noted before OnEnter; with a fade, OnExit comes only at its end.
    const Playing entered{layer.graph->FindState(transition.state)};
    layer.next = entered;
    layer.fadedSeconds = 0;
    layer.fadeSeconds = transition.seconds;
    if (transition.seconds <= 0) FinishTransition(layer);
    Note(&StateBehaviour::OnEnter, *entered.state, layer, entered);
    return true;
  }
  return false;
}

bool Animator::IsDue(const AnimatorTransition& transition, const Playing& playing) {
  if (transition.at) {
    constexpr double kSlack = 1e-5;  // whole frames mustn't need one more for their rounding
    const double past = playing.time + kSlack - *transition.at;
    if (past < 0) return false;
    // A loop that waits for a condition leaves at that point of a lap.
    const Clip* clip = MixOf(*playing.state).Main();
    // With `at` 0.8, going from 2.7 to 2.9 passes the point of that lap, but from 2.9 to 3.1
    // doesn't, and the loop plays on. Without conditions, any time after the point will do.
    const bool eachLap = clip && clip->wrap == ClipWrap::kLoop && !transition.when.empty();
    if (eachLap && std::floor(past) <= past - (playing.time - playing.timeBefore)) return false;
  }
  return std::ranges::all_of(transition.when, [this](const AnimatorCondition& condition) {
    return condition.HoldsFor(GetFloat(condition.parameter));
  });
}

void Animator::FinishTransition(Layer& layer) {
  // Needs a next state. The exit is noted first, while `current` is still the state being left.
  Note(&StateBehaviour::OnExit, *layer.current.state, layer, layer.current);
  layer.current = *std::exchange(layer.next, std::nullopt);
}

float Animator::Mix::Length() const {
  // A missing clip counts as one second, so a state without one still advances. Clips of 1 and 0.6
  // seconds, mixed half and half, last 0.8.
  return Lerp(first ? first->length : 1, second ? second->length : 1, share);
}

Animator::Mix Animator::MixOf(const AnimatorState& state) {
  const auto& blends = state.blends;
  if (blends.empty()) return {controller_->Replaced(state.clip)};
  const float value = GetFloat(state.blendBy);
  // The blends must be sorted by `at`. Beyond either end the outermost clip plays alone; between 0
  // and 2, a value of 0.5 gives the upper clip a share of 0.25.
  const auto above = std::ranges::upper_bound(blends, value, {}, &AnimatorState::Blend::at);
  if (above == blends.begin()) return {controller_->Replaced(above->clip)};
  const AnimatorState::Blend& below = above[-1];
  if (above == blends.end()) return {controller_->Replaced(below.clip)};
  return {controller_->Replaced(below.clip), controller_->Replaced(above->clip),
          (value - below.at) / (above->at - below.at)};
}

void Animator::Pose(const Playing& playing, float weight) {
  const auto add = [&](const Clip* clip, float share) {
    if (!clip) return;
    // Both clips of a blend stand at the same fraction of their lap, each scaled by its own
    // length, so their steps stay together.
    const float time = clip->TimeWithin(playing.time * clip->length, clip->wrap);
    poser_.Add(Object(), *clip, time, weight * share);
  };
  const Mix mix = MixOf(*playing.state);
  add(mix.first, 1 - mix.share);
  add(mix.second, mix.share);
}

// ---- Callbacks ----

void Animator::Note(Callback callback, const AnimatorNode& node, const Layer& layer,
                    const Playing& playing) {
  for (const Handle<StateBehaviour>& original : node.behaviours) {
    if (!original) continue;
    // Each animator calls its own copy, made when first needed and kept until Reset, so what a
    // behaviour remembers isn't shared through the graph.
    auto& own = behaviours_[original];
    if (!own) own = original->Copy();
    // The state's info is taken now, and the callback sees it as it was even if the layer has
    // moved on.
    notices_.push_back({own.get(), callback, InfoOf(layer, playing)});
  }
}

// What the callbacks cause in turn joins the end of the line.
void Animator::DeliverNotices() {
  // A callback that advances the animator ends up here again; the outer loop delivers what it
  // added.
  if (std::exchange(delivering_, true)) return;
  constexpr size_t kMaxNotices = 1000;  // states that enter one another for ever
  while (delivered_ < std::min(notices_.size(), kMaxNotices)) {
    // Moved out and counted before the call, because the callback may make the list grow or cut
    // off all that is undelivered.
    const Notice notice = std::move(notices_[delivered_++]);
    try {
      if (notice.behaviour) {
        (notice.behaviour->*notice.callback)(*this, notice.state);
      } else {
        Object().Send(notice.event.action, notice.event.argument);
      }
    } catch (const std::exception& exception) {
      // One failure doesn't keep the remaining notices from being delivered.
      Logger::ErrorCh(LogChannels::Animation, 0, Object().Path(), "failed:", exception.what());
    }
  }
  // Only the limit leaves a rest, which is dropped.
  if (delivered_ < notices_.size()) {
    Logger::ErrorCh(LogChannels::Animation, 0, Object().Path(), "changes states without end");
  }
  notices_.clear();
  delivered_ = 0;
  delivering_ = false;
}

REGISTER_COMPONENT(Animator);

}  // namespace vorn
