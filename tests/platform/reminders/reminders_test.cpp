/*
 * Checks which local reminders PlanReminders makes for the current user and how long each one
 * waits. Each test opens a SessionScene, changes the user, the live data or the config behind it,
 * and compares the waits of the reminders whose text matches. The game state is set by the
 * server's time while the waits are counted from DeviceClock, so a mix-up of the two clocks shows
 * as a wrong wait. The last test also follows the plan into the file that LocalReminders writes.
 */
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "config/game_data.h"
#include "foundation/time/device_clock.h"
#include "foundation/time/server_time.h"
#include "model/profile/user_profile.h"
#include "platform/reminders/local_reminders.h"
#include "platform/reminders/reminder_plan.h"
#include "records/config/live.h"
#include "session/support/session_scene.h"
#include "sim/home/home_base.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;
using Waits = std::vector<TimeSpan>;

// From now until each reminder whose text holds `part`.
Waits WaitsFor(std::string_view part) {
  // The waits keep the order of the plan. An empty result means that no subtitle holds the text,
  // so a shorter `part` makes the check for absence wider.
  Waits waits;
  for (const LocalReminderData& reminder : PlanReminders(User())) {
    if (reminder.subtitle.find(part) == std::string::npos) continue;
    waits.push_back(reminder.time - DeviceClock::Now());
  }
  return waits;
}

// The harvest time is stored in Unix milliseconds, and `sinceHarvest` is the part of the recharge
// that has already gone by.
void SetFuel(int32_t amount, TimeSpan sinceHarvest) {
  User().resources.Set(config::ResourceType::Stones, amount);
  User().profileExtra.stonesHarvestTime = DateTimeToUnixMs(Online().Context().Now() - sinceHarvest);
}

TEST(Reminders, TellWhenTheFuelIsFullUnlessThatIsSwitchedOff) {
  SessionScene scene;
  SetFuel(10, 100s);
  // 10 is the full amount, as the text below says, so there is nothing left to wait for.
  EXPECT_EQ(WaitsFor("Fuel"), Waits());
  SetFuel(7, 100s);
  // Three are missing at 300 s each, which makes 900 s; 100 s are over, so 800 s remain.
  EXPECT_EQ(WaitsFor("All 10 Fuel"), Waits{3 * 300s - 100s});
  // The fuel stays at 7, so only the switched-off preference can be what silences the reminder.
  User().snsPreference.disabledNotifications = {config::NotificationPref::StonesNotification};
  EXPECT_EQ(WaitsFor("Fuel"), Waits());
}

TEST(Reminders, TellWhenTheRaidTokensAreFullByTheDevicesClock) {
  SessionScene scene;
  // Puts the server ten hours ahead of the device. A plan that took server times as they are would
  // give waits ten hours too long.
  ServerTime::Instance().AddDebugMinutes(600);
  const int64_t now = DateTimeToUnixMs(Online().Context().Now());
  liveconfig::LiveConfig live;
  liveconfig::PointsEvent& event = live.pointsEvents.emplace_back();
  event.liveStatus = liveconfig::LiveStatus::Live;
  event.visibleStartTime = event.eventStartTime = static_cast<uint64_t>(now - 1);
  // The event has 1200 s left to run, which is the limit for both checks below.
  event.visibleEndTime = event.eventEndTime = static_cast<uint64_t>(now + 1'200'000);
  event.allianceRaidConfig =
      liveconfig::AllianceRaidConfig{.maximumRaidTokens = 5, .raidTokenRechargeTimeSeconds = 600};
  event.allianceRaidBases.emplace_back();
  Online().Context().SetLive(live);
  User().resources.Set(config::ResourceType::AllianceRaidToken, 3);
  User().profileExtra.allianceRaidTokenHarvestTime = now - 100'000;
  // Two tokens at 600 s each, less the 100 s gone by, are full after 1100 s, still within the
  // event.
  EXPECT_EQ(WaitsFor("all 5 raid tokens"), Waits{2 * 600s - 100s});
  User().profileExtra.allianceRaidTokenHarvestTime = now;  // not before the event is over
  // Now the two tokens need the whole 1200 s. Full at the very end of the event is already too
  // late.
  EXPECT_EQ(WaitsFor("raid tokens"), Waits());
  // The shift was made on the shared ServerTime instance, so it is taken back for the tests that
  // follow.
  ServerTime::Instance().AddDebugMinutes(-600);
}

TEST(Reminders, TellOfWorkThatLastsASecondOrMore) {
  SessionScene scene;
  EntityBuilding& castle = *FindHomeTileWorld(User())->Entities().FindCastle()->Building();
  castle.StartUpgrade(castle.FindNextLevel());
  // Comes after StartUpgrade in order to replace the times of the real upgrade: 60 s of work that
  // began 59 s ago leave 1 s.
  castle.SetWorkStartTime(60, Online().Context().Now() - 59s);
  EXPECT_EQ(WaitsFor("has reached level 2"), Waits{1s});
  // Here only half a second is left, which is too short for a reminder.
  castle.SetWorkStartTime(60, Online().Context().Now() - 59500ms);
  EXPECT_EQ(WaitsFor("has reached"), Waits());
}

TEST(Reminders, TellOfAnOfferAnHourBeforeItsEnd) {
  liveconfig::LiveConfig live;
  SessionScene scene({.editConfig = [](config::GameConfig& config) {
    config.uiConfig->timeLimitedBundleDialog_id = "settings-dialog";  // offers need some dialog
  }});
  liveconfig::TimeLimitedBundle& offer = live.timeLimitedBundles.emplace_back();
  offer.id = offer.bundle = "market-basket";
  offer.liveStatus = liveconfig::LiveStatus::Live;
  // An hour before an end that is 61 minutes away is one minute from now.
  offer.endTime = DateTimeToUnixMs(Online().Context().Now() + 61min);
  Online().Context().SetLive(live);
  EXPECT_EQ(WaitsFor("ends soon"), Waits{1min});
  // Moves the clock to exactly an hour before the end: the time to remind has come, so it is no
  // longer planned.
  scene.Pass(1min);
  EXPECT_EQ(WaitsFor("ends soon"), Waits());
}

TEST(Reminders, OfTheConfigComeOnceForEachTimeAndCarryTheirTag) {
  SessionScene scene({.moreConfig = R"(
    notifications { id: "a" type: NotificationGroup_LocalRemindInMins scheduleMinutes: 60 subtitle: "reminder-title" }
    notifications { id: "b" type: NotificationGroup_LocalRemindInMins scheduleMinutes: 60 subtitle: "reminder-title" }
    notifications { id: "c" type: NotificationGroup_LocalRemindInMins scheduleMinutes: 90 subtitle: "reminder-title"
                    requirement_id: "never" }
    notifications { id: "past" type: NotificationGroup_LocalRemindAtTime scheduleTime: 9 subtitle: "reminder-title" }
    notifications { id: "far" type: NotificationGroup_LocalRemindAtTime scheduleTime: 4000000000 subtitle: "reminder-title"
                    defaultAction { parameters { name: "open" value: "shop" } } })"});
  // "a" and "b" fall on the same minute and text and give one reminder, "c" is held back by its
  // requirement, and the time of "past" is over. "far" has a fixed time in Unix seconds, so its
  // wait has to be worked out from now.
  EXPECT_EQ(WaitsFor("Ostvale"),
            (Waits{60min, UnixSecondsToDateTime(4'000'000'000) - DeviceClock::Now()}));

  Folder& data = scene.client.machine.persistentData;
  scene.session->Keep<LocalReminders>(*scene.session);
  scene.RunFrames();
  // Running frames alone writes nothing; it takes the event below.
  EXPECT_FALSE(data.Has("stand_ins/reminders.json"));
  Online().Context().events.remindersChanged.Raise();
  scene.RunFrames();
  EXPECT_TRUE(data.Has("stand_ins/reminders.json"));

  // Removed so that the file read next can only come from Stop, which writes the plan once more.
  data.Delete("stand_ins/reminders.json");
  scene.session->Stop();
  auto file = nlohmann::json::parse(data.ReadRequired("stand_ins/reminders.json"));
  // The notification's id is added after the parameters that the config gave, so those must
  // survive in front of it.
  EXPECT_EQ(file["reminders"].back()["defaultAction"]["parameters"],
            nlohmann::json::parse(R"([{"name": "open", "value": "shop"},
                                      {"name": "reminderAnalytic", "value": "far"}])"));
}

}  // namespace
}  // namespace vorn
