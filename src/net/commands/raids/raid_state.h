// What the commands of a raid remember from one to the next, for the length of a session.
#pragma once

#include <string>

#include "foundation/collections/event.h"
#include "foundation/time/date_time.h"
#include "records/net/battle_ops.h"

namespace vorn {

struct RaidState {
  // The base for which the last lock was asked, until it is refused, given back or reset.
  std::string eventId;
  std::string baseId;
  bool isLocking = false;  // the answer has yet to come

  // For a lock that has run out, and so needn't be given back.
  void ResetLock() {
    eventId.clear();
    baseId.clear();
  }

  // The server didn't take a battle's result: EXPIRED, ALREADY_LOCKED, or OK if it named no reason.
  // Nothing is undone.
  Event<commands::LockAttemptStatus> saveRefused;
  std::string refusedBattleId;  // of the last such battle

  DateTime lastStatsRequest = kMinDateTime;
};

}  // namespace vorn
