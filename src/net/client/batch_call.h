// One batch of requests as a call to the game service. Its envelope tells what the client has of
// config and news, and the reply brings what is new beside the answers.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "net/transport/network.h"
#include "records/net/envelope.h"

namespace vorn {

class ErrorIncidents;
class OnlineState;

// The listener gets the linked reply, or null for one that can't be read. A live config is taken
// before it is called, and notifications are handed on afterwards.
NetworkCall MakeBatchCall(OnlineState& online, const std::string& ticket,
                          std::vector<commands::VornServiceReq> requests,
                          std::function<void(commands::BatchResp*)> listener);

// Raises the incident of a batch that was turned away; null: without a word that can be read.
void ThrowForFailedBatch(ErrorIncidents& errors, const commands::BatchResp* reply);

}  // namespace vorn
