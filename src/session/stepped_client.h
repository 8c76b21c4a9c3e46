// A client for tools, benchmarks and tests that need a player but no start-up: a temporary data
// folder, every asset at hand, and time that passes only as it is told to run frames.
#pragma once

#include <chrono>
#include <string_view>

#include "foundation/time/driven_device_clock.h"
#include "session/client.h"
#include "session/session.h"
#include "system/files/temporary_folder.h"

namespace vorn {

class SteppedClient {
 public:
  SteppedClient();  // in English, 1280 by 720 pixels, and without a session

  // A session with mocked communication, and a new player of that faction in it. `connect` fills
  // the ports before he is loaded.
  static Session& PlayMocked(std::string_view faction = "lumarch",
                             const std::function<void(Session&)>& connect = {});

  // Off the screen, and only at Drawing::DrawFrame: as a good device would, or as a weak one.
  static void StartDrawing(bool weakDevice = false);

  void RunFrames(int frames = 1);
  void RunSeconds(float seconds);
  void Pass(TimeSpan span) { deviceClock_.Advance(span); }  // the time of day, without a frame

  std::chrono::microseconds frameTime{33'334};

 private:
  std::chrono::steady_clock::time_point now_;
  DrivenDeviceClock deviceClock_;
  TemporaryFolder folder_;

 public:
  Client client{folder_.PathOf(""), [this] { return now_; }};
};

}  // namespace vorn
