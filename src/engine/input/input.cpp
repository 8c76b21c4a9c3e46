/*
 * Turns a queue of fed changes into what touches, pointer, wheel and keys show for one frame.
 * Feeding them only appends; BeginFrame clears what lasted a single frame, then lets the Take
 * overloads apply changes from the front. The first one refused stops it, and all behind it wait
 * too, so their order is kept.
 */
#include "engine/input/input.h"

#include <utility>

#include "engine/scene/scene.h"
#include "foundation/collections/lists.h"

namespace vorn {

Input::Input()
    : clipboard{[this] { return ownClipboard_; },
                [this](const std::string& text) { ownClipboard_ = text; }},
      onFrame_(Scene::Current().phases.input.Subscribe([this] { BeginFrame(); })) {}

void Input::Press(Vector2 position, int32_t touch) {
  fed_.push_back(TouchChange{Touch::Phase::kBegan, position, touch});
}

void Input::Move(Vector2 position, int32_t touch) {
  fed_.push_back(TouchChange{Touch::Phase::kMoved, position, touch});
}

void Input::Release(Vector2 position, int32_t touch) {
  fed_.push_back(TouchChange{Touch::Phase::kEnded, position, touch});
}

void Input::TurnWheel(float notches) {
  fed_.push_back(WheelTurn{notches});
}

void Input::PressKey(std::string key) {
  fed_.push_back(KeyChange{std::move(key), true});
}

void Input::ReleaseKey(std::string key) {
  fed_.push_back(KeyChange{std::move(key), false});
}

void Input::Type(std::string text) {
  fed_.push_back(Typed{std::move(text)});
}

void Input::BeginFrame() {
  std::erase_if(touches_, [](const Touch& touch) { return touch.phase == Touch::Phase::kEnded; });
  for (Touch& touch : touches_) {
    touch.phase = Touch::Phase::kStill;
    touch.movement = {};
  }
  pointerDown_ = pointerUp_ = false;
  wheel_ = 0;
  keysDown_.clear();
  keysUp_.clear();
  strokes_.clear();
  while (!fed_.empty() && std::visit([this](const auto& fed) { return Take(fed); }, fed_.front())) {
    fed_.pop_front();
  }
}

bool Input::Take(const TouchChange& change) {
  using enum Touch::Phase;
  const double now = SceneClock().UnscaledTime();
  Touch* touch = Find(touches_, [&](const Touch& other) { return other.id == change.id; });
  // A tap that begins and ends between two frames shows kBegan in one frame and kEnded in the
  // next. Even a move waits, as it would overwrite the phase.
  if (touch && (touch->phase == kBegan || touch->phase == kEnded)) return false;
  if (touch && change.phase != kBegan) {
    // Only the first change in a frame measures the time; a second would measure from the first.
    // The movements add up: 3 and then 4 pixels give 7.
    if (touch->phase == kStill) touch->deltaSeconds = static_cast<float>(now - touch->changedAt);
    touch->movement = touch->movement + (change.position - touch->position);
    touch->position = change.position;
    touch->phase = change.phase;
    touch->changedAt = now;
  } else if (!touch && change.phase == kBegan) {
    touches_.push_back({.id = change.id, .position = change.position, .changedAt = now});
  }
  // Also without a touch: a mouse that moves with no button down has none, yet takes the pointer
  // along.
  FollowPointer(change);
  return true;
}

void Input::FollowPointer(const TouchChange& change) {
  using enum Touch::Phase;
  // In the frame of its up the pointer still belongs to the finger that was lifted, so no other
  // can take it over before the next.
  if (!pointerHeld_ && !pointerUp_) {
    const bool isFirst = change.phase == kBegan && touches_.size() == 1;
    if (isFirst || change.id == Touch::kMouse) pointerId_ = change.id;
    if (isFirst) pointerDown_ = pointerHeld_ = true;
  }
  if (change.id != pointerId_) return;
  pointer_ = change.position;
  if (change.phase == kEnded && std::exchange(pointerHeld_, false)) pointerUp_ = true;
}

bool Input::Take(const KeyChange& change) {
  const std::string& key = change.key;
  // After an up, whatever concerns that key waits; after a down, only its up does, so repeats
  // still get through.
  if (KeyUp(key) || (!change.down && KeyDown(key))) return false;
  if (change.down) {
    // A repeat finds the key already held: it adds a stroke, but no second down.
    if (keysHeld_.insert(key).second) keysDown_.insert(key);
    strokes_.push_back({.key = key,
                        .shift = KeyHeld("Left Shift") || KeyHeld("Right Shift"),
                        .control = KeyHeld("Left Ctrl") || KeyHeld("Right Ctrl")});
  } else if (keysHeld_.erase(key) > 0) {
    keysUp_.insert(key);
  }
  return true;
}

bool Input::Take(const WheelTurn& turn) {
  wheel_ += turn.notches;
  return true;
}

bool Input::Take(const Typed& typed) {
  strokes_.push_back({.text = typed.text});
  return true;
}

}  // namespace vorn
