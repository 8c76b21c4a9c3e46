// The scene's service that tells what fingers, mouse and keys did since the last frame. The window
// feeds it, or a test does. Positions are in screen pixels from the bottom left.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "foundation/collections/event.h"
#include "foundation/math/vector2.h"

namespace vorn {

// A finger on the screen, or the mouse while its left button is down.
struct Touch {
  enum class Phase { kBegan, kMoved, kStill, kEnded };
  static constexpr int32_t kMouse = -1;

  int32_t id = kMouse;
  Phase phase = Phase::kBegan;
  Vector2 position;
  Vector2 movement;        // in this frame
  float deltaSeconds = 0;  // real time between its last two changes
  double changedAt = 0;    // [s] real time
};

// For whoever edits a text: a key that went down or repeats, or else what was typed.
struct KeyStroke {
  std::string key;
  std::string text;  // UTF-8
  bool shift = false;
  bool control = false;
};

class Input {
 public:
  Input();

  // ---- The pointer: the mouse, or the finger that came first ----
  Vector2 PointerPosition() const { return pointer_; }
  bool PointerDown() const { return pointerDown_; }  // in this frame
  bool PointerHeld() const { return pointerHeld_; }  // from the frame of down to that before up
  bool PointerUp() const { return pointerUp_; }
  bool PointerIsMouse() const { return pointerId_ == Touch::kMouse; }  // only that one hovers

  const std::vector<Touch>& Touches() const { return touches_; }  // in the order of their coming
  float Wheel() const { return wheel_; }                          // notches away from the player
  Vector3 Acceleration() const { return acceleration_; }          // of the device [g]

  // ---- Keys, by the names on them: "Escape", "Return", "Backspace", "Left", "Left Shift", "A"
  // ----
  bool KeyDown(std::string_view key) const { return keysDown_.contains(key); }
  bool KeyHeld(std::string_view key) const { return keysHeld_.contains(key); }
  bool KeyUp(std::string_view key) const { return keysUp_.contains(key); }
  // For the one who has dealt with it: nobody else sees it go down.
  void ClaimKey(const std::string& key) { keysDown_.erase(key); }
  const std::vector<KeyStroke>& KeyStrokes() const { return strokes_; }
  // What an input method is still composing, and will type or drop.
  const std::string& Composition() const { return composition_; }

  // Until a window puts the system's here, it is one of this object's own.
  struct Clipboard {
    std::function<std::string()> read;
    std::function<void(const std::string&)> write;
  } clipboard;

  // ---- Feeding. It shows in the next frame; what would hide an earlier down or up, in a later
  // ----
  void Press(Vector2 position, int32_t touch = Touch::kMouse);
  void Move(Vector2 position, int32_t touch = Touch::kMouse);
  void Release(Vector2 position, int32_t touch = Touch::kMouse);
  void TurnWheel(float notches);
  void PressKey(std::string key);  // again while it is held: a repeat
  void ReleaseKey(std::string key);
  void Type(std::string text);
  void Compose(std::string text) { composition_ = std::move(text); }
  void SetAcceleration(Vector3 acceleration) { acceleration_ = acceleration; }

 private:
  struct TouchChange {
    Touch::Phase phase;
    Vector2 position;
    int32_t id;
  };
  struct KeyChange {
    std::string key;
    bool down;
  };
  struct WheelTurn {
    float notches;
  };
  struct Typed {
    std::string text;
  };

  void BeginFrame();
  // False for what must wait for the next frame.
  bool Take(const TouchChange& change);
  bool Take(const KeyChange& change);
  bool Take(const WheelTurn& turn);
  bool Take(const Typed& typed);
  void FollowPointer(const TouchChange& change);

  std::deque<std::variant<TouchChange, KeyChange, WheelTurn, Typed>> fed_;
  std::vector<Touch> touches_;
  Vector2 pointer_;
  int32_t pointerId_ = Touch::kMouse;
  bool pointerDown_ = false, pointerHeld_ = false, pointerUp_ = false;
  float wheel_ = 0;
  Vector3 acceleration_;
  std::set<std::string, std::less<>> keysDown_, keysHeld_, keysUp_;
  std::vector<KeyStroke> strokes_;
  std::string composition_;
  std::string ownClipboard_;
  Subscription onFrame_;
};

}  // namespace vorn
