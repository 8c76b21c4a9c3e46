/*
 * Checks how the touch router turns pointer, finger and key input into calls on controls. A test
 * hand moves and presses over two squares, "a" on the left and "b" on the right, whose Ear
 * components write each call they get into one shared string. The tests compare that string, so
 * they fix the order of the calls as well as their number. Later tests cover ray casts and an item
 * that is dragged.
 */
#include "engine/widgets/touch/touch_router.h"

#include <gtest/gtest.h>

#include "engine/support/test_hand.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/drag_item.h"
#include "engine/widgets/touch/control.h"
#include "engine/widgets/ui_root.h"

namespace vorn {
namespace {

// Notes every call as the object's name and a word, such as "a.press ". The string is static so
// that the calls of several ears stay in one sequence.
struct Ear : Control {
  static inline std::string heard;

  void Hear(const std::string& what) { heard += Object().name + '.' + what + ' '; }
  void OnHover(bool over) override { Hear(over ? "hover" : "leave"); }
  void OnPress(bool down) override { Hear(down ? "press" : "release"); }
  void OnClick() override { Hear("click"); }
  void OnDoubleClick() override { Hear("double"); }
  void OnWheel(float) override { Hear("wheel"); }
  void OnDragStart() override { Hear("start"); }
  void OnDrag(Vector2) override { Hear("drag"); }
  void OnDragEnd() override { Hear("end"); }
  void OnDragOver(SceneObject& dragged) override { Hear("over:" + dragged.name); }
  void OnDragOut(SceneObject& dragged) override { Hear("out:" + dragged.name); }
  void OnDrop(SceneObject& dragged) override { Hear("drop:" + dragged.name); }
  void OnSelect(bool selected) override { Hear(selected ? "select" : "unselect"); }
  void OnKey(const KeyStroke& stroke) override { Hear(stroke.key); }
};
REGISTER_COMPONENT(Ear);

// Members are initialised in the order they stand in, and a and b are looked up in root, so they
// have to follow it. The squares are centred at -100 and 100, which makes a move by 200 lead from
// one centre to the other.
struct Touching : testing::Test, TestScene {
  // Reading also empties the string, so each comparison sees only what came since the last one.
  // The destructor does the same, because the static string outlives the fixture.
  static std::string Heard() { return std::exchange(Ear::heard, ""); }
  ~Touching() override { Heard(); }

  TestHand hand{*this};
  TouchRouter& router = Service<TouchRouter>();
  SceneObject& root = Make(R"(<root>
    <widget name="a" width="100" height="100" position="-100 0 0"><Ear/></widget>
    <widget name="b" width="100" height="100" position="100 0 0"><Ear/></widget></root>)");
  SceneObject &a = *root.FindChild("a"), &b = *root.FindChild("b");
};

TEST_F(Touching, ATapIsPressReleaseClickAndADragHasNoClick) {
  hand.Tap(a);
  EXPECT_EQ(Heard(), "a.hover a.select a.press a.release a.click ");
  hand.Press();
  hand.MoveBy({3, 0});
  hand.Release();
  // Moving by 3 is still a click and not a drag, and coming soon after the tap it is a double
  // click too. There is no second select, since a is still selected.
  EXPECT_EQ(Heard(), "a.press a.release a.click a.double ");
  hand.input.TurnWheel(1);
  hand.Key("Tab");
  EXPECT_EQ(Heard(), "a.wheel a.Tab ");

  hand.Press();
  hand.MoveBy({200, 0}, 2);
  EXPECT_EQ(router.Hovered(), &b);
  hand.Release();
  RunFrames();
  // During the drag a keeps the touch: b hears only that something is over it and dropped on it.
  // The change of hover is told after the drop, although the router already names b as hovered.
  EXPECT_EQ(Heard(),
            "a.press a.start a.drag a.out:a a.drag b.over:a a.end a.release b.drop:a a.leave "
            "b.hover ");
}

TEST_F(Touching, ADoubleClickPressesNothingElse) {
  hand.Tap(a);
  SceneObject& dialog = Make("<widget name='c' place='fill'><Ear/></widget>", &a);
  Heard();
  const auto click = [&] {
    hand.Press();
    hand.Release();
  };
  click();
  click();
  // The dialog opened under a pointer that had just clicked, so the clicks meant for what was
  // there before must not press it.
  EXPECT_EQ(Heard(), "a.leave c.hover ");
  hand.Tap(b);  // another place can be meant at once
  EXPECT_EQ(Heard(), "c.leave b.hover a.unselect b.select b.press b.release b.click ");
  hand.MoveTo(dialog);
  click();
  EXPECT_EQ(Heard(), "b.leave c.hover b.unselect c.select c.press c.release c.click ");

  dialog.DestroyNow();
  click();
  // The same holds the other way round: what comes to light when the dialog goes is spared until
  // half a second has passed.
  EXPECT_EQ(Heard(), "a.hover ");
  RunSeconds(0.5f);
  click();
  EXPECT_EQ(Heard(), "a.select a.press a.release a.click ");
  router.EndClicksOn(root);
  click();
  EXPECT_EQ(Heard(), "");

  RunSeconds(0.5f);
  hand.Drag(a, {0, 30});
  Heard();
  hand.MoveTo(a);
  click();  // a list is flung again and again
  EXPECT_EQ(Heard(), "a.press a.release a.click ");
}

TEST_F(Touching, TwoFingersPressTwoThingsAndSwitchingOffReleasesThem) {
  const UiRoot& ui = *root.Get<UiRoot>();
  hand.input.Press(ui.ToScreen({}, a), 1);
  hand.input.Press(ui.ToScreen({}, b), 2);
  // A third finger on b, which is held already, must not press it again.
  hand.input.Press(ui.ToScreen({9, 9}, b), 3);
  RunFrames();
  EXPECT_EQ(Heard(), "a.select a.press a.unselect b.select b.press ");
  router.enabled = false;
  RunFrames();
  router.enabled = true;
  // Both were released when the router was switched off, so lifting the finger afterwards must add
  // neither a second release nor a click.
  hand.input.Release(ui.ToScreen({}, a), 1);
  RunFrames();
  EXPECT_EQ(Heard(), "a.release b.release ");
}

TEST_F(Touching, WhatIsNeverDeafHearsTouchesAndKeysWhileAllElseIsSwitchedOff) {
  router.neverDeaf = &b;
  router.enabled = false;
  hand.Tap(a);
  EXPECT_EQ(Heard(), "");
  hand.Tap(b);
  hand.Key("Tab");
  EXPECT_EQ(Heard(), "b.hover b.select b.press b.release b.click b.Tab ");
}

TEST_F(Touching, ARayHitsTheTopmostThatCanBeSeen) {
  // The rays go through the centre of a, so a is found whenever the added widget is passed over. A
  // transparent widget is still hit, but not one in a transparent panel. The 90 wide one ends at
  // -45, which is 55 away from the ray and thus within its reach of 60.
  const std::pair<const char*, const char*> cases[] = {
      {"<widget name='c' place='fill'><TouchArea/></widget>", "c"},
      {"<widget name='c' place='fill' alpha='0'><TouchArea/></widget>", "c"},
      {"<widget name='c' width='90' height='9'><TouchArea reach='60'/></widget>", "c"},
      {"<widget name='c' place='fill' depth='-1'><TouchArea/></widget>", "a"},
      {"<widget name='c' place='fill' scale='0'><TouchArea/></widget>", "a"},
      {"<widget name='c' place='fill'><TouchArea enabled='false'/></widget>", "a"},
      {"<panel alpha='0'><widget place='fill'><TouchArea/></widget></panel>", "a"},
      {"<panel clipping='hard' clip='0 0 9 9'><widget place='fill'><TouchArea/></widget></panel>",
       "a"},
  };
  for (const auto& [xml, hit] : cases) {
    SceneObject& added = Make(xml, &root);
    EXPECT_EQ(router.Raycast(root.Get<UiRoot>()->ToScreen({}, a))->name, hit) << xml;
    added.DestroyNow();
  }
  EXPECT_EQ(router.Raycast({1, 1}), nullptr);
}

TEST_F(Touching, AnItemIsCarriedAndGoesBack) {
  SceneObject& item = Make("<widget width='50' height='50'><DragItem/></widget>", &a);
  SceneObject* surface = nullptr;
  const Subscription onDropped =
      item.Get<DragItem>()->dropped.Subscribe([&](SceneObject* on) { surface = on; });
  hand.MoveTo(item);
  hand.Press();
  hand.MoveBy({200, 0}, 2);
  EXPECT_LT(Distance(item.Position(), b.Position()), 1e-4f);
  hand.Release();
  EXPECT_EQ(surface, &b);
  // Nobody took the item, so it returns to its old parent and place, and the root is left with its
  // two squares.
  EXPECT_EQ(item.Parent(), &a);
  EXPECT_EQ(item.Position(), a.Position());
  EXPECT_EQ(root.Children().size(), 2u);
}

}  // namespace
}  // namespace vorn
