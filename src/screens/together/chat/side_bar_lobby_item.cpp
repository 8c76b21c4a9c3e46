/*
 * Fills one row of the lobby for a channel: name, emblem, unread count and a preview of the last
 * line. Populate may meet a row that showed another channel before, so it sets the emblem and the
 * group symbol both on and off and replaces the click handler. The activity mark depends on the
 * time that passes, so ShowActivity works it out again in each frame.
 */
#include "screens/together/chat/side_bar_lobby_item.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/chat/chat_channel.h"
#include "model/profile/player_faction.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "screens/together/raids/raid_messages.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/symbols/rooster_symbol.h"

namespace vorn {
namespace {

// The config gives minutes and the first threshold counts: 10 gives 600 seconds, while an empty
// list gives 300.
float SecondsOfActivity() {
  constexpr float kDefaultSeconds = 300, kSecondsPerMinute = 60;
  const auto& thresholds = Data().Globals().memberLastActivityThresholdsMins;
  return thresholds.empty() ? kDefaultSeconds : thresholds.front() * kSecondsPerMinute;
}

}  // namespace

void SideBarLobbyItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("emblem", emblem_);
  settings.Require("groupChat", groupChat_);
  settings.Require("nameLbl", nameLbl_);
  settings.Require("lastChatLbl", lastChatLbl_);
  settings.Require("rooster", rooster_);
  settings.Add("unreadMsgColor", unreadMsgColor_);
  settings.Add("readChannelColor", readChannelColor_);
  settings.Require("activitySprite", activitySprite_);
}

void SideBarLobbyItem::Populate(const ChatChannel& channel, std::function<void()> onClick) {
  channel_ = &channel;
  // The old handler has to go, or a reused row would open its former channel as well.
  Object().Get<ButtonSymbol>()->ResetOnClick(*this, std::move(onClick));
  nameLbl_->SetText(channel.GetChannelName());
  nameLbl_->SetColor(channel.UnreadCount() > 0 ? unreadMsgColor_ : readChannelColor_);
  rooster_->Refresh(channel.UnreadCount());

  const config::PersonalFlag* partner = channel.GetPersonalFlag();
  const config::AllianceFlag* alliance = channel.GetAllianceFlag();
  // Just one of the emblem and the group symbol is active. Where a channel has both flags, the
  // personal one wins.
  emblem_->Object().SetActive(partner || alliance);
  groupChat_->SetActive(!partner && !alliance);
  partner ? emblem_->Setup(partner, {}) : emblem_->Setup(alliance, User().Faction().Faction());

  if (channel.Chats().empty()) {
    lastChatLbl_->SetText(Lang::Tran("chat-nomessages", "No new messages"));
  } else {
    const ChatItem& last = *channel.Chats().back();
    // Set for each line, since the label may still have the setting of the row's former channel.
    lastChatLbl_->SetMarkup(last.CanUseBbCode());
    std::string preview = TranslateRaidDamage(last.GetBasicText());
    // Keeps the preview on one line: "a\nb" becomes "a b". It comes after the translation, so line
    // breaks from there are caught too.
    std::ranges::replace(preview, '\n', ' ');
    lastChatLbl_->SetText(std::move(preview));
  }
  ShowActivity();
}

void SideBarLobbyItem::ShowActivity() {
  // A frame may come before Populate has set the channel.
  if (!channel_ || !Session::HasProfile()) return;
  // The limit itself still counts: with 300 seconds, a partner last active 300 seconds ago is
  // marked, and one at 301 isn't.
  activitySprite_->SetActive(channel_->Scope() == ChatScope::Whisper &&
                             channel_->SecondsSinceActivity() <= SecondsOfActivity());
}

REGISTER_COMPONENT(SideBarLobbyItem);

}  // namespace vorn
