/*
 * Lists the room channels and after them the whisper channels, and opens the clicked one through
 * the page stack. Changes in the chat, the membership or the alliance's members don't touch the
 * rows; they set `invalidated_`, and OnLateFrame rebuilds once for however many came. The unread
 * count is instead read anew in each frame.
 */
#include "screens/together/chat/side_bar_lobby.h"

#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/alliance/alliance.h"
#include "model/chat/chats_manager.h"
#include "net/commands/players/lookup_commands.h"
#include "screens/together/chat/side_bar_lobby_item.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

void SideBarLobby::Declare(Settings& settings) {
  SideBarPage::Declare(settings);
  settings.Require("table", table_);
  settings.Require("unreadLbl", unreadLbl_);
}

void SideBarLobby::OnCreated() {
  // Without a profile `chats_` stays null, for which OnEnabled and OnFrame check. OnLateFrame
  // needs no such check, as nothing sets `invalidated_` then.
  if (!Session::HasProfile()) return;
  chats_ = &Online().Context().Chat();
  Listen(chats_->added, [this](ChatChannel&, ChatItem&) { invalidated_ = true; });
  Listen(User().allianceMembershipChanged, [this] { invalidated_ = true; });
}

void SideBarLobby::OnEnabled() {
  if (!chats_) return;
  Refresh();
  LoadMembers();
}

void SideBarLobby::OnFrame() {
  if (!chats_) return;
  const int32_t unread = chats_->CountUnread(/*withGlobal=*/false);
  unreadLbl_->SetText(Lang::Tran("chat-unreadmessages", {{"count", AddCommasToNumber(unread)}},
                                 "[count] UNREAD MESSAGES"));
}

void SideBarLobby::OnLateFrame() {
  // While the bar slides the flag stays set, so the rows change after the movement and not during
  // it.
  if (invalidated_ && Interactable()) Refresh();
}

void SideBarLobby::Refresh() {
  invalidated_ = false;
  std::vector<ChatChannel*> channels = chats_->GetRoomChannels();
  for (WhisperChannel* partner : chats_->FindAllWhisperChannels()) channels.push_back(partner);
  // The first call makes the populator; later ones hand it a new list.
  if (rows_) return rows_->Replace(std::move(channels));
  rows_ =
      table_->Populate(std::move(channels), [this](SideBarLobbyItem& row, ChatChannel* channel) {
        row.Populate(*channel, [this, channel] { HandleChannelClicked(*channel); });
      });
}

// ---- Who is in the alliance, and who of them is here now ----

void SideBarLobby::LoadMembers() {
  Alliance* alliance = User().GetAlliance();
  if (!alliance) return;
  // The online status needs the list of members, so it is asked for at once or after the load.
  if (alliance->Members().Loaded()) return LoadOnlineStatus();
  onMembers_ = alliance->Members().Load([this](bool) {
    invalidated_ = true;
    LoadOnlineStatus();
  });
}

void SideBarLobby::LoadOnlineStatus() {
  Alliance* alliance = User().GetAlliance();
  if (!alliance || !Tunables().Features_ChatOnlineStatus) return;
  if (alliance->Members().HasRecentOnlineStatus()) return;
  GetOnlineStatusCommand::Request(Online(), *alliance);
  // Takes the place of the subscription to the load in `onMembers_`; from here on, changes to the
  // members call for new rows.
  onMembers_ = alliance->Members().changed.Subscribe([this] { invalidated_ = true; });
}

void SideBarLobby::HandleChannelClicked(ChatChannel& channel) {
  // On a page shown by itself there is no stack to go through, and the click does nothing.
  if (PageStack() && Interactable()) PageStack()->GoTo(channel);
}

REGISTER_COMPONENT(SideBarLobby);

}  // namespace vorn
