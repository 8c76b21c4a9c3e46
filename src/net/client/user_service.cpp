#include "net/client/user_service.h"

#include "config/settings/device_settings.h"
#include "net/client/service_call.h"
#include "net/client/status_name.h"
#include "net/online_state.h"
#include "system/device/device_info.h"

namespace vorn {
namespace {

using userservice::BaseReq;
using userservice::LoginBy;
using userservice::ReqAllInOneLogin;

LoginBy VerifyLoginDataOrFallbackToUnknown(const ReqAllInOneLogin& login, LoginBy wanted) {
  const std::pair<LoginBy, const std::string&> identities[] = {
      {LoginBy::PELNO, login.pelno},
      {LoginBy::GAME_CENTER, login.gameCenterId},
      {LoginBy::GOOGLE_PLAY, login.googlePlayId},
      {LoginBy::USERNAME, login.username},
      {LoginBy::FACEBOOK, login.facebookId}};
  for (const auto& [method, identity] : identities) {
    if (method == wanted) return identity.empty() ? LoginBy::UNKNOWN : wanted;
  }
  Logger::WarnCh(LogChannels::Loading, "reqAllInOneLogin.loginBy set to unknown type", wanted);
  return wanted;
}

}  // namespace

NetworkCall MakeUserServiceCall(OnlineState& online, BaseReq request, const std::string& ticket,
                                UserServiceListener listener) {
  request.id = online.Process().nextUserRequestId++;
  request.authenticationTicket = ticket;
  Logger::InfoCh(LogChannels::Comms, "Sending user service command");
  return MakeServiceCall(online, "userservice", StatusName(request.type), request.id,
                         veskel::ToBytes(request), [listener](std::string_view payload) {
                           const auto reply = DecodeReply<userservice::BaseResp>(payload);
                           listener(reply ? &*reply : nullptr);
                         });
}

BaseReq AllInOneLogin(OnlineState& online) {
  ClientProcess& process = online.Process();
  const SocialIdentity social = online.ports.socialIdentity();

  BaseReq request;
  request.type = userservice::ReqRepType::AllInOneLogin;
  ReqAllInOneLogin& login = request.reqAllInOneLogin.Ensure();
  login.pelno = process.authSettings.Pelno();
  login.username = process.authSettings.Username();
  login.googlePlayId = social.googlePlayId;
  login.googleVerification = social.googleIdToken;
  login.gameCenterId = social.gameCenterId;
  login.facebookId = social.facebookId;
  login.loginBy = VerifyLoginDataOrFallbackToUnknown(login, process.settings.AuthLoginBy());
  login.deviceId = process.device.Id();
  login.deviceModel = DeviceModel();
  login.deviceName = login.os = OperatingSystem();

  if (!login.username.empty()) process.settings.AddRecentUsername(login.username);
  Logger::InfoCh(LogChannels::Comms, "Auth", veskel::ToJson(login));  // which has no secrets

  ReqAllInOneLogin told = login;
  told.pelno = told.googleVerification = "";
  online.loginSent.Raise(told);
  return request;
}

BaseReq RecoverLogin(const std::string& recoveryCode) {
  Logger::InfoCh(LogChannels::Comms, "Auth");
  BaseReq request;
  request.type = userservice::ReqRepType::RecoverLogin;
  request.reqRecoverLogin.Ensure().recoveryCode = recoveryCode;
  return request;
}

}  // namespace vorn
