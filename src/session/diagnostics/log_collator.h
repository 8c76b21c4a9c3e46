// The scene's service that writes the diagnostic report: build, player, last login, device and log.
// It holds no secret.
#pragma once

#include <string>

#include "records/forward.h"

namespace vorn {

class LogCollator {
 public:
  void SetLogInInfo(const userservice::ReqAllInOneLogin& login);
  void SetSync(const commands::RespSync& sync);

  std::string GetCollatedLogs() const;

 private:
  std::string GetLoginInfo() const;

  std::string lastLogin_, lastSync_;  // their lines
};

}  // namespace vorn
