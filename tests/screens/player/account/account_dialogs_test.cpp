/*
 * Exercises the account dialogs: the test for e-mail addresses, the event sent after a name is
 * submitted, the promo code entry, and the decision whether to offer a choice between profiles.
 * The dialog tests build a UiScene, work the widgets by their ids and then read the user, the
 * tracked events or a label. Simulated time has to run between opening a dialog and using it.
 */
#include <gtest/gtest.h>

#include "engine/widgets/controls/text_input.h"
#include "engine/widgets/text/label.h"
#include "screens/player/account/email_access_dialog.h"
#include "screens/player/account/name_player_dialog.h"
#include "screens/player/account/profile_conflict_dialog.h"
#include "screens/player/account/promo_code_entry_dialog.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(EmailAccess, KnowsAnAddress) {
  // Each false row spoils one thing: a local part or a domain of one character, an ending of six
  // letters or with a digit, no ending, two dots in a row, a second at sign, a blank, or nothing
  // at all.
  const std::pair<const char*, bool> cases[] = {
      {"a.b@cd.ef", true},  {"ADA_1@Mail.Ex-ample.ORG", true},
      {"jö@bü.de", true},   {"a@cd.ef", false},
      {"ab@c.ef", false},   {"ab@cd.museum", false},
      {"ab@cd.e1", false},  {"ab@cd", false},
      {"ab@cd..ef", false}, {"ab@cd@ef.gh", false},
      {"a b@cd.ef", false}, {"", false}};
  for (const auto& [text, valid] : cases) EXPECT_EQ(IsEmailAddress(text), valid) << text;
}

TEST(NamePlayer, ReportsHowTheNameWasChosen) {
  struct Case {
    bool rolls;
    const char* typed;
    const char* source;
  };
  for (const Case& each :
       {Case{false, "", "random"}, Case{true, "", "random"}, Case{true, "Ada", "custom"}}) {
    UiScene scene;
    User().profileExtra.nameChangesAvailable = 1;
    NamePlayerDialog::Show();
    scene.RunSeconds(1);
    auto& input = *scene.Object("input").Get<TextInput>();
    if (each.rolls) scene.Tap("random");
    if (*each.typed) input.SetText(each.typed);
    // With nothing rolled or typed the input stays empty, and the name that must be taken is the
    // one offered as its hint.
    const std::string shown = each.rolls ? input.Text() : scene.TextOf("hint");
    scene.Tap("submitButton");

    EXPECT_EQ(User().Name(), shown);
    const auto changed = std::ranges::find(scene.tracked, "name.changed", &TrackedEvent::name);
    ASSERT_NE(changed, scene.tracked.end());
    EXPECT_EQ(changed->parameters.at("app_funnel_page"), each.source);
    // A roll counts even if the player then types over it, so the third case reports "custom"
    // together with "1".
    EXPECT_EQ(changed->parameters.at("ig_progress"), each.rolls ? "1" : "0");
  }
}

TEST(PromoCode, SendsNoBlanksAndTellsWhenThereIsNoServer) {
  UiScene scene;
  const PromoCodeEntryDialog* entry = PromoCodeEntryDialog::Show();
  const auto submit = [&](const char* code) {
    scene.RunSeconds(1);
    scene.Object("codeEntry").Get<TextInput>()->SetText(code);
    scene.Tap("submitButton");
    scene.RunSeconds(1);
  };
  submit("  ");
  // Blanks alone leave the same dialog open.
  EXPECT_EQ(scene.ui.GetCurrentDialog(), entry);
  submit("OSTVALE");
  EXPECT_EQ(scene.Object("refusal").FindChild("says")->Get<Label>()->Key(),
            "promocode-network-error");
}

TEST(ProfileConflicts, NeedTwoAccountsOfWhichOneIsLoaded) {
  UiScene scene;
  User().clide = "me";
  const std::pair<std::vector<std::string>, bool> cases[] = {
      {{"me"}, false}, {{"one", "other"}, false}, {{"other", "me"}, true}};
  for (const auto& [clides, shown] : cases) {
    // The rows share one session, so the conflicts of the row before have to go first.
    Online().profileConflicts.clear();
    for (const std::string& clide : clides) Online().profileConflicts.push_back({.clide = clide});
    EXPECT_EQ(ProfileConflictDialog::ShouldShowConflicts(), shown) << clides.front();
  }
  // The last row left "other" and "me" in the list, which gave true, so only this setting can turn
  // the answer to false.
  Online().Settings().SetAuthLoginBy(userservice::LoginBy::PELNO);
  EXPECT_FALSE(ProfileConflictDialog::ShouldShowConflicts()) << "he has chosen";
}

}  // namespace
}  // namespace vorn
