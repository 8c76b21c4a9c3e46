// What the game uses of the service that delivers push messages: the token by which the game's
// server would address this device.
#pragma once

#include <functional>
#include <string>

namespace vorn {

class Session;

class PushService {
 public:
  virtual ~PushService() = default;

  // On a later frame, or never. The token is a secret.
  virtual void RequestToken(std::function<void(const std::string& token)> onToken) = 0;
};

// The server and the analytics hear of the token, if it comes while that session runs.
void RegisterForPush(Session& session);

}  // namespace vorn
