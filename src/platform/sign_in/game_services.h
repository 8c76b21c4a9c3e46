// What the game uses of the platform's service for games: who is signed in, and his achievements.
#pragma once

#include <functional>
#include <optional>
#include <string>

namespace vorn {

class GameServices {
 public:
  static GameServices* Find();  // null where there is no such service

  virtual ~GameServices() = default;

  virtual std::optional<std::string> PlayerId() const = 0;
  bool IsAuthenticated() const { return PlayerId().has_value(); }

  enum class Prompt { Never, IfNeeded };
  // `done` is called on a later frame.
  virtual void Authenticate(Prompt prompt, std::function<void(bool succeeded)> done) = 0;
  virtual void SignOut() = 0;

  // ---- For the one who is signed in ----
  virtual void Unlock(const std::string& achievementId) = 0;  // a second time changes nothing
  virtual void ShowAchievementsUI() = 0;
};

}  // namespace vorn
