#include <gtest/gtest.h>

#include "model/context/live_fixture.h"
#include "model/events/user_event_points.h"
#include "model/profile/player_info.h"
#include "records/net/contest.h"
#include "screens/together/events/points_event_upcoming_dialog.h"
#include "screens/together/events/prestige_dialog.h"
#include "session/session.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(EventDialogs, AnEventOfAlliancesTellsThatItTakesOne) {
  UiScene scene;
  User().Info().SetSwitch("tutorialfinished", true, /*sendToServer=*/false);
  SetLive(Online().Context(), EndlessEvent("eventType: PointsEventType_Alliance"));
  PointsEventUpcomingDialog::Show(Online().Context().Live().pointsEvents.front(), true);
  scene.RunSeconds(1);
  scene.Tap("button");
  scene.RunSeconds(1);
  EXPECT_EQ(scene.TextOf("requirementText"), "Join an alliance");
}

TEST(EventDialogs, NoRoundBeginsAfterTheEnd) {
  for (const bool isOver : {false, true}) {
    UiScene scene;
    SetLive(Online().Context(), EndlessEvent("maxEventRunThroughs: 3 "
                                             "totaliserRewards { eventPointsRequired: 10 }"));
    User().EventPoints().PopulateFromTOs({{.eventId = "endless", .points = 5}});
    User().EventPoints().Add(10);
    CheckForPrestigeAndShow();
    if (isOver) SetLive(Online().Context(), "");
    scene.session->Queues().PopNonBattleQueue();
    EXPECT_EQ(scene.ui.GetCurrentDialog() == nullptr, isOver);
  }
}

}  // namespace
}  // namespace vorn
