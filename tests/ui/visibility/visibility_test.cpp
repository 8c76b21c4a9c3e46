/*
 * Checks the components that switch objects on and off: by named channel, by a boolean switch, by
 * scale, and while dialogs or speeches are open. The tests act on a component or on scene.ui and
 * then read IsActive, or Alpha where something fades. For the dialog tests a fixture holds one
 * object with HideOnDialog and helpers that open and close dialogs above it.
 */
#include <gtest/gtest.h>

#include "ui/support/ui_scene.h"
#include "ui/visibility/boolean_switcher.h"
#include "ui/visibility/channels.h"
#include "ui/visibility/hide_on_dialog.h"

namespace vorn {
namespace {

TEST(Channels, HideFromTheFirstHiderToTheLast) {
  WidgetScene scene;
  SceneObject& one = scene.Show("<object><ChannelHider channel='hud'/></object>");
  SceneObject& plain = scene.Show("<object><ChannelHidden channel='hud'/></object>");
  SceneObject& fading =
      scene.Show("<object><ChannelHidden channel='hud' alphaTweenTime='0.4'/></object>");
  SceneObject& two = scene.Show("<object/>");
  scene.RunFrames();
  EXPECT_FALSE(plain.IsActive() || fading.IsActive());

  ChannelHider::Set(two, "hud", true);
  // A hider counts once per object however often it is set, so the single false below is enough to
  // release the channel. Until then two keeps it hidden, although one has moved to another
  // channel.
  ChannelHider::Set(two, "hud", true);
  one.Get<ChannelHider>()->SetChannel("other");
  EXPECT_FALSE(plain.IsActive());
  ChannelHider::Set(two, "hud", false);
  scene.RunFrames(2);
  EXPECT_TRUE(plain.IsActive());
  // Two frames into the fade of 0.4 seconds it is half visible, while plain, which has no fade, is
  // simply back.
  EXPECT_NEAR(fading.Get<Widget>()->Alpha(), 0.5, 0.01);

  // A fade-out that is cut short hides nothing; a whole one does.
  one.Get<ChannelHider>()->SetChannel("hud");
  scene.RunFrames();
  // An inactive hider no longer hides, so the fade-out that has just begun is broken off.
  one.SetActive(false);
  scene.RunSeconds(1);
  EXPECT_TRUE(fading.IsActive());
  // The object stays active while it fades and is switched off only when the fade has ended.
  one.SetActive(true);
  EXPECT_TRUE(fading.IsActive());
  scene.RunSeconds(1);
  EXPECT_FALSE(fading.IsActive());
}

TEST(Switchers, SwitchTheirGroups) {
  WidgetScene scene;
  // The switch works in two stages: it turns yes on or off, and the proxy on yes then swaps a and
  // b. The empty name before the comma in enabledWhenFalse is passed over.
  SceneObject& top =
      scene.Show(R"(<object><BooleanSwitcher enabledWhenTrue='yes' enabledWhenFalse=', no'/>
      <object id='yes'><EnableDisableProxy enableOnMyEnable='a' disableOnMyEnable='b'
                                           enableOnMyDisable='b' disableOnMyDisable='a'/></object>
      <object id='no'/><object id='a'/><object id='b'/></object>)");
  const auto shown = [&] {
    std::string names;
    for (const auto& child : top.Children()) names += child->IsActive() ? child->name + ' ' : "";
    return names;
  };
  EXPECT_FALSE(scene.Object("yes").IsActive());
  std::vector<bool> heard;
  const auto listening =
      top.Get<BooleanSwitcher>()->stateChanged.Subscribe([&](bool on) { heard.push_back(on); });
  // Set on the root, the switch reaches the switcher on an object below it.
  BooleanSwitcher::SetSwitch(scene.root->Object(), true);
  EXPECT_EQ(shown(), "yes a ");
  top.Send("ToggleSwitcher");
  EXPECT_EQ(shown(), "no b ");
  EXPECT_EQ(heard, (std::vector{true, false}));
}

TEST(HideOnScaleThreshold, HidesWhatIsTooSmallOnAnyAxis) {
  WidgetScene scene;
  SceneObject& top =
      scene.Show("<object><HideOnScaleThreshold/><object id='objectToHide'/></object>");
  // The smallest axis decides: 0.49 on x alone hides the object, while exactly 0.5 still shows it.
  for (const auto& [scale, shown] :
       {std::pair{Vector3{0.49f, 1, 1}, false}, {{0.5f, 0.6f, 1}, true}}) {
    top.SetLocalScale(scale);
    scene.RunFrames(2);
    EXPECT_EQ(scene.Object("objectToHide").IsActive(), shown);
  }
}

struct HiddenOnDialog : testing::Test {
  void Open() { scene.ShowDialog("<panel><BaseDialog/></panel>"); }
  void Close() {
    scene.ui.CloseCurrentDialog();
    // Gives the dialog time to close before the object is looked at.
    scene.RunSeconds(1);
  }

  UiScene scene;
  // Must stay below scene, which its initializer uses.
  SceneObject& hud = scene.Show("<object><HideOnDialog/></object>");
};

TEST_F(HiddenOnDialog, ComesBackAsItWas) {
  for (const bool shown : {true, false}) {
    hud.SetActive(shown);
    // Two dialogs are opened and one closed, so the object is still hidden. After the last one it
    // returns to the state it had before the first, which may have been inactive.
    Open(), Open(), Close();
    EXPECT_FALSE(hud.IsActive());
    Close();
    EXPECT_EQ(hud.IsActive(), shown);
  }
}

TEST_F(HiddenOnDialog, WaitsForASpeechToo) {
  for (const bool speechFirst : {true, false}) {
    speechFirst ? (scene.ui.OpeningDialogOutside(), Open())
                : (Open(), scene.ui.OpeningDialogOutside());
    Close();
    // A dialog that comes and goes during the speech must not bring the object back. Only the end
    // of the speech does, whichever of the two began first.
    Open(), Close();
    EXPECT_FALSE(hud.IsActive());
    scene.ui.ClosingDialogOutside();
    scene.RunSeconds(1);
    EXPECT_TRUE(hud.IsActive()) << speechFirst;
  }
}

TEST_F(HiddenOnDialog, ComesBackWithADialogThatOutlastsTheSpeech) {
  scene.ui.OpeningDialogOutside();
  Open();
  scene.ui.ClosingDialogOutside();
  EXPECT_FALSE(hud.IsActive());
  Close();
  EXPECT_TRUE(hud.IsActive());
}

TEST_F(HiddenOnDialog, MayLeaveItToAHandler) {
  std::vector<bool> heard;
  // With a handler set, the component leaves the object active and only passes on true for hide
  // and false for show.
  hud.Get<HideOnDialog>()->customHandler = [&](bool hide) { heard.push_back(hide); };
  Open();
  EXPECT_TRUE(hud.IsActive());
  Close();
  EXPECT_EQ(heard, (std::vector{true, false}));
}

}  // namespace
}  // namespace vorn
