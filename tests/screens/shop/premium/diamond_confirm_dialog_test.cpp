/*
 * Tests when spending diamonds needs a confirmation, and that the dialog reports one answer
 * whichever way it goes. ShouldShow is asked with a small GameData built for each case, while Show
 * runs in a scene.
 */
#include "screens/shop/premium/diamond_confirm_dialog.h"

#include <gtest/gtest.h>

#include "config/game_data.h"
#include "records/config/game.h"
#include "records/config/ui.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(DiamondConfirmDialog, AsksFromTheThresholdOn) {
  // The threshold itself already asks: 99 of 100 does not, 100 does. A threshold of 0 turns the
  // question off even for 5000, and so does an empty dialog id.
  const struct {
    uint32_t threshold;
    int32_t amount;
    const char* dialog;
    bool asks;
  } cases[] = {{100, 99, "ask", false},
               {100, 100, "ask", true},
               {0, 5000, "ask", false},
               {100, -1, "ask", false},
               {100, 100, "", false}};
  for (const auto& each : cases) {
    config::GameConfig game;
    game.mavelAssets.emplace_back().id = "ask";
    game.globals.Ensure().minDiamondConfirmation = each.threshold;
    game.uiConfig.Ensure().diamondConfirmDialog_id = each.dialog;
    const GameData data(std::move(game));
    EXPECT_EQ(DiamondConfirmDialog::ShouldShow(data, each.amount), each.asks)
        << each.amount << " of " << each.threshold;
  }
}

TEST(DiamondConfirmDialog, AnswersOnceHoweverItEnds) {
  UiScene scene;
  for (const std::string_view ending : {"confirm", "close", "destroyed"}) {
    // Keeps every answer rather than the last, so that a second call would be noticed.
    std::vector<bool> answers;
    auto* dialog = DiamondConfirmDialog::Show(1200, "Silver Crystal",
                                              [&](bool yes) { answers.push_back(yes); });
    scene.RunSeconds(1);
    EXPECT_EQ(scene.TextOf("purposeLabel"), "Silver Crystal");
    EXPECT_EQ(scene.TextOf("textLabel"), "Do you really want to spend 1,200 Diamonds?");
    ending == "destroyed" ? dialog->Object().Destroy() : scene.Tap(ending);
    scene.RunSeconds(1);
    // Exactly one entry: true after "confirm", false after the other two endings.
    EXPECT_EQ(answers, std::vector{ending == "confirm"}) << ending;
  }
}

}  // namespace
}  // namespace vorn
