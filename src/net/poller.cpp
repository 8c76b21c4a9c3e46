/*
 * Runs one routine that sleeps for the interval, waits for a quiet moment, sends a poll and awaits
 * its result before it sleeps again, so its polls don't overlap. With an interval of 30 s and an
 * answer after 2 s, they leave at least 32 s apart.
 */
#include "net/poller.h"

#include <fmt/format.h>

#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "net/client/sending_pace.h"
#include "net/client/vorn_network.h"
#include "net/commands/session/sync_commands.h"
#include "net/online_state.h"

namespace vorn {
namespace {

bool IsReadyToPoll(const OnlineState& online) {
  const VornNetwork& network = online.Network();
  return network.Status() == VornNetworkStatus::Queueing &&
         network.TimeSinceLastResponse() >= std::chrono::seconds(1) &&
         !online.ports.travellingOrTransitioning() && !online.ports.atBattle();
}

FrameRoutine PollingTask(OnlineState& online) {
  // Read once; a changed interval counts from the next StartPoll.
  const std::chrono::duration<float> interval = SendingPace(online.Data().Globals()).pollInterval;
  const float seconds = interval.count();
  Logger::InfoCh(LogChannels::Comms, fmt::format("Polling task every {}secs.", seconds));
  for (;;) {
    co_await Seconds(seconds);
    while (!IsReadyToPoll(online)) co_await NextFrame();
    if (!online.HasProfile()) co_return;
    online.aboutToPoll.Raise();
    const VornServiceResult poll = PollCommand::Request(online);
    co_await poll.Wait();
  }
}

}  // namespace

RoutineHandle StartPoll(OnlineState& online) {
  return online.routines.Start(PollingTask(online));
}

}  // namespace vorn
