/*
 * Scrolls through the alliances of an event and checks on which side of the list the user's own is
 * shown as an extra line. It must be there only while the proper line is out of view.
 */
#include <gtest/gtest.h>

#include "model/alliance/alliance_registry.h"
#include "model/context/live_fixture.h"
#include "screens/together/events/points_event_panel.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {
namespace {

TEST(AlliancesOfAnEvent, ShowTheUsersOwnBesideTheListOnlyWhileItIsOutOfView) {
  UiScene scene;
  const liveconfig::LiveConfig& live = SetLive(Online().Context(), EndlessEvent(R"(
      leaderboard { tiers { ranks { min: 1 max: 5 } } tiers { ranks { min: 6 max: 1000 } } })"));
  // The 21st of those that mocked play makes up.
  User().JoinAlliance(Online().Context().Alliances().GetOrCreate("First Set20", "Amber"), nullptr);
  SceneObject& tab = scene.Show(R"(
      <column width="600" height="400"><Panel/>
        <use template="ui/together/events/alliances"/>
      </column>)");
  tab.GetInChildren<PointsEventPanel>()->SetEvent(live.pointsEvents.front());
  auto& table = *tab.GetInChildren<QVPooledUITable>();

  const auto shown = [&](int32_t index) {
    table.ScrollToIndex(index, 0);
    scene.RunSeconds(1);
    return std::pair(scene.Object("ownAbove").IsActive(), scene.Object("ownBelow").IsActive());
  };
  for (const int32_t lastOfPage : {11, 21}) {
    EXPECT_EQ(shown(lastOfPage), std::pair(false, true));
  }
  EXPECT_EQ(shown(22), std::pair(false, false));
  // The row asked for comes last in view: the own row is just below at 21, the last one at 22, and
  // gone over the top at 31. This needs a tab too low for ten rows, so mind its height.
  EXPECT_EQ(shown(31), std::pair(true, false));
}

}  // namespace
}  // namespace vorn
