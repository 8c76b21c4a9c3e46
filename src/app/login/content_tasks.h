// The loading tasks that bring the content: bundles, the assets that every screen needs, shaders,
// and at last the first world.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/login/loading_task.h"
#include "content/loading/retained.h"
#include "records/forward.h"

namespace vorn {

class Login;
class TileWorld;

// Those that every start waits for, with what they depend on.
std::vector<std::string> GetStartUpBundleNames();

// Into the battle that he was in, else home. If somebody watches, he sees first how his base was
// attacked while he was away.
RoutineHandle GoToFirstWorld(std::unique_ptr<TileWorld> battle);

class BundleLoadingTask : public LoadingTask {
 public:
  using LoadingTask::LoadingTask;

  std::vector<std::string> bundleNames;
  void ComputeTaskWeight();  // the bytes that are still to be downloaded

 private:
  FrameRoutine Load() override;
};

// What it loads stays loaded for as long as it lives.
class AssetPreloadTask : public LoadingTask {
 public:
  using LoadingTask::LoadingTask;

 private:
  FrameRoutine Load() override;
  FrameRoutine Preload(const config::MavelAsset* asset);

  std::vector<Retained> textures_;  // all else stays with its bundle
};

// After an update it first empties the driver's cache.
class ShaderWarmupTask : public LoadingTask {
 public:
  using LoadingTask::LoadingTask;

 private:
  FrameRoutine Load() override;
};

// To the battle that the last session didn't finish, if it can go on; else home.
class WorldLoadingTask : public LoadingTask {
 public:
  WorldLoadingTask(Session& session, const Login& login) : LoadingTask(session), login_(login) {}

 private:
  FrameRoutine Load() override;

  const Login& login_;
};

}  // namespace vorn
