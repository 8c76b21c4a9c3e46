/*
 * Sends the requests that start, nudge and skip contests, and works the answers into the user's
 * contests and stock. A start goes out through Execute with one of three request bodies. Its reply
 * is read through ReadStartReply twice: once for the state and the analytics, and again for the
 * text shown on a refusal. Nudges and skips are enqueued instead. A skip first has to pass its
 * requirements, then changes the user's state as its request is built, and a refusal gives the
 * cost back.
 */
#include "net/commands/contests/contest_commands.h"

#include <stdexcept>

#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "model/contests/contest_stage.h"
#include "model/contests/user_contests.h"
#include "model/context/analytics.h"
#include "model/requirements/requirements.h"
#include "net/client/refusal.h"
#include "net/online_state.h"

namespace vorn {
namespace {

using commands::StartStatus;
using config::ContestType;

// What the three replies to a start have in common.
struct StartReply {
  StartStatus status;
  // Borrowed from the response it was read from, so a StartReply must not outlive that response.
  const model::ContestTO* contest;  // may be null
};

// Takes the first of the three bodies that is present. If there is none it gives nullopt, which
// HandleStartReply ignores and GetFailureText turns into UnknownStartStatus.
std::optional<StartReply> ReadStartReply(const VornServiceResp& resp) {
  const auto read = [](const auto& body) { return StartReply{body->status, body->contest.get()}; };
  if (resp.startPersonalTournament) return read(resp.startPersonalTournament);
  if (resp.startKingdomLeague) return read(resp.startKingdomLeague);
  if (resp.startEliteMode) return read(resp.startEliteMode);
  return std::nullopt;
}

void HandleStartReply(OnlineState& online, const config::ContestTemplate& contest,
                      const VornServiceResp& resp) {
  const std::optional<StartReply> reply = ReadStartReply(resp);
  if (!reply) return;
  // This comes before the look at the status, so an AlreadyStarted reply that carries the contest
  // updates the user's state as well.
  if (reply->contest) {
    online.User().Contests().UpdateState(*reply->contest, ContestStateUpdatePeriod::Live);
  }
  if (reply->status == StartStatus::AlreadyStarted) {
    Logger::InfoCh(LogChannels::Contests,
                   "Contest already started (by someone else?):", contest.id);
  } else if (reply->status == StartStatus::Ok) {
    TrackEvent(online.Context(), "contest.declare",
               {{"pv_contest", contest.id}, {"pv_contest_type", std::string(Name(contest.type))}});
  }
}

// The member pointer chooses the body to fill, and `type` names the request. The compiler doesn't
// check that the two belong together, so the caller must pair them.
template <class Body>
VornServiceResult RequestStart(OnlineState& online, const config::ContestTemplate& contest,
                               ReqRepType type, veskel::Box<Body> VornServiceReq::*body) {
  // Both are held by reference, so the template and the online state must last until the answer
  // has been handled.
  const auto onResponse = [&online, &contest](const VornServiceResp& resp) {
    HandleStartReply(online, contest, resp);
  };
  return online.Execute(
      type, [&](VornServiceReq& req) { (req.*body).Ensure().contestTemplateId = contest.id; },
      {.onResponse = onResponse, .curtain = true});
}

std::string FailedBodyText(StartStatus status) {
  const std::string key = "start-contest-fail-" + ToLower(Name(status));
  Logger::WarnCh(LogChannels::Contests, "Contest start failed langkey =", key);
  switch (status) {
    case StartStatus::CommanderNotAllowed:
      return Lang::Tran("start-content-fail-commander-not-allowed",
                        "War can not be declared due to the Commander taking part in a war within "
                        "another alliance in the last 16 hours.");
    case StartStatus::NotEnoughEligiblePlayers:
      return Lang::Tran(
          "start-content-fail-not-enough-eligible-players",
          "War can not be declared due to there not being enough players who are "
          "eligible for defense, due to their participation in another alliance's war "
          "within the last 16 hours.");
    default:
      // HasTran is asked first, so that a status without a text of its own falls back to the
      // general one.
      return Lang::HasTran(key) ? Lang::Tran(key) : Lang::Tran("start-contest-fail", "Failed");
  }
}

void EnqueueSkip(OnlineState& online, const ContestStageBase& stage) {
  // Read once, so that the amount sent, the amount handed to PayToSkip and the amount returned on
  // a refusal are the same.
  const config::Resource cost = stage.GetCostToSkip();
  // It refers to the local `cost`, so it has to run before EnqueueSkip returns. The response
  // handler runs later and therefore holds a copy.
  const auto build = [&](VornServiceReq& req) {
    req.payToSkipContest.Ensure() = {.contestId = stage.Id(), .spent = cost};
    online.User().Contests().PayToSkip(stage.Type(), cost);
  };
  const auto onResponse = [&online, cost](const VornServiceResp& resp) {
    if (WasRefused(resp)) online.User().resources.Add(cost);
  };
  online.Enqueue(ReqRepType::PayToSkipContest, build, {.onResponse = onResponse});
}

}  // namespace

VornServiceResult StartContestCommand::Request(OnlineState& online,
                                               const config::ContestTemplate& contest) {
  switch (contest.type) {
    case ContestType::PersonalTournament:
      return RequestStart(online, contest, ReqRepType::StartPersonalTournament,
                          &VornServiceReq::startPersonalTournament);
    case ContestType::KingdomLeague:
      return RequestStart(online, contest, ReqRepType::StartKingdomLeague,
                          &VornServiceReq::startKingdomLeague);
    case ContestType::EliteMode:
      return RequestStart(online, contest, ReqRepType::StartEliteMode,
                          &VornServiceReq::startEliteMode);
    default:
      throw std::invalid_argument("No request starts the contest " + contest.id);
  }
}

std::optional<std::string> StartContestCommand::GetFailureText(const VornServiceResult& result) {
  if (!result.Response() || !WasRefused(*result.Response())) return std::nullopt;
  const std::optional<StartReply> reply = ReadStartReply(*result.Response());
  return FailedBodyText(reply ? reply->status : StartStatus::UnknownStartStatus);
}

void NudgeContestCommand::CreateAndEnqueue(OnlineState& online, const std::string& contestId,
                                           const config::ContestTemplate& contest,
                                           const config::ContestStage& stage) {
  online.Enqueue(ReqRepType::NudgeContest, [&](VornServiceReq& req) {
    auto& nudge = req.nudgeContest.Ensure();
    nudge.contestTemplateId = contest.id;
    nudge.stageId = stage.id;
    nudge.contestId = contestId;
  });
}

void PayToSkipContestCommand::TryAndEnqueue(OnlineState& online, ContestType type) {
  const ContestStageBase& stage = online.User().Contests().Get(type);
  // Without an id there is no contest to skip, so the player isn't asked to pay.
  if (stage.Id().empty()) return;
  // The callback keeps a reference to the stage, not a copy, so IsCurrent tells how things stand
  // once the requirements are settled.
  Requirements::Act(
      stage.GetCostToSkip(), {online.User()}, [&online, &stage](RequirementActionResult result) {
        if (!result.success) {
          Logger::InfoCh(LogChannels::UI, "Failed requirements for PayToSkipContest");
        } else if (stage.IsCurrent()) {  // it may have ended while he made up his mind
          EnqueueSkip(online, stage);
        }
      });
}

}  // namespace vorn
