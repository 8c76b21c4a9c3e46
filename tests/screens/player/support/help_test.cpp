/*
 * Covers the ways to reach support and the invitation to rate the game. The contact tests call the
 * command's functions directly with small tables or an edited config. The rating test plays a
 * sequence of attacks, battles and answers against one session, where each step depends on what
 * the steps before it left in the user's records.
 */
#include <gtest/gtest.h>

#include "engine/widgets/flaws.h"
#include "model/rewards/user_records.h"
#include "records/config/game.h"
#include "screens/player/support/contact_us_command.h"
#include "screens/player/support/contact_us_dialog.h"
#include "screens/player/support/rate_game_dialog.h"
#include "session/client.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(ContactUs, LabelsThePlayerByWhatHeHasSpent) {
  // A range includes its min but not its max: 19 dollars are "low" and 20 are "high". A vip range
  // goes before a plain one that fits as well, but a vip with 20 dollars has none and takes
  // "high". Outside all ranges, as at 100, the answer is "Clide".
  const std::vector<config::PlayerFeedbackClidesTemplate> ranges = {
      {.min = 0, .max = 20, .clide = "low"},
      {.min = 20, .max = 100, .clide = "high"},
      {.min = 0, .max = 20, .vip = true, .clide = "vip"}};
  const std::tuple<int64_t, bool, const char*> cases[] = {{19, false, "low"},
                                                          {20, false, "high"},
                                                          {19, true, "vip"},
                                                          {20, true, "high"},
                                                          {100, false, "Clide"}};
  for (const auto& [dollars, vip, label] : cases) {
    EXPECT_EQ(ContactUsCommand::GetSpendCategoryClide(ranges, dollars, vip), label) << dollars;
  }
}

TEST(ContactUs, FillsInAndEscapesTheMail) {
  UiScene scene({.editConfig = [](config::GameConfig& game) {
    game.globals->feedbackSubject = {{.value = "[name]: [category] [feedbackId] [kingdom]"}};
    // Without a body the address ends after the subject.
    game.globals->feedbackBody.clear();
  }});
  User().SetName("Jö&cc=+");
  // The letter ö becomes its two UTF-8 bytes, C3 and B6, and the signs that would split the query
  // are escaped too. Nothing stands for [kingdom] here, which leaves the blank before it as the
  // last %20.
  EXPECT_EQ(ContactUsCommand::ComposeMail("7", "codes"),
            "mailto:support@ostvale.example?subject=J%C3%B6%26cc%3D%2B%3A%20codes%207%20");
}

TEST(ContactUs, ListsTheOpenCategoriesInTheirOrder) {
  UiScene scene({.moreConfig = R"(faqCategories { id: "first" order: -1 }
                                  faqCategories { id: "shut" order: -2 requirement_id: "castle-level-4" })"});
  // By its order of -2 "shut" would come first, so "first" in front shows that a category with an
  // unmet requirement is left out.
  EXPECT_EQ(GetHelpCategories(Online().Context()).front()->id, "first");
}

// Whether the player finds the invitation at home after such a battle.
bool IsInvitedAfter(UiScene& scene, bool won) {
  RateGameDialog::ConsiderShowing(won);
  // Popping the queue opens the invitation, if there is one, and its result tells whether there
  // was. The second that follows lets the dialog settle before it is tapped.
  const bool invited = scene.session->Queues().PopCanvasQueue();
  scene.RunSeconds(1);
  return invited;
}

TEST(RateGame, AsksAgainAfterFurtherAttacksUntilHeAgrees) {
  for (const bool ownTemplate : {true, false}) {
    UiScene scene({.editConfig = [&](config::GameConfig& game) {
      // With these limits a single attack is enough, so each call of attack() below makes one more
      // invitation possible.
      game.globals->rateGameCastleLevel = 0;
      game.globals->rateGameBattleCount = 1;
      if (!ownTemplate) game.uiConfig->rateGameDialog_id.clear();
    }});
    Client::Instance().urlOpener = UrlOpener("true");
    const auto attack = [&] {
      User().Records().recentAttacks.emplace_back().timestamp = Online().NowMs();
    };
    const auto answer = [&](bool agrees) {
      EXPECT_EQ(FindFlaws(scene.ui.Object()), std::vector<std::string>());
      // Without a template of its own the invitation has the buttons "first" and "second", where
      // "second" agrees.
      scene.Tap(ownTemplate ? (agrees ? "rate" : "dismiss") : (agrees ? "second" : "first"));
      scene.RunSeconds(1);
    };

    attack();
    // The attack is there, but a lost battle is no moment to ask.
    EXPECT_FALSE(IsInvitedAfter(scene, /*won=*/false));
    ASSERT_TRUE(IsInvitedAfter(scene, true));
    answer(false);
    // After a refusal another victory isn't enough: a further attack has to be recorded first.
    EXPECT_FALSE(IsInvitedAfter(scene, true));

    attack();
    ASSERT_TRUE(IsInvitedAfter(scene, true));
    answer(true);
    attack();
    // Once he has agreed, not even a new attack brings the invitation back.
    EXPECT_FALSE(IsInvitedAfter(scene, true));
  }
}

}  // namespace
}  // namespace vorn
