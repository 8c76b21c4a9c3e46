/*
 * Shows one chat channel as a table, newest line first, and sends what the player types.
 * OnFirstFrame takes the active channel, fills the table through AddChats and then listens: an
 * added line goes in through HandleAdded, a rearranged channel is filled anew, and a change of the
 * active channel pops the page. On each frame the page has a closed channel left and marks its own
 * as read while the newest lines are in view.
 */
#include "screens/together/chat/side_bar_channel_page.h"

#include <utility>
#include <vector>

#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/text_input.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/split.h"
#include "model/chat/chat_notification.h"
#include "model/chat/chats_manager.h"
#include "net/commands/chat/chat_commands.h"
#include "records/config/ui.h"
#include "screens/together/chat/chat_alliance_request_item.h"
#include "screens/together/chat/chat_message_item.h"
#include "session/session.h"
#include "system/text/char_utils.h"
#include "ui/symbols/rooster_symbol.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {
namespace {

const ObjectTemplate* LoadCell(ResourceLoader::UIConfigField cell) {
  return Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(cell);
}

// A line takes the cell of its kind, and none once a later one has made it obsolete.
void FillChatCell(CellSlot& slot, const std::shared_ptr<ChatItem>& item) {
  using config::UIConfig;
  if (auto request = std::dynamic_pointer_cast<AllianceMembershipNotification>(item)) {
    const ObjectTemplate* cell = LoadCell(&UIConfig::chatRequestJoinUI);
    if (cell && !item->supersededBy) slot.Take<ChatAllianceRequestItem>(*cell).Set(request);
  } else if (auto line = std::dynamic_pointer_cast<const ChatNotification>(item)) {
    // The actions are counted unfiltered here, so a line whose offers ChatMessageItem drops still
    // takes the button's cell, with its offer hidden. If no button template loads, the plain one
    // serves.
    const ObjectTemplate* cell =
        item->Actions().empty() ? nullptr : LoadCell(&UIConfig::chatMessageButtonUI);
    if (!cell) cell = LoadCell(&UIConfig::chatMessageUI);
    if (cell) slot.Take<ChatMessageItem>(*cell).Populate(line);
  }
}

}  // namespace

// The end of a channel, where it began.
class IntroChatMessageItem : public Component {
 public:
  void Populate(const ChatChannel& channel) { channelLbl_->SetText(channel.GetChannelName()); }

  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("channelLbl", channelLbl_);
  }

 private:
  Handle<Label> channelLbl_;
};

void SideBarChannelPage::Declare(Settings& settings) {
  SideBarPage::Declare(settings);
  settings.Require("table", table_);
  settings.Require("scopeLabel", scopeLabel_);
  settings.Require("chatInput", chatInput_);
  settings.Require("unreadRooster", unreadRooster_);
  settings.Add("introChatPrefab", introChatPrefab_);
  settings.Action("OnChatSubmit", this, &SideBarChannelPage::OnChatSubmit);
  settings.Action("BackClicked", this, &SideBarChannelPage::BackClicked);
}

void SideBarChannelPage::OnEnabled() {
  Start(KeepTimes());
  // Still null before OnFirstFrame has run, which then fills the table itself. When the page is
  // enabled again later, it returns to the newest line.
  if (!channel_) return;
  table_->Refresh();
  table_->ScrollToBeginning();
}

// How long ago each line was said.
FrameRoutine SideBarChannelPage::KeepTimes() {
  constexpr float kSeconds = 30;
  for (;;) {
    co_await Seconds(kSeconds);
    // A cell's time is written when the cell is filled, so it would stand still without this.
    table_->Refresh();
  }
}

void SideBarChannelPage::OnFirstFrame() {
  if (!Session::HasProfile()) return;
  ChatsManager& chats = Online().Context().Chat();
  unreadRooster_->SetRoosterFormula([&chats] { return chats.TotalNonGlobalUnreadCount(); });
  chatInput_->SetLimit(Data().Globals().maxChatMessageLength);
  chatInput_->SetValidator(ValidateBasicInput);

  channel_ = &chats.ActiveChannel();
  chatInput_->Object().SetActive(channel_->InputAllowed());
  scopeLabel_->SetText(channel_->GetChannelName());
  // Done before AddChats and before listening to added, so that the message comes in with the
  // first fill and not a second time through HandleAdded.
  if (channel_->Scope() == ChatScope::Alliance) chats.InsertAllianceMotDIfRequired();
  channel_->MarkAsRead();
  AddChats();
  Listen(channel_->added, [this](ChatItem& item) { HandleAdded(item); });
  Listen(channel_->rearranged, [this] { AddChats(); });
  // The player has left the alliance whose channel this is, or the channel has closed.
  Listen(chats.activeChannelChanged, [this](ChatChannel&) {
    if (PageStack()) PageStack()->PopPage();
  });
}

void SideBarChannelPage::OnFrame() {
  if (!channel_ || !Session::HasProfile()) return;
  Online().Context().Chat().LeaveClosedChannel();
  if (IsNewestSeen()) channel_->MarkAsRead();
}

// ---- The lines ----

void SideBarChannelPage::AddChats() {
  // The channel keeps its oldest line first, so the copy is reversed, and a null line at the end
  // stands for the intro: A, B, C becomes C, B, A, null.
  std::vector<Line> lines(channel_->Chats().rbegin(), channel_->Chats().rend());
  if (introChatPrefab_) lines.push_back(nullptr);
  lines_ = table_->Populate(std::move(lines),
                            [this](CellSlot& slot, const Line& line) { FillCell(slot, line); });
}

void SideBarChannelPage::FillCell(CellSlot& slot, const Line& line) {
  if (line) return FillChatCell(slot, line);
  // Only a null line gets here, and AddChats adds one only if there is an introChatPrefab_, so the
  // template is there to take.
  slot.Take<IntroChatMessageItem>(*introChatPrefab_).Populate(*channel_);
}

// Who has scrolled down to older lines stays there.
void SideBarChannelPage::HandleAdded(ChatItem& item) {
  // Asked before the insertion, since the new row may change how far the table is from its
  // beginning.
  const bool follows = IsNewestSeen();
  // The event hands over a plain reference, while the table keeps shared lines; the item must
  // already be owned by a shared_ptr.
  lines_->InsertAtBeginning(std::static_pointer_cast<ChatItem>(item.shared_from_this()));
  // The line stays unread until the player scrolls back up, when OnFrame marks the channel.
  if (!follows) return;
  channel_->MarkAsRead();
  table_->ScrollToBeginning();
}

bool SideBarChannelPage::IsNewestSeen() const {
  constexpr float kRange = 100;
  // A disabled page counts as not seen, so lines that come in meanwhile do not become read. A
  // small scroll within the range still counts as being at the top.
  return IsActiveAndEnabled() && table_->IsScrollNearBeginning(kRange);
}

// ---- What the player does ----

void SideBarChannelPage::OnChatSubmit() {
  // Read before the field is reset below. A text of nothing but spaces is trimmed away and sends
  // no command.
  const std::string message(Trim(chatInput_->Text()));
  chatInput_->SetFocus(false);
  chatInput_->SetText("");
  if (channel_ && !message.empty()) {
    // Nothing goes into the table here; new lines reach it through the channel's events.
    SendChatCommand::CreateAndEnqueue(Online(), message, *channel_);
  }
}

void SideBarChannelPage::BackClicked() {
  if (PageStack() && Interactable()) PageStack()->PopPage();
}

REGISTER_COMPONENT(IntroChatMessageItem);
REGISTER_COMPONENT(SideBarChannelPage);

}  // namespace vorn
