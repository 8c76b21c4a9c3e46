// A client with a mocked session and a new player, all assets of the demo, and more that a test
// writes. Its frames take 1/30 s.
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <string_view>
#include <vector>

#include "engine/support/test_scene.h"
#include "net/support/test_client.h"
#include "session/stepped_client.h"

namespace vorn {

struct SessionOptions {
  std::string moreConfig;  // records to add to the demo's, written as in demo/config
  std::function<void(config::GameConfig&)> editConfig;
  std::string faction = "lumarch";
};

class SessionScene : public WithCapturedLog, public SteppedClient, public WrittenAssets {
 public:
  // `connect` fills the ports before the player is loaded.
  explicit SessionScene(const SessionOptions& options = {},
                        const std::function<void(Session&)>& connect = {});

  bool Logged(std::string_view part) const;

  std::vector<TrackedEvent> tracked;  // for the analytics
  Handle<Session> session;

 private:
  Subscription onTracked_;
};

}  // namespace vorn
