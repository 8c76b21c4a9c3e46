/*
 * Checks how chat lines find their channel, their place and their unread count. Lines arrive
 * through Receive as if from the server, with a period that tells live ones from history, while
 * AddUserChat adds what the user types, which waits for the server's copy. Membership and role
 * decide which channels are open, so several tests change them midway and look at what remains.
 * The user is ada, and bo and cy are others.
 */
#include "model/chat/chats_manager.h"

#include <gtest/gtest.h>

#include "model/alliance/alliance_player.h"
#include "model/chat/chat_notification.h"
#include "model/rewards/user_records.h"
#include "system/files/preferences.h"
#include "system/files/temporary_folder.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;
using Texts = std::vector<std::string>;

class ChatTest : public testing::Test, public AlliancePlayer {
 protected:
  // A line from ada is addressed to cy and any other line to ada, so a whisper lands in the
  // channel of the other person whichever way it went.
  void Hear(ChatScope scope, const std::string& from, int64_t time = 1000,
            NotificationPeriod period = NotificationPeriod::Live) {
    Receive({.type = commands::NotificationType::Chat,
             .chat = model::ChatTO{.message = "hi",
                                   .scope = scope,
                                   .senderClide = from,
                                   .senderName = from,
                                   .timestamp = time,
                                   .targetClide = from == "ada" ? "cy" : "ada",
                                   .targetName = from == "ada" ? "Cy" : "Ada"}},
            period);
  }
  std::vector<ChatScope> Rooms() {
    std::vector<ChatScope> scopes;
    for (const ChatChannel* room : chat.GetRoomChannels()) scopes.push_back(room->Scope());
    return scopes;
  }
};

TEST_F(ChatTest, KeepsTheUsersOwnLinesOnlyFromEarlierSessions) {
  ChatChannel& channel = chat.GetScopeChannel(ChatScope::Alliance);
  channel.AddUserChat(user, "hi", nullptr);
  // The live copy of the typed line must not add a second one. Copies from history or from a sync
  // come from an earlier session and are added, which makes three lines, none of them unread.
  Hear(ChatScope::Alliance, "ada");
  EXPECT_EQ(Lines(ChatScope::Alliance), Texts{"Ada: hi"});
  Hear(ChatScope::Alliance, "ada", 1, NotificationPeriod::Historic);
  EXPECT_EQ(channel.UnreadCount(), 0);
  Hear(ChatScope::Alliance, "ada", 2, NotificationPeriod::AtSync);
  EXPECT_EQ(channel.UnreadCount(), 0) << "he knows what he has said";
  EXPECT_EQ(channel.Chats().size(), 3u);
}

TEST_F(ChatTest, TheUsersLineStandsWhereTheServerHasHeardIt) {
  const auto hear = [this](const std::string& from, const std::string& name,
                           const std::string& text) {
    Receive({.type = commands::NotificationType::Chat,
             .chat = model::ChatTO{.message = text,
                                   .scope = ChatScope::Alliance,
                                   .senderClide = from,
                                   .senderName = name}});
  };
  ChatChannel& channel = chat.GetScopeChannel(ChatScope::Alliance);
  // Both lines wait for the server. Bo's line is heard between them, so the second must end up
  // behind it. That is the one rearrangement; confirming the first moves nothing.
  channel.AddUserChat(user, "first", nullptr);
  channel.AddUserChat(user, "second", nullptr);
  int rearranged = 0;
  const Subscription counts = channel.rearranged.Subscribe([&] { ++rearranged; });
  hear("ada", "Ada", "first");
  hear("bo", "Bo", "between");
  hear("ada", "Ada", "second");
  EXPECT_EQ(Lines(ChatScope::Alliance), (Texts{"Ada: first", "Bo: between", "Ada: second"}));
  EXPECT_EQ(rearranged, 1);
  hear("ada", "Ada", "second");  // no line waits for it
  EXPECT_EQ(channel.Chats().size(), 3u);
}

TEST_F(ChatTest, TheServersCopyNeedsNoId) {
  ChatChannel& channel = chat.GetScopeChannel(ChatScope::Alliance);
  channel.AddUserChat(user, "first", nullptr);
  // The copy has no id, so the shown text is what ties it to the waiting line.
  const std::string shown = channel.Chats()[0]->GetBasicText();
  const auto copy = std::make_shared<ChatNotification>(
      user.Context(), commands::NotificationTO{.chat = model::ChatTO{.message = shown}});
  channel.Confirm(copy);
  // This compares pointers: the copy itself has taken the place of the typed line.
  EXPECT_EQ(channel.Chats(), (std::vector<std::shared_ptr<ChatItem>>{copy}));
}

TEST_F(ChatTest, WhatTheGameTellsLateStandsWhereItsDateBelongs) {
  Hear(ChatScope::Alliance, "bo", 1000);
  Hear(ChatScope::Alliance, "bo", 3000);
  // The stamp of 2000 lies between the two lines already there, so the text goes between them and
  // not at the end.
  chat.AddToAllianceChat("raid at eight", UnixMsToDateTime(2000), /*isOld=*/false);
  EXPECT_EQ(Lines(ChatScope::Alliance), (Texts{"bo: hi", "raid at eight", "bo: hi"}));
}

TEST_F(ChatTest, KnowsTheNewestLineOfTheFaction) {
  EXPECT_EQ(chat.LastGlobalChatId(), "");
  Hear(ChatScope::Lumarch, "bo", 2000);
  Hear(ChatScope::Lumarch, "bo", 2000);
  Hear(ChatScope::Lumarch, "bo", 1000);
  Hear(ChatScope::Vorthane, "bo", 3000);
  chat.GetScopeChannel(ChatScope::Lumarch).AddUserChat(user, "hi", nullptr);
  // The older line at 1000, the other faction's at 3000 and the user's own line, which the server
  // hasn't confirmed, don't count as the newest.
  EXPECT_EQ(chat.LastGlobalChatId(), "news-1");
}

TEST_F(ChatTest, CountsWhatIsUnread) {
  const auto totals = [&] {
    return std::pair(chat.TotalUnreadCount(), chat.TotalNonGlobalUnreadCount());
  };
  // The faction's channel is the global one: its line is in the total but not in the second
  // number. The Lords' line and the whisper are in both.
  Hear(ChatScope::Lumarch, "bo");
  EXPECT_EQ(totals(), std::pair(1, 0));
  Hear(ChatScope::Lords, "bo");
  Hear(ChatScope::Whisper, "bo");
  EXPECT_EQ(totals(), std::pair(3, 2));
  // Opening a channel reads it, so both numbers fall by one.
  chat.SetActiveChannel(*chat.FindWhisperChannel("bo"));
  EXPECT_EQ(totals(), std::pair(2, 1));
  chat.notificationsEnabled = false;
  EXPECT_EQ(totals(), std::pair(0, 0));
}

TEST(ChatsManager, WhatCameSinceHeLastLookedIsUnreadAfterARestart) {
  const TemporaryFolder folder;
  Preferences device(folder);
  // Each session has a new player on the same preferences, so what carries over is what the chat
  // has stored there. The poll time of 10 divides old lines from new while nothing else is stored.
  const auto inSession = [&](const std::function<void(AlliancePlayer&)>& play) {
    AlliancePlayer player;
    player.user.Records().lastPollTime = 10;
    player.chat.RememberIn(ScopedPrefs(device));
    play(player);
  };
  const auto hear = [](AlliancePlayer& player, std::vector<int64_t> stamps,
                       NotificationPeriod period) {
    for (const int64_t stamp : stamps) {
      player.Receive({.type = commands::NotificationType::Chat,
                      .timestamp = stamp,
                      .chat = model::ChatTO{.scope = ChatScope::Whisper, .senderClide = "bo"}},
                     period);
    }
    return player.chat.TotalUnreadCount();
  };
  inSession([&](AlliancePlayer& player) {
    EXPECT_EQ(hear(player, {11, 12}, NotificationPeriod::Live), 2);
  });
  const auto hearOfPresents = [](AlliancePlayer& player) {
    for (const int64_t stamp : {9, 12}) {
      player.chat.AddToAllianceChat("a present", UnixMsToDateTime(stamp), /*isOld=*/true);
    }
  };
  inSession([&](AlliancePlayer& player) {
    // The first session never looked at the whispers, so 11 and 12 are unread again, while 8 and 9
    // lie before the poll time.
    EXPECT_EQ(hear(player, {8, 9, 11, 12}, NotificationPeriod::Historic), 2);
    // Of the presents at 9 and 12 the later one is unread, which makes three.
    hearOfPresents(player);
    EXPECT_EQ(player.chat.TotalUnreadCount(), 3);
    // Reading both channels is what the next session must remember. The whisper at 13 comes after
    // it and stays unread.
    player.chat.GetScopeChannel(ChatScope::Alliance).MarkAsRead();
    player.chat.GetWhisperChannel("bo").MarkAsRead();
    EXPECT_EQ(hear(player, {13}, NotificationPeriod::Live), 1);
  });
  inSession([&](AlliancePlayer& player) {
    hearOfPresents(player);
    // The presents and the whispers up to 12 were read last time, so nothing is left. The one at
    // 13 wasn't, and counts although it was heard before.
    EXPECT_EQ(hear(player, {8, 9, 11, 12}, NotificationPeriod::Historic), 0);
    EXPECT_EQ(hear(player, {13}, NotificationPeriod::AtSync), 1) << "told again";
  });
}

TEST_F(ChatTest, AContestsChannelHasOnlyWhatWasSaidInIt) {
  // The two lines differ in their contest alone. The user isn't in the contest "last", so one line
  // is let in.
  for (const char* contest : {"", "last"}) {
    Receive({.type = commands::NotificationType::Chat,
             .chat = model::ChatTO{.message = "hi",
                                   .scope = ChatScope::PersonalTournament,
                                   .senderClide = "bo",
                                   .senderName = "Bo",
                                   .contestId = contest}});
  }
  EXPECT_EQ(Lines(ChatScope::PersonalTournament), Texts{"Bo: hi"});
}

TEST_F(ChatTest, TheLordsChannelsAreOnlyForThem) {
  EXPECT_EQ(Rooms(),
            (std::vector{ChatScope::Lumarch, ChatScope::Alliance, ChatScope::AllianceWarReplay,
                         ChatScope::Lords, ChatScope::AllianceNotification}));
  Hear(ChatScope::Lords, "bo");
  Hear(ChatScope::Alliance, "bo");
  EXPECT_TRUE(chat.GetScopeChannel(ChatScope::Lords).Chats().at(0)->CanUseBbCode());
  EXPECT_FALSE(chat.GetScopeChannel(ChatScope::Alliance).Chats().at(0)->CanUseBbCode());
  EXPECT_EQ(chat.GetScopeChannel(ChatScope::Lords).GetChannelName(), "Amber Hall Lords");

  chat.SetActiveChannel(chat.GetScopeChannel(ChatScope::Lords));
  // The user is still a lord, so the call must leave the open channel as it is.
  chat.LeaveClosedChannel();
  EXPECT_EQ(chat.ActiveChannel().Scope(), ChatScope::Lords);
  user.AllianceMembership()->SetRole(Role("member"));
  // The role is gone and the channel with it, so the chat falls back to the faction's. Later lines
  // for the Lords are dropped, while what was already heard stays.
  chat.LeaveClosedChannel();
  EXPECT_EQ(chat.ActiveChannel().Scope(), ChatScope::Lumarch);
  Hear(ChatScope::Lords, "cy");
  EXPECT_EQ(Lines(ChatScope::Lords), Texts{"bo: hi"});
  EXPECT_EQ(Rooms(),
            (std::vector{ChatScope::Lumarch, ChatScope::Alliance, ChatScope::AllianceWarReplay}));
}

TEST_F(ChatTest, ListsWhispersByTheLatestTalkAndThenByWhoWasOnline) {
  members.FindOrCreate("away").name = "Away";
  members.FindOrCreate("here").lastActivity = now;
  members.Find("here")->name = "Here";
  Hear(ChatScope::Whisper, "bo", 1000);
  // The user's own whisper from history counts as talk with its target, so Cy's channel at 2000
  // comes before Bo's at 1000. Members without any talk are listed too, ordered by their last
  // activity.
  Hear(ChatScope::Whisper, "ada", 2000, NotificationPeriod::Historic);
  Texts names;
  for (const auto* channel : chat.FindAllWhisperChannels())
    names.push_back(channel->GetChannelName());
  EXPECT_EQ(names, (Texts{"Cy", "bo", "Here", "Away"}));
}

TEST_F(ChatTest, WhoComesBackToAnAllianceHearsAgainWhatWasSaid) {
  const commands::NotificationTO line{
      .id = "line",
      .type = commands::NotificationType::Chat,
      .chat = model::ChatTO{
          .message = "hi", .scope = ChatScope::Alliance, .senderClide = "bo", .senderName = "Bo"}};
  Receive(line);
  // Leaving clears the channel and must also forget the ids heard there. Otherwise the line would
  // be taken for a repeat after the return and stay away.
  user.SetAllianceMembership(nullptr);
  user.JoinAlliance(alliance, nullptr);
  Receive(line, NotificationPeriod::Historic);
  // Within one stay the same id is a repeat, so the second telling adds nothing.
  Receive(line, NotificationPeriod::Historic);
  EXPECT_EQ(Lines(ChatScope::Alliance), Texts{"Bo: hi"});
}

TEST_F(ChatTest, LeavingTheAllianceClearsItsChannels) {
  Hear(ChatScope::Alliance, "bo");
  Hear(ChatScope::KingdomLeague, "bo");
  Hear(ChatScope::Whisper, "bo");
  Hear(ChatScope::Lumarch, "bo");
  EXPECT_EQ(chat.ActiveChannel().Scope(), ChatScope::Alliance);

  // A second profile leaves an alliance of its own. That must not touch the chat, which belongs to
  // the user.
  UserProfile copy(context);  // as for scouting: the chat is not its own
  copy.JoinAlliance(context.Alliances().GetOrCreate("violet", ""), nullptr);
  copy.SetAllianceMembership(nullptr);
  EXPECT_EQ(chat.TotalUnreadCount(), 3) << "without a league its channel isn't listed";

  user.SetAllianceMembership(nullptr);
  // A line that arrives after leaving must not fill the cleared channel again.
  Hear(ChatScope::Alliance, "bo");  // was on its way
  EXPECT_EQ(Lines(ChatScope::Alliance), Texts{});
  EXPECT_EQ(chat.ActiveChannel().Scope(), ChatScope::Lumarch);
  // Falling back to the faction's channel has read its line, and the alliance's went with its
  // channel.
  EXPECT_EQ(chat.TotalUnreadCount(), 1);  // the whisper
  EXPECT_EQ(Rooms(), std::vector{ChatScope::Lumarch});
}

TEST_F(ChatTest, TellsTheAgeOfALineFromAMinuteOn) {
  Hear(ChatScope::Alliance, "bo", DateTimeToUnixMs(now - 59s));
  // A stamp of 0 means no date, so this line never shows an age.
  Hear(ChatScope::Alliance, "bo", 0);
  const auto& lines = chat.GetScopeChannel(ChatScope::Alliance).Chats();
  EXPECT_EQ(lines[0]->GetTimeAgo(), "");
  // The age is worked out when it is asked for: the same line goes from 59 seconds, which shows
  // nothing, to a full minute.
  now += 1s;
  EXPECT_EQ(lines[0]->GetTimeAgo(), "1m ago");
  EXPECT_EQ(lines[1]->GetTimeAgo(), "");
}

}  // namespace
}  // namespace vorn
