/*
 * Links a session to the push service, and does nothing where there is none.
 */
#include "platform/push/push_service.h"

#include "net/commands/session/settings_commands.h"
#include "platform/analytics/analytics.h"
#include "platform/push/stand_in_push.h"
#include "session/session.h"

namespace vorn {

void RegisterForPush(Session& session) {
  PushService* push = IfLocal<StandInPush>();
  if (!push) return;
  // The token may come after the session has gone, so the callback keeps a Handle that it can
  // test, and not the reference.
  push->RequestToken([session = Handle<Session>(&session)](const std::string& token) {
    if (!session || session->IsStopped()) return;
    RegisterDeviceCommand::CreateAndEnqueue(session->Online(), token);
    Service<Analytics>().RegisterDeviceToken(token);
  });
}

}  // namespace vorn
