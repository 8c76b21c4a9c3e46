/*
 * Checks how a stacker shows toasts, both those added at once and those scheduled to come later.
 * Added ones push out the oldest that isn't sticky, while scheduled ones wait in a queue for their
 * delay and for room. The tests name each toast by a letter and compare the letters shown after a
 * number of frames.
 */
#include "screens/shared/toasts/toast.h"

#include <gtest/gtest.h>

#include "records/config/ui.h"
#include "screens/shared/toasts/toast_stacker.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

struct Toasts : testing::Test {
  // Each is named by a letter, a capital if it is sticky.
  const ObjectTemplate& Look(char name) {
    // Capitals come before small letters in ASCII, so 'S' is below 'a' and makes a sticky toast.
    return scene.WriteTemplate(std::string("<widget name='") + name + "'><Toast sticky='" +
                               (name < 'a' ? "true" : "false") + "'/></widget>");
  }
  std::string Shown() const {
    std::string names;
    for (const auto& toast : stacker.Object().Children()) {
      if (toast->IsActive()) names += toast->name;
    }
    return names;
  }

  UiScene scene;
  ToastStacker& stacker = *scene.Show("<column><ToastStacker/></column>").Get<ToastStacker>();
};

TEST_F(Toasts, TheNewestTwoStayAndAllThatAreSticky) {
  // Sticky toasts stay on top of the two: d pushes out c, e then makes Sde, and f pushes out d but
  // not the older S.
  const std::pair<char, std::string> steps[] = {{'a', "a"},  {'b', "ab"},  {'c', "bc"}, {'S', "cS"},
                                                {'d', "Sd"}, {'e', "Sde"}, {'f', "Sef"}};
  for (const auto& [added, left] : steps) {
    stacker.AddToast(Look(added));
    scene.RunFrames(15);
    EXPECT_EQ(Shown(), left);
    EXPECT_EQ(stacker.Object().Children().size(), left.size());
  }
}

TEST_F(Toasts, ScheduledOnesComeOneAFrameAndPushOutNoneThatIsBeingRead) {
  stacker.ScheduleToast(Look('a'), 2);
  stacker.ScheduleToast(Look('b'), 2);
  scene.RunFrames();
  EXPECT_EQ(Shown(), "a");
  scene.RunFrames();
  EXPECT_EQ(Shown(), "ab");

  // The delay of c is over long before 120 frames, but it still has to wait until a and b have had
  // their time.
  const Toast& late = stacker.ScheduleToast(Look('c'), 2);
  const auto all = stacker.GetActiveOrQueuedToasts([](const Toast&) { return true; });
  ASSERT_EQ(all.size(), 3u);
  EXPECT_EQ(all.back(), &late);
  scene.RunFrames(120);
  EXPECT_EQ(Shown(), "ab");
  scene.RunFrames(20);
  EXPECT_EQ(Shown(), "c");
}

TEST_F(Toasts, ADelayCountsOnlyBehindOtherNews) {
  stacker.ScheduleToast(Look('a'), 2);
  scene.RunFrames();
  // Since a is already shown, b has to wait out its 2 seconds, some 60 frames. Nothing was there
  // before a, so it came on the first frame despite the same delay.
  stacker.ScheduleToast(Look('b'), 2);
  scene.RunFrames(55);
  EXPECT_EQ(Shown(), "a");
  scene.RunFrames(10);
  EXPECT_EQ(Shown(), "ab");
}

TEST_F(Toasts, AScheduledOneStaysForFourSecondsInWhichItIsSeen) {
  stacker.ScheduleToast(Look('a'), 0);
  scene.RunFrames(60);
  // The 300 frames spent hidden don't count. It has been seen for 60 + 60 frames when it is still
  // there, and is gone 20 later.
  stacker.Object().SetActive(false);
  scene.RunFrames(300);
  stacker.Object().SetActive(true);
  scene.RunFrames(60);
  EXPECT_EQ(Shown(), "a");
  scene.RunFrames(20);
  EXPECT_TRUE(stacker.Object().Children().empty());
}

TEST_F(Toasts, AllGoAtOnceAlsoThoseToCome) {
  stacker.AddToast(Look('S'));
  stacker.ScheduleToast(Look('a'), 0);
  stacker.ScheduleToast(Look('b'), 5);
  scene.RunFrames(2);
  stacker.RemoveAll();
  stacker.AddToast(Look('c'));
  // Long enough for b to have come if it were still queued. c was added directly, and so isn't
  // taken away after four seconds.
  scene.RunFrames(200);
  EXPECT_EQ(Shown(), "c");
  EXPECT_EQ(stacker.Object().Children().size(), 1u);
}

TEST_F(Toasts, ARecordLeavesTheTextsThatItLacks) {
  Toast& toast =
      stacker.AddToast(scene.WriteTemplate("<use template='ui/shared/toasts/notification'/>"));
  toast.SetTexts("first", "second");
  // The title is a text key and appears as "Edit". The record has no subtitle, so the one set
  // before stays.
  toast.SetNotification({.title = "hud-edit"});
  EXPECT_EQ(scene.TextOf("title"), "Edit");
  EXPECT_EQ(scene.TextOf("subtitle"), "second");
}

}  // namespace
}  // namespace vorn
