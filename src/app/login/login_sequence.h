// From a session without a player to his first world, as two phases of loading tasks behind the
// curtain: connect and sync; then bundles, session, assets, shaders and the world.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "app/login/loading_task.h"
#include "net/login.h"

namespace vorn {

struct LoginOptions {
  int32_t overrideTutorialGroup = 0;  // 0: the server chooses
  bool isFirstAppLoad = false;        // the first login of the process
  bool justAcceptedGDPR = false;
};

class LoginSequence {
 public:
  // The session keeps it.
  LoginSequence(Session& session, LoginOptions options);

  // Once, among the session's routines. Without a lock it shows the start curtain itself.
  FrameRoutine LoginTask(Transition::Lock transition);

 private:
  template <class Task, class... Args>
  Task& Add(float weightFactor, std::vector<const LoadingTask*> dependencies, Args&... args);
  void AddFirstPhase();
  void AddSecondPhase();
  static FrameRoutine FetchStartUpBundles();
  void StartLoadTasks(float shareOfBar);
  FrameRoutine AwaitTasks() const;
  void UpdateTransitionText() const;
  void UpdateTransitionProgress(float shareOfBar) const;
  void Finish(double seconds);
  void MarkUnderWay(bool underWay);

  Session& session_;
  const LoginOptions options_;
  Login login_;
  std::vector<std::unique_ptr<LoadingTask>> tasks_;  // of the phase under way
  std::vector<Subscription> onTasks_;
  Subscription onIncident_;
};

}  // namespace vorn
