/*
 * Takes a component through its life: created, switched on and off, begun and destroyed. Its stage
 * and flags and its object's activity say what is due, and the IfDue methods compare that with
 * what has been done, so repeated calls do nothing. State is changed before a callback runs,
 * because callbacks may enter these methods again.
 */
#include "engine/scene/component.h"

#include <utility>

#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"
#include "foundation/logging/logger.h"

namespace vorn {

std::string Component::ClassName() const {
  return PlainNameOf(typeid(*this));
}

void Component::SetEnabled(bool enabled) {
  enabled_ = enabled;
  SwitchIfDue();
}

bool Component::IsActiveAndEnabled() const {
  return running_ && object_->IsActiveInHierarchy();
}

void Component::Destroy(float delaySeconds) {
  Scene::Current().DestroyLater(*this, delaySeconds);
}

void Component::DestroyNow() {
  if (leaving_ || IsDestroyed()) return;
  TellDestroyed();
  object_->Bury(*this);
}

RoutineHandle Component::Start(FrameRoutine routine) {
  if (!object_->IsActiveInHierarchy() || stage_ == Stage::kEnding) {
    Logger::Error(0, ClassName(), "can't start a routine on the inactive", object_->Path());
    return {};
  }
  if (!routines_) routines_.emplace(Scene::Current().Routines());
  return routines_->Start(std::move(routine));
}

void Component::StopRoutines() {
  if (routines_) routines_->StopAll();
}

void Component::Declare(Settings& settings) {
  settings.Add("enabled", enabled_);
}

void Component::CreateIfDue() {
  if (stage_ != Stage::kMade || leaving_ || !object_->IsActiveInHierarchy()) return;
  stage_ = Stage::kCreating;
  createdInFrame_ = Scene::Current().Clock().FrameNumber();
  Call(&Component::OnCreated);
  // OnCreated may have destroyed the component, and that stage must stay.
  if (stage_ == Stage::kCreating) stage_ = Stage::kCreated;
}

void Component::SwitchIfDue() {
  const bool due = (stage_ == Stage::kCreated || stage_ == Stage::kBegun) && enabled_ &&
                   !leaving_ && object_->IsActiveInHierarchy();
  if (due == running_) return;
  running_ = due;
  Scene& scene = Scene::Current();
  if (!due) {
    scene.LeavePhases(*this);
  } else if (stage_ == Stage::kBegun) {
    scene.JoinPhases(*this);
  } else {
    // Switching off and on before the first frame can list it twice; BeginIfDue then ignores the
    // second entry by its stage.
    scene.beginning_.push_back(this);
  }
  Call(due ? &Component::OnEnabled : &Component::OnDisabled);
}

void Component::BeginIfDue() {
  if (stage_ != Stage::kCreated || !running_) return;
  stage_ = Stage::kBegun;
  Scene::Current().JoinPhases(*this);
  Call(&Component::OnFirstFrame);
}

void Component::TellDestroyed() {
  leaving_ = true;
  // With leaving_ set nothing is due any more, so a running component gets OnDisabled before
  // OnDestroyed.
  SwitchIfDue();
  const Stage stage = std::exchange(stage_, Stage::kEnding);
  StopRoutines();
  // One that was never created hears nothing; one destroyed within its own OnCreated does.
  if (stage != Stage::kMade && stage != Stage::kEnding) Call(&Component::OnDestroyed);
}

void Component::End() {
  MarkDestroyed();
  subscriptions_.clear();
}

void Component::LogFailure(const std::exception& exception) const {
  Logger::Error(0, ClassName(), "on", object_->Path(), "failed:", exception.what());
}

}  // namespace vorn
