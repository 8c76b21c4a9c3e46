/*
 * Signs players in under local names and keeps their achievements in one JSON state. Only the
 * current name is held in memory, as `account_`; the rest is loaded for each call, and a change is
 * saved at once. Authenticate() tries the saved name first, and lets the player choose only if
 * that fails and the prompt allows it.
 */
#include "platform/sign_in/stand_in_game_services.h"

#include <nlohmann/json.hpp>

#include "foundation/logging/logger.h"
#include "system/digest/md5.h"

namespace vorn {
namespace {

// For each name, the list of its achievements.
nlohmann::json& AccountsIn(nlohmann::json& state) {
  nlohmann::json& accounts = state["accounts"];
  // A missing key is added by operator[] as null. Making it an object lets the callers index it by
  // name.
  if (!accounts.is_object()) accounts = nlohmann::json::object();
  return accounts;
}

}  // namespace

// Ids go to the server and into logs; the name doesn't.
std::optional<std::string> StandInGameServices::PlayerId() const {
  if (account_.empty()) return std::nullopt;
  return "local-" + Md5Hex(account_);
}

void StandInGameServices::Authenticate(Prompt prompt, std::function<void(bool)> done) {
  Answer([this, prompt, done](bool succeeded) {
    if (!succeeded) return done(false);
    // SignIn() gives false for an empty name, which leads on to the prompt here and makes a
    // declined choice fail below.
    if (SignIn(TextOf(Load(), "signedIn"))) return done(true);
    if (prompt == Prompt::Never) return done(false);
    chooseAccount(AccountNames(), [this, done](const std::string& name) {
      Answer([this, done, name](bool accepted) { done(accepted && SignIn(name)); });
    });
  });
}

bool StandInGameServices::SignIn(const std::string& name) {
  account_ = name;
  // `account_` must be set first, as Earned() and Keep() both work on it. Writing back what was
  // earned changes no achievement, but it creates the entry of a new name and records who is
  // signed in. If the save fails, nobody is signed in.
  if (!account_.empty() && !Keep(Earned())) account_.clear();
  return IsAuthenticated();
}

void StandInGameServices::SignOut() {
  account_.clear();
  nlohmann::json state = Load();
  if (state.erase("signedIn") > 0) Save(state);
}

void StandInGameServices::Unlock(const std::string& achievementId) {
  if (!IsAuthenticated() || TakeFailure()) return;
  std::set<std::string> earned = Earned();
  // An achievement that was already earned fails the insert, so it is neither saved nor logged
  // again.
  if (earned.insert(achievementId).second && Keep(earned)) {
    Logger::InfoCh(LogChannels::Social, "The stand-in has unlocked", achievementId);
  }
}

void StandInGameServices::ShowAchievementsUI() {
  if (IsAuthenticated()) showAchievements(account_, Earned());
}

// ---- Its file ----

std::vector<std::string> StandInGameServices::AccountNames() const {
  std::vector<std::string> names;
  nlohmann::json state = Load();
  for (const auto& account : AccountsIn(state).items()) names.push_back(account.key());
  return names;
}

std::set<std::string> StandInGameServices::Earned() const {
  std::set<std::string> earned;
  nlohmann::json state = Load();
  // For a new name operator[] adds a null, only to this local copy, and a loop over null has no
  // steps, so the set stays empty.
  for (const nlohmann::json& id : AccountsIn(state)[account_]) {
    if (id.is_string()) earned.insert(id.get<std::string>());
  }
  return earned;
}

bool StandInGameServices::Keep(const std::set<std::string>& earned) {
  nlohmann::json state = Load();
  AccountsIn(state)[account_] = earned;
  state["signedIn"] = account_;
  return Save(state);
}

}  // namespace vorn
