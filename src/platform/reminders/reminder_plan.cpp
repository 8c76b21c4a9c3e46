/*
 * Works out the reminders for one player from his profile, the config and two clocks. Each kind
 * finds the moment of its event, draws a wording from its notification group and passes both to
 * Add() or AddTagged(), which fill in the texts and append to one shared list. Null means "no
 * reminder" all along that path, so a kind may pass on what it has drawn untested. Moments in
 * server time become a wait that is added to the device's time, so a difference between the two
 * clocks cancels out.
 */
#include "platform/reminders/reminder_plan.h"

#include <chrono>
#include <map>
#include <utility>

#include "config/access/config.h"
#include "config/entities/names.h"
#include "config/environment/environment_values.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "foundation/text/markup.h"
#include "foundation/time/device_clock.h"
#include "model/alliance/alliance.h"
#include "model/army/troops/return_times.h"
#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "model/offers/bundle_view_data.h"
#include "model/offers/time_limited_bundles.h"
#include "model/profile/player_env.h"
#include "model/profile/player_name.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "model/shop/shop_badges.h"
#include "session/session.h"
#include "sim/home/home_base.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "system/random/global_random.h"

namespace vorn {
namespace {

using config::NotificationGroup;
using config::NotificationTemplate;
using Minutes = std::chrono::duration<double, std::chrono::minutes::period>;

// Serves for a single plan. Both clocks are read once, at construction, so all waits count from
// the same moment, and Plan() can be called only on an rvalue because it gives `plan_` away.
class ReminderPlanner {
 public:
  explicit ReminderPlanner(UserProfile& user) : user_(user), context_(user.Context()) {}

  std::vector<LocalReminderData> Plan() && {
    AddBuildings();
    AddCrystals();
    AddReturnTimes();
    AddBattleResource();
    AddRaidTokens();
    AddRemindersInMinutes();
    AddRemindersAtTime();
    AddTimeLimitedBundle();
    return std::move(plan_);
  }

 private:
  using Templates = std::vector<const NotificationTemplate*>;

  void AddBuildings();
  void AddCrystals();
  void AddReturnTimes();
  void AddBattleResource();
  void AddRaidTokens();
  void AddRemindersInMinutes();
  void AddRemindersAtTime();
  void AddTimeLimitedBundle();

  // Not above zero when it is full. `harvestTime` is in Unix ms.
  TimeSpan TimeUntilFull(const config::Resource& full, int64_t harvestTime,
                         int64_t secondsEach) const;

  Templates Candidates(NotificationGroup group) const;
  // Null without any, and if the player has switched off the one that is drawn.
  const NotificationTemplate* Draw(const Templates& candidates) const;
  const NotificationTemplate* Draw(NotificationGroup group) const {
    return Draw(Candidates(group));
  }
  // One for each value of `when` above zero.
  template <class When>
  Templates DrawForEach(NotificationGroup group, When NotificationTemplate::*when) const;

  // Both add nothing for null. The analytics hear when a tagged one opens the game.
  void Add(const NotificationTemplate* wording, DateTime time, std::vector<Replacement> marks = {});
  void AddTagged(const NotificationTemplate* wording, DateTime time,
                 std::vector<Replacement> marks = {});

  UserProfile& user_;
  ModelContext& context_;
  const DateTime deviceNow_ = DeviceClock::Now();
  // Reads `context_`, so it must stay declared below it: members are initialised in the order of
  // their declaration.
  const DateTime serverNow_ = context_.Now();
  std::vector<LocalReminderData> plan_;
};

// ---- The kinds ----

void ReminderPlanner::AddBuildings() {
  TileWorld* home = FindHomeTileWorld(user_);
  if (!home) return;
  home->Entities().ForEachTargetableBuilding([this](const EntityBuilding& building) {
    const config::BuildingTemplate* target = building.UpgradeTarget();
    if (!target) return true;
    const TimeSpan remaining = building.GetTimeRemainingToFinish();
    if (remaining < std::chrono::seconds(1)) return true;
    // The name comes from the building's present template but the level from its target, so an
    // upgrade from level 4 to 5 is announced with 5.
    Add(Draw(building.BeingBuilt() ? NotificationGroup::LocalBuildingComplete
                                   : NotificationGroup::LocalUpgradeComplete),
        deviceNow_ + remaining,
        {{"item", GetName(GetQueryEnv(user_), &building.Template())},
         {"level", std::to_string(target->level)}});
    return true;
  });
}

void ReminderPlanner::AddCrystals() {
  for (const auto& [item, time] : ShopConfigUtils::GetTimesWhenFreeCrystalsBecomeAvailable(user_)) {
    const std::string& name = item->chest()->name;
    if (name.empty()) continue;
    // With the server at 12:00, the device at 12:05 and a chest that is free at 13:00 server time,
    // the wait is one hour and the reminder is set for 13:05 by the device.
    Add(Draw(NotificationGroup::CrystalAvailable), deviceNow_ + (time - serverNow_),
        {{"item", Lang::Tran(name)}});
  }
}

// The template's `scheduleTime` is the shortest wait that is worth a reminder, in minutes.
void ReminderPlanner::AddReturnTimes() {
  const TimeSpan remaining = GetTimeWhenAllTroopsAreAvailable(user_.Troops()) - serverNow_;
  if (remaining <= TimeSpan::zero()) return;
  // The draw has to come before the comparison, because the shortest wait belongs to the wording
  // that is drawn. If that says 30, troops due in 20 minutes add nothing. Null is tested here
  // since the field is read before Add() could look at it.
  const NotificationTemplate* wording = Draw(NotificationGroup::TroopsReturned);
  if (wording && remaining >= Minutes(wording->scheduleTime)) Add(wording, deviceNow_ + remaining);
}

void ReminderPlanner::AddBattleResource() {
  const auto& cost = context_.Data().WorldConfig().battleCost;
  // Where a battle costs nothing there is no stock to wait for.
  if (!cost || cost->amount <= 0) return;
  const int32_t cap = user_.resources.GetCap(cost->type, /*hardCap=*/true);
  const TimeSpan remaining = TimeUntilFull({cost->type, cap}, user_.profileExtra.stonesHarvestTime,
                                           context_.Data().Globals().stoneRechargeTimeSeconds);
  if (remaining <= TimeSpan::zero()) return;
  AddTagged(Draw(NotificationGroup::LocalStonesFull), deviceNow_ + remaining,
            {{"stones", std::to_string(cap)}});
}

void ReminderPlanner::AddRaidTokens() {
  const PointsEventConfig& events = context_.PointsEvents();
  const liveconfig::PointsEvent* event = events.GetCurrentVisiblePointsEvent();
  if (!event || !events.DoRaidTokensRegen()) return;
  const int32_t cap = events.GetAllianceRaidTokenCap();
  const TimeSpan remaining = TimeUntilFull({config::ResourceType::AllianceRaidToken, cap},
                                           user_.profileExtra.allianceRaidTokenHarvestTime,
                                           events.SecondsToRaidTokenRegen());
  // Tokens that are full only at the event's end or later are no use to the player, so the two
  // moments are compared, both in Unix ms. std::cmp_greater_equal compares the true values even if
  // one side is unsigned, where a plain >= could turn a negative number into a huge one.
  const int64_t fullTime = DateTimeToUnixMs(serverNow_ + remaining);
  if (remaining <= TimeSpan::zero() || std::cmp_greater_equal(fullTime, event->eventEndTime)) {
    return;
  }
  AddTagged(Draw(NotificationGroup::LocalRaidTokensFull), deviceNow_ + remaining,
            {{"stones", std::to_string(cap)}});
}

void ReminderPlanner::AddRemindersInMinutes() {
  for (const NotificationTemplate* wording :
       DrawForEach(NotificationGroup::LocalRemindInMins, &NotificationTemplate::scheduleMinutes)) {
    // Minutes counts in double, which doesn't convert to the ticks of a TimeSpan by itself, so the
    // rounding is spelled out. A value of 5 gives a wait of 300 seconds.
    AddTagged(wording,
              deviceNow_ + std::chrono::round<TimeSpan>(Minutes(wording->scheduleMinutes)));
  }
}

void ReminderPlanner::AddRemindersAtTime() {
  for (const NotificationTemplate* wording :
       DrawForEach(NotificationGroup::LocalRemindAtTime, &NotificationTemplate::scheduleTime)) {
    // For this group `scheduleTime` is a moment in Unix seconds, not a number of minutes as for
    // returning troops. It is absolute, so it is compared with the device's time directly, and a
    // moment that has passed is dropped.
    const DateTime time = UnixSecondsToDateTime(wording->scheduleTime);
    if (time > deviceNow_) AddTagged(wording, time);
  }
}

void ReminderPlanner::AddTimeLimitedBundle() {
  if (!Online().Live().TimeLimitedBundlesEnabled()) return;
  const std::optional<BundleVariant> shown = GetBundleToShowOnHud(context_);
  if (!shown) return;
  const Minutes notice(context_.Data().Globals().maxMinutesForTimeLimitedBundleNotification);
  const TimeSpan remaining =
      UnixMsToDateTime(static_cast<int64_t>(shown->offer->endTime)) - serverNow_;
  // The reminder falls `notice` ahead of the offer's end. With a notice of 60 minutes and 90 left,
  // it is set for 30 minutes from now; with 60 or less left, it is too late to give one.
  if (remaining <= notice) return;
  const std::string& ownName = shown->offer->nameOverride;
  // A name set on the offer itself goes before the one from the bundle's view data. Either is a
  // key that is translated below.
  const std::string name = ownName.empty() ? GetViewData(context_.Data(), *shown).name : ownName;
  AddTagged(Draw(NotificationGroup::LocalTimeLimitedBundle),
            deviceNow_ + remaining - std::chrono::duration_cast<std::chrono::minutes>(notice),
            {{"tlbname", Lang::Tran(name)}});
}

TimeSpan ReminderPlanner::TimeUntilFull(const config::Resource& full, int64_t harvestTime,
                                        int64_t secondsEach) const {
  // Each missing unit takes `secondsEach`, counted from the last harvest and not from now. With a
  // cap of 10, a stock of 7 and 600 seconds each, it is full 1800 seconds after the harvest; if
  // 500 of them have gone by, 1300 remain. The sum is below zero when that moment has passed,
  // which the callers drop. Working in 64 bits keeps the product from overflowing an int32_t.
  const int64_t missing = int64_t{full.amount} - user_.resources.Get(full.type);
  if (missing <= 0) return {};
  return UnixMsToDateTime(harvestTime) - serverNow_ + std::chrono::seconds(missing * secondsEach);
}

// ---- The wording ----

ReminderPlanner::Templates ReminderPlanner::Candidates(NotificationGroup group) const {
  // The pointers lead into the config's own `notifications`, so that list must stay unchanged
  // while the planner works.
  Templates candidates;
  for (const NotificationTemplate& wording : context_.Data().notifications) {
    if (wording.type == group && Requirements::Eval(wording.requirement(), context_)) {
      candidates.push_back(&wording);
    }
  }
  return candidates;
}

const NotificationTemplate* ReminderPlanner::Draw(const Templates& candidates) const {
  if (candidates.empty()) return nullptr;
  const auto count = static_cast<int32_t>(candidates.size());
  // A lone candidate is taken without asking the random generator.
  const NotificationTemplate* drawn = candidates[count > 1 ? GlobalRandomInteger(0, count) : 0];
  // The player's choice is looked at after the draw, and no other candidate is tried: of two
  // wordings with one switched off, the draw may still give nothing. A wording whose preference is
  // NotificationPrefUnknown can't be switched off.
  const bool switchedOff = Resolve(Config::Features().notificationPrefs, false) && user_.World() &&
                           drawn->preference != config::NotificationPref::NotificationPrefUnknown &&
                           Contains(user_.snsPreference.disabledNotifications, drawn->preference);
  return switchedOff ? nullptr : drawn;
}

template <class When>
ReminderPlanner::Templates ReminderPlanner::DrawForEach(NotificationGroup group,
                                                        When NotificationTemplate::*when) const {
  // Wordings with the same value compete, and one is drawn from each lot. Three with the values
  // 30, 30 and 60 give at most two: one of the first pair, and the last. The map also puts the
  // result in ascending order of the value.
  std::map<When, Templates> byTime;
  for (const NotificationTemplate* wording : Candidates(group)) {
    if (wording->*when > 0) byTime[wording->*when].push_back(wording);
  }
  Templates drawn;
  for (const auto& [time, candidates] : byTime) {
    if (const NotificationTemplate* wording = Draw(candidates)) drawn.push_back(wording);
  }
  return drawn;
}

void ReminderPlanner::Add(const NotificationTemplate* wording, DateTime time,
                          std::vector<Replacement> marks) {
  if (!wording) return;
  const std::string alliance = user_.InAlliance() ? StripMarkup(user_.GetAlliance()->Name()) : "";
  const std::string name = ShownName(user_.Name());
  marks.insert(marks.end(), {{"player", name}, {"playername", name}});
  // Outside an alliance the mark is left out altogether, not replaced by an empty text.
  if (user_.InAlliance()) marks.push_back({"alliance", alliance});
  const auto tran = [&](const std::string& key) {
    // An empty key stands for a text that the wording doesn't have, and stays empty without a
    // lookup.
    return key.empty() ? key : Lang::Tran(key, marks);
  };
  plan_.push_back({.time = time,
                   .title = tran(wording->title),
                   .subtitle = tran(wording->subtitle),
                   .tickerText = tran(wording->tickerText),
                   .bigTitle = tran(wording->bigTitle),
                   .image = Resolve(wording->image, ""),
                   .bigImage = wording->bigImage,
                   .bigLargeIcon = wording->bigLargeIcon,
                   .actions = wording->actions});
  // Without an action of its own the reminder's optional stays empty, which AddTagged() tests.
  if (wording->defaultAction) plan_.back().defaultAction = *wording->defaultAction;
}

void ReminderPlanner::AddTagged(const NotificationTemplate* wording, DateTime time,
                                std::vector<Replacement> marks) {
  // Null must stop here as well as in Add(): with nothing appended, `plan_.back()` below would be
  // an earlier reminder, or no element at all.
  if (!wording) return;
  Add(wording, time, std::move(marks));
  if (wording->id.empty()) return;
  // This is the reminder's own copy of the action, so the tag doesn't get into the config.
  std::optional<config::NotificationAction>& action = plan_.back().defaultAction;
  // A wording without a default action gets a blank one, just to carry the tag.
  if (!action) action.emplace();
  config::NotificationParameter& tag = action->parameters.emplace_back();
  tag.name = "reminderAnalytic";
  tag.value = wording->id;
}

}  // namespace

std::vector<LocalReminderData> PlanReminders(UserProfile& user) {
  return ReminderPlanner(user).Plan();
}

}  // namespace vorn
