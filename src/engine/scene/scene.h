// All scene objects of the program, and the frame that drives them. There is one Scene at a time,
// process-wide on purpose; loading "a scene" replaces its roots. Main thread only.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <variant>
#include <vector>

#include "engine/scene/phase_list.h"
#include "engine/scene/scene_object.h"
#include "foundation/collections/event.h"
#include "foundation/random/qv_random.h"
#include "system/routines/routine_scheduler.h"
#include "system/time/frame_clock.h"

namespace vorn {

class ObjectTemplate;

class Scene {
 public:
  // Both outlive it.
  Scene(FrameClock& clock, RoutineScheduler& routines);
  ~Scene();
  Scene(const Scene&) = delete;
  Scene& operator=(const Scene&) = delete;

  static Scene& Current();  // throws if there is none

  FrameClock& Clock() const { return clock_; }  // with the time scale and the fixed step
  RoutineScheduler& Routines() const { return routines_; }
  QVRandom chance;  // for all that is only seen or heard

  // The scene's one T: Assets, Input, Audio... It is made at the first call, and ends after all
  // objects and before the services that were there before it.
  template <class T>
  T& Service() {
    void* service = FindService(typeid(T));
    return *static_cast<T*>(service ? service : AddService(typeid(T), std::make_shared<T>()));
  }

  // ---- The frame ----
  // Input, touches, fixed steps, frame callbacks, routines, animations, tweens, late callbacks,
  // layout, sound, drawing, end-of-frame waits, deferred destruction.
  void RunFrame();
  int targetFrameRate = 30;  // [1/s] for the main loop

  // The phases that belong to services.
  struct Phases {
    Event<> input, touches, tweens, layout, sound, drawing;
  } phases;

  void SetPaused(bool paused);  // tells the components; frames are the main loop's to stop
  bool IsPaused() const { return paused_; }
  Event<bool> pauseChanged;

  // Keeps any object alive until the frame's end, for one that may be calling just now.
  void Retire(std::shared_ptr<void> object) { retired_.push_back(std::move(object)); }

  // ---- Objects ----
  const SceneObject::List& Roots() const { return top_->Children(); }
  SceneObject* FindObject(std::string_view path) const { return top_->FindChild(path); }
  template <class T>
  T* Find(Inactive inactive = Inactive::kSkip) const {
    return top_->GetInChildren<T>(inactive);
  }
  template <class T>
  std::vector<T*> FindAll(Inactive inactive = Inactive::kSkip) const {
    return top_->GetAllInChildren<T>(inactive);
  }

  // ---- Loading ----
  // Destroys the roots that don't survive scene loads. The children of the template's root become
  // the new ones.
  void Load(const ObjectTemplate& scene);
  // The same over three frames. `progress` hears 0 to 1.
  FrameRoutine LoadGradually(Handle<const ObjectTemplate> scene,
                             std::function<void(float)> progress);
  const std::string& LoadedName() const { return loadedName_; }  // the template's
  Event<> loaded;

 private:
  friend Component;
  friend SceneObject;

  struct Doomed {
    std::variant<Handle<SceneObject>, Handle<Component>> victim;
    double time;  // [s] of game time
  };

  void* FindService(std::type_index type) const;
  void* AddService(std::type_index type, std::shared_ptr<void> service);

  void JoinPhases(Component& component);
  void LeavePhases(Component& component);
  void RunFirstFrames();
  void RunPhase(Event<>& phase);

  template <class T>
  void DestroyLater(T& victim, float delaySeconds) {
    doomed_.push_back({Handle<T>(&victim), clock_.Time() + delaySeconds});
  }
  void DestroyDoomed();
  void DestroyRoots(bool spareSurvivors);
  void FreeRetired();
  void Replace(std::unique_ptr<SceneObject> content, std::string name);

  FrameClock& clock_;
  RoutineScheduler& routines_;
  std::vector<std::pair<std::type_index, std::shared_ptr<void>>> services_;
  std::unique_ptr<SceneObject> top_;
  std::array<PhaseList, Component::kPhaseCount> lists_;
  std::vector<Handle<Component>> beginning_;  // wait for their first frame
  std::vector<Doomed> doomed_;
  std::vector<std::shared_ptr<void>> retired_;
  std::string loadedName_;
  bool paused_ = false;
};

// Short for the current scene's.
template <class T>
T& Service() {
  return Scene::Current().Service<T>();
}
inline FrameClock& SceneClock() {
  return Scene::Current().Clock();
}

}  // namespace vorn
