// A stand-in for the push service. It gives a lasting token, and delivers no message.
#pragma once

#include <utility>

#include "platform/push/push_service.h"
#include "platform/stand_in.h"

namespace vorn {

class StandInPush : public PushService, public StandIn {
 public:
  StandInPush() : StandIn("push.json") {}

  void RequestToken(std::function<void(const std::string&)> onToken) override {
    Answer([this, onToken = std::move(onToken)](bool succeeded) {
      if (succeeded) onToken(LastingId("token"));
    });
  }
};

}  // namespace vorn
