/*
 * Follows an alliance's result in an event that has just ended, through two dialogs that both show
 * it. News that comes while a dialog is open has to appear in its text without any frame in
 * between.
 */
#include "screens/together/events/points_event_upcoming_dialog.h"

#include <gtest/gtest.h>

#include <chrono>

#include "config/access/live_config_handle.h"
#include "config/operations/live_records.h"
#include "foundation/collections/lists.h"
#include "model/events/user_event_points.h"
#include "model/profile/user_profile.h"
#include "records/config/game.h"
#include "records/net/contest.h"
#include "screens/together/events/points_events_dialog.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

TEST(PointsEventUpcomingDialog, TellsWhichPlaceTheAllianceHas) {
  // Clears what the features require, so that the new user of the test isn't kept from them.
  UiScene scene({.editConfig = [](config::GameConfig& game) {
    for (auto& feature : game.clientFeatures) feature.requirement_id.clear();
  }});
  liveconfig::LiveConfig live = Online().Live().BakedConfig();
  Republish(live, Online().Context().Now() - 71h);  // the raid has just ended
  Online().Live().ReceiveUpdate(live);
  // Points into the local config, which therefore has to stay alive and unchanged until the end of
  // the test.
  const auto* raid =
      Find(live.pointsEvents, [](const auto& event) { return event.id == "long-siege"; });
  ASSERT_TRUE(raid);
  UserEventPoints& points = User().EventPoints();
  points.PopulateFromTOs({{.eventId = raid->id, .points = 299'000}});
  const model::MyAllianceLeaderboardEntryTO first{.rank = 1};
  points.SetMyAllianceLeaderboardEntry(&first);
  ASSERT_TRUE(PointsEventUpcomingDialog::Show(*raid, /*shouldOpenNew=*/true));
  // A thousand points make one Breach, so 299,000 are shown as 299.
  EXPECT_EQ(scene.TextOf("result"), "1st place, 299 Breaches");

  points.TakeNews({.eventId = raid->id, .points = 300'000});
  // The news brings points but no rank, so the text no longer claims the first place.
  EXPECT_EQ(scene.TextOf("result"), "Your alliance's result: 300 Breaches");
  scene.ui.CloseAllDialogs();
  scene.RunSeconds(1);
  ASSERT_TRUE(PointsEventsDialog::Show(*raid));
  points.TakeNews({.eventId = raid->id, .points = 301'000});
  EXPECT_EQ(scene.TextOf("result"), "Your alliance's result: 301 Breaches");
}

}  // namespace
}  // namespace vorn
