// Plays clips by name on its object: <ClipPlayer clip="clips/idle, clips/fire" play="idle"/>.
// Disabled, it stands still; when its object is deactivated, all its clips stop.
#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "engine/motion/clip.h"
#include "engine/motion/poser.h"
#include "engine/scene/component.h"

namespace vorn {

// One clip in one player. Its fields may be changed at any time.
class ClipState {
 public:
  explicit ClipState(const Clip& played)
      : clip(&played), name(played.name), wrap(played.wrap), length_(played.length) {}

  float Length() const { return length_; }  // [s]
  float NormalizedTime() const { return static_cast<float>(time / length_); }
  void SetNormalizedTime(float share) { time = share * length_; }

  Handle<const Clip> clip;
  std::string name;
  double time = 0;  // [s] played; it goes beyond the length when it loops or is clamped
  float speed = 1;  // also 0 or negative
  ClipWrap wrap;

 private:
  friend class ClipPlayer;

  float length_;
  bool playing_ = false;
  float weight_ = 0;
  float fade_ = 0;  // [1/s] of the weight
};

class ClipPlayer : public Component {
 public:
  // ---- Each gives false for a name that it doesn't have ----
  // Stops the others. The clip goes on from its time, which is 0 after a stop.
  bool Play(std::string_view name) { return CrossFade(name, 0); }
  bool CrossFade(std::string_view name, float seconds);
  bool PlayQueued(std::string_view name);  // when all before it have ended

  void Stop();
  void Rewind();  // all of them, playing or not

  bool IsPlaying() const;  // a clamped clip never ends
  bool IsPlaying(std::string_view name) const;

  void Sample();  // shows the present times now

  // A state keeps its address.
  ClipState* Find(std::string_view name);
  std::deque<ClipState>& States();
  ClipState& AddClip(const Clip& clip);                     // in the place of one of its name
  const std::string& DefaultClip() const { return play_; }  // played whenever it is activated

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnAnimate() override;
  static void Halt(ClipState& state);

  std::vector<Handle<const Clip>> clips_;
  std::string play_;
  std::deque<ClipState> states_;
  std::deque<std::string> queue_;
  Poser poser_{Poser::Unused::kStays};
};

}  // namespace vorn
