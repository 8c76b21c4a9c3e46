/*
 * Fills the home screen of the player's alliance and leads on to its other screens. SetUp redraws
 * everything from the user's model whenever the dialog is enabled or a contest changes its stage,
 * while a new chat item just runs UpdateChat. The line of news is picked by FindNews, which puts
 * open requests to join before talk. Screens that depend on the member list are opened through
 * WithMembersOfNow, which loads the list first if it is too old.
 */
#include "screens/together/alliance/alliance_hub_dialog.h"

#include <algorithm>
#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/chat/chats_manager.h"
#include "model/contests/kingdom_league_stages.h"
#include "model/contests/user_contests.h"
#include "model/profile/user_profile.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "screens/together/alliance/alliance_profile_dialog.h"
#include "screens/together/alliance/alliance_profile_settings_dialog.h"
#include "screens/together/alliance/roles_dialog.h"
#include "screens/together/chat/side_bar.h"
#include "screens/together/contests/contest_dialogs.h"
#include "screens/together/rankings/member_list_dialog.h"
#include "session/session.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/dialogs/offline_utils.h"
#include "ui/symbols/rooster_symbol.h"

namespace vorn {
namespace {

// No membership or no role counts as not allowed. SetUp uses this to hide the button, and
// OpenSettings asks it again.
bool MayChangeSettings() {
  const AllianceMember* own = User().AllianceMembership();
  return own && own->Role() && own->Role()->canChangeSettings;
}

// Searches backwards from the end of the channel, where the newest items are: if the first two of
// three match, the second is returned. The result is null without a channel, without permission to
// see it or without a match. The item still belongs to the channel, so use the pointer at once and
// don't keep it.
const ChatItem* FindLatest(ChatScope scope, bool (*matches)(const ChatItem&)) {
  ChatsManager& chat = Online().Context().Chat();
  const ChatChannel* channel = chat.FindScopeChannel(scope);
  if (!channel || !chat.MaySee(scope)) return nullptr;
  const auto& items = channel->Chats();
  const auto found =
      std::find_if(items.rbegin(), items.rend(), [&](const auto& item) { return matches(*item); });
  return found == items.rend() ? nullptr : found->get();
}

// Of somebody who waits to be let in.
const ChatItem* FindOpenRequest() {
  return FindLatest(ChatScope::AllianceNotification, [](const ChatItem& item) {
    const model::AllianceMembershipRequestTO* change = item.Membership();
    // A request that a later item has superseded is passed over, and the search goes on to older
    // ones that may still be open.
    return change && change->status == MembershipStatus::Requested && !item.supersededBy;
  });
}

bool IsSaidByAnother(const ChatItem& item) {
  const model::ChatTO* line = item.Source().chat.get();
  // Items without a chat line, lines without a sender and the player's own lines all fail this
  // test.
  return line && !line->senderClide.empty() && line->senderClide != User().clide;
}

// The message of the day is one, too, but stands above it already.
bool IsSaidByGame(const ChatItem& item) {
  const model::ChatTO* line = item.Source().chat.get();
  // This isn't the opposite of IsSaidByAnother: a line of the player's own that bears his name
  // passes neither test, and so doesn't become news.
  return !line || line->senderName.empty();
}

// What there is to tell, the most urgent first; null for nothing.
const ChatItem* FindNews() {
  // Age plays no part between the kinds: a request from yesterday still goes before a chat line
  // from a minute ago.
  if (const ChatItem* request = FindOpenRequest()) return request;
  const ChatItem* said = FindLatest(ChatScope::Alliance, IsSaidByAnother);
  return said ? said : FindLatest(ChatScope::Alliance, IsSaidByGame);
}

}  // namespace

AllianceHubDialog* AllianceHubDialog::Show() {
  return RootUI::LoadShowDialog<AllianceHubDialog>(&config::UIConfig::allianceHubMenu);
}

void AllianceHubDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("settingsButton", settingsButton_);
  settings.Require("allianceSymbol", allianceSymbol_);
  settings.Require("motdLabel", motdLabel_);
  settings.Require("latestChatSymbol", latestChatSymbol_);
  settings.Require("latestChatLabel", latestChatLabel_);
  settings.Require("unreadRooster", unreadRooster_);
  settings.Action("OpenSettings", this, &AllianceHubDialog::OpenSettings);
  settings.Action("OpenChat", this, &AllianceHubDialog::OpenChat);
  settings.Action("OpenProfile", this, &AllianceHubDialog::OpenProfile);
  settings.Action("OpenLeaderboards", this, &AllianceHubDialog::OpenLeaderboards);
  settings.Require("warInProgress", warInProgress_);
  settings.Require("warRooster", warRooster_);
  settings.Action("OpenRoles", this, &AllianceHubDialog::OpenRoles);
  settings.Action("OpenWar", this, &AllianceHubDialog::OpenWar);
}

void AllianceHubDialog::OnCreated() {
  BaseDialog::OnCreated();
  ChatsManager& chat = Online().Context().Chat();
  // Given as a formula rather than a number, so that the count can be worked out anew from the
  // chats.
  unreadRooster_->SetRoosterFormula([&chat] { return chat.TotalNonGlobalUnreadCount(); });
  // The channel and the item are ignored, because a new item anywhere may change the choice and
  // FindNews looks through the channels itself.
  Listen(chat.added, [this](ChatChannel&, ChatItem&) { UpdateChat(); });
  Listen(User().Contests().stageChanged, [this](config::ContestType) { SetUp(); });
}

// Also after another dialog, which may have changed what it shows.
void AllianceHubDialog::OnEnabled() {
  BaseDialog::OnEnabled();
  SetUp();
}

void AllianceHubDialog::SetUp() {
  const Alliance* alliance = User().GetAlliance();
  // The player may have left the alliance while the dialog was open; what it shows then stays as
  // it was.
  if (!alliance) return;
  Frame()->SetTitle(alliance->Name());
  settingsButton_->SetActive(MayChangeSettings());
  allianceSymbol_->Setup(*alliance);
  motdLabel_->SetText(
      alliance->info.motd.empty()
          ? Lang::Tran("alliance-no-motd", "There is no message of the day set for your alliance")
          : alliance->info.motd);
  const KingdomLeagueStage& league = User().Contests().KingdomLeague();
  warInProgress_->SetActive(league.IsKingdomLeagueActive());
  // The rooster takes a count, so an unseen active league is passed as 1 and anything else as 0.
  warRooster_->Refresh(league.IsKingdomLeagueActiveAndUnseen() ? 1 : 0);
  UpdateChat();
}

void AllianceHubDialog::UpdateChat() {
  const ChatItem* news = FindNews();
  // The news is a chat line, a change of membership, or nothing. The id and the flag of the person
  // are taken from whichever is there, the chat line first.
  const model::ChatTO* line = news ? news->Source().chat.get() : nullptr;
  const model::AllianceMembershipRequestTO* change = news ? news->Membership() : nullptr;
  const std::string clide = line ? line->senderClide : change ? change->clide : std::string();
  const config::PersonalFlag* flag = line     ? line->flag.get()
                                     : change ? change->playerFlag.get()
                                              : nullptr;
  // No id means that the game is speaking or that there is no news, so there is no face to show.
  latestChatSymbol_->Object().SetActive(!clide.empty());
  latestChatSymbol_->SetPersonalAvatar(flag ? flag->avatar_id : "", clide);
  std::string text = news ? news->GetBasicText()
                          : Lang::Tran("alliance-hub-quiet", "Nobody has said anything yet.");
  // Line breaks become spaces to keep the message running on in its label.
  std::ranges::replace(text, '\n', ' ');
  latestChatLabel_->SetText(std::move(text));
}

// ---- To the other screens ----

void AllianceHubDialog::OpenSettings() {
  // Checked again on the click, since the role may have changed after the button was last set up.
  if (MayChangeSettings()) AllianceProfileSettingsDialog::Show();
}

// It lies beside the home base, and hides from dialogs.
void AllianceHubDialog::OpenChat() {
  Close();
  Session::Instance().Queues().QueueCanvas([] {
    SideBar* chat = SideBar::Find();
    // This runs later from the queue, by which time the player may have left his alliance or the
    // side bar may be missing.
    if (!chat || !User().InAlliance()) return;
    const ChatScope scope =
        FindOpenRequest() ? ChatScope::AllianceNotification : ChatScope::Alliance;
    chat->OpenAt(Online().Context().Chat().GetScopeChannel(scope));
  });
}

void AllianceHubDialog::OpenProfile() {
  AllianceProfileDialog::Show();
}

void AllianceHubDialog::OpenLeaderboards() {
  WithMembersOfNow([](Alliance& alliance) { AllianceProfileLeaderboardDialog::Show(alliance); });
}

void AllianceHubDialog::OpenRoles() {
  WithMembersOfNow([](Alliance&) { RolesDialog::Show(); });
}

// Who has which role, and how much honour, must be right there.
void AllianceHubDialog::WithMembersOfNow(std::function<void(Alliance&)> open) {
  // Serves both as the test and as the age passed to Load: a list loaded 20 seconds ago opens the
  // screen at once, one from 40 seconds ago is loaded first.
  constexpr int32_t kSecondsOfUse = 30;
  Alliance* alliance = User().GetAlliance();
  if (!alliance) return;
  AllianceMembers& members = alliance->Members();
  if (members.LoadedWithinSecondsAgo(kSecondsOfUse)) return open(*alliance);
  curtain_ = Transition::Show(TransitionType::QuickLoad);
  const auto openWhenLoaded = [this, open = std::move(open)](bool online) {
    curtain_.Release();
    // Looked up again, as the alliance may have changed or gone during the load. If it has gone,
    // nothing opens; the offline message is kept for a load that failed.
    Alliance* now = User().GetAlliance();
    if (online && now) {
      open(*now);
    } else if (!online) {
      OfflineUtils::ShowOfflineDialog();
    }
  };
  // The callback uses this dialog, so its subscription is held in a member rather than dropped at
  // the end of the call.
  membersLoaded_ = members.Load(openWhenLoaded, kSecondsOfUse);
}

void AllianceHubDialog::OpenWar() {
  ShowMainDialog(User().Contests().KingdomLeague());
}

REGISTER_COMPONENT(AllianceHubDialog);

}  // namespace vorn
