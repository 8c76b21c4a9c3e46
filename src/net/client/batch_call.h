// One batch of requests as a call to the game service. Its envelope tells what the client has of
// config and news, and the reply brings what is new beside the answers.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "net/transport/network.h"
#include "records/net/envelope.h"

namespace vorn {

class OnlineState;

// The listener gets the linked reply, or null for one that can't be read. A live config is taken
// before it is called, and notifications are handed on afterwards.
NetworkCall MakeBatchCall(OnlineState& online, const std::string& ticket,
                          std::vector<commands::VornServiceReq> requests,
                          std::function<void(commands::BatchResp*)> listener);
// The same call once more, perhaps in a later session: the server recognises it if it has had it.
NetworkCall RepeatBatchCall(OnlineState& online, NetworkCall call,
                            std::function<void(commands::BatchResp*)> listener);

}  // namespace vorn
