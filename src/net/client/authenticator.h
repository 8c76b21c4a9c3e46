// Logs the device in, and keeps the ticket that authorises every batch.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "records/net/user.h"

namespace vorn {

class INetwork;
class OnlineState;

enum class AuthResponseStatus : uint8_t { OK, NOT_AUTHORISED };

struct AuthTicket {
  std::string hash;  // never for a log
  std::string clide;
};

class Authenticator {
 public:
  explicit Authenticator(OnlineState& online);

  // The callback is dropped with the transport, and when that gives up.
  void DoAuth(INetwork& network, std::function<void(AuthResponseStatus)> callback);

  // Of the last login into this session's account. One that fails leaves it: what is unsent still
  // goes out by it.
  const std::optional<AuthTicket>& Ticket() const { return ticket_; }

 private:
  bool Accept(const userservice::BaseResp* reply);

  OnlineState& online_;
  std::optional<AuthTicket> ticket_;
};

}  // namespace vorn
