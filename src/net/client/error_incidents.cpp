#include "net/client/error_incidents.h"

#include <fmt/format.h>

#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "system/logging/engine_log.h"

namespace vorn {

ErrorIncident ErrorIncident::UpgradeRequired(std::string upgradeUrl) {
  return {.friendlyMessage = Lang::Tran("gateway-upgrade-required", "Upgrade required."),
          .friendlyButtonText = Lang::Tran("error-dialog-Continue", "Continue"),
          .upgradeUrl = std::move(upgradeUrl),
          .serverFailure = ServerFailure::Explained};
}

ErrorIncident ErrorIncident::LoginRefused() {
  return {.friendlyMessage = Lang::Tran("login-refused",
                                        "The server won't let you into your account. It may have "
                                        "been blocked, or it no longer exists."),
          .loginRefused = true};
}

std::string ErrorIncident::GetLogString() const {
  return fmt::format("{} [errorCode= {}, DebugMessage= {}]", friendlyMessage, errorCode,
                     debugMessage);
}

std::string ErrorIncident::DialogText() const {
  const std::string code = std::to_string(errorCode);
  std::string text = friendlyMessage;
  if (text.empty() && Lang::HasTran("error-" + code)) {
    text = Lang::Tran("error-" + code, {{"code", code}});
  } else if (text.empty()) {  // any server's code
    text = Lang::Tran("error-dialog-message", "Something went wrong...");
  }
  return errorCode == 0 ? text : text + "\n(" + code + ")";
}

std::string ErrorIncident::ButtonText() const {
  return friendlyButtonText.empty() ? Lang::Tran("error-dialog-button", "Continue")
                                    : friendlyButtonText;
}

void ErrorIncidents::Throw(ErrorIncident incident) {
  if (pending_) return;
  const std::string text = incident.GetLogString();
  if (incident.errorCode != 0) {
    Logger::Error(incident.errorCode, "Error incident:", text);
  } else {
    Logger::Warn("Error incident:", text);
  }
  pending_ = std::move(incident);

  if (reasonsToPreventRestartOnErrors.empty()) {
    routines_.Start(RestartTask());
    return;
  }
  std::string line = "RESTART APP (ignored): " + text + " because";
  for (const PreventRestartOnErrorReasons reason : reasonsToPreventRestartOnErrors) {
    line += reason == PreventRestartOnErrorReasons::Editor ? " Editor" : " None";
  }
  WriteEngineLog(EngineLogType::Error, line);
}

void ErrorIncidents::ThrowNonCritical(std::string localString, std::string buttonText,
                                      ServerFailure failure) {
  Throw({.friendlyMessage = std::move(localString),
         .friendlyButtonText = std::move(buttonText),
         .serverFailure = failure});
}

FrameRoutine ErrorIncidents::Guard(std::string name, FrameRoutine work) {
  constexpr int32_t kWorkFailed = 99;
  try {
    co_await std::move(work);
  } catch (const std::exception& error) {
    Throw({.errorCode = kWorkFailed, .debugMessage = name + " failed: " + error.what()});
  }
}

FrameRoutine ErrorIncidents::RestartTask() {
  restartComing.Raise();
  co_await EndOfFrame();
  restartDue.Raise();
}

}  // namespace vorn
