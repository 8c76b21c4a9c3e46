/*
 * Runs a task's Load as a guarded routine of the session. It holds the curtain from the start,
 * waits for the dependencies frame by frame, and marks the task finished once Load has returned.
 */
#include "app/login/loading_task.h"

#include <algorithm>
#include <typeinfo>

#include "foundation/logging/logger.h"
#include "session/session.h"
#include "system/logging/call_stack.h"

namespace vorn {

void LoadingTask::StartLoad() {
  // Cuts the namespace off: "vorn::ConnectTask" becomes "ConnectTask". Without a colon rfind gives
  // npos, and npos + 1 is 0, so nothing is erased.
  std::string name = Demangled(typeid(*this).name());
  name.erase(0, name.rfind(':') + 1);
  OnlineState& online = session_.Online();
  online.routines.Start(online.Errors().Guard(name, LoadTask(name)));
}

FrameRoutine LoadingTask::LoadTask(std::string name) {
  // Taken before the wait, so that a task which hasn't begun yet keeps the curtain down too.
  transitionLock_ = Transition::Show(TransitionType::Default);
  while (!std::ranges::all_of(dependencies, &LoadingTask::IsFinished)) co_await NextFrame();

  Logger::InfoCh(LogChannels::Loading, "Running task", name);
  running_ = true;
  co_await Load();
  // Cleared before the progress goes to 1, as IsFinished needs both. A Load that reaches 1 by
  // itself is not finished while it still runs.
  running_ = false;
  progress_ = 1;
  ReleaseTransition();
  Logger::InfoCh(LogChannels::Loading, "Finished task", name);
}

void LoadingTask::SetProgress(float progress) {
  progress_ = progress;
  progressUpdated.Raise();
}

void LoadingTask::SetText(std::string text) {
  text_ = std::move(text);
  textUpdated.Raise();
}

}  // namespace vorn
