/*
 * Sends membership news to a demo player and checks what it does to his alliance, his open
 * applications and his chat, and whether he is told. The result depends on the period in which the
 * news arrives, live, at a sync or as history, and on whether it concerns the alliance that he is
 * in. The demo player is "ada", an officer of "amber", unless a test first takes the membership
 * away. The later tests follow several pieces of news in a row, where one can supersede or answer
 * another.
 */
#include "model/notifications/alliance_membership_notification.h"

#include <gtest/gtest.h>

#include "model/alliance/alliance_effects.h"
#include "model/alliance/alliance_player.h"

namespace vorn {
namespace {

// The clide doubles as the player's name, which is why the chat lines below read "bo" and "dee".
// "Cy" is the one who answers requests.
commands::NotificationTO MembershipNews(MembershipStatus status, const std::string& clide,
                                        const std::string& allianceId = "amber",
                                        const std::string& role = "member") {
  return {.type = commands::NotificationType::AllianceMembership,
          .membership = model::AllianceMembershipRequestTO{.clide = clide,
                                                           .playerName = clide,
                                                           .status = status,
                                                           .alliancePlayerName = "Cy",
                                                           .role = role,
                                                           .allianceId = allianceId}};
}

TEST(AllianceMembershipNotification, ChangesTheUsersOwnMembership) {
  using Notice = AllianceMembershipNotification::Notice;
  using Status = MembershipStatus;
  using Period = NotificationPeriod;
  // Each row gives the state before, the news, and the notice and membership after it. Live news
  // of joining puts him into "violet", with the unknown role "?" becoming member, while the same
  // news at a sync doesn't. A live change of role can also bring him into "violet", but only with
  // a role that is known. Being kicked from another alliance is told without touching his place in
  // "amber".
  const struct {
    bool inAmber;
    Period period;
    Status status;
    std::string allianceId, role;
    Notice notice;
    std::string after;  // the alliance and the role
  } cases[] = {
      {false, Period::Live, Status::Joined, "violet", "?", Notice::Joined, "violet member"},
      {false, Period::AtSync, Status::Joined, "violet", "member", Notice::None, ""},
      {true, Period::AtSync, Status::Joined, "amber", "king", Notice::None, "amber officer"},
      {true, Period::AtSync, Status::Joined, "amber", "member", Notice::Joined, "amber officer"},
      {true, Period::Live, Status::Joined, "violet", "member", Notice::None, "amber officer"},
      {true, Period::Live, Status::RoleChanged, "amber", "king", Notice::RoleChanged, "amber king"},
      {false, Period::Live, Status::RoleChanged, "violet", "king", Notice::RoleChanged,
       "violet king"},
      {false, Period::Live, Status::RoleChanged, "violet", "?", Notice::None, ""},
      {false, Period::AtSync, Status::RejectedAsFull, "violet", "", Notice::Declined, ""},
      {true, Period::AtSync, Status::Kicked, "amber", "", Notice::Kicked, ""},
      {true, Period::Historic, Status::Kicked, "amber", "", Notice::None, "amber officer"},
      // Late news of the alliance that he was in before.
      {true, Period::AtSync, Status::Kicked, "violet", "", Notice::Kicked, "amber officer"},
      {true, Period::Live, Status::Left, "violet", "", Notice::None, "amber officer"},
      // He has just left that one by himself.
      {false, Period::Live, Status::RoleChanged, "amber", "king", Notice::RoleChanged, ""},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(&test - cases);
    AlliancePlayer player;
    // Taking the membership away counts as leaving "amber" by himself. The last row rests on this:
    // late news of a role there is told but must not bring him back, unlike the same news from
    // "violet".
    if (!test.inAmber) player.user.SetAllianceMembership(nullptr);
    // Stays None both when no notification is added and when one is added that has nothing to
    // tell; the table treats the two alike.
    Notice notice = Notice::None;
    const Subscription subscription =
        player.context.Notifications().added.Subscribe([&](const NotificationBase& news) {
          // The cast to a reference throws if another kind of notification arrives, which would
          // fail the test.
          notice = dynamic_cast<const AllianceMembershipNotification&>(news).GetNotice();
        });

    player.Receive(MembershipNews(test.status, "ada", test.allianceId, test.role), test.period);

    const AllianceMember* own = player.user.AllianceMembership();
    EXPECT_EQ(
        own ? own->alliance->Id() + " " + std::string(GetRoleId(player.Data(), own->Role())) : "",
        test.after);
    EXPECT_EQ(notice, test.notice);
  }
}

// A notice is owed from Expect until Tell. "seen" gets both calls and "missed" only the first, so
// of the three that come back as history just "missed" is told again. "long-ago" was history from
// the start and is never owed.
TEST(AllianceMembershipNotification, WhatHeHasntSeenIsToldAfterTheNextLogin) {
  AlliancePlayer player;
  std::string notices;
  const Subscription subscription =
      player.context.Notifications().added.Subscribe([&](const NotificationBase& each) {
        const auto& news = dynamic_cast<const AllianceMembershipNotification&>(each);
        // News without a notice must not be expected, or it would count as missed at the next
        // login.
        if (news.GetNotice() == AllianceMembershipNotification::Notice::None) return;
        notices += news.Membership()->allianceName + " ";
        news.Told().Expect();
        if (news.Membership()->allianceName == "seen") news.Told().Tell();
      });
  const auto decline = [&](const std::string& by, int64_t second, NotificationPeriod period) {
    auto news = MembershipNews(MembershipStatus::Declined, "ada", by);
    // Timestamps are in milliseconds. The second round repeats the times of the first, so the same
    // news can be recognised.
    news.timestamp = second * 1000;
    news.membership->allianceName = by;
    player.Receive(std::move(news), period);
  };
  decline("long-ago", 5, NotificationPeriod::Historic);
  decline("seen", 10, NotificationPeriod::Live);
  decline("missed", 20, NotificationPeriod::Live);
  // Reads and empties the text in one step, so that the check at the end sees only the second
  // round.
  EXPECT_EQ(std::exchange(notices, {}), "seen missed ");

  for (const auto& [by, second] : {std::pair("long-ago", 5), {"seen", 10}, {"missed", 20}}) {
    decline(by, second, NotificationPeriod::Historic);
  }
  EXPECT_EQ(notices, "missed ");
}

TEST(AllianceMembershipNotification, OnlyTheLastOfHisRolesIsStillNews) {
  AlliancePlayer player;
  std::vector<std::shared_ptr<const NotificationBase>> told;
  // Keeps the notifications themselves, not copies, because supersededBy is set on an earlier one
  // when a later one arrives.
  const Subscription subscription = player.context.Notifications().added.Subscribe(
      [&](const NotificationBase& news) { told.push_back(news.shared_from_this()); });
  for (const std::string role : {"king", "member", "officer"}) {
    player.Receive(MembershipNews(MembershipStatus::RoleChanged, "ada", "amber", role));
  }
  EXPECT_TRUE(told.at(0)->supersededBy);
  EXPECT_TRUE(told.at(1)->supersededBy);
  EXPECT_FALSE(told.at(2)->supersededBy);
}

// The newest application is held in membershipRequest and the older ones in a list. Applying to
// "violet" again moves it to the end instead of listing it twice, and a refusal from "amber",
// where he never applied, changes nothing.
TEST(AllianceMembershipNotification, OneAnswerLeavesOtherApplicationsOpen) {
  AlliancePlayer player;
  player.user.SetAllianceMembership(nullptr);
  const auto expectOpen = [&](const std::string& expected) {
    std::string open;
    for (const auto& request : player.user.earlierMembershipRequests) {
      open += request.allianceId + " ";
    }
    // Read without a check, so an application must have been made before. Its status may be an
    // answer by now, and then it no longer counts as open.
    const model::AllianceMembershipRequestTO& latest = *player.user.membershipRequest;
    if (latest.status == MembershipStatus::Requested) open += latest.allianceId;
    EXPECT_EQ(open, expected);
  };
  for (const char* id : {"violet", "opal", "jade", "violet"}) {
    ApplyMembershipRequested(player.user, id, id);
  }
  expectOpen("opal jade violet");
  player.Receive(MembershipNews(MembershipStatus::Declined, "ada", "amber"));
  player.Receive(MembershipNews(MembershipStatus::Declined, "ada", "jade"));
  expectOpen("opal violet");
  ApplyMembershipWithdrawn(player.user, "violet");
  // There is no space after "opal", and only entries of the list add one. So withdrawing the
  // newest application must have moved "opal" from the list into its place.
  expectOpen("opal");
  player.Receive(MembershipNews(MembershipStatus::Declined, "ada", "opal"));
  expectOpen("");
}

TEST(AllianceMembershipNotification, AnAnswerTakesThePlaceOfTheRequest) {
  AlliancePlayer player;
  ChatChannel& requests = player.chat.GetScopeChannel(ChatScope::AllianceNotification);
  player.Receive(MembershipNews(MembershipStatus::Requested, "bo"), NotificationPeriod::Historic);
  player.Receive(MembershipNews(MembershipStatus::Requested, "dee"));
  // The repeated request replaces the historic one of "bo" and goes behind that of "dee". With the
  // request to "violet" ignored, two remain unread.
  player.Receive(MembershipNews(MembershipStatus::Requested, "bo"));
  // Late news of the alliance that he was in before.
  player.Receive(MembershipNews(MembershipStatus::Requested, "eve", "violet"));
  EXPECT_EQ(requests.UnreadCount(), 2);

  player.Receive(MembershipNews(MembershipStatus::Approved, "bo"));

  const std::string approval = "bo was approved to join by Cy.";
  EXPECT_EQ(
      player.Lines(ChatScope::AllianceNotification),
      (std::vector<std::string>{"dee requested to join.", "bo requested to join.", approval}));
  // The chats are now dee's request, bo's request and the approval, in this order. The approval
  // supersedes only the request that it answers, and it makes "bo" a member at once.
  EXPECT_EQ(requests.Chats()[0]->supersededBy, nullptr);
  EXPECT_EQ(requests.Chats()[1]->supersededBy, requests.Chats()[2]);
  EXPECT_NE(player.members.Find("bo"), nullptr);

  // The approval was also written to the alliance's own chat, so the leaving follows it there.
  // Leaving takes "bo" off the member list again.
  player.Receive(MembershipNews(MembershipStatus::Left, "bo"));
  EXPECT_EQ(player.Lines(ChatScope::Alliance), (std::vector<std::string>{approval, "bo left"}));
  EXPECT_EQ(player.members.Find("bo"), nullptr);

  // The refusal goes to the end and dee's request disappears, while the lines about "bo" stay as
  // they were.
  player.Receive(MembershipNews(MembershipStatus::RejectedAsFull, "dee"));
  EXPECT_EQ(player.Lines(ChatScope::AllianceNotification),
            (std::vector<std::string>{"bo requested to join.", approval,
                                      "dee was declined to join as it was full."}));
}

}  // namespace
}  // namespace vorn
