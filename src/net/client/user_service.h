// Requests to the user service. They share the transport with the batches, but not their queue.
#pragma once

#include <functional>
#include <string>

#include "net/transport/network.h"
#include "records/net/user.h"

namespace vorn {

class OnlineState;

// The reply, or null for one that can't be read.
using UserServiceListener = std::function<void(const userservice::BaseResp*)>;

// Numbers the request. The ticket is empty in a login.
NetworkCall MakeUserServiceCall(OnlineState& online, userservice::BaseReq request,
                                const std::string& ticket, UserServiceListener listener);

// With every identity that the device knows.
userservice::BaseReq AllInOneLogin(OnlineState& online);
// The reply has the device token of the account that the code belongs to.
userservice::BaseReq RecoverLogin(const std::string& recoveryCode);

}  // namespace vorn
