// Requests and replies in their order, each as one line, for whoever looks into the traffic.
#pragma once

#include <string>
#include <variant>
#include <vector>

#include "records/net/envelope.h"

namespace vorn {

using RequestResponseLogItem =
    std::variant<commands::VornServiceReq, commands::VornServiceResp, commands::BatchResp>;
using RequestResponseLog = std::vector<RequestResponseLogItem>;

// " Response: Poll Error: too often". It never tells what a body holds.
std::string ToString(const RequestResponseLogItem& item);

}  // namespace vorn
