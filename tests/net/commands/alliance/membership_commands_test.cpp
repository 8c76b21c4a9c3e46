/*
 * Exercises the requests by which a player leaves an alliance, removes or promotes others, hands
 * over the crown, claims a promotion and loads the member list. A test starts a command on an
 * AllianceClient, reads the request through Last() and then plays the server by giving Answer() a
 * reply as text. Kicks, role changes and the promotion claim alter the model before the reply
 * comes, so the tests look at the model once before and once after it. Flush() comes before a look
 * at Received(), which then shows whether a refusal led to a fresh load of the member list.
 */
#include "net/commands/alliance/membership_commands.h"

#include <gtest/gtest.h>

#include "net/commands/alliance/alliance_client.h"

namespace vorn {
namespace {

// Loading runs as a routine that holds the curtain from its start until the list has arrived,
// hence the lock count of 1 and then 0.
TEST(LeaveAllianceCommand, AKingLearnsHisSuccessorsAndNamesOne) {
  AllianceClient client("commander");
  OnlineState& online = client.Online();
  const AllianceMember& own = *client.User().AllianceMembership();
  const RoutineHandle loading = online.routines.Start(LeaveAllianceCommand::LoadSuccessors(online));
  EXPECT_EQ(client.curtainLocks, 1);
  // The reply lists the king himself beside bo, yet the first candidate taken below is bo, as the
  // newKing in the request shows.
  client.Answer(R"(getAllianceMembers { members { clide: "bo" }
      members { role: "commander" clide: ")" +
                own.clide + "\" } }");
  EXPECT_FALSE(loading.IsRunning());
  EXPECT_EQ(client.curtainLocks, 0);

  LeaveAllianceCommand::Enqueue(online,
                                client.amber.Members().GetSuccessorCandidates(own).at(0)->clide);
  // He is out as soon as the command is queued, before the server has said anything.
  EXPECT_FALSE(client.User().InAlliance());
  EXPECT_EQ(veskel::ToJson(*client.Last().leaveAlliance),
            R"({"newKing":"bo","allianceId":"amber"})");
  client.Flush();
  EXPECT_EQ(client.Tracked("alliance.leave").at(0).at("alliance_id"), "amber");
}

// Plays the server's notice that a member was kicked. It carries the client's own clide, so it is
// about this player and not about another member.
void ThrowOut(AllianceClient& client) {
  client.Notify(R"(id: "n1" type: NotificationType_AllianceMembership membership {
      status: AllianceMembershipStatus_Kicked allianceId: "amber" playerName: "Ada" clide: ")" +
                client.User().clide + "\" }");
}

// The notice alone makes the client send the leave request; the test enqueues no command itself.
TEST(LeaveAllianceCommand, IsSentByWhoeverIsThrownOut) {
  AllianceClient client("member");
  client.Context().Chat().AddToAllianceChat("earlier", {}, /*isOld=*/false);
  ThrowOut(client);
  EXPECT_FALSE(client.User().InAlliance());
  EXPECT_EQ(client.Last().leaveAlliance->allianceId, "amber");
  EXPECT_EQ(client.Context().Chat().TotalUnreadCount(), 0) << "for he can't read it any more";
  client.Flush();
  // The request is the same as for leaving freely, so analytics must tell the two apart: one
  // kicked event and no leave event.
  EXPECT_EQ(client.Tracked("alliance.kicked").size(), 1u);
  EXPECT_TRUE(client.Tracked("alliance.leave").empty());
}

// A server may refuse it to somebody who is no member any more.
TEST(LeaveAllianceCommand, ARefusalIsNewsOnlyToWhoeverWantedToLeave) {
  for (const bool wasKicked : {false, true}) {
    AllianceClient client("member");
    int told = 0;
    // The subscription is kept in a variable so that it lasts until the reply has been handled.
    const Subscription onRefusal = client.Online().stepRefused.Subscribe([&told] { ++told; });
    // ThrowOut returns void, and both branches of a conditional must then be void, hence the cast
    // around Enqueue.
    wasKicked ? ThrowOut(client) : void(LeaveAllianceCommand::Enqueue(client.Online(), ""));
    client.Answer("status: RespStatus_SERVER_ERROR");
    EXPECT_EQ(told, wasKicked ? 0 : 1);
  }
}

// Bo counts as removed before the reply. "Ok" leaves it so, while "NotAllowed" brings him back and
// has the member list loaded again.
TEST(KickAllianceMemberCommand, RemovesAtOnceAndLoadsTheListWhenRefused) {
  for (const std::string status : {"Ok", "NotAllowed"}) {
    AllianceClient client("commander");
    AllianceMember& bo = client.amber.Members().FindOrCreate("bo");
    KickAllianceMemberCommand::CreateAndEnqueue(client.Online(), bo, "Idle");
    EXPECT_TRUE(bo.WasRemoved());
    EXPECT_EQ(veskel::ToJson(*client.Last().kickMember), R"({"clide":"bo","comment":"Idle"})");
    // The refusal sits inside the kickMember reply and not in the status of the whole response, so
    // it is an ordinary outcome and must raise no incident.
    client.Answer("kickMember { status: KickStatus_" + status + " }");
    EXPECT_EQ(bo.WasRemoved(), status == "Ok");
    EXPECT_EQ(client.Tracked("alliance.kick").size(), status == "Ok" ? 1u : 0u);
    EXPECT_FALSE(client.Incident());
    // The request for the list is only queued by the refusal; flushing passes it on so that it can
    // be the last one received.
    client.Flush();
    EXPECT_EQ(client.server.Received().back().type == ReqRepType::GetAllianceMembers,
              status != "Ok");
  }
}

TEST(ChangeAllianceRoleCommand, ChangesAtOnceAndLoadsTheListWhenRefused) {
  AllianceClient client("commander");
  AllianceMember& bo = client.amber.Members().FindOrCreate("bo");
  ChangeAllianceRoleCommand::CreateAndEnqueue(client.Online(), bo,
                                              GetRole(client.Data(), "officer"));
  EXPECT_EQ(bo.Role()->id, "officer");
  client.Answer("changeRole { status: ChangeRoleStatus_Ok }");
  // The old role is still reported as "member" although the model has said "officer" since before
  // the reply, so it has to be remembered when the command is made.
  EXPECT_EQ(client.Tracked("alliance.role.update").at(0),
            (AnalyticsParameters{{"target_player_id", "bo"},
                                 {"target_old_role", "member"},
                                 {"target_new_role", "officer"}}));

  // A null role stands for plain membership and goes out as "member".
  ChangeAllianceRoleCommand::CreateAndEnqueue(client.Online(), bo, nullptr);
  EXPECT_EQ(client.Last().changeRole->newRole, "member");
  client.Answer("changeRole { status: ChangeRoleStatus_MaxRoleLimit }");
  client.Flush();
  EXPECT_EQ(client.server.Received().back().type, ReqRepType::GetAllianceMembers);
  // The refused change is not tracked, so the one event is still that of the accepted change.
  EXPECT_EQ(client.Tracked("alliance.role.update").size(), 1u);
}

TEST(AbdicateAllianceRoleCommand, PassesTheCrown) {
  AllianceClient client("commander");
  AllianceMember& own = *client.User().AllianceMembership();
  AllianceMember& bo = client.amber.Members().FindOrCreate("bo");
  // The first member receives the crown and the second gives it up; swapping them would turn the
  // request round.
  AbdicateAllianceRoleCommand::CreateAndEnqueue(client.Online(), bo, own);
  EXPECT_EQ(client.Last().abdicate->newKingClide, "bo");
  EXPECT_TRUE(bo.IsKing());
  EXPECT_EQ(own.Role()->id, "member");
  client.Answer("abdicate { status: AbdicateStatus_OkAbdicateStatus }");
  EXPECT_EQ(client.Tracked("alliance.role.update").at(0).at("target_new_role"), "commander");

  // Now the crown would go back from bo to the player. The server refuses, and the list is loaded
  // again to learn who really is king.
  AbdicateAllianceRoleCommand::CreateAndEnqueue(client.Online(), own, bo);
  client.Answer("abdicate { status: AbdicateStatus_PlayerNotKing }");
  client.Flush();
  EXPECT_EQ(client.server.Received().back().type, ReqRepType::GetAllianceMembers);
}

TEST(ClaimAlliancePromotionCommand, UsesThePromotionUpUnlessItIsRefused) {
  AllianceClient client("commander");
  // The refusal comes first and the success second. Each round raises the flag anew, so neither
  // depends on what the other left behind.
  for (const bool isRefused : {true, false}) {
    client.amber.info.leaguePromotionEarned = true;
    ClaimAlliancePromotionCommand::Enqueue(client.Online());
    EXPECT_FALSE(client.amber.info.leaguePromotionEarned);
    EXPECT_TRUE(client.Last().claimAlliancePromotion);
    // A failing status puts the promotion back for another try, whereas an empty reply without one
    // counts as success.
    client.Answer(isRefused ? "status: 500" : "");
    EXPECT_EQ(client.amber.info.leaguePromotionEarned, isRefused);
  }
}

// Whoever waits for a load must hear back exactly once, whatever happens: true when the server
// answered, false when the reply failed or the connection was lost.
TEST(GetAllianceMembersCommand, EndsAlsoWithoutItsAllianceOrTheServer) {
  AllianceClient client("");
  std::vector<bool> answers;
  const auto note = [&](bool online) { answers.push_back(online); };
  auto snapshot = Alliance::MakeSnapshot(client.Context(), {.id = "violet"});
  const Subscription first = snapshot->Members().Load(note);
  EXPECT_EQ(client.Last().getAllianceMembers->allianceId, "violet");
  // The snapshot is destroyed while its request is still open, so the reply finds no alliance to
  // fill. The waiting callback must still be told.
  snapshot.reset();
  client.Answer(R"(getAllianceMembers { members { clide: "bo" } })");

  const Subscription second = client.amber.Members().Load(note);
  // The body is there but the status is a failure, so the empty list in it must not be taken for
  // the alliance's members.
  client.Answer("status: 500 getAllianceMembers {}");
  const Subscription third = client.amber.Members().Load(note);
  client.GoOffline();
  EXPECT_EQ(answers, (std::vector{true, false, false}));
  EXPECT_FALSE(client.amber.Members().Loaded()) << "an answer that failed is no empty list";
}

TEST(MembershipCommands, MockedPlayHasMembersToKick) {
  AllianceClient client("commander", {.start = Start::Mocked});
  GetAllianceMembersCommand::Request(client.Online(), client.amber);
  // No reply is given by hand in mocked play; it arrives while frames run, and so do the results
  // of the kicks below.
  client.RunFrames(2);
  EXPECT_EQ(client.amber.GetMemberCount(), 31);
  ASSERT_TRUE(client.User().InAlliance());
  EXPECT_TRUE(client.User().AllianceMembership()->IsKing());

  for (const char* clide : {"3", "4"}) {
    KickAllianceMemberCommand::CreateAndEnqueue(client.Online(),
                                                *client.amber.Members().Find(clide), "");
  }
  client.RunFrames(2);
  // 31 members less the two kicked leaves 29, and the alliance chat holds two entries.
  EXPECT_EQ(client.amber.GetMemberCount(), 29);
  EXPECT_EQ(client.Chats(ChatScope::Alliance).size(), 2u);
}

}  // namespace
}  // namespace vorn
