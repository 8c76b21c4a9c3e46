/*
 * Queues the chosen flag and, in the same builder, sets it on the user without waiting for the
 * server's reply.
 */
#include "net/commands/profile/flag_command.h"

#include "model/context/player_actions.h"
#include "net/online_state.h"

namespace vorn {

void SetPersonalFlagCommand::CreateAndEnqueue(OnlineState& online,
                                              const config::PersonalFlag& flag) {
  online.Enqueue(ReqRepType::SetPersonalFlag, [&](VornServiceReq& req) {
    req.setPersonalFlag.Ensure().flag = flag;
    PlayerActions().SetPersonalFlag(online.User(), flag);
  });
}

}  // namespace vorn
