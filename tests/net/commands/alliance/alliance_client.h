// A test client whose player is in Amber Hall, or in no alliance.
#pragma once

#include <string>
#include <utility>

#include "model/alliance/alliance_registry.h"
#include "model/alliance/alliance_roles.h"
#include "model/chat/chats_manager.h"
#include "model/notifications/notifications_manager.h"
#include "net/support/test_client.h"

namespace vorn {

class AllianceClient : public TestClient {
 public:
  // Without a role he isn't a member.
  explicit AllianceClient(const std::string& role, TestClientOptions options = {})
      : TestClient(std::move(options)) {
    if (!role.empty()) User().JoinAlliance(amber, GetRole(Data(), role));
    Flush();  // the switch that joining sets
    Flush();
  }

  void Notify(const std::string& text, NotificationPeriod period = NotificationPeriod::Live) {
    Context().Notifications().Add(FromText<commands::NotificationTO>(text), period);
  }
  const std::vector<std::shared_ptr<ChatItem>>& Chats(ChatScope scope) {
    return Context().Chat().GetScopeChannel(scope).Chats();
  }
  int32_t Gold() { return User().resources.Get(config::ResourceType::Gold); }

  Alliance& amber = Context().Alliances().GetOrCreate("amber", "Amber Hall");
};

}  // namespace vorn
