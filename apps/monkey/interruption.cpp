/*
 * Invents mishaps for a player, as script lines for the driver. ThinkOfInterruption() picks one of
 * six kinds and calls its function, which draws the details from the same source of chance.
 * PassNextEnd() and Withdraw() read the player's live state first, so that a skip lands where
 * something of his ends and a withdrawn record is one he may depend on. Nothing is played here;
 * the caller gets the steps back.
 */
#include "monkey/interruption.h"

#include <fmt/format.h>

#include <charconv>
#include <chrono>
#include <set>

#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "model/contests/contest_stage.h"
#include "model/contests/user_contests.h"
#include "model/context/home_world.h"
#include "model/profile/user_profile.h"
#include "model/progress/user_quests.h"
#include "records/config/live.h"
#include "records/net/model.h"
#include "records/record.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

using Steps = std::vector<std::string>;

// Null unless he fights in one.
const RaidWorldSetup* FindRaid() {
  // The cast gives null for any other kind of world, so callers test one pointer for both cases.
  return PrimaryWorld() ? dynamic_cast<const RaidWorldSetup*>(&PrimaryWorld()->Setup()) : nullptr;
}

// Whatever is an hour stands in the records as a number; others are no time near the present.
void AddTimes(std::set<DateTime>& times, const std::string& records) {
  // from_chars stops behind the last digit, so "a1":25 gives 1 and 25. Digits inside ids are taken
  // along, and FindEnds() drops them as too far from now. A number too large for int64_t leaves 0
  // behind, but the search still moves past it.
  for (size_t at = 0; (at = records.find_first_of("0123456789", at)) != std::string::npos;) {
    int64_t number = 0;
    const char* const end = records.data() + records.size();
    at = std::from_chars(records.data() + at, end, number).ptr - records.data();
    times.insert(UnixMsToDateTime(number));
  }
}

// When something of his ends or begins, by the server's clock.
std::set<DateTime> FindEnds() {
  constexpr std::chrono::days kFarOff(30);
  // A set, since the same time may come from the model and again from the records, and because the
  // cuts below need it in order.
  std::set<DateTime> ends = {GetTimeWhenAllTroopsAreAvailable(User().Troops())};
  if (const HomeWorld* home = User().World()) {
    for (const HomeBuilding& each : home->Buildings()) ends.insert(each.workFinishTime);
  }
  for (const OwnedTroop& troop : User().Troops().UpgradingStages()) {
    ends.insert(GetUpgradingFinishTime(Data(), troop.get()));
  }
  for (const ContestStageBase* stage : User().Contests().Stages()) {
    ends.insert(stage->ExpireTime());
  }
  if (const RaidWorldSetup* raid = FindRaid()) ends.insert(raid->battleExpiryTime);
  AddTimes(ends, veskel::ToJson(User().PopulateToTO()));
  AddTimes(ends, veskel::ToJson(Online().Context().Live()));
  const DateTime now = Online().Context().Now();
  // Drops the past including this very moment, then whatever is 30 days away or more.
  ends.erase(ends.begin(), ends.upper_bound(now));
  ends.erase(ends.lower_bound(now + kFarOff), ends.end());
  return ends;
}

// What is queued is sent before a skip, but not before the window is minimised.
Steps PassNextEnd(const Chance& below) {
  using Minutes = std::chrono::duration<double, std::chrono::minutes::period>;
  constexpr int kNearest = 5;
  const std::set<DateTime> ends = FindEnds();
  // With nothing due, an hour passes.
  if (ends.empty()) return {"skip 1"};
  const DateTime end = *std::next(ends.begin(), below(std::min<int>(kNearest, std::ssize(ends))));
  // below(3) - 1 is -1, 0 or 1, so the step lands a second before the end, on it or a second
  // after.
  const TimeSpan until = end - Online().Context().Now() + std::chrono::seconds(below(3) - 1);
  // An end less than a second away can turn negative by that second, and time can't go back.
  const double minutes = std::max(Minutes(until).count(), 0.0);
  if (below(3) == 0) return {fmt::format("pause {:.3f}", minutes)};
  // A pause counts in minutes and a skip in hours: 90 minutes are "pause 90.000" or "skip
  // 1.50000".
  return {fmt::format("skip {:.5f}", minutes / 60)};
}

// One of the records that his things stand on, or what is on just now.
std::string ChooseRecordInUse(const Chance& below) {
  // This one also keeps the set from being empty, so that below() gets a limit of at least 1.
  std::set<std::string> ids = {"castle-1"};
  for (const OwnedTroop& troop : User().Troops().GetTroopLevels()) {
    ids.insert(troop->troopId);
  }
  if (const HomeWorld* home = User().World()) {
    for (const HomeBuilding& each : home->Buildings()) ids.insert(each.building->id);
  }
  for (const config::QuestTemplate* quest : User().Quests().FindAllVisibleQuests()) {
    ids.insert(quest->id);
  }
  const liveconfig::LiveConfig& live = Online().Context().Live();
  for (const auto& event : live.pointsEvents) ids.insert(event.id);
  for (const auto& offer : live.timeLimitedBundles) ids.insert(offer.id);
  for (const auto& sale : live.timeLimitedChests) ids.insert(sale.id);
  return *std::next(ids.begin(), below(static_cast<int>(ids.size())));
}

Steps LoseLine(const Chance& below) {
  constexpr float kSeconds[] = {0.5f, 3, 10, 40, 200};
  constexpr std::string_view kFaults[] = {"lose-reply", "cut", "stall"};
  const std::string silence = fmt::format("wait {}", kSeconds[below(std::size(kSeconds))]);
  // Of seven rolls, two give a fault in the calls and two a plain outage, but only one each goes
  // to the three ways with a restart.
  switch (below(7)) {
    case 0:
    case 1:
      return {fmt::format("maybe gateway call \"\" {} {}", kFaults[below(std::size(kFaults))],
                          1 + below(2))};
    case 2:
      // The gateway comes back only after the restart, so the program starts up without a server.
      return {"gateway stop", silence, "restart", "gateway start"};
    case 3:
      return {"gateway stop", silence, "restart killed", "gateway start"};
    case 4:
      return {"maybe gateway call \"\" lose-reply 9", "wait 3", "restart killed",
              "maybe gateway mend"};
    default:
      return {"gateway stop", silence, "gateway start"};
  }
}

// Who is away for five hours is attacked.
Steps End(const Chance& below) {
  // A plain kill is listed twice and so comes twice as often as any other way.
  constexpr std::string_view kWays[] = {
      "restart killed", "restart killed", "restart killed 1", "restart killed 6", "restart",
      "restart 6",      "restart 20",     "pause 0.1",        "pause 20",         "pause 400"};
  return {std::string(kWays[below(std::size(kWays))])};
}

Steps Receive(const Chance& below) {
  constexpr std::string_view kWhat[] = {"give gold 500 alloy 200",
                                        "give gold 700 stashed alloy 300 stashed",
                                        "give chest silver-crystal",
                                        "give playerxp 300",
                                        "give troop lum-courier",
                                        "give boost sunfall",
                                        "give core whetstone",
                                        "give premium 50",
                                        "news alert \"A storm is coming\""};
  return {fmt::format("maybe {}", kWhat[below(std::size(kWhat))])};
}

// Where he fights, or the first one.
std::string ChooseRaidBase() {
  if (const RaidWorldSetup* raid = FindRaid(); raid && raid->liveOpsRaidData) {
    return raid->liveOpsRaidData->id;
  }
  // If no event has bases the id is empty, and the lock is sent with that.
  for (const liveconfig::PointsEvent& event : Online().Context().Live().pointsEvents) {
    if (!event.allianceRaidBases.empty()) return event.allianceRaidBases.front().id;
  }
  return {};
}

Steps MeetNeighbour(const Chance& below) {
  constexpr std::string_view kNeighbours[] = {"opponent-halcyon", "opponent-sedge",
                                              "neighbour-juniper"};
  constexpr std::string_view kDeeds[] = {
      "kick", "appoint officer",       "appoint member", "approve", "decline", "whisper \"Psst.\"",
      "kick", "say \"Anyone awake?\"", "abdicate"};
  // Two rolls of six are fixed deeds; the other four join one of three neighbours to a deed at
  // random, with "kick" listed twice.
  switch (below(6)) {
    case 0:
      return {"maybe gateway player opponent-old-burr apply lamplighters"};
    case 1:
      return {fmt::format("maybe gateway player opponent-halcyon lock \"{}\"", ChooseRaidBase())};
    default:
      return {fmt::format("maybe gateway player {} {}", kNeighbours[below(std::size(kNeighbours))],
                          kDeeds[below(std::size(kDeeds))])};
  }
}

Steps Withdraw(const Chance& below) {
  // The expectation must come before the withdrawal, so that the errors which follow from it are
  // already allowed for.
  Steps steps = {"expect \"Missing\"",  // what stands on that record tells of it
                 fmt::format("maybe gateway withdraw \"{}\"", ChooseRecordInUse(below))};
  if (below(3) > 0) steps.emplace_back("restart");  // else he hears of it at some later login
  return steps;
}

}  // namespace

std::vector<std::string> ThinkOfInterruption(const Chance& below) {
  constexpr Steps (*kKinds[])(const Chance&) = {&LoseLine, &End,           &PassNextEnd,
                                                &Receive,  &MeetNeighbour, &Withdraw};
  // The table's order matters: without a profile only the first two may be chosen, since
  // PassNextEnd() and Withdraw() read User(). A new kind that needs the player belongs behind
  // them.
  constexpr int kWithoutPlayer = 2;  // the first ones
  return kKinds[below(Session::HasProfile() ? std::size(kKinds) : kWithoutPlayer)](below);
}

}  // namespace vorn
