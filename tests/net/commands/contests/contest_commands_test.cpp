/*
 * Starts, nudges and skips contests, and checks how their state follows the server's replies. A
 * start is requested first and answered afterwards, and its result is then asked for a failure
 * text. Nudging hangs on the poll, and skipping on the player's confirmation, so those tests raise
 * the signal or call the stored callback themselves. The contests come from a shared config, with
 * their state set from transfer objects.
 */
#include "net/commands/contests/contest_commands.h"

#include <gtest/gtest.h>

#include "model/contests/contest_fixture.h"
#include "net/support/test_client.h"

namespace vorn {
namespace {

using config::ContestType;
using config::ResourceType;

struct ContestClient : TestClient {
  ContestClient() : TestClient({.moreConfig = std::string(kContestsConfig)}) {}
  // The state is built for the client's present time, so a test can let a stage run out with Pass.
  void Begin(std::string_view contest, std::string_view stage) {
    User().Contests().PopulateFromTOs({ContestState(contest, stage, Context().Now())});
  }
};

TEST(StartContestCommand, AppliesTheStateOfTheReplyWhateverItsStatus) {
  struct Case {
    std::string contest, stage, body, status;
    ReqRepType type;
    std::optional<std::string> failure;
  };
  // The elite contest had already started, which counts as no failure; the league is refused and
  // gives a text. The contest state in the reply is applied in all three cases.
  const Case cases[] = {
      {"cup", "fight", "startPersonalTournament", "Ok", ReqRepType::StartPersonalTournament, {}},
      {"elite", "day1", "startEliteMode", "AlreadyStarted", ReqRepType::StartEliteMode, {}},
      {"league", "fight", "startKingdomLeague", "NotAllowed", ReqRepType::StartKingdomLeague,
       "Failed"},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.contest);
    ContestClient client;
    const config::ContestTemplate& contest = *client.Data().GetContestById(c.contest);
    const VornServiceResult result = StartContestCommand::Request(client.Online(), contest);
    EXPECT_EQ(client.Last().type, c.type);
    // The curtain is locked while the request is under way and must be released by the answer.
    EXPECT_EQ(client.curtainLocks, 1);
    client.Answer(c.body + "{ status: StartStatus_" + c.status + " contest { contestTemplateId: '" +
                  c.contest + "' contestStage: '" + c.stage + "' } }");
    EXPECT_EQ(client.curtainLocks, 0);
    EXPECT_TRUE(client.User().Contests().Get(contest.type).IsInProgress());
    EXPECT_EQ(StartContestCommand::GetFailureText(result), c.failure);
    // Only a start that really happened now is tracked, so AlreadyStarted and NotAllowed leave no
    // event.
    EXPECT_EQ(client.Tracked("contest.declare").size(), c.status == "Ok" ? 1u : 0u);
  }
}

TEST(StartContestCommand, ChangesNothingWithoutAnAnswer) {
  ContestClient client;
  for (const bool offline : {false, true}) {
    const VornServiceResult result =
        StartContestCommand::Request(client.Online(), *client.Data().GetContestById("cup"));
    // An empty answer and no connection both leave the contest alone and give no failure text;
    // result.Offline() tells them apart.
    offline ? client.GoOffline() : client.Answer("");
    EXPECT_EQ(result.Offline(), offline);
    EXPECT_FALSE(StartContestCommand::GetFailureText(result));
    EXPECT_FALSE(client.User().Contests().Get(ContestType::PersonalTournament).IsInProgress());
  }
}

TEST(StartContestCommand, SaysWhenItWasRefusedWithoutAReason) {
  ContestClient client;
  const VornServiceResult result =
      StartContestCommand::Request(client.Online(), *client.Data().GetContestById("cup"));
  // A refused reply without a contest body still has to give a text, unlike the empty answer
  // above.
  client.Answer("status: RespStatus_SERVER_ERROR");
  EXPECT_EQ(StartContestCommand::GetFailureText(result), "Failed");
}

TEST(NudgeContestCommand, GoesOutWithThePollAfterTheEndOfAStage) {
  ContestClient client;
  client.Begin("cup", "fight");
  // An hour takes the clock past the end of the fight stage, which is what makes a nudge due.
  client.Pass(std::chrono::hours(1));
  // The command is queued by this signal, just before the poll, so both can go out together.
  client.Online().aboutToPoll.Raise();
  EXPECT_EQ(client.Last().nudgeContest->contestId, "the-cup");
  EXPECT_EQ(client.Last().nudgeContest->contestTemplateId, "cup");
  EXPECT_EQ(client.Last().nudgeContest->stageId, "fight");
}

TEST(PayToSkipContestCommand, PaysForTheTimeLeftOfAStageThatIsStillThere) {
  struct AskingUi : PlayerUi {
    bool MustConfirmSpending(int32_t) override { return true; }
    // Keeps the callback instead of answering, so the test can change the contest while the
    // question is open.
    void ConfirmSpending(int32_t, const std::string&, std::function<void(bool)> given) override {
      answer = given;
    }
    std::function<void(bool)> answer;
  };
  for (const bool movesOn : {false, true}) {
    ContestClient client;
    // The context owns the ui; the reference is kept to reach the stored answer later.
    auto& ui = static_cast<AskingUi&>(*(client.Context().ports.ui = std::make_unique<AskingUi>()));
    UserProfile& user = client.User();
    user.resources.Set(ResourceType::Premium, 500);
    PayToSkipContestCommand::TryAndEnqueue(client.Online(), ContestType::PersonalTournament);
    // No contest has begun, so there is nothing to skip and the player isn't asked.
    EXPECT_FALSE(ui.answer);

    client.Begin("cup", "post");
    PayToSkipContestCommand::TryAndEnqueue(client.Online(), ContestType::PersonalTournament);
    // The stage changes between question and answer, so the confirmation comes too late and must
    // not cost anything.
    if (movesOn) client.Begin("cup", "fight");
    ui.answer(true);
    // After a payment the stage is skipped at once, before the server answers. If the contest had
    // moved on, its new stage is left running.
    EXPECT_EQ(user.Contests().Get(ContestType::PersonalTournament).IsWaitingActiveOrPost(),
              movesOn);
    ASSERT_EQ(client.Queued().size(), movesOn ? 0u : 1u);
    if (movesOn) continue;
    const commands::ReqPayToSkipContest& skip = *client.Last().payToSkipContest;
    EXPECT_EQ(skip.contestId, "the-cup");
    // The price depends on the time left, so the test takes the amount from the request and checks
    // the stock against it.
    EXPECT_GT(skip.spent->amount, 0);
    EXPECT_EQ(user.resources.Get(ResourceType::Premium), 500 - skip.spent->amount);
    client.Answer("status: RespStatus_SERVER_ERROR");
    // The price was taken in advance, and the refusal gives it back in full.
    EXPECT_EQ(user.resources.Get(ResourceType::Premium), 500);
  }
}

}  // namespace
}  // namespace vorn
