/*
 * Gives controls highlight keys and checks which of them get an arrow and which one owns a key. A
 * key comes from an attribute or from the object's path, such as Menu/Play; a list of active keys
 * then decides where arrows appear.
 */
#include <gtest/gtest.h>

#include "ui/highlights/action_highlight_overlay.h"
#include "ui/highlights/action_highlight_ui.h"
#include "ui/highlights/highlights_manager.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

class Highlights : public testing::Test, public UiScene {
 protected:
  Highlights() {
    Show(R"(<stack name='Menu' place='fill'>
        <widget name='Play' place='left' width='80' height='80'><ActionHighlightUi/></widget>
        <widget name='buy' place='right' width='80' height='80'><VornButton highlightKey='shop'/></widget>
      </stack>)");
    RunFrames(3);
  }
  std::vector<ActionHighlightOverlay*> Arrows() {
    // Arrows follow a change of keys in the next frame, so one is run before they are collected.
    RunFrames();
    return ui.Object().GetAllInChildren<ActionHighlightOverlay>();
  }

  HighlightsManager& highlights = *HighlightsManager::Find();
};

TEST_F(Highlights, EachShownControlWithAnActiveKeyHasAnArrow) {
  highlights.SetUiActiveHighlightKey("shop, Menu/Play");
  EXPECT_EQ(Arrows().size(), 2u);

  highlights.activateUI.Raise("Menu/Play", false);
  ASSERT_EQ(Arrows().size(), 1u);
  // The arrow left is the right-hand one: 600 is 40, half of that control's width, short of 640.
  EXPECT_NEAR(Arrows()[0]->Object().LocalPosition().x, 600, 0.1);
  highlights.activateUI.Raise("Menu/Play", true);
  EXPECT_EQ(Arrows().size(), 2u);

  session->Context().ReevaluateContext();  // no script applies
  EXPECT_EQ(Arrows().size(), 0u);
}

TEST_F(Highlights, AKeyBelongsToTheLastControlThatMayHaveIt) {
  auto& first = Get<ActionHighlightUi>("buy");
  // Refuses to give up its key, so the claim made for Play fails. That claim isn't kept either:
  // once this control takes another key, nobody has "shop" until Menu asks for it.
  first.allowOverride = false;
  HighlightsManager::SetHighlightKeyForObject(Object("Play"), "shop");
  EXPECT_EQ(highlights.GetHighlightNamed("shop"), &first);

  first.SetHighlightKey("other");
  EXPECT_EQ(highlights.GetHighlightNamed("shop"), nullptr);
  HighlightsManager::SetHighlightKeyForObject(Object("Menu"), "shop");
  EXPECT_EQ(&highlights.GetHighlightNamed("shop")->Object(), &Object("Menu"));
}

}  // namespace
}  // namespace vorn
