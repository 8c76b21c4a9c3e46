// One step of a login, with a share of the loading bar and a text for the curtain. It waits for the
// tasks that it depends on, and keeps the curtain down until it has finished.
#pragma once

#include <string>
#include <vector>

#include "foundation/collections/event.h"
#include "system/routines/frame_routine.h"
#include "ui/curtain/transition.h"

namespace vorn {

class Session;

class LoadingTask {
 public:
  static constexpr float kDefaultWeight = 524288;

  explicit LoadingTask(Session& session) : session_(session) {}
  virtual ~LoadingTask() = default;

  float taskWeight = kDefaultWeight;  // counted like bytes to download
  std::vector<const LoadingTask*> dependencies;

  // Once. It runs among the session's routines, and must last as long as those. An exception that
  // leaves Load is an incident. A task that is stopped keeps its curtain down.
  void StartLoad();

  bool IsRunning() const { return running_; }
  bool IsFinished() const { return !running_ && progress_ >= 1; }
  float Progress() const { return progress_; }
  const std::string& Text() const { return text_; }
  Event<> progressUpdated;  // not for the last step, to 1
  Event<> textUpdated;

 protected:
  virtual FrameRoutine Load() = 0;

  void AddProgress(float delta) { SetProgress(progress_ + delta); }
  void SetProgress(float progress);
  void SetText(std::string text);
  void ReleaseTransition() { transitionLock_.Release(); }

  Session& session_;

 private:
  FrameRoutine LoadTask(std::string name);

  float progress_ = 0;
  bool running_ = false;
  std::string text_;
  Transition::Lock transitionLock_;
};

}  // namespace vorn
