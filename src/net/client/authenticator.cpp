#include "net/client/authenticator.h"

#include "config/settings/device_settings.h"
#include "foundation/logging/logger.h"
#include "net/client/user_service.h"
#include "net/online_state.h"

namespace vorn {

Authenticator::Authenticator(OnlineState& online) : online_(online) {
  // A choice between conflicting accounts holds for one session.
  online.Settings().SetAuthLoginBy(userservice::LoginBy::UNKNOWN);
}

void Authenticator::DoAuth(INetwork& network, std::function<void(AuthResponseStatus)> callback) {
  online_.profileConflicts.clear();
  const auto onReply = [this, callback](const userservice::BaseResp* reply) {
    if (!Accept(reply)) return callback(AuthResponseStatus::NOT_AUTHORISED);
    callback(AuthResponseStatus::OK);
    online_.profileConflicts = reply->respAllInOneLogin->conflicts;
  };
  network.Send(MakeUserServiceCall(online_, AllInOneLogin(online_), /*ticket=*/{}, onReply));
}

bool Authenticator::Accept(const userservice::BaseResp* reply) {
  using userservice::ReqRepStatus;
  const ReqRepStatus status = reply ? reply->status : ReqRepStatus::UnknownReqRepStatus;
  if (status != ReqRepStatus::OK || !reply->respAllInOneLogin) {
    Logger::WarnCh(LogChannels::Comms, "Authentication failed", status);
    // Else the server may be in trouble, and let him in the next time.
    if (status == ReqRepStatus::FORBIDDEN || status == ReqRepStatus::NOT_FOUND) {
      online_.Errors().Throw(ErrorIncident::LoginRefused());
    }
    return false;
  }
  const userservice::RespAllInOneLogin& login = *reply->respAllInOneLogin;
  // A session stays with its player: to the end its steps are his. The next one has the other.
  if (!ticket_ || ticket_->clide == login.clide) {
    ticket_ = {.hash = login.authenticationTicket, .clide = login.clide};
  }
  Logger::InfoCh(LogChannels::Comms, "Authenticated", status, login.clide, "conflicts",
                 login.conflicts.size());
  // Without a new token the old one goes on proving the account to be the player's.
  AuthSettings& identity = online_.Process().authSettings;
  identity.Update(login.pelno.empty() ? identity.Pelno() : login.pelno, login.clide);
  return true;
}

}  // namespace vorn
