#include "monkey/interruption.h"

#include <fmt/format.h>

#include <chrono>
#include <set>

#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "model/context/home_world.h"
#include "model/contests/contest_stage.h"
#include "model/contests/user_contests.h"
#include "model/profile/user_profile.h"
#include "model/progress/user_quests.h"
#include "records/config/live.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

using Steps = std::vector<std::string>;

// When something of his ends, by the server's clock.
std::set<DateTime> FindEnds() {
  std::set<DateTime> ends = {GetTimeWhenAllTroopsAreAvailable(User().Troops())};
  if (const HomeWorld* home = User().World()) {
    for (const HomeBuilding& each : home->Buildings()) ends.insert(each.workFinishTime);
  }
  for (const ContestStageBase* stage : User().Contests().Stages()) {
    ends.insert(stage->ExpireTime());
  }
  const liveconfig::LiveConfig& live = Online().Context().Live();
  const auto add = [&](uint64_t unixMs) {
    ends.insert(UnixMsToDateTime(static_cast<int64_t>(unixMs)));
  };
  for (const auto& event : live.pointsEvents) add(event.eventEndTime);
  for (const auto& offer : live.timeLimitedBundles) add(offer.endTime);
  for (const auto& sale : live.timeLimitedChests) add(sale.endTime);
  const auto* raid =
      PrimaryWorld() ? dynamic_cast<const RaidWorldSetup*>(&PrimaryWorld()->Setup()) : nullptr;
  if (raid) ends.insert(raid->battleExpiryTime);
  ends.erase(ends.begin(), ends.upper_bound(Online().Context().Now()));
  return ends;
}

Steps PassNextEnd(const Chance& below) {
  using Hours = std::chrono::duration<double, std::chrono::hours::period>;
  const std::set<DateTime> ends = FindEnds();
  if (ends.empty()) return {"skip 1"};
  const DateTime end = *std::next(ends.begin(), below(std::min<int>(3, std::ssize(ends))));
  const TimeSpan until = end - Online().Context().Now() + std::chrono::seconds(below(3) - 1);
  return {fmt::format("skip {:.5f}", std::max(Hours(until).count(), 0.0))};
}

// One of the records that his things stand on.
std::string ChooseRecordInUse(const Chance& below) {
  std::vector<std::string> ids;
  for (const OwnedTroop& troop : User().Troops().GetTroopLevels()) {
    ids.push_back(troop->troopId);
  }
  if (const HomeWorld* home = User().World()) {
    for (const HomeBuilding& each : home->Buildings()) ids.push_back(each.building->id);
  }
  for (const config::QuestTemplate* quest : User().Quests().FindAllVisibleQuests()) ids.push_back(quest->id);
  return ids.empty() ? "castle-1" : ids[below(static_cast<int>(ids.size()))];
}

Steps LoseLine(const Chance& below) {
  constexpr float kSeconds[] = {0.5f, 3, 10, 40, 200};
  const std::string silence = fmt::format("wait {}", kSeconds[below(std::size(kSeconds))]);
  switch (below(5)) {
    case 0:
      return {"gateway call \"\" lose-reply 1"};
    case 1:
      return {"gateway stop", silence, "restart", "gateway start"};
    case 2:
      return {"gateway stop", silence, "restart killed", "gateway start"};
    default:
      return {"gateway stop", silence, "gateway start"};
  }
}

Steps End(const Chance& below) {
  constexpr std::string_view kWays[] = {"restart killed", "restart killed 1", "restart",
                                        "restart 12", "pause 0.1", "pause 20"};
  return {std::string(kWays[below(std::size(kWays))])};
}

Steps Receive(const Chance& below) {
  constexpr std::string_view kWhat[] = {"give gold 500 alloy 200", "give chest silver-crystal 1",
                                        "give playerxp 300",       "give troop lum-courier",
                                        "give boost sunfall 1",    "give premium 50",
                                        "news alert \"A storm is coming\""};
  return {fmt::format("maybe {}", kWhat[below(std::size(kWhat))])};
}

Steps MeetNeighbour(const Chance& below) {
  constexpr std::string_view kNeighbours[] = {"opponent-halcyon", "opponent-sedge",
                                              "neighbour-juniper"};
  constexpr std::string_view kDeeds[] = {"kick",    "appoint officer",   "appoint member",
                                         "approve", "decline",           "whisper \"Psst.\"",
                                         "say \"Anyone awake?\""};
  return {fmt::format("maybe gateway player {} {}", kNeighbours[below(std::size(kNeighbours))],
                      kDeeds[below(std::size(kDeeds))])};
}

Steps Withdraw(const Chance& below) {
  Steps steps = {fmt::format("maybe gateway withdraw \"{}\"", ChooseRecordInUse(below))};
  if (below(2) == 0) steps.emplace_back("restart");
  return steps;
}

}  // namespace

std::vector<std::string> ThinkOfInterruption(const Chance& below) {
  constexpr Steps (*kKinds[])(const Chance&) = {&LoseLine, &End,           &PassNextEnd,
                                                &Receive,  &MeetNeighbour, &Withdraw};
  constexpr int kWithoutPlayer = 2;  // the first ones
  return kKinds[below(Session::HasProfile() ? std::size(kKinds) : kWithoutPlayer)](below);
}

}  // namespace vorn
