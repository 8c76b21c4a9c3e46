/*
 * Covers requests that look up or report other players: visiting a base, asking when members were
 * online, fetching collection ranks and reporting an offence. A visit takes two steps, as Request
 * yields a result that MakeWorldSetup can use once the reply is in, and it returns null where
 * there is nothing fit to visit. The other replies go into the models the user already holds.
 */
#include "net/commands/players/lookup_commands.h"

#include <gtest/gtest.h>

#include "model/collections/player_collections.h"
#include "net/commands/alliance/alliance_client.h"
#include "sim/battle/setups/visits/visit_world_setup.h"

namespace vorn {
namespace {

TEST(GetPlayerCommand, GivesABaseToVisitIfThereIsAPlayer) {
  AllianceClient client("member");
  const auto visit = [&](std::string_view reply) {
    const auto result = GetPlayerCommand::Request(client.Online(), "bo");
    client.Answer(reply);
    return GetPlayerCommand::MakeWorldSetup(client.Online(), result, false);
  };
  EXPECT_EQ(visit("visitPlayer {}"), nullptr);
  EXPECT_EQ(visit("visitPlayer { player {} }"), nullptr) << "a player without a base";

  std::string buildings;
  // The bound is inclusive, so the base gets 2001 buildings and is refused for its size.
  for (int i = 0; i <= 2000; ++i) buildings += "entities {}";
  EXPECT_EQ(visit("visitPlayer { player { villageLayout {" + buildings + "} } }"), nullptr)
      << "it would stop the game for seconds";

  const auto setup = visit(R"(visitPlayer { player { villageLayout {}
      profile { clide: "bo" name: "Bo" } alliance { id: "amber" name: "As it was" } } })");
  ASSERT_NE(setup, nullptr);
  EXPECT_EQ(setup->players[WorldSetup::DEFENDER_IDX].name, "Bo");
  EXPECT_FALSE(setup->canHaveUpgradingState);
  // The reply carries an older name for the alliance with the same id. It must not overwrite the
  // one the client holds.
  EXPECT_EQ(client.amber.Name(), "Amber Hall");
}

TEST(GetPlayerCommand, VisitsTheUsersOwnBaseInMockedPlay) {
  TestClient client({.start = Start::Mocked});
  const auto result = GetPlayerCommand::Request(client.Online(), "bo");
  client.RunFrames(2);
  const auto setup = GetPlayerCommand::MakeWorldSetup(client.Online(), result, true);
  ASSERT_NE(setup, nullptr);
  // The request names "bo", but without a server the layout is that of the user's own base.
  EXPECT_EQ(veskel::ToJson(setup->layout),
            veskel::ToJson(*client.User().PopulateToTO().villageLayout));
}

TEST(GetOnlineStatusCommand, TellsWhenMembersWereSeen) {
  AllianceClient client("member");
  AllianceMembers& members = client.amber.Members();
  // The member has to exist before the reply, since the status is written to known members and a
  // stranger is not added.
  const AllianceMember& bo = members.FindOrCreate("bo");
  EXPECT_FALSE(members.HasRecentOnlineStatus());
  GetOnlineStatusCommand::Request(client.Online(), client.amber);
  // The mere request already counts as recent, before an answer is there, which keeps further
  // requests from piling up. After three minutes it no longer does.
  EXPECT_TRUE(members.HasRecentOnlineStatus());

  client.Answer(R"(onlineStatus { onlineStatus { clide: "bo" timestamp: 5000 }
                                  onlineStatus { clide: "stranger" timestamp: 6000 } })");
  EXPECT_EQ(bo.lastActivity, UnixMsToDateTime(5000));
  EXPECT_EQ(members.Find("stranger"), nullptr);
  client.Pass(std::chrono::minutes(3));
  EXPECT_FALSE(members.HasRecentOnlineStatus());
}

TEST(CollectionsOverviewCommand, BringsTheRanks) {
  TestClient client;
  // The second reply has no overview in it and must leave the rank of 9 from the first as it is.
  for (const char* reply :
       {"collectionsOverview { collectionsOverview { worldRank: 9 } }", "collectionsOverview {}"}) {
    CollectionsOverviewCommand::Enqueue(client.Online());
    client.Answer(reply);
    EXPECT_EQ(client.User().Collections().WorldRank(), 9);
  }
}

TEST(ReportOffenceCommand, NamesTheOffence) {
  TestClient client;
  const commands::NotificationTO line = {.id = "n1"};
  ReportOffenceCommand::ReportPlayer(client.Online(), "bo", commands::ReportReason::OffensiveChat,
                                     &line);
  // The exact text also shows that fields which do not apply are left out, such as the alliance in
  // a report on a player.
  EXPECT_EQ(veskel::ToJson(*client.Last().reportOffence),
            R"({"reason":"OffensiveChat","clide":"bo","reportedMessage":{"id":"n1"}})");
  ReportOffenceCommand::ReportAllianceName(client.Online(), "violet");
  EXPECT_EQ(veskel::ToJson(*client.Last().reportOffence),
            R"({"reason":"OffensiveAllianceName","allianceId":"violet"})");
}

}  // namespace
}  // namespace vorn
