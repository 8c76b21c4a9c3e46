#include "net/client/gateway_response.h"

#include "foundation/text/lang.h"
#include "foundation/time/device_clock.h"
#include "net/client/status_name.h"
#include "net/online_state.h"

namespace vorn {
namespace {

void ShowUpgrade(OnlineState& online, const network::VersionInfoTO& newVersion) {
  if (newVersion.forcedUpgrade) {
    online.Errors().Throw(ErrorIncident::UpgradeRequired(newVersion.androidUpgradeUrl));
    return;
  }
  DateTime& nextOffer = online.Process().nextUpgradeOfferTime;
  if (DeviceClock::Now() <= nextOffer) return;
  nextOffer = DeviceClock::Now() + std::chrono::hours(1);
  online.upgradeAvailable.Raise(newVersion.androidUpgradeUrl);
}

}  // namespace

void ValidateGatewayResponse(OnlineState& online,
                             const network::ServerClientMessageHeader& header) {
  using network::GatewayStatus;
  switch (header.status) {
    case GatewayStatus::GW_OK:
    case GatewayStatus::GW_FORCED_UPGRADE_REQUIRED:
      break;
    case GatewayStatus::GW_UNDER_MAINTENANCE:
      online.Errors().ThrowNonCritical(Lang::Tran("in-maintenance", "In maintenance."), {},
                                       ServerFailure::Explained);
      break;
    default:
      ThrowGatewayError(online.Errors(), header.status);
  }
  if (header.newversion) ShowUpgrade(online, *header.newversion);
}

void ThrowGatewayError(ErrorIncidents& errors, network::GatewayStatus status) {
  const bool isTicketDead = status == network::GatewayStatus::GW_ACCESS_DENIED;
  const std::string text = isTicketDead
                               ? Lang::Tran("gateway-response-error", "Gateway response error.")
                               : Lang::Tran("gateway-failed", "The server has failed.");
  errors.Throw(
      {.errorCode = 10,
       .friendlyMessage = text,
       .debugMessage = StatusName(status),
       .serverFailure = isTicketDead ? ServerFailure::Explained : ServerFailure::Unexplained});
}

}  // namespace vorn
