/*
 * Keeps future requests in the society and, when CarryOutPlans is called, applies those that are
 * due, earliest first. Each runs for an actor built just for it, whose results go back into the
 * shared society. One that throws leaves the society as it was before that plan.
 */
#include "gateway/game/society/plans.h"

#include <algorithm>

#include "foundation/logging/logger.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"
#include "records/record.h"

namespace vorn {
namespace {

// One of the gateway's own players has an account for this moment only.
void CarryOut(const GameService& service, gateway::Society& society, const gateway::Plan& plan) {
  const model::PlayerTO* player = service.FindOwnPlayer(plan.clide);
  if (!player) return;
  gateway::Account account{.player = *player, .serial = society.serial};
  ServedPlayer actor(service, account, society);
  // He acts at the time that was planned: a request due at 12:00:30 but reached at 12:10 is
  // applied as of 12:00:30.
  actor.nowMs = plan.time;
  Operations::All().Apply(actor, *plan.request);
  actor.Store();
  society.serial = account.serial;
}

}  // namespace

void PlanRequest(ServedPlayer& player, const std::string& clide, std::chrono::seconds delay,
                 commands::VornServiceReq request) {
  player.society.plans.push_back({.time = player.nowMs + TimeSpan(delay).count(),
                                  .clide = clide,
                                  .request = std::move(request)});
}

void CarryOutPlans(ServedPlayer& player) {
  gateway::Society& society = player.society;
  for (;;) {
    const auto next = std::ranges::min_element(society.plans, {}, &gateway::Plan::time);
    if (next == society.plans.end() || next->time > player.nowMs) return;
    const gateway::Plan plan = std::move(*next);
    // Removed before the copy below is made, so a plan that fails isn't put back and tried again
    // without end.
    society.plans.erase(next);

    player.Store();  // it may concern him
    const gateway::Society before = society;
    try {
      CarryOut(player.Service(), society, plan);
    } catch (const std::exception& error) {  // of no concern to whoever has come
      society = before;
      Logger::WarnCh(kGameLog, "Refused", Name(plan.request->type), "of", plan.clide, error);
    }
  }
}

}  // namespace vorn
