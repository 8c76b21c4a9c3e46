/*
 * Plays clips by name on an object, with cross-fades and a queue. Each clip has a state with its
 * time, weight and fade; CrossFade only sets these, and OnAnimate moves them on once a frame,
 * blends the playing ones through the poser, halts those that are done, starts the next in the
 * queue and sends the clip events last. The states are built lazily by States, which Find calls,
 * so a lookup has to come before states_ is used directly to start or add a clip.
 */
#include "engine/motion/clip_player.h"

#include <algorithm>

#include "engine/templates/settings.h"
#include "foundation/collections/lists.h"

namespace vorn {
namespace {

// Looping and clamped clips go on until something halts them, and so does one with speed 0. Played
// backwards, a clip ends at 0.
bool HasRunOut(const ClipState& state) {
  if (state.wrap != ClipWrap::kOnce) return false;
  return state.speed > 0 ? state.time >= state.Length() : state.speed < 0 && state.time <= 0;
}

}  // namespace

void ClipPlayer::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("clip", clips_);
  settings.Add("play", play_);
  settings.Action("Play", this, &ClipPlayer::Play);
}

void ClipPlayer::OnRead(Reading& /*reading*/) {
  if (!play_.empty() && !Find(play_)) throw Mistake("there is no clip \"" + play_ + '"');
}

std::deque<ClipState>& ClipPlayer::States() {
  // Made at first need, so that a player on an inactive object can be asked too.
  if (states_.empty()) {
    for (const auto& clip : clips_) {
      if (clip) states_.emplace_back(*clip);
    }
  }
  return states_;
}

ClipState* ClipPlayer::Find(std::string_view name) {
  return vorn::Find(States(), [&](const ClipState& state) { return state.name == name; });
}

ClipState& ClipPlayer::AddClip(const Clip& clip) {
  // The lookup also builds the states of the declared clips. Were the new one added first, states_
  // would no longer be empty and they would never be made.
  ClipState* known = Find(clip.name);
  return known ? *known = ClipState(clip) : states_.emplace_back(clip);
}

bool ClipPlayer::CrossFade(std::string_view name, float seconds) {
  ClipState* chosen = Find(name);
  if (!chosen) return false;
  queue_.clear();
  // Out of nothing there is nothing to fade.
  const float fade = seconds > 0 && IsPlaying() ? 1 / seconds : 0;
  for (ClipState& state : states_) {
    if (&state == chosen || !state.playing_) continue;
    state.fade_ = -fade;
    if (fade == 0) Halt(state);
  }
  chosen->playing_ = true;
  chosen->fade_ = fade;
  if (fade == 0) chosen->weight_ = 1;
  return true;
}

bool ClipPlayer::PlayQueued(std::string_view name) {
  // With nothing playing there is nothing to wait for. An unknown name goes to Play too, whose
  // result is then the answer.
  if (!IsPlaying() || !Find(name)) return Play(name);
  queue_.emplace_back(name);
  return true;
}

void ClipPlayer::Halt(ClipState& state) {
  state.playing_ = false;
  state.time = state.weight_ = state.fade_ = 0;
}

void ClipPlayer::Stop() {
  queue_.clear();
  for (ClipState& state : states_) Halt(state);
}

void ClipPlayer::Rewind() {
  for (ClipState& state : states_) state.time = 0;
}

bool ClipPlayer::IsPlaying() const {
  return std::ranges::any_of(states_, &ClipState::playing_);
}

bool ClipPlayer::IsPlaying(std::string_view name) const {
  return std::ranges::any_of(
      states_, [&](const ClipState& state) { return state.playing_ && state.name == name; });
}

void ClipPlayer::Sample() {
  for (const ClipState& state : states_) {
    const Clip* clip = state.playing_ ? state.clip.Get() : nullptr;
    if (clip) poser_.Add(Object(), *clip, clip->TimeWithin(state.time, state.wrap), state.weight_);
  }
  poser_.EndLayer(1);
  poser_.Write();
}

void ClipPlayer::OnEnabled() {
  if (!play_.empty() && !IsPlaying()) Play(play_);
}

void ClipPlayer::OnDisabled() {
  // If only the component is disabled, times and queue stay, and OnEnabled lets the clips go on
  // instead of starting play_ again.
  if (!Object().IsActiveInHierarchy()) Stop();
}

void ClipPlayer::OnAnimate() {
  if (!IsPlaying() && queue_.empty()) return;
  const float delta = SceneClock().DeltaTime();
  std::vector<ClipEvent> due;
  for (ClipState& state : states_) {
    if (!state.playing_) continue;
    const double before = std::exchange(state.time, state.time + delta * state.speed);
    state.weight_ = std::clamp(state.weight_ + state.fade_ * delta, 0.0f, 1.0f);
    if (state.clip) state.clip->CollectEvents(before, state.time, state.wrap, due);
  }
  // Must come before the halting below, which clears time and weight: a clip that has just run out
  // still shows its end pose.
  Sample();
  for (ClipState& state : states_) {
    const bool fadedOut = state.fade_ < 0 && state.weight_ == 0;
    if (state.playing_ && (fadedOut || HasRunOut(state) || !state.clip)) Halt(state);
  }
  if (!IsPlaying() && !queue_.empty()) {
    // Starting a clip by CrossFade empties queue_, so the waiting names are held aside and the
    // rest put back. This also keeps the front name alive during the call.
    std::deque<std::string> waiting = std::move(queue_);
    Play(waiting.front());
    waiting.pop_front();
    queue_ = std::move(waiting);
  }
  // Receivers may start, stop or add clips, so the events go out when the loops over the states
  // are done, from copies of their own.
  for (const ClipEvent& event : due) Object().Send(event.action, event.argument);
}

REGISTER_COMPONENT(ClipPlayer);

}  // namespace vorn
