/*
 * Checks where a tooltip opens beside its widget, what closes it, and who receives the tap or key
 * that does. The fixture is itself the scene, configured with a single tooltip whose button
 * triggers an action that is counted in acted. Anchor shows a 100 by 40 widget at a named place, a
 * tap on it opens the tooltip, and DisplayedTooltip gives access to it.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/widgets/bounds.h"
#include "ui/support/ui_scene.h"
#include "ui/tooltips/tooltip_anchor.h"

namespace vorn {
namespace {

class Tooltips : public testing::Test, public UiScene {
 protected:
  Tooltips()
      : UiScene({.moreConfig = R"(
          tooltipConfigs { id: "tip" title: "Continue" description: "Continue" ctaText: "Continue"
                           actions { [com.tavrin.vorn.config.endBattleAction] {} } })"}) {
    session->Actions().Register<config::EndBattleAction>([this](const auto&) { ++acted; });
  }

  TooltipAnchor& Anchor(std::string_view place, std::string_view position = "auto") {
    return *Show(fmt::format(R"(<widget width='100' height='40' place='{}'>
        <TooltipAnchor tooltipKey='tip' ctaEnabled='true' tooltipPosition='{}'/></widget>)",
                             place, position))
                .Get<TooltipAnchor>();
  }
  Rect Bounds(const Component& shown) const { return WidgetBounds(shown.Object(), ui.Object()); }

  int acted = 0;
};

TEST_F(Tooltips, OpenBesideTheirWidgetAndOnTheScreen) {
  // The position tells where the widget lies as seen from the tooltip. With "belowLeft" at the
  // centre, the widget spans -50 to 50 and -20 to 20, and the tooltip starts at its left edge, 10
  // above its top: {-50, 30}. In the last case it ends at 630, over the widget itself, as there is
  // no room further right.
  const struct {
    std::string place, position;
    std::function<Vector2(Rect)> corner;  // of the tooltip
    Vector2 expected;
  } cases[] = {
      {"bottomLeft", "auto", &Rect::Min, {-530, -360}},
      {"topRight", "auto", &Rect::Max, {530, 360}},
      {"center", "belowLeft", &Rect::Min, {-50, 30}},
      {"center", "aboveRight", &Rect::Max, {50, -30}},
      {"right", "rightAndDown", &Rect::Max, {630, 20}},
  };
  for (const auto& [place, position, corner, expected] : cases) {
    TooltipAnchor& anchor = Anchor(place, position);
    hand.Tap(anchor.Object());
    EXPECT_NEAR(Distance(corner(Bounds(*anchor.DisplayedTooltip())), expected), 0, 1) << position;
    anchor.Object().Destroy();
    RunFrames(3);
  }
}

TEST_F(Tooltips, TheNextTapClosesThemAndStillCounts) {
  TooltipAnchor &left = Anchor("left"), &right = Anchor("right");
  hand.Tap(left.Object());
  RunFrames(3);
  // One tap does two things: it closes the left tooltip and still reaches the right widget, which
  // opens its own.
  hand.Tap(right.Object());
  RunFrames(3);
  EXPECT_FALSE(left.DisplayedTooltip());
  ASSERT_TRUE(right.DisplayedTooltip());

  Tap("cta");
  EXPECT_EQ(acted, 1);
  EXPECT_FALSE(right.DisplayedTooltip());

  // Declared before the scope that uses it, so that it is destroyed after it. The scope lasts to
  // the end of the test.
  const config::InBattleContext battle;
  const ScopedContext inBattle(battle);
  left.ShowTooltip();
  // The anchor asks for the button with ctaEnabled, but within a battle it is hidden all the same.
  EXPECT_FALSE(Object("cta").IsActive());
}

// An Escape goes to the topmost alone: first to the tooltip, then to the dialog below it.
TEST_F(Tooltips, AnEscapeClosesNothingElse) {
  const Handle<SceneObject> dialog = &ShowDialog(R"(<use template='ui/parts/dialog'><BaseDialog/>
      <widget id='anchor' width='100' height='40'><TooltipAnchor tooltipKey='tip'/></widget></use>)");
  RunSeconds(1);
  Tap("anchor");
  RunFrames(3);
  // A Handle turns false when its object is destroyed, so it can be asked after the tooltip has
  // closed.
  const Handle<Tooltip> tooltip = Object("anchor").Get<TooltipAnchor>()->DisplayedTooltip();
  ASSERT_TRUE(tooltip);
  hand.Key("Escape");
  RunSeconds(1);
  EXPECT_FALSE(tooltip);
  EXPECT_TRUE(dialog);
  hand.Key("Escape");
  RunSeconds(1);
  EXPECT_FALSE(dialog);
}

}  // namespace
}  // namespace vorn
