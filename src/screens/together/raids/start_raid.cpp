#include "screens/together/raids/start_raid.h"

#include <memory>
#include <optional>
#include <utility>

#include "config/game_data.h"
#include "foundation/text/lang.h"
#include "model/events/user_event_points.h"
#include "net/commands/raids/raid_base_commands.h"
#include "net/commands/raids/raid_battle_commands.h"
#include "records/config/meta.h"
#include "screens/battle/selection/start_battle.h"
#include "screens/battle/setup/battle_shuttle_transition.h"
#include "screens/home/visit_hud.h"
#include "screens/together/raids/raid_messages.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "ui/curtain/transition.h"
#include "ui/dialogs/offline_utils.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

using commands::LockAttemptStatus;

// Of the lock's time some is kept for saving the battle, and half a battle's for fighting.
DateTime GetTimeToLeave(DateTime lockExpiry) {
  const std::chrono::seconds saving(Data().Globals().raidBattleTroopSelectTimerOffset);
  const std::chrono::seconds fighting(Data().WorldConfig().battleSecondsGiven / 2);
  return lockExpiry - saving - fighting;
}

// A lock that has run out belongs to nobody, or to somebody else.
void GiveBack(const std::string& eventId, const std::string& baseId, DateTime lockExpiry) {
  if (lockExpiry <= Online().Context().Now()) {
    Online().raids.ResetLock();
  } else {
    AllianceRaidBaseUnlockCommand::Enqueue(Online(), eventId, baseId);
  }
}

// An answer that names no reason is as good as a base that is taken.
BasicDialog* TellWhyNoRaid(const VornServiceResult& result) {
  const VornServiceResp* reply = result.Response();
  if (!reply) return OfflineUtils::ShowOfflineDialog();
  const auto& attack = reply->attackRaidBase;
  const bool saysWhy = attack && attack->lockAttemptStatus != LockAttemptStatus::OK;
  return ShowRaidRefused(saysWhy ? attack->lockAttemptStatus : LockAttemptStatus::ALREADY_LOCKED);
}

FrameRoutine Attack(std::string eventId, liveconfig::AllianceRaidBase base) {
  AttackRaidBaseCommand command(Online(), eventId, base);
  const VornServiceResult result = command.Execute();
  Transition::Lock curtain = ShowBattleCurtain();
  co_await AwaitBehindCurtain(result, Lang::Tran("allianceraid-loading-text", "Making it Raid..."));
  std::unique_ptr<RaidWorldSetup> setup = command.MakeWorldSetup(result);
  co_await Transition::WaitUntilFadedIn();
  if (setup) {
    Scenes().GoToWorldSetup(std::move(setup), {}, std::move(curtain));
  } else {
    EndWithoutBattle([result] { return TellWhyNoRaid(result); });
  }
}

FrameRoutine Raid(std::string eventId, liveconfig::AllianceRaidBase base, Handle<Component> asker) {
  const std::optional<VornServiceResult> locked =
      AllianceRaidBaseLockCommand::Enqueue(Online(), eventId, base.id);
  if (!locked) co_return;
  Online().FlushASAP();
  co_await locked->Wait();
  const auto* reply = locked->Response();
  if (!reply || !reply->lockRaidBase) {
    OfflineUtils::ShowOfflineDialog();
    co_return;
  }
  const commands::RespLockRaidBase lock = *reply->lockRaidBase;
  const DateTime lockExpiry = UnixMsToDateTime(lock.lockExpirationTimeMs);
  if (!asker) {  // he may be in another battle by now
    if (lock.lockAttemptStatus == LockAttemptStatus::OK) GiveBack(eventId, base.id, lockExpiry);
    co_return;
  }
  if (lock.lockAttemptStatus != LockAttemptStatus::OK) {
    ShowRaidRefused(lock.lockAttemptStatus);
    User().EventPoints().RefreshRaidBaseStats();
    co_return;
  }

  const DateTime timeToLeave = GetTimeToLeave(lockExpiry);
  constexpr std::chrono::seconds kLeastForSquad(30);
  if (timeToLeave - Online().Context().Now() < kLeastForSquad) {  // no lock outlasts the event
    GiveBack(eventId, base.id, lockExpiry);
    ShowNoTimeToRaid();
    co_return;
  }
  const SquadAnswerPtr squad = BattleShuttleTransition::Show(
      {.costToBattle = base.cost.get(), .allowAltFaction = false, .expiry = timeToLeave});
  while (!IsDecided(squad)) co_await NextFrame();
  if (!GoesOn(squad)) {
    GiveBack(eventId, base.id, lockExpiry);
    co_return;
  }
  Online().routines.Start(Attack(std::move(eventId), std::move(base)));
}

FrameRoutine Scout(std::string eventId, std::string baseId) {
  ScoutAllianceRaidBaseCommand command(Online(), std::move(eventId), std::move(baseId));
  const VornServiceResult result = command.Execute();
  Transition::Lock curtain = Transition::Show(TransitionType::Default);
  co_await result.Wait();
  GoScouting(command.MakeWorldSetup(result), result, std::move(curtain));
}

}  // namespace

bool CanRaidNow(const liveconfig::AllianceRaidBase& base) {
  const AllianceRaidBaseStats stats = User().EventPoints().GetAllianceRaidBaseStats(base.id);
  return !stats.destroyed && !User().EventPoints().IsRaidBaseTaken(base.id) && base.cost &&
         User().resources.CanAfford(*base.cost);
}

RoutineHandle StartRaid(std::string eventId, const liveconfig::AllianceRaidBase& base,
                        Handle<Component> asker) {
  if (Online().raids.isLocking) return {};  // the last answer has yet to come
  return Online().routines.Start(Raid(std::move(eventId), base, asker));
}

RoutineHandle ScoutRaidBase(std::string eventId, std::string baseId) {
  return Online().routines.Start(Scout(std::move(eventId), std::move(baseId)));
}

}  // namespace vorn
