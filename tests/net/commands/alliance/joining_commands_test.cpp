/*
 * Follows a player into an alliance, from search and application to the claim that an approval
 * sets off, and checks both what is asked and what each reply changes. A request only queues a
 * command; membership and the pending application change when the answer is handled, so checks
 * stand on both sides of Answer. Refusal texts are compared by their endings.
 */
#include "net/commands/alliance/joining_commands.h"

#include <gtest/gtest.h>

#include "model/events/user_event_points.h"
#include "model/profile/player_info.h"
#include "net/commands/alliance/alliance_client.h"

namespace vorn {
namespace {

TEST(RequestJoinAllianceCommand, KeepsOnlyAnApplicationThatWasTaken) {
  const std::pair<std::string, std::string> refusals[] = {
      {"Full", "capacity"}, {"TooManyRequests", "this kingdom"}, {"Ok", ""}};
  for (const auto& [status, textEnd] : refusals) {
    AllianceClient client("");
    auto found = Alliance::MakeSnapshot(client.Context(), {.id = "violet", .name = "Violet Hall"});
    const auto result = RequestJoinAllianceCommand::Request(client.Online(), *found, "Let me in");
    found.reset();  // the search has closed
    EXPECT_EQ(client.Last().requestMembership->comment, "Let me in");
    EXPECT_EQ(client.curtainLocks, 1);

    // The snapshot has been released by now, so the application must be built from what the
    // command kept for itself.
    client.Answer("requestMembership { status: RequestMembershipStatus_" + status + " }");

    const auto& pending = client.User().membershipRequest;
    EXPECT_EQ(pending ? pending->allianceId : "", status == "Ok" ? "violet" : "");
    EXPECT_TRUE(
        RequestJoinAllianceCommand::GetRefusalText(*result.Response(), "").ends_with(textEnd));
  }
}

TEST(RequestJoinAllianceCommand, ForeseesWhoTakesNobodyIn) {
  AllianceClient client("member");
  // A closed alliance refuses whatever its size. Otherwise the count decides: with 49 members
  // there is room for one more, with 50 there is none.
  const std::pair<std::string, std::string> cases[] = {
      {"type: AllianceType_Closed", "this kingdom"},
      {"type: AllianceType_ByRequest membersCount: 49", ""},
      {"membersCount: 50", "capacity"},
  };
  for (const auto& [alliance, textEnd] : cases) {
    const auto found =
        Alliance::MakeSnapshot(client.Context(), FromText<model::AllianceTO>(alliance));
    const std::string refusal = RequestJoinAllianceCommand::ForeseeRefusal(*found);
    // Every text ends with an empty string, so the next check can't tell a refusal from none; this
    // one does.
    EXPECT_EQ(refusal.empty(), textEnd.empty()) << alliance;
    EXPECT_TRUE(refusal.ends_with(textEnd)) << refusal;
  }
}

TEST(ClaimMembershipCommand, FollowsAnApprovalAndMakesTheUserAMember) {
  AllianceClient client("");
  client.Context().Chat().AddToAllianceChat("of the last alliance", {}, /*isOld=*/true);
  const std::string approval = R"(id: "n1" type: NotificationType_AllianceMembership membership {
      status: AllianceMembershipStatus_Approved allianceId: "amber" clide: ")" +
                               client.User().clide + "\" }";
  client.Notify(approval);
  // The same notification delivered twice must lead to one claim only.
  client.Notify(approval);
  EXPECT_EQ(client.QueuedTypes(), std::vector{ReqRepType::ClaimMembership});
  EXPECT_EQ(client.Last().claimMembership->allianceId, "amber");
  // The old chat is cleared as soon as the claim is queued, while membership waits for the answer.
  EXPECT_TRUE(client.Chats(ChatScope::Alliance).empty());
  EXPECT_FALSE(client.User().InAlliance());

  client.Answer(R"(claimMembership { alliance { id: "amber" level: 4 }
      eventParticipation { eventId: "e" points: 7 } nextAllowedAllianceWarStartTime: 9000000000000 })");

  // Comparing pointers shows that the alliance already in the registry was updated to level 4, not
  // replaced by a new object.
  ASSERT_EQ(client.User().GetAlliance(), &client.amber);
  EXPECT_EQ(client.User().AllianceMembership()->Role()->id, "member");
  EXPECT_EQ(client.amber.info.level, 4);
  EXPECT_EQ(client.User().EventPoints().GetPointsEventParticipation("e")->points, 7);
  // The allowed start of 9000000000000 is far in the future, so the new member has to sit out wars
  // for now.
  EXPECT_FALSE(CanParticipateInWar(client.Context()));
}

TEST(ClaimMembershipCommand, AReplyWithoutAnAllianceChangesNothing) {
  // The second reply brings a war time but no alliance. It must be dropped as a whole, or the time
  // would become 5 for a player who never joined.
  for (const char* reply : {"", "claimMembership { nextAllowedAllianceWarStartTime: 5 }"}) {
    AllianceClient client("");
    ClaimMembershipCommand::CreateAndEnqueue(client.Online(), "amber");
    client.Answer(reply);
    EXPECT_FALSE(client.User().InAlliance());
    EXPECT_EQ(client.User().Info().nextAllowedAllianceWarStartTime, 0);
  }
}

TEST(JoiningCommands, SayWhatWasAsked) {
  AllianceClient client("officer");
  OnlineState& online = client.Online();
  ApproveMembershipCommand::Approve(online, "bo");
  // Comparing the whole JSON also shows that an approval sends no comment.
  EXPECT_EQ(veskel::ToJson(*client.Last().approveMembership), R"({"approved":true,"clide":"bo"})");
  ApproveMembershipCommand::Decline(online, "bo", "No");
  EXPECT_FALSE(client.Last().approveMembership->approved);
  EXPECT_EQ(client.Last().approveMembership->comment, "No");
  CancelAllianceJoinCommand::Enqueue(online, "violet");
  EXPECT_EQ(client.Last().cancelMembership->allianceId, "violet");
  SearchAllianceCommand::Request(online, "hall", client.Data().GetFactionConfigById("vorthane"));
  EXPECT_EQ(veskel::ToJson(*client.Last().findAlliance),
            R"({"searchTerm":"hall","factionId":"vorthane"})");
}

TEST(SearchAllianceCommand, FindsMadeUpOnesInMockedPlay) {
  AllianceClient client("", {.start = Start::Mocked});
  const auto result = SearchAllianceCommand::Request(client.Online(), "hall");
  client.RunFrames(2);
  ASSERT_NE(result.Response(), nullptr);
  // Made-up names are the search term and a number counted from zero, so hall29 is the thirtieth;
  // at would throw if there were fewer.
  EXPECT_EQ(result.Response()->findAlliance->allianceSearch.at(29).alliance->name, "hall29");
}

}  // namespace
}  // namespace vorn
