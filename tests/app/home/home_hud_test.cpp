// What the home HUD does with the session's queues and the player's experience, in the whole game.
#include <gtest/gtest.h>
#include <malloc.h>

#include <chrono>
#include <string>

#include "app/support/played_game.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/widgets/text/label.h"
#include "model/alliance/alliance_members.h"
#include "model/notifications/notifications_manager.h"
#include "model/profile/player_info.h"
#include "screens/home/canvas_hud.h"
#include "screens/home/canvas_troop_hud.h"
#include "screens/home/visit_hud.h"
#include "screens/home/xp_earned_overlay.h"
#include "screens/together/chat/side_bar.h"
#include "session/session.h"
#include "sim/home/editor/world_editor.h"
#include "sim/home/home_base.h"
#include "sim/home/life/canvas_troop_controller.h"
#include "sim/movement/home/canvas_troop_nav.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/world_entities.h"
#include "ui/bars/bar_symbol.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/root_ui.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

// Each test gets a game of its own, which has reached home and run four seconds more before the
// test's body begins.
struct HomeHud : testing::Test {
  void SetUp() override {
    ASSERT_TRUE(game.RunUntilHome());
    game.RunSeconds(4);
  }

  // Neither lookup is checked before it is dereferenced, so the name has to exist under the HUD
  // and its object has to carry a T.
  template <class T>
  static T& Part(std::string_view name) {
    return *SceneObjectUtils::FindByName(CanvasHud::Find()->Object(), name)->Get<T>();
  }
  static SessionCallbackQueues& Queues() { return Session::Instance().Queues(); }

  PlayedGame game{{.offline = true, .draws = false}};
};

// Both callbacks are queued while the dialog is open, and a second passes without either. RunUntil
// then stops at the first frame that let something out, which shows that one came alone. The
// non-battle callback goes first although it was queued last.
TEST_F(HomeHud, LetsOneCallbackOutInAFrameAndNoneBehindADialog) {
  std::string ran;
  BasicDialog* dialog = BasicDialog::Show("In the way");
  Queues().QueueCanvas([&] { ran += "home "; });
  Queues().QueueNonBattle([&] { ran += "news "; });
  game.RunSeconds(1);
  EXPECT_EQ(ran, "");

  dialog->Close();
  ASSERT_TRUE(game.RunUntil([&] { return !ran.empty(); }));
  EXPECT_EQ(ran, "news ");
  game.RunFrames();
  EXPECT_EQ(ran, "news home ");
}

// With the side bar open, just the callback of priority CoversNothing gets through, although it
// was queued last. The other two are kept, not dropped: they follow once the bar is closed, the
// non-battle one before the canvas one.
TEST_F(HomeHud, LetsOutOnlyWhatCoversNothingWhileHeChats) {
  std::string ran;
  SideBar::Find()->Open();
  Queues().QueueCanvas([&] { ran += "home "; });
  Queues().QueueNonBattle([&] { ran += "news "; });
  Queues().QueueCanvas([&] { ran += "alert "; }, {}, PlayerUi::Priority::CoversNothing);
  game.RunSeconds(1);
  EXPECT_EQ(ran, "alert ");

  SideBar::Find()->Close();
  game.RunSeconds(1);
  EXPECT_EQ(ran, "alert news home ");
}

// The request carries the user's own clide, so the news is about himself. The dialog puts the
// alliance's name into its first line and the comment into its second.
TEST_F(HomeHud, TellsAnApplicantThatHeIsTurnedDown) {
  commands::NotificationTO news{
      .type = commands::NotificationType::AllianceMembership,
      .membership = model::AllianceMembershipRequestTO{.clide = User().clide,
                                                       .status = MembershipStatus::Declined,
                                                       .comment = "We have no bed left.",
                                                       .allianceId = "amber",
                                                       .allianceName = "Amber Hall"}};
  Online().Context().Notifications().Add(std::move(news), NotificationPeriod::Live);
  EXPECT_EQ(game.AwaitDialog(), "Amber Hall can't take you in.\nWe have no bed left.");
}

// The resource is added at once, but for a building the bar and the queued celebration wait until
// the overlay has flown. 25 points then fill a quarter of the bar. The 75 that follow come without
// buildingXpEarned, so nothing has to fly; they make it 100, and level 2 shows almost immediately.
TEST_F(HomeHud, ABuildingsExperienceCountsWhenItHasFlownAndAnyOtherAtOnce) {
  const BarSymbol& bar = Part<BarSymbol>("xpBar");
  const auto flies = [] { return CanvasHud::Find()->Object().GetInChildren<XpEarnedOverlay>(); };
  bool celebrated = false;

  User().resources.Add(config::ResourceType::PlayerXp, 25);
  User().buildingXpEarned.Raise(25, PrimaryWorld()->Entities().FindCastle()->Id());
  Queues().QueuePlayerXP([&] { celebrated = true; });
  game.RunSeconds(1);
  EXPECT_TRUE(flies());
  EXPECT_EQ(bar.Value(), 0);
  EXPECT_FALSE(celebrated);
  game.RunSeconds(2);
  EXPECT_FALSE(flies());
  EXPECT_FLOAT_EQ(bar.Value(), 0.25f);
  EXPECT_TRUE(celebrated);

  User().resources.Add(config::ResourceType::PlayerXp, 75);
  const Label& level = Part<Label>("level");
  EXPECT_TRUE(game.RunUntil([&] { return level.Text() == "2"; }, 1));
}

// One tap may hit both.
TEST_F(HomeHud, ATroopThatIsLookedAtLeavesNoBuildingSelected) {
  // Selects the castle first and then a stroller, as a tap that hits both would. A single Escape
  // has to leave neither a troop selected nor a context open; a building still selected underneath
  // would show as an open context.
  const auto* strollers = PrimaryWorld()->FindComponent<CanvasTroopController>();
  // The troop HUD may be inactive while no troop is selected, so the search has to include
  // inactive objects.
  auto& inspector = *CanvasHud::Find()->Object().GetInChildren<CanvasTroopHud>(Inactive::kInclude);
  FindWorldEditor(User())->Selection().Select(PrimaryWorld()->Entities().FindCastle());
  inspector.SetSelectedEntity(&strollers->Strollers().front()->Entity());
  game.RunSeconds(1);
  game.PressKey("Escape");
  game.RunSeconds(1);
  EXPECT_FALSE(inspector.IsTroopSelected());
  EXPECT_FALSE(CanvasHud::Find()->ContextIsOpen());
}

// The world is dimmed round a selected building, and then by the dialog's veil.
TEST_F(HomeHud, ADialogThatHidesABuildingsMenuLetsTheWorldFlashInNoFrame) {
  // A shade that is absent or inactive lets all light through and counts as 1. Otherwise the light
  // is what its colour's alpha times its final alpha leaves over: 0.8 times 0.5 covers 0.4 and
  // lets 0.6 through.
  const auto light = [](const char* name) {  // that it lets through
    const auto* shade = SceneObjectUtils::FindByName(RootUI::Instance().Object(), name);
    const Widget* widget = shade ? shade->Get<Widget>() : nullptr;
    const bool dims = widget && shade->IsActiveInHierarchy();
    return dims ? 1 - widget->GetColor().a * widget->FinalAlpha() : 1;
  };
  // The shades lie over each other, so their light multiplies: 0.6 behind 0.5 leaves 0.3 of the
  // world's brightness.
  const auto worldsLight = [&] { return light("spotlight") * light("background"); };
  FindWorldEditor(User())->Selection().Select(PrimaryWorld()->Entities().FindCastle());
  game.RunSeconds(1);
  const float before = worldsLight();
  // Makes sure that the world is dimmed at all, or the comparison below would prove nothing.
  EXPECT_LT(before, 0.9f);

  BasicDialog::Show("Too dear");
  // Looks after every step of the change, since a spotlight that goes before the veil has come
  // would brighten the world for a few frames and be gone again by the end.
  for (int frame = 0; frame < 15; ++frame) {
    game.RunFrames();
    EXPECT_LE(worldsLight(), before + 0.01f) << frame;
  }
}

// Each hour has five minutes of frames, with news, a dialog and a trip; the rest is skipped.
TEST_F(HomeHud, HoursAtHomeLeaveMemoryLevel) {
  // glibc counts large blocks that it maps directly in hblkhd and not in uordblks, so both are
  // needed for the heap in use.
  const auto heapInUse = [] {
    return static_cast<int64_t>(mallinfo2().uordblks + mallinfo2().hblkhd);
  };
  // A sanitizer brings its own allocator, and glibc's counters then stay at zero.
  if (heapInUse() == 0) GTEST_SKIP() << "a sanitizer has the heap";
  // A failed ASSERT leaves just this lambda; the test goes on but is marked as failed.
  const auto spendHours = [&](int hours) {
    for (int hour = 0; hour < hours; ++hour) {
      Online().Context().Notifications().toastWanted.Raise({"News", "of the hour"});
      game.RunSeconds(300);
      // The first Escape brings up a dialog at home and the second closes it, so that the trip
      // starts from a clear screen.
      game.PressKey("Escape");
      ASSERT_NE(game.AwaitDialog(), "");
      game.PressKey("Escape");
      StartVisitRoutine("anybody");
      ASSERT_TRUE(game.RunUntil([] { return !CanvasHud::Find() && !Transition::Transitioning(); }));
      Scenes().GoToHomeWorld();
      ASSERT_TRUE(game.RunUntilHome());
      game.Skip(55min);
    }
  };
  // Two hours pass before the first measurement, so that what is loaded once and kept doesn't
  // count as growth. The six hours after it may then add less than 512 KiB together, about 85 KiB
  // each.
  spendHours(2);
  const int64_t before = heapInUse();
  spendHours(6);
  // The home world keeps what each drive of a stroller has made in it: some 200 KB of this.
  EXPECT_LT(heapInUse() - before, 512 * 1024);
}

}  // namespace
}  // namespace vorn
