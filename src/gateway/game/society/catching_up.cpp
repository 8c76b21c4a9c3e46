#include "gateway/game/society/catching_up.h"

#include "gateway/game/battles/attacks_on_player.h"
#include "gateway/game/contests/contests.h"
#include "gateway/game/grants.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/plans.h"

namespace vorn {
namespace {

// The rest waits until he has claimed some: an account has to stay small enough to be kept.
void ReceiveRewards(ServedPlayer& player) {
  constexpr size_t kMostOpen = 300;
  std::erase_if(player.society.sentRewards, [&](const gateway::SentReward& sent) {
    if (sent.clide != player.Clide()) return false;
    if (player.account.openRewards.size() >= kMostOpen) return false;
    Grant(player, {&sent.reward, 1},
          {sent.reward->sourceType, sent.reward->sourceId, sent.earnedTime});
    return true;
  });
}

}  // namespace

void CatchUp(ServedPlayer& player) {
  AttackWhileAway(player);
  CarryOutPlans(player);
  AdvanceContests(player);
  ReceiveRewards(player);
}

}  // namespace vorn
