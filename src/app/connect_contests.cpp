#include "app/connect_contests.h"

#include "model/context/model_context.h"
#include "net/commands/raids/raid_state.h"
#include "screens/together/contests/contest_dialogs.h"
#include "screens/together/raids/raid_messages.h"
#include "session/session.h"

namespace vorn {

void ConnectContests(Session& session) {
  OnlineState& online = session.Online();
  session.Listen(online.Context().events.contestAnnounced, ShowAnnouncement);
  session.Listen(online.raids.saveRefused, ShowRaidRefused);
}

}  // namespace vorn
