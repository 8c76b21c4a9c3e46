// A stand-in for the platform's service for games. Its accounts are names on this machine, kept
// with their achievements in stand_ins/sign_in.json. Who has signed in stays so until he signs out.
#pragma once

#include <set>
#include <vector>

#include "platform/sign_in/game_services.h"
#include "platform/stand_in.h"

namespace vorn {

class StandInGameServices : public GameServices, public StandIn {
 public:
  StandInGameServices() : StandIn("sign_in.json") {}

  std::optional<std::string> PlayerId() const override;
  void Authenticate(Prompt prompt, std::function<void(bool)> done) override;
  void SignOut() override;
  void Unlock(const std::string& achievementId) override;
  void ShowAchievementsUI() override;

  // ---- Its screens. As they stand the player declines, and sees nothing ----
  // Called once, with an old name or a new one; empty if he declines.
  using OnChosen = std::function<void(const std::string& name)>;
  std::function<void(const std::vector<std::string>& names, OnChosen)> chooseAccount =
      [](const auto&, const OnChosen& chosen) { chosen({}); };
  std::function<void(const std::string& name, const std::set<std::string>& earned)>
      showAchievements = [](const auto&, const auto&) {};

 private:
  std::vector<std::string> AccountNames() const;
  std::set<std::string> Earned() const;
  bool Keep(const std::set<std::string>& earned);  // with the account, as the one signed in
  bool SignIn(const std::string& name);

  std::string account_;  // empty: nobody
};

}  // namespace vorn
