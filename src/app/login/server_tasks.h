// The loading tasks that talk to the game's servers, and set the session up with their answers.
#pragma once

#include <string>
#include <vector>

#include "app/login/loading_task.h"

namespace vorn {

class BundleLoadingTask;
class Login;

// Runs a step of the Login, and shows how far that is.
class LoginStepTask : public LoadingTask {
 public:
  LoginStepTask(Session& session, Login& login) : LoadingTask(session), login_(login) {}

 protected:
  FrameRoutine Follow(FrameRoutine step);

  Login& login_;
};

// It finishes whatever the outcome; the sync then finds the client online or not.
class ConnectTask : public LoginStepTask {
 public:
  using LoginStepTask::LoginStepTask;

 private:
  FrameRoutine Load() override;
};

class SyncLoadingTask : public LoginStepTask {
 public:
  using LoginStepTask::LoginStepTask;

 private:
  FrameRoutine Load() override;
};

// Asks which faction and troops the player has, and names their bundles to that task. His profile
// could tell by now, but servers may count on the question when a version is loaded the first time.
class PresyncTask : public LoadingTask {
 public:
  PresyncTask(Session& session, BundleLoadingTask& bundleTaskForPresync)
      : LoadingTask(session), bundleTask_(bundleTaskForPresync) {}

 private:
  FrameRoutine Load() override;

  BundleLoadingTask& bundleTask_;
};

// Sounds, the device's profile, the poller, and the fonts of the player's language.
class SessionLoadTask : public LoadingTask {
 public:
  using LoadingTask::LoadingTask;

 private:
  FrameRoutine Load() override;
  FrameRoutine LoadFonts(std::string language);
};

}  // namespace vorn
