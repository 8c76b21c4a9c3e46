// The client among the gateway's own players.
#include <gtest/gtest.h>

#include "config/game_data.h"
#include "config/operations/alliance_config.h"
#include "foundation/collections/lists.h"
#include "gateway/game/served_client.h"
#include "gateway/game/society/alliances.h"
#include "gateway/testing/player_differences.h"
#include "model/alliance/alliance_projects.h"
#include "model/alliance/alliance_registry.h"
#include "model/chat/chats_manager.h"
#include "model/rewards/user_records.h"
#include "model/shop/chest_purchase.h"
#include "net/commands/alliance/founding_commands.h"
#include "net/commands/alliance/joining_commands.h"
#include "net/commands/alliance/membership_commands.h"
#include "net/commands/alliance/project_commands.h"
#include "net/commands/chat/chat_commands.h"
#include "net/commands/session/sync_commands.h"
#include "net/commands/shop/chest_commands.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

struct Alliances : testing::Test {
  void PollAfter(TimeSpan time) {
    client.Pass(time);
    PollCommand::Request(client.Online());
    client.Flush();
    client.Flush();  // what the news has led to
  }
  void Found() {
    CreateAllianceCommand::Request(client.Online(), {.name = "Dawn", .motto = "Early"});
    client.Flush();
    client.Flush();
  }
  const std::vector<std::shared_ptr<ChatItem>>& Said(ChatScope scope) {
    return client.Context().Chat().GetScopeChannel(scope).Chats();
  }
  void ExpectTheSameAfterALogin() {
    const model::PlayerTO before = client.User().PopulateToTO();
    client.LogInAgain();
    EXPECT_EQ(PlayerDifferences(before, client.User().PopulateToTO()), "");
    EXPECT_EQ(client.TakeComplaints(), "");
    EXPECT_FALSE(client.Incident());
  }
  std::string StatusOf(const std::string& request) {
    const VornServiceResp reply = client.Ask("type: ReqRepType_" + request);
    if (reply.requestMembership) return std::string(Name(reply.requestMembership->status));
    if (reply.kickMember) return std::string(Name(reply.kickMember->status));
    if (reply.changeRole) return std::string(Name(reply.changeRole->status));
    if (reply.abdicate) return std::string(Name(reply.abdicate->status));
    return std::string(Name(reply.createAlliance->status));
  }

  // A crystal's record needn't be named after its kind.
  ServedClient client{{.editConfig = [](config::GameConfig& game) {
    for (auto& chest : game.clientChests) {
      if (chest.chest == "copper-crystal") chest.id = "copper";
    }
    for (auto& offer : game.shopChests) {
      if (offer.clientChest_id == "copper-crystal") offer.clientChest_id = "copper";
    }
  }}};
};

TEST_F(Alliances, AFounderSoonHasCompanyThatAnswers) {
  Found();
  PollAfter(30s);
  ASSERT_EQ(Said(ChatScope::AllianceNotification).size(), 1u);
  ApproveMembershipCommand::Approve(
      client.Online(), Said(ChatScope::AllianceNotification).front()->Membership()->clide);
  client.Flush();
  PollAfter(5s);
  EXPECT_EQ(client.User().GetAlliance()->Members().All().size(), 2u);

  SendChatCommand::CreateAndEnqueue(client.Online(), "Welcome",
                                    client.Context().Chat().GetScopeChannel(ChatScope::Alliance));
  client.Flush();
  const size_t before = Said(ChatScope::Alliance).size();
  PollAfter(5s);
  EXPECT_EQ(Said(ChatScope::Alliance).size(), before + 1);

  const config::ShopChestItem& chest = *client.Data().GetShopChestById("buy-copper-crystal");
  for (AllianceMember* member : client.User().GetAlliance()->Members().All()) {
    if (member->clide == client.User().clide) continue;
    GiftChestCommand::Request(client.Online(), {.chest = chest}, member->clide, "For you");
  }
  client.Flush();
  EXPECT_TRUE(client.User().Records().recentRewards.empty());
  PollAfter(30s);
  ASSERT_EQ(client.User().Records().recentRewards.size(), 1u);
  const auto* thanks = veskel::As<config::ChestReward>(
      client.User().Records().recentRewards.front()->rewardTemplate.get());
  EXPECT_TRUE(thanks && thanks->chestId());
  ExpectTheSameAfterALogin();
  EXPECT_EQ(client.User().GetAlliance()->info.motto, "Early");

  const auto toNobody = GiftChestCommand::Request(client.Online(), {.chest = chest}, "gone", "");
  client.Flush();
  EXPECT_FALSE(toNobody->Response()->giftChest);
  const auto tooLate = BuyChestCommand::Request(
      client.Online(), {.chest = chest, .timeLimitedChestId = "withdrawn"});
  client.Flush();
  EXPECT_FALSE(tooLate->Response()->buyChest);
  client.TakeComplaints();  // until the reply he had paid at one end only
  ExpectTheSameAfterALogin();
}

// An account has a limit, beyond which it can't be kept: he couldn't log in any more.
TEST_F(Alliances, NobodyGetsMoreGiftsThanHisAccountHolds) {
  Found();
  gateway::Account mate = client.service.NewAccount("mate");
  client.society.alliances.back().members.push_back({.clide = "mate"});
  const std::string gift =
      "requests { type: ReqRepType_GiftChest giftChest { shopChestId: "
      "'buy-copper-crystal' recipientClide: '" +
      client.User().clide + "' } }";
  std::string gifts;
  for (int i = 0; i < 100; ++i) gifts += gift;
  for (int logins = 1; logins <= 4; ++logins) {
    EXPECT_TRUE(client.Send(mate, gifts).responses.front().giftChest);
    EXPECT_FALSE(client.Send(mate, gift).responses.front().giftChest) << "too many wait";
    client.LogInAgain();
    EXPECT_EQ(client.account.openRewards.size(), std::min(logins, 3) * 100u);
  }
}

TEST_F(Alliances, NobodysWhispersDriveOutThoseOfOthers) {
  const auto whisper = [](const std::string& message, int to) {
    return "requests { type: ReqRepType_SendChat sendChat { message: '" + message +
           "' scope: Scope_Whisper targetClide: 'friend" + std::to_string(to) + "' } }";
  };
  for (int i = 0; i <= 12; ++i) {
    client.others.push_back(client.service.NewAccount("friend" + std::to_string(i)));
  }
  client.Send(client.others[1], whisper("Are you there?", 0));
  for (int to = 1; to <= 12; ++to) {
    std::string lines;
    for (int i = 0; i < 100; ++i) lines += whisper("a", to);
    client.Send(lines);
  }
  EXPECT_EQ(client.society.news.size(), 1000u);
  EXPECT_EQ(client.society.news.front().notification->chat->message, "Are you there?");
}

// Each answer takes a copy of all that players share.
TEST_F(Alliances, ABotAnswersAFloodOfWhispersOnce) {
  std::string whispers;
  for (int i = 0; i < 200; ++i) {
    whispers +=
        "requests { type: ReqRepType_SendChat sendChat { message: 'a' scope: Scope_Whisper "
        "targetClide: '" +
        client.service.OwnPlayers().front().profile->clide + "' } }";
  }
  EXPECT_EQ(client.Send(whispers).responses.size(), 100u) << "as many as a client sends at most";
  EXPECT_EQ(client.society.plans.size(), 1u);
}

TEST_F(Alliances, SayInTheReadersLanguageWhatNobodyHasChanged) {
  client.society.alliances.at(0).info->motd = "Castle first!";
  const auto read = [&](const std::string& language) {
    const VornServiceResp found = client
                                      .Send("language: '" + language +
                                            "' requests { type: ReqRepType_FindAlliance "
                                            "findAlliance { searchTerm: 'lamplighters ' } }")
                                      .responses.at(0);
    const model::AllianceTO& alliance = *found.findAlliance->allianceSearch.at(0).alliance;
    return alliance.moto + " " + alliance.motd;
  };
  EXPECT_EQ(read("de"), "Bei uns brennt immer Licht. Castle first!");
  EXPECT_EQ(read("en"), "We leave a light on. Castle first!");
}

TEST_F(Alliances, AnOfficerLetsHimInAndHeLeavesAgain) {
  Alliance& ferrymen = client.Context().Alliances().GetOrCreate("ferrymen", "Ferrymen of Ostvale");
  const auto apply = [&] {
    RequestJoinAllianceCommand::Request(client.Online(), ferrymen, "Any room?");
    client.Flush();
  };
  apply();
  EXPECT_FALSE(client.User().InAlliance());
  CancelAllianceJoinCommand::Enqueue(client.Online(), "ferrymen");
  PollAfter(10s);
  EXPECT_FALSE(client.User().InAlliance());
  gateway::Account member = client.service.NewAccount("neighbour-ansel");
  client.Send(member,
              "requests { type: ReqRepType_SendChat "
              "sendChat { scope: Scope_Alliance message: 'The kettle is on' } }");
  apply();
  PollAfter(10s);
  ASSERT_EQ(client.User().GetAlliance(), &ferrymen);
  client.Flush();
  EXPECT_TRUE(Find(Said(ChatScope::Alliance), [](const auto& line) {
    return line->GetBasicText().ends_with("The kettle is on");
  })) << "from before he came";
  ExpectTheSameAfterALogin();
  LeaveAllianceCommand::Enqueue(client.Online());
  client.Flush();
  ExpectTheSameAfterALogin();
  EXPECT_FALSE(client.User().InAlliance());
}

TEST_F(Alliances, HeCanTakeBackAllThatHeHasAskedAlsoAfterALogin) {
  for (const char* id : {"regents-table", "ferrymen"}) {
    RequestJoinAllianceCommand::Request(client.Online(),
                                        client.Context().Alliances().GetOrCreate(id, id), "");
    client.Flush();
    client.Pass(1s);
  }
  client.LogInAgain();
  for (const char* id : {"ferrymen", "regents-table"}) {
    const model::AllianceMembershipRequestTO latest = *client.User().membershipRequest;
    EXPECT_EQ(latest.allianceId, id);
    EXPECT_EQ(latest.status, MembershipStatus::Requested);
    CancelAllianceJoinCommand::Enqueue(client.Online(), latest.allianceId);
  }
  PollAfter(10s);
  EXPECT_FALSE(client.User().InAlliance());
  EXPECT_NE(client.User().membershipRequest->status, MembershipStatus::Requested);
}

TEST_F(Alliances, AnApprovalThatWasHeardIsTakenUpAtTheNextLogin) {
  for (const bool hasRoom : {false, true}) {
    gateway::AllianceRecord& ferrymen = *FindAlliance(client.society, "ferrymen");
    const auto members = ferrymen.members;
    if (!hasRoom) ferrymen.members.resize(client.Data().Globals().allianceMaxMembers);
    ferrymen.applications = {{.clide = client.User().clide,
                              .status = MembershipStatus::Approved,
                              .allianceId = "ferrymen"}};
    client.LogInAgain();
    client.Flush();

    EXPECT_EQ(client.User().InAlliance(), hasRoom);
    EXPECT_TRUE(FindAlliance(client.society, "ferrymen")->applications.empty());
    if (!hasRoom) FindAlliance(client.society, "ferrymen")->members = members;
  }
}

TEST_F(Alliances, WhatAllGiveToMakesRoomForMore) {
  Found();
  const auto roomFor = [&] { return client.User().GetAlliance()->Members().GetMaxMemberCount(); };
  const int32_t before = roomFor();
  PollAfter(2min);
  const auto requests = Said(ChatScope::AllianceNotification);
  for (const auto& request : requests) {
    ApproveMembershipCommand::Approve(client.Online(), request->Membership()->clide);
  }
  PollAfter(1min);
  EXPECT_GT(roomFor(), before) << "both have brought something";
  ExpectTheSameAfterALogin();
  EXPECT_GT(roomFor(), before);

  for (config::Resource& stock : client.account.player->profile->resources) stock.amount = 1000;
  client.LogInAgain();
  AllianceProjects& projects = client.User().GetAlliance()->Projects();
  GetAllianceProjectsCommand::Request(client.Online(), *client.User().GetAlliance());
  client.Flush();
  const config::AllianceProjectTemplate& next =
      projects.GetProjectStatusPairs()[0].next->Template();
  EXPECT_EQ(next.level, 2);
  ContributeToAllianceProjectCommand::Request(client.Online(), next, 500, 0);
  client.Flush();
  PollAfter(1s);
  EXPECT_EQ(projects.FindStateByTemplateId(next.id)->TotalDonated(), 500);
  ExpectTheSameAfterALogin();
}

TEST_F(Alliances, TheHistoryIsReadInPages) {
  Found();
  for (const char* line : {"one", "two", "three"}) {
    client.Ask("type: ReqRepType_SendChat sendChat { scope: Scope_Alliance message: '" +
               std::string(line) + "' }");
  }
  const auto said = [&](const std::string& page) {
    const VornServiceResp reply = client.Ask("type: ReqRepType_GetChat getChat {" + page + "}");
    std::string lines;
    for (const commands::NotificationTO& line : reply.getChat->chatNotifications) {
      lines += line.chat->message + " ";
    }
    return lines;
  };
  EXPECT_EQ(said("scope: Scope_Alliance count: 2"), "two three ");
  EXPECT_EQ(said("scope: Scope_Alliance count: 2 offset: 2"), "one ");
  EXPECT_EQ(said("scope: Scope_Whisper"), "");
}

TEST_F(Alliances, ARefusalIsAnAnswer) {
  const std::string lamplighters = "allianceId: 'lamplighters'";
  EXPECT_EQ(StatusOf("RequestMembership requestMembership { allianceId: 'none' }"), "Empty");
  EXPECT_EQ(StatusOf("RequestMembership requestMembership { allianceId: 'embermen' }"),
            "HostileSide");
  EXPECT_EQ(StatusOf("CreateAlliance createAlliance { name: 'A' }"), "OutOfDate");
  EXPECT_EQ(StatusOf("Abdicate abdicate { newKingClide: 'opponent-halcyon' }"), "PlayerNotKing");

  EXPECT_EQ(StatusOf("RequestMembership requestMembership {" + lamplighters + "}"), "Ok");
  client.Ask("type: ReqRepType_ClaimMembership claimMembership {" + lamplighters + "}");
  EXPECT_EQ(StatusOf("RequestMembership requestMembership { allianceId: 'ferrymen' }"),
            "OutOfDate");
  EXPECT_EQ(StatusOf("CreateAlliance createAlliance { name: 'Dawn' }"), "OutOfDate");
  EXPECT_EQ(StatusOf("KickMember kickMember { clide: 'opponent-halcyon' }"), "NotAllowed");
  EXPECT_EQ(StatusOf("KickMember kickMember { clide: 'opponent-sedge' }"), "Ok") << "not there";
  EXPECT_EQ(StatusOf("ChangeRole changeRole { clide: 'neighbour-fenn' newRole: 'officer' }"),
            "NotAllowed");
}

TEST_F(Alliances, ANewOfficerHearsOnceOfTheApplicationsFromBeforeHisTime) {
  const auto lamplighters = [&]() -> gateway::AllianceRecord& {
    return client.society.alliances.front();
  };
  lamplighters().applications.push_back({.id = "from-before",
                                         .timestamp = client.Online().NowMs(),
                                         .clide = "neighbour-juniper",
                                         .playerName = "Juniper",
                                         .status = MembershipStatus::Requested});
  RequestJoinAllianceCommand::Request(
      client.Online(), client.Context().Alliances().GetOrCreate("lamplighters", ""), "");
  PollAfter(10s);
  ASSERT_TRUE(client.User().InAlliance());

  gateway::Account commander = client.service.NewAccount("opponent-halcyon");
  const auto& told = Said(ChatScope::AllianceNotification);
  const size_t before = told.size();
  for (const std::string role : {"officer", "member", "officer"}) {
    client.Send(commander, "requests { type: ReqRepType_ChangeRole changeRole { clide: '" +
                               client.User().clide + "' newRole: '" + role + "' } }");
    PollAfter(10s);
    EXPECT_EQ(told.size(), before + 1) << role;
    EXPECT_EQ(told.back()->Id(), "from-before");
  }
}

TEST_F(Alliances, NewsOfARoleNamesTheOneBefore) {
  gateway::Account commander = client.service.NewAccount("opponent-halcyon");
  const auto reply = client.Send(
      commander,
      "requests { type: ReqRepType_ChangeRole changeRole { clide: 'neighbour-fenn' newRole: "
      "'officer' } } requests { type: ReqRepType_Poll poll {} }");
  const auto* news =
      Find(reply.onlineNotifications, [](const auto& each) { return bool(each.membership); });
  ASSERT_TRUE(news);
  EXPECT_EQ(news->membership->previousRole, "member");
  EXPECT_EQ(news->membership->role, "officer");
}

TEST_F(Alliances, AnOfficerMayResignButNotWhoeverLeads) {
  const std::string clide = client.account.player->profile->clide;
  for (const auto& [role, status] :
       std::map<std::string, std::string>{{"officer", "Ok"}, {"commander", "NotAllowed"}}) {
    client.society.alliances.front().members.push_back({.clide = clide, .role = role});
    EXPECT_EQ(StatusOf("ChangeRole changeRole { clide: '" + clide + "' newRole: 'member' }"),
              status);
    client.society.alliances.front().members.pop_back();
  }
}

TEST_F(Alliances, WhoeverLeadsNamesHisSuccessorOrTheNextInRankFollows) {
  for (const std::string successor : {"neighbour-fenn", "neighbour-nobody"}) {
    gateway::AllianceRecord& alliance = client.society.alliances.front();
    for (auto& member : alliance.members) {
      member.role = member.clide == "neighbour-marlow" ? "officer" : "member";
    }
    alliance.members.push_back(
        {.clide = client.account.player->profile->clide, .role = "commander"});
    client.Ask(
        "type: ReqRepType_LeaveAlliance leaveAlliance { allianceId: 'lamplighters' newKing: '" +
        successor + "' }");
    for (const auto& member : client.society.alliances.front().members) {
      const bool leads =
          member.clide == (successor == "neighbour-fenn" ? successor : "neighbour-marlow");
      EXPECT_EQ(member.role == "commander", leads) << member.clide;
    }
  }
}

}  // namespace
}  // namespace vorn
