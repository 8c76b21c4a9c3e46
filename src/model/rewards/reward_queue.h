// Shows the player's rewards, one dialog after another, each when the player has an eye for it.
#pragma once

#include <memory>
#include <vector>

#include "model/rewards/reward_dialog_collection.h"
#include "records/box.h"
#include "records/config/reward.h"

namespace vorn {

class UserProfile;

class RewardQueue {
 public:
  explicit RewardQueue(UserProfile& user) : user_(user) {}
  RewardQueue(const RewardQueue&) = delete;
  RewardQueue& operator=(const RewardQueue&) = delete;

  // A reward that the player still has to claim. It joins one that waits, if they go together.
  void Enqueue(GrantedReward reward);

  // Rewards that have taken effect already; for `duplicates`, troops that he had, something else
  // has come. Experience of the player isn't shown.
  void EnqueueNoClaim(const std::vector<veskel::Box<config::BaseReward>>& rewards,
                      const std::vector<veskel::Box<config::BaseReward>>& duplicates = {});

  void EnqueueDialog(std::shared_ptr<RewardDialogCollection> collection);

  // Those that wait for the result of a league come now, before other news.
  void GoOn() { ServeLater(); }

  const std::vector<std::shared_ptr<RewardDialogCollection>>& Waiting() const { return waiting_; }

 private:
  void ServeLater();
  void Serve();

  UserProfile& user_;
  std::vector<std::shared_ptr<RewardDialogCollection>> waiting_;
};

// Whether both are gifts of the same chest from the same player with the same message.
bool CanCombineGifts(const config::BaseReward* a, const config::BaseReward* b);

}  // namespace vorn
