// One thing that a scene object is or does. A subclass overrides the callbacks that it needs and
// declares what a template may set; see the engine's README.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/handle.h"
#include "engine/templates/declared.h"
#include "foundation/collections/event.h"
#include "system/routines/routine_scheduler.h"

namespace vorn {

class SceneObject;

// The constructor only sets defaults: it runs for templates too, and before there is an Object().
class Component : public Tracked, public Declared {
 public:
  using Maker = std::unique_ptr<Component> (*)();

  SceneObject& Object() const { return *object_; }
  std::string ClassName() const;  // without its name space

  bool IsEnabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  bool IsActiveAndEnabled() const;

  // At the frame's end, after so much game time. Its object stays.
  void Destroy(float delaySeconds = 0);
  void DestroyNow();

  // The routine ends when the object becomes inactive or the component is destroyed, not when it is
  // disabled. On an inactive object none starts, and an error is logged.
  RoutineHandle Start(FrameRoutine routine);
  void StopRoutines();

  void Declare(Settings& settings) override;

 protected:
  // Subscribes until this component is destroyed, whether it is active or not.
  template <class... Args, class Handler>
  void Listen(Event<Args...>& event, Handler handler) {
    subscriptions_.push_back(event.Subscribe(std::move(handler)));
  }

  // ---- Its life. An exception that leaves any callback is logged, and the frame goes on ----
  // Once, when the object is first active, enabled or not. All settings are bound, and what was
  // made with it on the objects below has had this call.
  virtual void OnCreated() {}
  virtual void OnEnabled() {}  // whenever it becomes active and enabled
  // Once, after whoever made it has returned to the engine, and before it is first drawn.
  virtual void OnFirstFrame() {}
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}  // if it was created; what is destroyed with it is still there

  // ---- News for a created component, enabled or not ----
  virtual void OnParentChanged() {}    // of its object or of one above
  virtual void OnChildrenChanged() {}  // one came, went, changed places, was activated or hidden
  virtual void OnPause(bool /*paused*/) {}

 private:
  friend class Scene;
  friend SceneObject;
  friend class PhaseList;
  friend class Twins;

  enum Phase : uint8_t { kFixedStep, kFrame, kAnimate, kLateFrame, kPhaseCount };

  // ---- Each frame while it is active and enabled, in the order of enabling ----
  // The first two never come in the frame of creation. Who doesn't override one is called no more.
  virtual void OnFixedStep() { unused_[kFixedStep] = true; }
  virtual void OnFrame() { unused_[kFrame] = true; }
  virtual void OnAnimate() { unused_[kAnimate] = true; }  // after the routines
  virtual void OnLateFrame() { unused_[kLateFrame] = true; }

  // These make the callbacks that its flags and its object's call for, whatever those change again.
  void CreateIfDue();
  void SwitchIfDue();
  void BeginIfDue();
  void TellDestroyed();
  void End();

  // Logs what the callback throws.
  template <class... Args>
  void Call(void (Component::*callback)(Args...), Args... args) {
    try {
      (this->*callback)(args...);
    } catch (const std::exception& exception) {
      LogFailure(exception);
    }
  }
  void LogFailure(const std::exception& exception) const;

  enum class Stage : uint8_t { kMade, kCreating, kCreated, kBegun, kEnding };
  static constexpr int32_t kNoPlace = -1;

  SceneObject* object_ = nullptr;
  Maker maker_ = nullptr;
  Stage stage_ = Stage::kMade;
  bool enabled_ = true;
  bool running_ = false;  // between OnEnabled and OnDisabled
  bool leaving_ = false;  // DestroyNow is under way
  std::array<bool, kPhaseCount> unused_{};
  std::array<int32_t, kPhaseCount> places_{kNoPlace, kNoPlace, kNoPlace, kNoPlace};
  int64_t createdInFrame_ = 0;
  std::vector<Subscription> subscriptions_;
  std::optional<RoutineOwner> routines_;
};

template <class T>
std::unique_ptr<Component> MakeComponent() {
  return std::make_unique<T>();
}

}  // namespace vorn
