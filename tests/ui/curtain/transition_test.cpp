/*
 * Checks the curtain that covers the screen while scenes change. Showing it hands out a lock, and
 * the curtain stays until no lock is left; then the release callbacks run and it fades out and is
 * destroyed. Since there is one current curtain behind static calls, a further lock joins it, and
 * an old lock must not touch its successor.
 */
#include "ui/curtain/transition.h"

#include <gtest/gtest.h>

#include "engine/widgets/panels/panel.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

class Curtain : public testing::Test, public UiScene {};

TEST_F(Curtain, StaysUntilItsLastLockEnds) {
  int released = 0;
  Transition::Lock first = Transition::Show(TransitionType::Default);
  EXPECT_EQ(Transition::State(), TransitionState::FadingIn);
  std::optional second = Transition::Show(TransitionType::Battle);
  // The second type is ignored while a curtain is up: both locks hold the same one.
  EXPECT_EQ(first.Curtain(), second->Curtain());
  Transition::WhenReleased([&] { ++released; });

  client.GetScene().Load(WriteTemplate("<object/>"));
  Transition::Lock moved = std::move(first);
  // Releasing twice gives back one hold. If it counted twice, the second lock would lose its
  // curtain here.
  moved.Release();
  moved.Release();
  RunSeconds(1);
  EXPECT_EQ(Transition::State(), TransitionState::FadedIn);
  EXPECT_TRUE(RootUI::IsTouchHittingUI(false));
  EXPECT_EQ(released, 0);

  second.reset();
  // The callback runs within the release itself, before the frame in which the fade begins.
  EXPECT_EQ(released, 1);
  RunFrames();
  EXPECT_EQ(Transition::State(), TransitionState::FadingOut);
  RunSeconds(1);
  EXPECT_FALSE(Transition::Find());
}

TEST_F(Curtain, ALockOfOneThatLeavesMeansNothingToTheNext) {
  bool ran = false;
  Transition::Lock old = Transition::Show(TransitionType::Default);
  const Handle<Transition> leaving = old.Curtain();
  Transition::WhenReleased([&] { ran = true; });
  Transition::ReleaseAllLocks();
  const Transition::Lock lock = Transition::Show(TransitionType::Black);
  old.Release();
  RunSeconds(1);
  // Releasing everything drops the waiting callback without running it. The old lock belongs to
  // the curtain that has left, so its release takes nothing from the new one.
  EXPECT_FALSE(leaving || ran);
  EXPECT_EQ(Transition::State(), TransitionState::FadedIn);
}

TEST_F(Curtain, AnAbandonedLockHoldsUntilAllAreReleased) {
  Transition::DelayTransition(TransitionType::Black);
  RunSeconds(0.5f);
  // The delay is longer than half a second. After that the curtain stays up, with no lock kept
  // here, until everything is released.
  EXPECT_FALSE(Transition::Transitioning());
  RunSeconds(5);
  EXPECT_TRUE(Transition::Transitioning());
  Transition::ReleaseAllLocks();
  RunSeconds(1);
  EXPECT_FALSE(Transition::Transitioning());
}

TEST_F(Curtain, GoesFromWhereItHasGotTo) {
  Transition::Lock lock = Transition::Show(TransitionType::QuickLoad);
  const Panel& panel = *lock.Curtain()->Object().Get<Panel>();
  RunFrames();
  lock.Release();
  RunFrames();
  const float shown = panel.Alpha();
  // Released after a single frame, the curtain has to fade from the little it had reached; a start
  // from full cover would still be near 1.
  EXPECT_LT(shown, 0.9f);
  RunFrames();
  EXPECT_LT(panel.Alpha(), shown);
  RunSeconds(1);
  EXPECT_FALSE(Transition::Find());
}

TEST_F(Curtain, ShowsItsProgress) {
  const Transition::Lock lock = Transition::Show(TransitionType::Vorn);
  // Both ratios are exact in binary and fall on a half, which goes to the even number: 12.5 to 12
  // and 37.5 to 38.
  for (const auto& [ratio, text] : {std::pair{0.125f, "12%"}, {0.375f, "38%"}}) {
    Transition::SetProgress(ratio);
    EXPECT_EQ(TextOf("progressLabel"), text);
  }
  Transition::SetProgress(-1);
  EXPECT_FALSE(Object("progress").IsActive() || Object("progressLabel").IsActive());
}

}  // namespace
}  // namespace vorn
