/*
 * Leads the user to a raid base in routines that wait for the server between their steps. Raid
 * checks the time, asks for the lock, has a squad chosen and starts Attack, which asks for the
 * battle and changes the scene; Scout goes there without a lock. Once a lock is granted, a way out
 * that doesn't lead to battle has to go through GiveBack or ResetLock, or the base would stay
 * locked for the others. The routines take their parameters by value, because a caller's
 * references may be gone after the first wait.
 */
#include "screens/together/raids/start_raid.h"

#include <memory>
#include <optional>
#include <utility>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "model/events/user_event_points.h"
#include "net/client/refusal.h"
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

// Of a lock's time, and of the event's, some is kept for saving the battle.
std::chrono::seconds GetTimeToSave() {
  return std::chrono::seconds(Data().Globals().raidBattleTroopSelectTimerOffset);
}

// For a squad, and half a battle. How long a lock lasts lies with the server, but none outlasts the
// event.
bool IsTimeLeft(const std::string& eventId) {
  const auto* event = Find(Online().Context().Live().pointsEvents,
                           [&](const auto& each) { return each.id == eventId; });
  // An event that isn't in the live list doesn't hold the user back here; the server still has its
  // say on the lock.
  if (!event) return true;
  const std::chrono::seconds fighting(Data().WorldConfig().battleSecondsGiven / 2);
  constexpr std::chrono::seconds kForSquad(30);
  // With battles of 180 seconds and 10 kept for saving, the event must run for at least 30 + 90 +
  // 10 = 130 seconds more.
  return Online().Context().Now() + kForSquad + fighting + GetTimeToSave() <=
         UnixMsToDateTime(event->eventEndTime);
}

// A lock that has run out belongs to nobody, or to somebody else.
void GiveBack(const std::string& eventId, const std::string& baseId, DateTime lockExpiry) {
  // Only a lock that still runs is given back to the server. For one that has run out it is enough
  // to forget it here, as an unlock might concern somebody else's.
  if (lockExpiry <= Online().Context().Now()) {
    Online().raids.ResetLock();
  } else {
    AllianceRaidBaseUnlockCommand::Enqueue(Online(), eventId, baseId);
  }
}

// What a reply to a lock or an attack says of the base. OK: nothing.
template <class Reply>
LockAttemptStatus StatusOf(const veskel::Box<Reply>& reply) {
  return reply ? reply->lockAttemptStatus : LockAttemptStatus::OK;
}

BasicDialog* TellWhyNoRaid(LockAttemptStatus status) {
  return status == LockAttemptStatus::OK ? OfflineUtils::ShowNothingPaid()
                                         : ShowRaidRefused(status);
}

FrameRoutine Attack(std::string eventId, liveconfig::AllianceRaidBase base, DateTime lockExpiry) {
  // The command stays in the routine's frame across the waits, since it is needed again for the
  // world setup and for the refusal.
  AttackRaidBaseCommand command(Online(), eventId, base);
  const VornServiceResult result = command.Execute();
  Transition::Lock curtain = ShowBattleCurtain();
  co_await AwaitBehindCurtain(result, Lang::Tran("allianceraid-loading-text", "Making it Raid..."));
  std::unique_ptr<RaidWorldSetup> setup = command.MakeWorldSetup(result);
  // Even when the reply comes at once, the curtain has to be closed before the scene changes or a
  // dialog ends the attempt.
  co_await Transition::WaitUntilFadedIn();
  if (setup) {
    // The curtain's lock moves along with the setup, so it isn't released when this routine ends.
    Scenes().GoToWorldSetup(std::move(setup), {}, std::move(curtain));
    co_return;
  }
  const VornServiceResp* reply = result.Response();
  // Without a reply, or with a refusal that doesn't concern the lock, the user may still hold the
  // base, and it is given back. Any other status means that the lock is lost already, so it is
  // only forgotten.
  if (!reply || StatusOf(reply->attackRaidBase) == LockAttemptStatus::OK) {  // it is still his
    GiveBack(eventId, base.id, lockExpiry);
  } else {
    Online().raids.ResetLock();
  }
  // The lambda copies what it tells, so it doesn't depend on this routine's reply and command.
  EndWithoutBattle([isOffline = !reply, refusal = command.Refusal()] {
    return isOffline ? OfflineUtils::ShowOfflineDialog() : TellWhyNoRaid(refusal);
  });
}

FrameRoutine Raid(std::string eventId, liveconfig::AllianceRaidBase base, Handle<Component> asker) {
  if (!IsTimeLeft(eventId)) {
    ShowNoTimeToRaid();
    co_return;
  }
  const std::optional<VornServiceResult> locked =
      AllianceRaidBaseLockCommand::Enqueue(Online(), eventId, base.id);
  // Nothing was enqueued, so there is no reply to wait for and no lock to give back.
  if (!locked) co_return;
  // The lock is only enqueued so far. Flushing keeps the user from waiting for the queue's usual
  // turn.
  Online().FlushASAP();
  co_await locked->Wait();
  const VornServiceResp* reply = locked->Response();
  if (!reply) {
    OfflineUtils::ShowOfflineDialog();
    co_return;
  }
  // Both are needed: the reply must carry a lock record, and the server must not have refused it.
  const bool isLocked = reply->lockRaidBase && !WasRefused(*reply);
  const DateTime lockExpiry =
      isLocked ? UnixMsToDateTime(reply->lockRaidBase->lockExpirationTimeMs) : DateTime();
  // This is tested before any dialog opens, so that one who has left isn't disturbed by an answer
  // he no longer awaits. A lock granted in the meantime is returned.
  if (!asker) {  // he may be in another battle by now
    if (isLocked) GiveBack(eventId, base.id, lockExpiry);
    co_return;
  }
  if (!isLocked) {
    TellWhyNoRaid(StatusOf(reply->lockRaidBase));
    // The refusal shows that what is known of the bases is out of date, so it is fetched again.
    User().EventPoints().RefreshRaidBaseStats();
    co_return;
  }

  // The squad must be chosen before the lock ends, less the time for saving: a lock until 12:05:00
  // with 10 seconds kept lets him choose until 12:04:50.
  const SquadAnswerPtr squad =
      BattleShuttleTransition::Show({.costToBattle = base.cost.get(),
                                     .allowAltFaction = false,
                                     .expiry = lockExpiry - GetTimeToSave()});
  while (!IsDecided(squad)) co_await NextFrame();
  if (!GoesOn(squad)) {
    GiveBack(eventId, base.id, lockExpiry);
    co_return;
  }
  // Attack runs as a routine of its own, so this one ends here and the handle from StartRaid
  // doesn't cover the battle's loading.
  Online().routines.Start(Attack(std::move(eventId), std::move(base), lockExpiry));
}

FrameRoutine Scout(std::string eventId, std::string baseId) {
  ScoutAllianceRaidBaseCommand command(Online(), std::move(eventId), std::move(baseId));
  const VornServiceResult result = command.Execute();
  Transition::Lock curtain = Transition::Show(TransitionType::Default);
  co_await result.Wait();
  // The result goes along with the setup, so a failed request is dealt with there and not here.
  GoScouting(command.MakeWorldSetup(result), result, std::move(curtain));
}

}  // namespace

bool CanRaidNow(const liveconfig::AllianceRaidBase& base) {
  const AllianceRaidBaseStats stats = User().EventPoints().GetAllianceRaidBaseStats(base.id);
  // The cost is tested before it is dereferenced, so a base without one can't be raided.
  return !stats.destroyed && !User().EventPoints().IsRaidBaseTaken(base.id) && base.cost &&
         User().resources.CanAfford(*base.cost);
}

RoutineHandle StartRaid(std::string eventId, const liveconfig::AllianceRaidBase& base,
                        Handle<Component> asker) {
  // A second request during this time would leave two answers competing for one lock. The caller
  // gets an empty handle.
  if (Online().raids.isLocking) return {};  // the last answer has yet to come
  return Online().routines.Start(Raid(std::move(eventId), base, asker));
}

RoutineHandle ScoutRaidBase(std::string eventId, std::string baseId) {
  return Online().routines.Start(Scout(std::move(eventId), std::move(baseId)));
}

}  // namespace vorn
