// The scene's service for what outlasts a session: the one-time initialisation, the restart inside
// the process, pause and resume, and the orderly end. Screens reach it as the Application.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/time/date_time.h"
#include "platform/device/activity.h"
#include "system/routines/routine_scheduler.h"
#include "ui/curtain/transition.h"

namespace vorn {

class App {
 public:
  static constexpr std::string_view kMainScene = "scenes/main";

  App();  // it touches nothing that needs the player's consent

  // Once he has given it. Later calls do nothing.
  void EnsureInit();

  // Over the next frames: the session stops, the screen is cleared, start-up begins again. The
  // curtain stays down until then. Each call makes a restart of its own.
  void Restart(Transition::Lock transition = {});
  // The same for the player's own wishes: first the server gets what is queued.
  void RestartWithTransition();
  static void LoadScene(std::string_view name);

  // Ends when the server has what was queued, or there is no hope, and all is stopped and saved.
  RoutineHandle Quit();

  // Reports what the application was opened or brought back with.
  void ProcessStartParams();

  std::unique_ptr<Activity> activity;
  bool triedLogInBefore = false;
  // False for a run without a display: it asks for no consent and records none, and goes straight
  // home, without a look at how the base was attacked.
  bool isWatched = true;
  bool hasTutorial = true;  // for a new player
  // What a developer reads once he is home: the tunables that he has stored are in force.
  std::string changedTunables;

 private:
  FrameRoutine RestartTask(Transition::Lock transition);
  FrameRoutine RestartOnceDrained();
  FrameRoutine QuitTask();
  void Pause();
  void Resume();

  bool initialised_ = false;
  bool quitting_ = false;
  DateTime pausedTime_;
  std::vector<Subscription> subscriptions_;
  RoutineOwner routines_;
};

}  // namespace vorn
