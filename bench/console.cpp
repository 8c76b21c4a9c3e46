// What the developers' console costs: the frame that opens it on a full log, and one in which 20
// lines arrive, beside the same frames without it.
#include <algorithm>
#include <chrono>
#include <cstdio>

#include "devtools/console/kz_console.h"
#include "foundation/logging/logger.h"
#include "session/stepped_client.h"

namespace {

using namespace vorn;

constexpr int kRounds = 20, kLinesAFrame = 20;

double FrameMs(SteppedClient& client, int frames = 1) {
  const auto start = std::chrono::steady_clock::now();
  client.RunFrames(frames);
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start)
             .count() /
         frames;
}

// Gives the mean of 20 frames, with 20 new lines logged before each. The lines are logged before
// FrameMs starts its clock, so the logging call itself isn't counted, only the frame after it.
double BusyFrameMs(SteppedClient& client) {
  // Counts on across calls, so that no two lines have the same text.
  static int number = 0;
  double total = 0;
  for (int frame = 0; frame < kRounds; ++frame) {
    for (int line = 0; line < kLinesAFrame; ++line) {
      Logger::InfoCh(line % 3 == 0 ? "comms" : "tileworld", "TROOP lum-vanguard-5 @", ++number);
    }
    total += FrameMs(client);
  }
  return total / kRounds;
}

}  // namespace

int main() {
  Logger::Init({});
  SteppedClient client;
  client.PlayMocked("lumarch");
  KzConsole& console = KzConsole::Start(/*visible=*/false);
  double opening = 0, hidden = 1e9, busy = 1e9;
  // A round logs 400 lines while the console is hidden and 400 while it is open, so the log grows
  // from round to round. The opening frame therefore keeps its worst time, while the other two
  // keep their best mean.
  for (int round = 0; round < kRounds; ++round) {
    hidden = std::min(hidden, BusyFrameMs(client));
    // The clock starts before SetVisible, so the work of showing the console counts towards the
    // opening frame.
    const auto start = std::chrono::steady_clock::now();
    console.SetVisible(true);
    client.RunFrames();
    opening = std::max(
        opening, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start)
                     .count());
    busy = std::min(busy, BusyFrameMs(client));
    console.SetVisible(false);
  }
  std::printf("console.opening_frame_ms %.2f\n", opening);
  std::printf("console.hidden_with_20_lines_ms %.3f\n", hidden);
  std::printf("console.open_with_20_lines_ms %.3f\n", busy);
}
