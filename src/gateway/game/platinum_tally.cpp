/*
 * Keeps two numbers for each account: the platinum won on the day of its latest gain and on the
 * day before. CountPlatinum moves the pair on with each gain, and GetPlatinumOfDay reads it, with
 * 0 for a day that it doesn't cover. For the gateway's own players nothing is stored; their number
 * follows from clide and day.
 */
#include "gateway/game/platinum_tally.h"

#include "foundation/math/rounding.h"
#include "gateway/game/served_player.h"

namespace vorn {
namespace {

constexpr int64_t kDayMs = 86'400'000;

int32_t OfDay(const gateway::Account& account, int64_t day) {
  const gateway::PlatinumTally* tally = account.platinumTally.get();
  if (!tally) return 0;
  if (tally->day == day) return tally->won;
  // A tally of day 20 answers for day 19 with wonTheDayBefore, and for 18 or 21 with 0.
  return tally->day == day + 1 ? tally->wonTheDayBefore : 0;
}

// The gateway's own players win some of theirs every hour.
int32_t OfBot(const std::string& clide, int64_t day, int64_t nowMs) {
  constexpr int32_t kMostOfADay = 240;
  const int32_t whole = RandomOf(clide + std::to_string(day)).Range(0, kMostOfADay);
  // Today's total grows evenly: of 240, 120 are won by the middle of the day.
  return nowMs / kDayMs > day ? whole : Saturate(whole * (nowMs % kDayMs) / kDayMs);
}

}  // namespace

void CountPlatinum(ServedPlayer& player, int32_t gained) {
  if (gained <= 0) return;
  const int64_t day = player.nowMs / kDayMs;
  const int32_t before = OfDay(player.account, day - 1);
  const int32_t won = OfDay(player.account, day);
  player.account.platinumTally =
      gateway::PlatinumTally{day, Saturate(int64_t{won} + gained), before};
}

int32_t GetPlatinumOfDay(const ServedPlayer& player, const gateway::Account& of, int32_t daysAgo) {
  const int64_t day = player.nowMs / kDayMs - daysAgo;
  const std::string& clide = of.player->profile->clide;
  return player.Service().FindOwnPlayer(clide) ? OfBot(clide, day, player.nowMs) : OfDay(of, day);
}

}  // namespace vorn
