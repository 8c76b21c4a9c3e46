// Logging in, and the settings that the server keeps as they come.
#include "config/game_data.h"
#include "gateway/game/contests/alliance_events.h"
#include "gateway/game/contests/contests.h"
#include "gateway/game/contests/elite_mode.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "gateway/game/society/news.h"
#include "model/army/troops/player_troops.h"

namespace vorn {
namespace {

commands::RespSync Sync(ServedPlayer& player, const commands::ReqSync& request) {
  const gateway::Account& account = player.account;
  // This comes before the player is copied into the reply, so that whatever it pays shows up in
  // this very login.
  PayForEliteDays(player);
  commands::RespSync sync{
      .recentMembershipNotifications = ListApplications(player.society, player.Clide()),
      .contest = DescribeContests(player)};
  // Store() folds the live profile into the account, so the record holds what the calls above have
  // changed. The country and the tutorial group are set before the copy is made and thus reach the
  // client as well.
  model::PlayerTO& stored = player.Store();
  model::ProfileExtraTO& extra = stored.profileExtra.Ensure();
  extra.country = request.countryCode;
  // Zero or less means no override, and the stored group stays.
  if (request.overrideTutorialGroup > 0) extra.tutorialGroup = request.overrideTutorialGroup;

  sync.player = stored;
  // By this the client tells which events have ended without him. While he was here he saw it.
  sync.player->profile->lastLoginTimestamp = stored.profile->previousOnlineTime;
  AddNews(player, sync);
  sync.serverTime = player.nowMs;
  sync.activeAttack = account.activeAttack;
  sync.shieldExpiry = account.shieldExpiry;
  // Only the results go to the client, in the order in which the account keeps the battles. Each
  // kept battle must have one, since it is dereferenced unchecked.
  for (const auto& battle : account.battles) sync.attackLog.push_back(*battle.battleResult);
  sync.pointsEventParticipations = ListEventPoints(player);
  sync.eventRewardRecord = account.eventRewards;

  // Only now: the client tells by the times before this login what he has missed.
  stored.profile->lastLoginTimestamp = player.nowMs;
  stored.profile->previousOnlineTime = player.nowMs;
  return sync;
}

// A player who is being served has an account, so playerFound is true in every reply. The troops
// are those of all factions, not just of the one in the reply.
commands::RespPreSync PreSync(ServedPlayer& player, const commands::ReqPreSync&) {
  commands::RespPreSync reply{.faction = player.Store().profile->faction, .playerFound = true};
  for (const auto* troop : player.User().Troops().GetTroopsUnlockedAcrossAllFactions()) {
    reply.troopUpgradePathIds.push_back(troop->troopUpgradePath_id);
  }
  return reply;
}

veskel::Box<commands::RespGetCMS> GetCMS(ServedPlayer& player, const commands::ReqGetCMS& request) {
  const auto& getConfig = player.Service().Ports().getConfig;
  // The port is optional. Without it the reply is an empty box, otherwise the request is passed on
  // as it is.
  if (!getConfig) return nullptr;
  return getConfig(request);
}

// Each list takes the place of the stored one. So the client sends the whole of it, also what it
// can't use just now.
void AddSettings(Operations& operations) {
  using Req = VornServiceReq;
  operations.Audit(ReqRepType::UpdateSwitches, &Req::updateSwitches,
                   [](ServedPlayer& player, const auto& update) {
                     // This goes into the live profile and reaches the account with the next
                     // Store().
                     player.User().profileExtra.switches = update.switches;
                   });
  operations.Audit(ReqRepType::UpdateRoosters, &Req::updateRoosters,
                   [](ServedPlayer& player, const auto& update) {
                     // Store() drops the live profile after saving it, so no older copy of it can
                     // overwrite what is written to the record here. Ensure() is needed because a
                     // stored player may have no profileExtra yet.
                     player.Store().profileExtra.Ensure().roosterData = update.roosters;
                   });
  operations.Audit(ReqRepType::UpdatePreviousBattleSetup, &Req::updatePreviousBattleSetup,
                   [](ServedPlayer& player, const auto& update) {
                     player.Store().profileExtra.Ensure().squadSelections = update.squadSelections;
                   });
  operations.Audit(ReqRepType::SetInAppPurchaseTimelines, &Req::setInAppPurchaseTimelines,
                   [](ServedPlayer& player, const auto& update) {
                     player.Store().profileExtra.Ensure().timelineStatuses = update.timers;
                   });
  operations.Audit(ReqRepType::UpdateDisabledNotifications, &Req::updateDisabledNotifications,
                   [](ServedPlayer& player, const auto& update) {
                     player.User().snsPreference.disabledNotifications =
                         update.disabledNotifications;
                   });
  operations.Audit(ReqRepType::UpdatePushNotificationTimes, &Req::updatePushNotificationTimes,
                   [](ServedPlayer& player, const auto& update) {
                     // The reference is good only until the next Store(), which destroys the live
                     // profile. Both times are replaced together, so the client has to send the
                     // one that didn't change too.
                     model::ProfileExtraTO& extra = player.User().profileExtra;
                     extra.pushNotificationConfirmedTime = update.pushNotificationConfirmedTime;
                     extra.pushNotificationDismissedTime = update.pushNotificationDismissedTime;
                   });
  operations.Audit(ReqRepType::UpdateRateGame, &Req::updateRateGame,
                   [](ServedPlayer& player, const auto& update) {
                     // As with the push notifications, all the values are replaced at once.
                     model::ProfileExtraTO& extra = player.User().profileExtra;
                     extra.rateGameConfirmedTime = update.rateGameConfirmedTime;
                     extra.rateGameDismissedTime = update.rateGameDismissedTime;
                     extra.rateGameClientVersion = update.rateGameClientVersion;
                   });
}

}  // namespace

void AddSessionOperations(Operations& operations) {
  using Req = VornServiceReq;
  using Resp = VornServiceResp;
  // Poll, further down, is added without Answer, as it has neither input nor result: it only makes
  // sure that its part of the response exists.
  operations.Answer(ReqRepType::Sync, &Req::reqSync, &Resp::respSync, Sync);
  operations.Answer(ReqRepType::PreSync, &Req::reqPreSync, &Resp::respPreSync, PreSync);
  operations.Answer(ReqRepType::GetCMS, &Req::reqGetCMS, &Resp::respGetCMS, GetCMS);
  // The news go with the reply to any batch.
  operations.Add(ReqRepType::Poll,
                 [](ServedPlayer&, const Req&, Resp& resp) { resp.poll.Ensure(); });
  AddSettings(operations);
}

}  // namespace vorn
