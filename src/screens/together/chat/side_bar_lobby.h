// The first page of the chat: the channels that the player may use, and the members of his
// alliance.
#pragma once

#include <memory>

#include "screens/together/chat/side_bar_content.h"
#include "ui/tables/table_populators.h"

namespace vorn {

class ChatsManager;
class Label;
class SideBarLobbyItem;

class SideBarLobby : public SideBarPage {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  void OnLateFrame() override;

  void Refresh();
  void LoadMembers();
  void LoadOnlineStatus();
  void HandleChannelClicked(ChatChannel& channel);

  Handle<QVPooledUITable> table_;
  Handle<Label> unreadLbl_;

  ChatsManager* chats_ = nullptr;  // the session's, which outlasts this
  std::shared_ptr<QVTableScalablePopulator<ChatChannel*>> rows_;
  bool invalidated_ = false;
  Subscription onMembers_;
};

}  // namespace vorn
