/*
 * Drives the program frame by frame. A frame advances the clock, runs service events, component
 * lists and routines in a fixed order, and at its end carries out the due destructions and frees
 * what was retired. Components and services reach the one living scene through a process-wide
 * pointer. Loading destroys the roots that don't survive it, links the copied ones and wakes them
 * together.
 */
#include "engine/scene/scene.h"

#include <stdexcept>
#include <utility>

#include "engine/templates/object_template.h"
#include "engine/templates/twins.h"
#include "foundation/logging/logger.h"

namespace vorn {
namespace {

Scene* currentScene = nullptr;

}  // namespace

Scene::Scene(FrameClock& clock, RoutineScheduler& routines)
    : clock_(clock),
      routines_(routines),
      top_(SceneObject::MakeDetached()),
      lists_{PhaseList(Component::kFixedStep, &Component::OnFixedStep),
             PhaseList(Component::kFrame, &Component::OnFrame),
             PhaseList(Component::kAnimate, &Component::OnAnimate),
             PhaseList(Component::kLateFrame, &Component::OnLateFrame)} {
  // Checked before the assignment, so a second scene throws without displacing the first.
  if (currentScene) throw std::logic_error("There is a scene already.");
  currentScene = this;
  // MarkActivation wants an active parent, and the top has none. Without this flag no root could
  // become active.
  top_->isTop_ = top_->activeInHierarchy_ = true;
}

Scene::~Scene() {
  while (!Roots().empty()) DestroyRoots(false);
  // Before the services go, so that the destructors of retired objects still find them.
  FreeRetired();
  while (!services_.empty()) {
    // Out of the list before it ends, and last made first: a service that another's constructor
    // asked for was listed earlier and so outlives it.
    const auto last = std::move(services_.back().second);
    services_.pop_back();
  }
  FreeRetired();
  currentScene = nullptr;
}

Scene& Scene::Current() {
  if (!currentScene) throw std::logic_error("There is no scene.");
  return *currentScene;
}

void* Scene::FindService(std::type_index type) const {
  // Nearly always they have the same name in memory. To compare types reads the names themselves.
  for (const auto& [serviceType, service] : services_) {
    if (serviceType.name() == type.name()) return service.get();
  }
  for (const auto& [serviceType, service] : services_) {
    if (serviceType == type) return service.get();
  }
  return nullptr;
}

void* Scene::AddService(std::type_index type, std::shared_ptr<void> service) {
  return services_.emplace_back(type, std::move(service)).second.get();
}

// ---- The frame ----

void Scene::RunFrame() {
  clock_.NextFrame();
  const int64_t frame = clock_.FrameNumber();
  RunPhase(phases.input);
  RunPhase(phases.touches);
  RunFirstFrames();
  while (clock_.NextFixedStep()) lists_[Component::kFixedStep].Run(frame);
  lists_[Component::kFrame].Run(frame);
  routines_.RunFrame();
  RunFirstFrames();
  // With frame + 1 these runs also take in components created during this frame, unlike the fixed
  // steps and frame callbacks above.
  lists_[Component::kAnimate].Run(frame + 1);
  RunPhase(phases.tweens);
  RunFirstFrames();
  lists_[Component::kLateFrame].Run(frame + 1);
  RunFirstFrames();
  RunPhase(phases.layout);
  RunPhase(phases.sound);
  RunPhase(phases.drawing);
  routines_.RunEndOfFrame();
  DestroyDoomed();
  FreeRetired();
}

void Scene::RunPhase(Event<>& phase) {
  try {
    phase.Raise();
  } catch (const std::exception& exception) {
    Logger::Error(0, "A phase of the frame failed:", exception.what());
  }
}

void Scene::RunFirstFrames() {
  // The size is asked anew each round, so whatever a first frame adds here has its turn in the
  // same go.
  for (size_t i = 0; i < beginning_.size(); ++i) {
    if (Component* component = beginning_[i]) component->BeginIfDue();
  }
  beginning_.clear();
}

void Scene::JoinPhases(Component& component) {
  for (PhaseList& list : lists_) list.Join(component);
}

void Scene::LeavePhases(Component& component) {
  for (PhaseList& list : lists_) list.Leave(component);
}

void Scene::SetPaused(bool paused) {
  if (std::exchange(paused_, paused) == paused) return;
  if (!paused) clock_.SkipPause();
  pauseChanged.Raise(paused);
  for (Component* component : FindAll<Component>()) {
    // The list was gathered beforehand, and an earlier callback may have switched this object off.
    if (component->Object().IsActiveInHierarchy()) component->Call(&Component::OnPause, paused);
  }
}

// ---- Destruction ----

void Scene::DestroyDoomed() {
  // What a destruction dooms goes in the same frame.
  size_t kept = 0;
  for (size_t i = 0; i < doomed_.size(); ++i) {
    // Moved to a local, since a destruction may append to doomed_ and so move its storage. Kept
    // entries shift forward: at time 3, entries due at 5, 1 and 9 leave those of 5 and 9 in slots
    // 0 and 1.
    Doomed doomed = std::move(doomed_[i]);
    std::visit(
        [&](const auto& victim) {
          if (!victim) return;
          if (doomed.time <= clock_.Time()) {
            victim->DestroyNow();
          } else {
            doomed_[kept++] = doomed;
          }
        },
        doomed.victim);
  }
  doomed_.resize(kept);
}

void Scene::DestroyRoots(bool spareSurvivors) {
  std::vector<SceneObject*> roots;
  for (const auto& root : Roots()) roots.push_back(root.get());
  for (SceneObject* root : roots) {
    // An earlier root's end may have put this one below another, and then it is no root any more.
    if (!root->Parent() && !(spareSurvivors && root->survivesSceneLoads)) root->DestroyNow();
  }
}

void Scene::FreeRetired() {
  // One by one, since a destructor may retire more.
  for (size_t i = 0; i < retired_.size(); ++i) std::exchange(retired_[i], nullptr).reset();
  retired_.clear();
}

// ---- Loading ----

void Scene::Load(const ObjectTemplate& scene) {
  Replace(Twins::CopyTree(scene.Root()), scene.Name());
}

FrameRoutine Scene::LoadGradually(Handle<const ObjectTemplate> scene,
                                  std::function<void(float)> progress) {
  std::string name = scene->Name();
  progress(0);
  co_await NextFrame();
  auto content = Twins::CopyTree(scene->Root());
  progress(0.5f);
  co_await NextFrame();
  Replace(std::move(content), std::move(name));
  progress(1);
}

void Scene::Replace(std::unique_ptr<SceneObject> content, std::string name) {
  DestroyRoots(true);
  loadedName_ = std::move(name);
  // All are there before the first wakes, so that it finds the others.
  std::vector<SceneObject*> roots;
  // The template's root itself stays outside the scene and ends with `content`.
  for (auto& root : std::exchange(content->children_, {})) {
    roots.push_back(&top_->Link(std::move(root)));
  }
  SceneObject::UpdateActivation(roots);
  loaded.Raise();
}

}  // namespace vorn
