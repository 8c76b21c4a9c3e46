/*
 * Sends the requests around a raid's bases, each behind the same check that the user is raiding.
 * Locking records the base in OnlineState::raids and marks the attempt as running until a reply or
 * going offline ends it; unlocking clears that record at once. Stats go into the user's event
 * points, and the contribution board is left to the caller to read from the result.
 */
#include "net/commands/raids/raid_base_commands.h"

#include <utility>

#include "model/events/points_event_config.h"
#include "model/events/user_event_points.h"
#include "net/client/refusal.h"
#include "net/online_state.h"

namespace vorn {
namespace {

// The order matters: the user is asked about his alliance only once there is a profile.
bool IsUserRaiding(OnlineState& online) {
  return online.HasProfile() && online.User().InAlliance() &&
         online.Context().PointsEvents().IsRaidBattle();
}

}  // namespace

std::optional<VornServiceResult> AllianceRaidBaseLockCommand::Enqueue(OnlineState& online,
                                                                      std::string eventId,
                                                                      std::string baseId) {
  RaidState& raids = online.raids;
  // Assigned even when the check fails, so a mark left by an earlier attempt is cleared before
  // returning. The recorded ids then stay as they were.
  raids.isLocking = IsUserRaiding(online);
  if (!raids.isLocking) return std::nullopt;
  // Stored before the request is built, because the builder reads them from here and the arguments
  // are empty-handed after the move.
  raids.eventId = std::move(eventId);
  raids.baseId = std::move(baseId);
  return online.Enqueue(ReqRepType::LockRaidBase,
                        [&](VornServiceReq& req) {
                          req.lockRaidBase.Ensure() = {.eventId = raids.eventId,
                                                       .baseId = raids.baseId};
                        },
                        {.onResponse =
                             [&raids](const VornServiceResp& resp) {
                               // Any reply ends the attempt, and so does going offline. Unless the
                               // server refuses, the recorded ids stay.
                               raids.isLocking = false;
                               // Or else it would be given back some time, while somebody else is
                               // there.
                               if (WasRefused(resp)) raids.ResetLock();
                             },
                         .onOffline = [&raids] { raids.isLocking = false; }});
}

void AllianceRaidBaseUnlockCommand::Enqueue(OnlineState& online, std::string eventId,
                                            std::string baseId) {
  if (!IsUserRaiding(online)) return;
  // Cleared before sending, with no callback to restore it. The ids are taken by value, so a
  // caller may pass the very ones that are reset here.
  online.raids.ResetLock();
  online.Enqueue(ReqRepType::UnlockRaidBase, [&](VornServiceReq& req) {
    req.unlockRaidBase.Ensure() = {.eventId = std::move(eventId), .baseId = std::move(baseId)};
  });
}

void AllianceRaidBaseStatsCommand::Enqueue(OnlineState& online, const std::string& eventId) {
  constexpr std::chrono::seconds kBetweenCalls(1);
  const DateTime now = online.Context().Now();
  // A gap of exactly one second is still dropped; one of 1.5 seconds goes through. The time is
  // stamped just for requests that are sent, so dropped ones do not prolong the wait.
  if (!IsUserRaiding(online) || now - online.raids.lastStatsRequest <= kBetweenCalls) return;
  online.raids.lastStatsRequest = now;
  online.Enqueue(
      ReqRepType::AllianceRaidBaseStats,
      [&](VornServiceReq& req) { req.allianceRaidBaseStats.Ensure().eventId = eventId; },
      {.onResponse = [&online](const VornServiceResp& resp) {
        // A refused or empty reply leaves the earlier stats in place.
        if (!resp.allianceRaidBaseStats || WasRefused(resp)) return;
        online.User().EventPoints().InitAllianceRaidBaseStats(resp.allianceRaidBaseStats->stats);
      }});
}

std::optional<VornServiceResult> AllianceRaidBaseContributionLeaderboardCommand::Enqueue(
    OnlineState& online, const std::string& eventId, const std::string& baseId) {
  // No value means that nothing was asked, which differs from a result whose reply is missing.
  if (!IsUserRaiding(online)) return std::nullopt;
  return online.Enqueue(
      ReqRepType::RaidBaseDamageContributionLeaderboard, [&](VornServiceReq& req) {
        req.raidBaseDamageContributionLeaderboard.Ensure() = {.eventId = eventId, .baseId = baseId};
      });
}

}  // namespace vorn
