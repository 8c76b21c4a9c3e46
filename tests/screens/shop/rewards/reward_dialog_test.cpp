/*
 * Tests the dialog that claims granted rewards, stashes them or leaves them alone, depending on
 * its mode and the player's answer. CollectionOf builds what the dialog is given and Answer
 * responds to it; the outcome is then read from the player's resources, inventory and switches.
 * Further tests cover the callback that reports the end of the dialog, and the title, which
 * depends on the mode and on the reward's type, source and time.
 */
#include "screens/shop/rewards/reward_dialog.h"

#include <gtest/gtest.h>

#include "config/game_data.h"
#include "engine/input/input.h"
#include "model/context/live_fixture.h"
#include "model/profile/player_info.h"
#include "model/rewards/user_inventory.h"
#include "records/record.h"
#include "screens/shop/inventory/inventory_dialog.h"
#include "session/actions/set_switch_action_runner.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

using config::ResourceType;
using config::RewardSourceType;
using Mode = RewardClaimMode;

// Makes `count` grants from one template. Equal grants share one entry of Counts(), which is why
// the tests look at Counts()[0] and reach a single grant through its `rewards`.
template <class Reward>
std::shared_ptr<RewardDialogCollection> CollectionOf(Reward reward, Mode mode, int count = 1) {
  // Linked before the loop, so that each grant copies a template whose references are already
  // resolved.
  veskel::Link(reward, Data().Root());
  auto collection = std::make_shared<RewardDialogCollection>();
  for (int i = 0; i < count; ++i) {
    auto granted = std::make_shared<commands::RewardTO>();
    granted->rewardTemplate = reward;
    collection->AddReward(std::move(granted), mode);
  }
  return collection;
}

config::CurrencyReward HundredGold(RewardSourceType source = RewardSourceType::Admin) {
  config::CurrencyReward reward;
  reward.sourceType = source;
  reward.resource = config::Resource{.type = ResourceType::Gold, .amount = 100};
  return reward;
}

// Waits a second before the answer so that the dialog can open, and one after it so that the
// dialog can close and its effects arrive. Escape goes through the input service, as it is a key
// and no object to tap.
void Answer(UiScene& scene, std::string_view buttonOrEscape) {
  scene.RunSeconds(1);
  if (buttonOrEscape == "Escape") {
    Service<Input>().PressKey("Escape");
    Service<Input>().ReleaseKey("Escape");
  } else {
    scene.Tap(buttonOrEscape);
  }
  scene.RunSeconds(1);
}

bool IsInventoryOnTop(const UiScene& scene) {
  return dynamic_cast<InventoryDialog*>(scene.ui.GetCurrentDialog()) != nullptr;
}

TEST(RewardDialog, TakesWhatIsNotYetClaimedAsThePlayerAnswers) {
  // Of three grants of 100 gold one is claimed beforehand, so two are left: claiming brings 200
  // gold, stashing a stack of 2. In ClaimOrStash mode Escape chooses neither, and nothing is
  // taken.
  const struct {
    Mode mode;
    const char* answer;
    int claimed, stashed;
    // Stash mode leads on to the inventory, except in the case that sets the switch. Choosing to
    // stash in ClaimOrStash mode doesn't lead there, even without the switch.
    bool opensInventory;
    bool noAutoSwitch = false;
  } cases[] = {
      {Mode::Claim, "ctaButton", 2, 0, false},
      {Mode::Stash, "Escape", 0, 2, true},
      {Mode::Stash, "ctaButton", 0, 2, false, true},
      {Mode::NoClaim, "ctaButton", 0, 0, false},
      {Mode::ClaimOrStash, "leftButton", 0, 2, false},
      {Mode::ClaimOrStash, "rightButton", 2, 0, false},
      {Mode::ClaimOrStash, "Escape", 0, 0, false},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    UiScene scene;
    // Written in each round, also when false, so that no round depends on the one before.
    User().Info().SetSwitch("tutorial-noAutoSpaceBridge", c.noAutoSwitch, /*sendToServer=*/false);
    const int32_t before = User().resources.Get(ResourceType::Gold);
    const auto rewards = CollectionOf(HundredGold(), c.mode, 3);
    rewards->Counts()[0].rewards[1]->claimed = true;

    // The handle turns false once the dialog is destroyed, so the check below needs no pointer to
    // a dead object.
    const Handle<RewardDialog> dialog = RewardDialog::Show(rewards);
    Answer(scene, c.answer);

    EXPECT_FALSE(dialog);
    EXPECT_EQ(User().resources.Get(ResourceType::Gold) - before, 100 * c.claimed);
    const auto& items = User().Inventory().Items();
    EXPECT_EQ(items.empty() ? 0 : items[0].count, c.stashed);
    EXPECT_EQ(IsInventoryOnTop(scene), c.opensInventory);
  }
}

// Or the rewards that wait behind it would never be shown.
TEST(RewardDialog, TellsOnceThatItIsDone) {
  UiScene scene;
  int done = 0;
  const auto show = [&done](RewardSourceType source) {
    return RewardDialog::Show(CollectionOf(HundredGold(source), Mode::Claim), [&done] { ++done; });
  };
  show(RewardSourceType::Admin);
  EXPECT_EQ(done, 0);
  Answer(scene, "Escape");
  EXPECT_EQ(done, 1);

  // Destroyed without any answer, the dialog still reports its end, and only once: 2, not 3.
  show(RewardSourceType::Admin)->Object().Destroy();
  scene.RunSeconds(1);
  EXPECT_EQ(done, 2);

  // For a gift Show returns no dialog, yet it reports the end at once, before any frame has run.
  EXPECT_FALSE(show(RewardSourceType::Gift));
  EXPECT_EQ(done, 3);
}

TEST(RewardDialog, ShowsTheQuestThatASwitchReveals) {
  // A chain of two switches: claiming the reward sets "alliancejoined", which reveals the quest,
  // and the quest's show action sets "faction-confirmed". The second switch therefore proves that
  // the quest was shown.
  UiScene scene({.moreConfig = R"(quests {
    id: "secret" showSwitch_id: "alliancejoined"
    showActions { [com.tavrin.vorn.config.setSwitchAction] { key_id: "faction-confirmed" } }
  })"});
  scene.session->Actions().Register<config::SetSwitchAction>(SetSwitchActionRunner::Run);
  config::SwitchReward reward;
  reward.playerSwitch_id = "alliancejoined";

  // Lies open beneath the reward, so the last check demands that this dialog is closed too.
  InventoryDialog::Show();
  RewardDialog::Show(CollectionOf(reward, Mode::Claim));
  Answer(scene, "leftButton");

  EXPECT_TRUE(User().Info().HasSwitch("alliancejoined"));
  EXPECT_TRUE(User().Info().HasSwitch("faction-confirmed"));
  EXPECT_FALSE(scene.ui.HasDialog()) << "it would be in the way";
}

TEST(RewardDialog, HasTheMostParticularTitle) {
  UiScene scene;
  const auto titleOf = [](auto reward, Mode mode) {
    return RewardDialog::TitleKey(CollectionOf(reward, mode)->Counts()[0]);
  };
  config::ChestReward chest;
  chest.chestId_id = "copper-crystal";
  config::TroopUnlockReward troop;

  EXPECT_EQ(titleOf(HundredGold(), Mode::Claim), "reward-title");
  EXPECT_EQ(titleOf(HundredGold(), Mode::Stash), "reward-title-stash");
  EXPECT_EQ(titleOf(chest, Mode::Stash), "reward-title-stash-crystals");
  EXPECT_EQ(titleOf(troop, Mode::Claim), "reward-title-TroopUnlockReward");
  // The troop's type has a title of its own, as seen above, but the title of the source goes
  // before it.
  troop.sourceType = RewardSourceType::Quest;
  EXPECT_EQ(titleOf(troop, Mode::Claim), "reward-title-Quest");
}

// Supplies of two events share a dialog.
TEST(RewardDialog, NamesTheEventThatAllOfThemAreFrom) {
  UiScene scene;
  SetLive(Online().Context(), R"(
      pointsEvents { id: "first" liveStatus: LiveStatus_Live eventName: "event-banner-days"
                     eventStartTime: 1000 eventEndTime: 2000 }
      pointsEvents { id: "second" liveStatus: LiveStatus_Live eventName: "event-long-siege"
                     eventStartTime: 3000 eventEndTime: 4000 })");
  const auto titleOf = [&scene](int64_t firstEarned, int64_t secondEarned) {
    // Both prizes share an entry although they were earned at different times, so one title has to
    // do for both.
    const auto prizes = CollectionOf(HundredGold(RewardSourceType::PointsEvent), Mode::Stash, 2);
    prizes->Counts()[0].rewards[0]->timestamp = firstEarned;
    prizes->Counts()[0].rewards[1]->timestamp = secondEarned;
    RewardDialog::Show(prizes);
    std::string title = scene.TextOf("title");
    Answer(scene, "ctaButton");
    // Stashing can lead on to the inventory, which must not stay open for the next round.
    scene.ui.CloseAllDialogs();
    scene.RunSeconds(1);
    return title;
  };

  // The time of a prize picks its event: 1100 and 1200 lie in the first (1000 to 2000), 3100 and
  // 3200 in the second (3000 to 4000). 1100 with 3100 touches both, so neither is named.
  EXPECT_EQ(titleOf(1100, 1200), "Banner Days: a prize!");
  EXPECT_EQ(titleOf(3100, 3200), "The Long Siege: a prize!");
  EXPECT_EQ(titleOf(1100, 3100), "Several events: a prize!");
}

}  // namespace
}  // namespace vorn
