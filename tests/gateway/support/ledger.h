// What a player is told that he gains or pays, against what happens to his stores and his
// inventory. Client and gateway apply the same rules: what both of them lose shows only here.
#pragma once

#include <string>
#include <vector>

#include "foundation/collections/event.h"
#include "model/profile/stored_resources.h"

namespace vorn {

class UserProfile;

class Ledger {
 public:
  // It hears by itself of the rewards that take effect.
  explicit Ledger(UserProfile& user);

  void TellGain(const config::Resource& gain) { missing_.Add(gain); }
  void TellPrice(const config::Resource& price) { overpaid_.Spend(price); }  // at most so much

  // What was wrong since it was last settled; empty when nothing was.
  std::string Settle();
  void Forget();  // whatever has happened since then

 private:
  UserProfile& user_;
  size_t defences_;
  StoredResources missing_;   // told, and hasn't arrived; below 0 for what nobody has told
  StoredResources overpaid_;  // paid, and nobody has told
  std::vector<Subscription> subscriptions_;
};

}  // namespace vorn
