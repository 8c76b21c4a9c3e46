#include <gtest/gtest.h>

#include <set>

#include "app/support/played_game.h"
#include "config/game_data.h"
#include "model/profile/player_info.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_profile.h"
#include "platform/application.h"
#include "platform/store/stand_in_store.h"
#include "records/record.h"
#include "screens/shop/store/vorn_iap.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/campaign_world_setup.h"
#include "system/files/packaged_resources.h"
#include "ui/dialogs/root_ui.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

using OrderState = StandInStore::OrderState;

class Purchases : public testing::Test {
 protected:
  // EXPECT rather than ASSERT, because ASSERT returns from the function and a constructor cannot
  // do that.
  Purchases() { EXPECT_TRUE(game.RunUntilHome()); }

  static StandInStore& Store() { return Service<StandInStore>(); }
  static size_t Count(OrderState state) { return Store().Orders(state).size(); }
  static void Buy() {
    Service<VornIAP>().StartPurchase(*Data().GetInAppPurchaseBundleById("diamond-pouch"), {});
  }

  // A failed ASSERT in here only leaves this helper; the calling test goes on with its next line.
  void KillAndStart() {
    game.KillProgram();
    game.StartProgram();
    ASSERT_TRUE(game.RunUntilHome());
  }

  // Takes whatever he is given, and tells how many pouches he has got so far.
  size_t CollectPouches() {
    game.RunSeconds(2);
    // HasFailure ends the loop when a dialog is stuck: AwaitDialog would otherwise time out again
    // and again without end.
    while (RootUI::Instance().HasDialog() && !HasFailure()) {
      game.AwaitDialog();
      game.PressKey("Escape");  // which accepts a reward
      game.RunSeconds(2);
    }
    EXPECT_EQ(game.DifferencesFromGateway(), "");
    // The player starts with 100 of the premium resource and a pouch adds 200, so 500 means (500 -
    // 100) / 200 = 2 pouches. The spend must then be 2 * 199 = 398. A test that changes the
    // balance in another way breaks this sum.
    const int32_t pouches = (User().resources.Get(config::ResourceType::Premium) - 100) / 200;
    EXPECT_EQ(User().Stats().GetStat("iap-spend"), pouches * 199);
    return static_cast<size_t>(pouches);
  }

  // Declared before the game, so it exists for as long as the callback below can write to it.
  int sheets = 0;  // that he has seen; he pays at each
  PlayedGame game{{.draws = false, .setUp = [this](Game&) {
                     Store().showSheet = [this](const auto&, const auto& answer) {
                       ++sheets;
                       answer(true);
                     };
                   }}};
};

// All rounds share one player and one store, so consumed orders pile up and each round is measured
// against the count before it. The kill comes one frame later each time, until a round gets as far
// as consumption.
TEST_F(Purchases, KilledInAnyFrameHeGetsOnceWhatHeHasPaidFor) {
  std::set<std::string> stages;
  for (int frames = 0; !stages.contains("consumed"); ++frames) {
    ASSERT_LT(frames, 60);
    const size_t before = Count(OrderState::Consumed);
    Store().faults.delaySeconds = 0.05f;  // a frame between the verdict and the consumption
    Buy();
    game.RunFrames(frames);
    const bool consumed = Count(OrderState::Consumed) > before;
    // A consumed order is no longer listed as Paid, so both states count. Whatever is Paid belongs
    // to this round, since the last one ended by asserting that none was left.
    const bool paid = consumed || Count(OrderState::Paid) > 0;
    const bool granted = User().Stats().GetStat("iap-count") > static_cast<int64_t>(before);
    // The furthest stage wins, so the order of these conditions matters: a consumed order has been
    // granted and paid, too.
    stages.insert(consumed ? "consumed" : granted ? "granted" : paid ? "paid" : "unpaid");

    KillAndStart();
    // The bool adds 0 or 1. With 2 orders consumed before, a kill after payment must lead to 3
    // pouches, and a kill before it leaves 2.
    ASSERT_EQ(CollectPouches(), before + paid) << "killed after frames: " << frames;
    ASSERT_EQ(Count(OrderState::Consumed), before + paid);
    ASSERT_EQ(Count(OrderState::Paid), 0u);
  }
  // Shows that the kills really fell into each stage; otherwise the loop could pass without having
  // tried the gaps between them.
  EXPECT_EQ(stages, (std::set<std::string>{"unpaid", "paid", "granted", "consumed"}));

  for (const StoreOrder& order : Store().Orders(OrderState::Consumed)) {
    for (const std::string& line : game.log.Lines()) {
      ASSERT_EQ(line.find(order.token), std::string::npos) << line;
      ASSERT_EQ(line.find(order.signature), std::string::npos) << line;
    }
  }
}

TEST_F(Purchases, OneThatTheGatewayCannotVerifyStaysAtTheStoreUntilItCan) {
  // Without its store keys the gateway can't verify an order. It then stays Paid, neither granted
  // nor consumed, and the restart delivers it without a second purchase.
  std::filesystem::remove_all(game.gateway.Data().PathOf(Gateway::kStoreKeysFolder));
  Buy();
  EXPECT_EQ(game.AwaitDialog(), "Your purchase couldn't be confirmed");
  EXPECT_EQ(User().Stats().GetStat("iap-count"), 0);
  EXPECT_EQ(Count(OrderState::Paid), 1u);
  KillAndStart();
  EXPECT_EQ(CollectPouches(), 1u);
}

TEST_F(Purchases, WhatAnotherAccountHasPaidForWaitsForIt) {
  Buy();
  ASSERT_TRUE(game.RunUntil([] { return Count(OrderState::Paid) == 1; }));
  const AuthSettings& identity = game.Program().process.authSettings;
  // Copies, because the settings belong to the program that is killed on the next line.
  const std::string pelno = identity.Pelno(), clide = identity.Clide();
  game.KillProgram();

  game.StartProgram();
  // Cleared before the login, so that the game comes home as somebody else while the order still
  // waits at the store.
  game.Program().process.authSettings.Clear();
  ASSERT_TRUE(game.RunUntilHome());
  game.RunSeconds(5);
  EXPECT_FALSE(RootUI::Instance().HasDialog());
  EXPECT_EQ(Count(OrderState::Paid), 1u);
  // The same product can't be bought while the other account's order is open, and the player is
  // told why.
  Buy();
  EXPECT_TRUE(game.AwaitDialog().starts_with("You have paid for this on another island"));

  game.Program().process.authSettings.Update(pelno, clide);
  KillAndStart();
  EXPECT_EQ(CollectPouches(), 1u);
}

TEST_F(Purchases, OneThatNeedsApprovalArrivesAtTheNextStart) {
  game.Program().settings.simulateAskToBuyInSandbox.Set(true);
  // Saved, since the setting has to survive the kill that follows.
  game.Program().settings.Save();
  KillAndStart();
  Buy();
  EXPECT_EQ(game.AwaitDialog(), "Somebody still has to approve this purchase.");
  game.Tap("Close");
  EXPECT_EQ(CollectPouches(), 0u);
  KillAndStart();
  EXPECT_EQ(CollectPouches(), 1u);

  // Or later, but never under a curtain in the middle of a battle.
  Buy();
  EXPECT_EQ(game.AwaitDialog(), "Somebody still has to approve this purchase.");
  game.Tap("Close");
  Scenes().GoToWorldSetup(std::make_unique<CampaignWorldSetup>(
      Online().Host(), *Data().GetCampaignLevelById("lone-watch")));
  ASSERT_TRUE(
      game.RunUntil([] { return Scenes().AtBattle() && !Scenes().TravellingOrTransitioning(); }));
  // Makes the game look at its orders in the middle of the battle. For five seconds no transition
  // may start; the second pouch is handed over only at home.
  Service<VornIAP>().QueryInventory();
  EXPECT_FALSE(game.RunUntil([] { return Transition::Transitioning(); }, /*maxSeconds=*/5));
  Scenes().GoToHomeOrLastAttack();
  ASSERT_TRUE(game.RunUntilHome());
  EXPECT_EQ(CollectPouches(), 2u);
}

TEST_F(Purchases, WhatIsPublishedWhileHePlaysCanBeBoughtAfterTheNextLogin) {
  auto config =
      veskel::FromBytes<config::GameConfig>(PackagedResources().ReadRequired("gameconfig"));
  config::InAppPurchaseSku& product = config.inAppPurchaseSkus.emplace_back();
  product = *Data().GetInAppPurchaseSkuById("diamond-pouch");
  product.id = "new-pouch";
  product.googlePlaySku[0].value = "ostvale.new_pouch";
  // The bundle keeps its id, which Buy looks up, and only points to the new product. Buy therefore
  // needs the config of the new login to reach it.
  for (auto& bundle : config.inAppPurchaseBundles) {
    if (bundle.id == "diamond-pouch") bundle.sku_id = product.id;
  }
  game.gateway->Publish(config);
  Service<Application>().restart();
  // Waits for the old session to go first, as the home that is still open could satisfy
  // RunUntilHome at once.
  ASSERT_TRUE(game.RunUntil([] { return !Session::Find(); }) && game.RunUntilHome());
  Buy();
  EXPECT_TRUE(game.RunUntil([] { return Count(OrderState::Consumed) == 1; }));
}

TEST_F(Purchases, WhatTheServersConfigLacksComesLaterAndHeIsTold) {
  std::function<void(bool)> pay;
  // Keeps the answer instead of giving it, which holds the payment open while the config changes.
  Store().showSheet = [&](const auto&, const auto& answer) { pay = answer; };
  Buy();
  ASSERT_TRUE(game.RunUntil([&] { return pay != nullptr; }));
  const auto whole =
      veskel::FromBytes<config::GameConfig>(PackagedResources().ReadRequired("gameconfig"));
  auto config = whole;
  std::erase_if(config.inAppPurchaseBundles,
                [](const auto& bundle) { return bundle.id == "diamond-pouch"; });
  game.gateway->Publish(config);
  game.Skip(std::chrono::hours(25));  // by then the gateway has forgotten the player's own
  pay(true);
  EXPECT_TRUE(game.AwaitDialog().starts_with("Thank you!"));
  // Taking the problem is needed, because the game's destructor fails the test for those left in
  // the log.
  EXPECT_EQ(game.log.TakeProblems().size(), 1u);  // the gateway's
  game.gateway->Publish(whole);
  KillAndStart();
  EXPECT_EQ(CollectPouches(), 1u);
}

TEST_F(Purchases, WhoeverGetsNoAnswerAndTriesAgainPaysOnce) {
  // The stall hits before the sheet opens, so the first try costs nothing: one sheet in all,
  // though Buy is called twice.
  game.gateway->faults.Add("gameservice", LineFault::Stall, 2);
  Buy();
  game.RunSeconds(31);
  EXPECT_TRUE(game.AwaitDialog().ends_with("try again."));
  game.PressKey("Escape");
  Buy();
  ASSERT_TRUE(game.RunUntil([this] { return sheets > 0; }));
  EXPECT_EQ(CollectPouches(), 1u);
  EXPECT_EQ(sheets, 1);
}

// Three refusals in a row: a bundle the gateway doesn't know, a store that fails once and a banned
// player. The sheet count stays 0 through all of them.
TEST_F(Purchases, WhatIsRefusedNeverReachesThePayment) {
  config::InAppPurchaseBundle withdrawn = *Data().GetInAppPurchaseBundleById("diamond-pouch");
  // Changed in a copy, so the client starts a purchase which only the server can turn down.
  withdrawn.id = "unknown-to-the-server";
  Service<VornIAP>().StartPurchase(withdrawn, {});
  Buy();  // too soon after it
  EXPECT_TRUE(game.AwaitDialog().ends_with("(This offer has ended)"));
  game.Tap("Continue");
  game.RunSeconds(2);
  EXPECT_TRUE(game.Program().IsAtHome());

  Store().faults.failures = 1;
  Buy();
  EXPECT_TRUE(game.AwaitDialog().starts_with("Don't worry, you haven't been charged!"));
  game.Tap("Continue");
  game.RunSeconds(2);

  Online().Context().clientFeatures.DebugForceFeatureEnabled(ClientFeatureType::CanBanIAP, true);
  User().Info().iapBanned = true;
  Buy();
  EXPECT_TRUE(game.AwaitDialog().starts_with("You can't buy anything more"));
  EXPECT_EQ(sheets, 0);
}

}  // namespace
}  // namespace vorn
