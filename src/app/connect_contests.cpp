/*
 * Lets a session show two kinds of online news. An announced contest goes straight to its dialog,
 * while a refused save of a raid goes through a routine that the session runs, and is shown a
 * frame later.
 */
#include "app/connect_contests.h"

#include "model/context/model_context.h"
#include "net/commands/raids/raid_state.h"
#include "screens/together/contests/contest_dialogs.h"
#include "screens/together/raids/raid_messages.h"
#include "session/session.h"

namespace vorn {
namespace {

// Why, the news may say that has come with it.
FrameRoutine TellOfRefusal(commands::LockAttemptStatus status) {
  co_await NextFrame();
  ShowRaidRefused(status);
}

}  // namespace

void ConnectContests(Session& session) {
  OnlineState& online = session.Online();
  session.Listen(online.Context().events.contestAnnounced, ShowAnnouncement);
  session.Listen(online.raids.saveRefused, [&session](commands::LockAttemptStatus status) {
    // The routine takes the status by value, so it still has it after the event is over.
    session.Start(TellOfRefusal(status));
  });
}

}  // namespace vorn
