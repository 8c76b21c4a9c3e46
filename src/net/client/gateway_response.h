// What the gateway itself says in the header of a reply, whichever service has answered.
#pragma once

#include "records/net/transport.h"

namespace vorn {

class ErrorIncidents;
class OnlineState;

// A message with this token id says that it has failed, but not over which call.
constexpr char kGatewayFailedToken[] = "ERROR";

// Raises the incident of a failure, of maintenance or of a forced upgrade, and offers an optional
// upgrade at most once an hour. The caller goes on with the payload in any case.
void ValidateGatewayResponse(OnlineState& online, const network::ServerClientMessageHeader& header);

void ThrowGatewayError(ErrorIncidents& errors, network::GatewayStatus status);

}  // namespace vorn
