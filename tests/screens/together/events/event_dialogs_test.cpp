/*
 * Checks how the dialogs of events follow what changes around them: whether the user has an
 * alliance, and whether the event is still running when a new round is offered. Each test makes an
 * endless event live, brings the user into the state in question and then reads the dialog on the
 * screen.
 */
#include <gtest/gtest.h>

#include <string>
#include <tuple>

#include "engine/widgets/text/label.h"
#include "model/alliance/alliance_registry.h"
#include "model/context/live_fixture.h"
#include "model/events/user_event_points.h"
#include "model/profile/player_info.h"
#include "records/net/contest.h"
#include "screens/together/events/points_event_panel.h"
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
  // For a user without an alliance the button leads to what the event requires.
  scene.Tap("button");
  scene.RunSeconds(1);
  EXPECT_EQ(scene.TextOf("requirementText"), "Join an alliance");
}

TEST(EventDialogs, WhoIsThrownOutIsNoLongerAskedToTakePart) {
  UiScene scene;
  User().Info().SetSwitch("tutorialfinished", true, /*sendToServer=*/false);
  SetLive(Online().Context(), EndlessEvent("eventType: PointsEventType_Alliance"));
  User().JoinAlliance(Online().Context().Alliances().GetOrCreate("amber", "Amber"), nullptr);
  PointsEventUpcomingDialog::Show(Online().Context().Live().pointsEvents.front(), true);
  scene.RunSeconds(1);
  // Looks the label up anew at each call, because its text changes while the dialog stays open.
  const auto button = [&] { return scene.Object("button").GetInChildren<Label>()->Text(); };
  EXPECT_EQ(button(), "Take part");
  // No frame passes before the next look, so the dialog has to follow the loss of the alliance at
  // once.
  User().SetAllianceMembership(nullptr);
  EXPECT_EQ(button(), "What it takes");
}

TEST(EventDialogs, NoRoundBeginsAfterTheEndOrTheOnlyOne) {
  const std::string another = R"(pointsEvents { id: "another" liveStatus: LiveStatus_Live
                                     eventEndTime: 9000000000000 visibleEndTime: 9000000000000 })";
  const std::string same = "the same";
  // The first value is what is live when the dialog's turn comes. "the same" is never parsed but
  // means that the config is left alone, so the second case fails only for its 0 further rounds.
  for (const auto& [live, rounds, hasBegun] :
       {std::tuple(same, 3, true), {same, 0, false}, {"", 3, false}, {another, 3, false}}) {
    UiScene scene;
    SetLive(Online().Context(), EndlessEvent("totaliserRewards { eventPointsRequired: 10 } "
                                             "maxEventRunThroughs: " +
                                             std::to_string(rounds)));
    User().EventPoints().PopulateFromTOs({{.eventId = "endless", .points = 5}});
    // 5 and 10 make 15, which is past the only milestone at 10, so the round is complete.
    User().EventPoints().Add(10);
    CheckForPrestigeAndShow();
    if (live != same) SetLive(Online().Context(), live);
    // The offer waits in the queue until here, so the event may have gone since the check, and a
    // dialog must not come up for it then.
    scene.session->Queues().PopNonBattleQueue();
    EXPECT_EQ(scene.ui.GetCurrentDialog() != nullptr, hasBegun) << live;
  }
}

}  // namespace
}  // namespace vorn
