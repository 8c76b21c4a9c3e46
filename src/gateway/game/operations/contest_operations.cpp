// Contests: entering one, and what is paid in it. They go on by themselves, see game/contests.
#include "gateway/game/contests/elite_mode.h"
#include "gateway/game/contests/tournaments.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"

namespace vorn {
namespace {

// It is paid for even if the wait has just ended by itself.
void SkipWait(ServedPlayer& player, const commands::ReqPayToSkipContest& skip) {
  if (skip.spent) player.User().resources.Spend(*skip.spent);
  LeaveTournament(player, skip.contestId);
  auto& eliteMode = player.account.eliteMode;
  if (eliteMode && eliteMode->id == skip.contestId) eliteMode = nullptr;
}

}  // namespace

void AddContestOperations(Operations& operations) {
  using Req = VornServiceReq;
  using Resp = VornServiceResp;
  operations.Answer(ReqRepType::StartPersonalTournament, &Req::startPersonalTournament,
                    &Resp::startPersonalTournament, [](ServedPlayer& player, const auto& start) {
                      return StartTournament(player, start.contestTemplateId);
                    });
  operations.Answer(ReqRepType::StartEliteMode, &Req::startEliteMode, &Resp::startEliteMode,
                    [](ServedPlayer& player, const auto& start) {
                      return StartEliteMode(player, start.contestTemplateId);
                    });
  operations.Audit(ReqRepType::ReconcileEliteStage, &Req::reconcileEliteStage, PayForEliteDay);
  operations.Audit(ReqRepType::PayToSkipContest, &Req::payToSkipContest, SkipWait);
  // By now it has moved on, if it was over.
  operations.Audit(ReqRepType::NudgeContest, &Req::nudgeContest, [](ServedPlayer&, const auto&) {});
}

}  // namespace vorn
