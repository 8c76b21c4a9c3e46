// The scene's service for signing in to the platform's service for games and to the social network.
// The device's settings keep which of them may be used; the login tells the server who he is there.
#pragma once

#include <functional>
#include <string>

#include "config/settings/device_settings.h"
#include "ui/curtain/patient_curtain.h"

namespace vorn {

class Session;

class VornSocial {
 public:
  void Connect(Session& session);  // its login gets the ids, and its quests earn achievements

  // Empty unless he is signed in there, and the service may be used.
  static std::string GetId(SocialService service);

  // Before the login. No wait lasts longer than the config allows; an answer that comes later is
  // still stored. `onText` is told what it is waiting for.
  static FrameRoutine StartupTask(std::function<void(const std::string&)> onText);

  // ---- In the game. What changes who he is restarts the application ----
  // `onDone` may be empty; it outlives its caller, so capture handles.
  void InGameLogin(SocialService service, std::function<void()> onDone);
  static void InGameLogout(SocialService service);

  void ShowAchievementsUI();  // he signs in first, if he must

 private:
  void OnLoginAnswer(SocialService service, bool succeeded, const std::function<void()>& onDone);

  PatientCurtain curtain_;  // while a service is asked
  bool showsAchievementsAfterRestart_ = false;
};

}  // namespace vorn
