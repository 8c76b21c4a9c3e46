// What comes out of a crystal is the player's before he has seen it. The device keeps it in mind
// until then, and if the game ends meanwhile, he is told at home the next time.
#pragma once

#include <vector>

#include "records/net/base_ops.h"

namespace vorn {

class Session;

void KeepPrizesInMind(std::vector<commands::NotificationTO> prizes);  // and none from before
void ForgetPrizes();                                                  // he has seen them
// Those that an earlier session has kept, and that he owns.
std::vector<veskel::Box<config::BaseReward>> FindMissedPrizes();

void ConnectMissedPrizes(Session& session);

}  // namespace vorn
