#include "gateway/game/society/catching_up.h"

#include "gateway/game/battles/attacks_on_player.h"
#include "gateway/game/contests/contests.h"
#include "gateway/game/grants.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/plans.h"

namespace vorn {
namespace {

void ReceiveRewards(ServedPlayer& player) {
  std::erase_if(player.society.sentRewards, [&](const gateway::SentReward& sent) {
    if (sent.clide != player.Clide()) return false;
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
