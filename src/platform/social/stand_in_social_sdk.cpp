/*
 * Plays the social network on the device: requests go through StandIn::Answer, which may make them
 * fail, while reports are appended to the file at once. Signing in turns a name into a user id,
 * and the name is saved in a second file for the next time.
 */
#include "platform/social/stand_in_social_sdk.h"

#include <nlohmann/json.hpp>
#include <utility>

#include "system/digest/md5.h"

namespace vorn {

void StandInSocialSdk::Init(std::function<void()> done) {
  Answer([this, done = std::move(done)](bool succeeded) {
    // Set before `done`, which asks for the links and finds the service only if it is initialised.
    initialised_ = succeeded;
    if (succeeded) done();
  });
}

void StandInSocialSdk::LogIn(std::function<void()> done) {
  Answer([this, done = std::move(done)](bool succeeded) {
    // A failure also ends in `done`; the caller learns of it from UserId alone. With a saved name
    // nobody is asked.
    if (!succeeded || SignIn(Account::TextOf(account_.Load(), "name"))) return done();
    chooseAccount({}, [this, done](const std::string& name) {
      Answer([this, done, name](bool accepted) {
        // Saved only once it has signed in, so an empty name is never stored and the next LogIn
        // asks again.
        if (accepted && SignIn(name)) account_.Save({{"name", name}});
        done();
      });
    });
  });
}

// Ids go to the server and into logs; the name doesn't.
bool StandInSocialSdk::SignIn(const std::string& name) {
  if (name.empty()) return false;
  userId_ = "social-" + Md5Hex(name);
  return true;
}

void StandInSocialSdk::ActivateApp() {
  Append(Line({{"type", "activation"}}));
}

void StandInSocialSdk::LogAppEvent(const std::string& name, std::optional<float> valueToSum,
                                   const AnalyticsParameters& parameters) {
  nlohmann::json record = {{"type", "event"}, {"name", name}, {"parameters", parameters}};
  if (valueToSum) record["valueToSum"] = *valueToSum;
  Append(Line(record));
}

void StandInSocialSdk::LogPurchase(float amount, const std::string& currency,
                                   const AnalyticsParameters& parameters) {
  Append(Line({{"type", "purchase"},
               {"amount", amount},
               {"currency", currency},
               {"parameters", parameters}}));
}

void StandInSocialSdk::ReportOnce(std::string& link, OnLink onLink) {
  Answer([&link, onLink = std::move(onLink)](bool succeeded) {
    // A failed request gives an empty address but leaves the link in place, so a later request can
    // still report it.
    onLink(succeeded ? std::exchange(link, {}) : std::string());
  });
}

}  // namespace vorn
