/*
 * Follows purchases and offers through their requests: consuming a store purchase, starting one,
 * sending timelines, taking a recommended bundle and topping up stones. The tests mostly enter
 * through the model's actions or a command, answer with a scripted reply and look at what was sent
 * or changed. Two ports matter here: the purchase flow, which is told how far a purchase has come,
 * and the curtain, which can hold a request back.
 */
#include "net/commands/offers/purchase_commands.h"

#include <gtest/gtest.h>

#include "model/context/player_actions.h"
#include "model/offers/user_recommended_bundles.h"
#include "net/support/test_client.h"

namespace vorn {
namespace {

// Writes its calls into one string, so a test can compare which steps ran and in which order. It
// knows a price for "pouch" alone, which leaves the amount of other products empty.
struct NotingPurchaseFlow : PurchaseFlow {
  commands::StoreType GetStoreType() const override { return commands::StoreType::APP_STORE; }
  std::optional<LocalPrice> FindPrice(const std::string& skuId) const override {
    return skuId == "pouch" ? std::optional(LocalPrice{"EUR", "1.99"}) : std::nullopt;
  }
  void OnConsume(const std::string& skuId) override { calls += skuId; }
  void FinishAtStore(const StorePurchase&) override { calls += " closed"; }
  void OnConsumeFinished(const commands::RespConsumePurchase& response) override {
    calls += " " + std::string(Name(response.result));
  }

  std::string calls;
};

TEST(ConsumePurchaseCommand, ClosesAPurchaseOnlyWhenTheServerHasSettledIt) {
  // A product that is not in the config goes by its own id and has no price. The purchase is
  // closed at the store only after a reply that neither asks for a retry nor is rejected. With no
  // reply or an error status the flow hears nothing after OnConsume, so the purchase stays open at
  // the store.
  const struct {
    std::string productId, reply, calls, amount;
    bool simulateRejection = false;
  } cases[] = {
      {"store.pouch", "consumePurchase {}", "pouch closed ACCEPTED", "1.99"},
      {"store.other", "consumePurchase {}", "store.other closed ACCEPTED", ""},
      {"store.pouch", "consumePurchase { retry: true }", "pouch ACCEPTED", "1.99"},
      {"store.pouch", "", "pouch", "1.99"},
      {"store.pouch", "status: RespStatus_SERVER_ERROR consumePurchase {}", "pouch", "1.99"},
      {"store.pouch", "consumePurchase {}", "pouch REJECTED", "1.99", true}};
  NotingPurchaseFlow flow;
  TestClient client(
      {.moreConfig =
           R"(inAppPurchaseSkus { id: "pouch" googlePlaySku { value: "store.pouch" } })"});
  for (const auto& c : cases) {
    flow.calls.clear();
    client.tunables.IAP_SimulateServerRejectConsume = c.simulateRejection;

    ConsumePurchaseCommand::CreateAndExecute(client.Online(), flow, {c.productId, "the-receipt"});
    EXPECT_EQ(client.Last().consumePurchase->receiptJson, "the-receipt");
    EXPECT_EQ(client.Last().consumePurchase->localAmount, c.amount);
    client.Answer(c.reply);

    EXPECT_EQ(flow.calls, c.calls);
    // The curtain has to be free again after every outcome, also when no usable reply came.
    EXPECT_EQ(client.curtainLocks, 0);
  }
  // The receipt is sent to the server but must not appear in the log.
  EXPECT_FALSE(client.Logged("the-receipt"));
}

TEST(StartPurchaseCommand, NamesTheBundleAndItsOffer) {
  TestClient client;
  const auto offer = FromText<liveconfig::TimeLimitedBundle>("id: 'summer'");
  // The flow is a temporary that is gone after this statement, so the request has to read the
  // store type during the call and must not keep a reference.
  StartPurchaseCommand::Request(client.Online(), NotingPurchaseFlow(),
                                *client.Data().GetInAppPurchaseBundleById("builder"), &offer);

  const auto& body = *client.Last().startPurchase;
  EXPECT_EQ(std::tuple(body.bundleId, body.timeLimitedBundleId, body.storeType),
            std::tuple("builder", "summer", commands::StoreType::APP_STORE));
  EXPECT_TRUE(client.LastIsRemoteCall());
}

TEST(SetInAppPurchaseTimelinesCommand, WaitsForTheCurtainButNotBeyondTheSession) {
  TestClient client;
  std::function<void()> release;
  // Keeps the callback in place of running it, so the test decides when the curtain is released.
  client.Online().ports.whenCurtainReleased = [&](auto callback) { release = callback; };
  const auto send = [&] {
    client.Context().Actions().SetInAppPurchaseTimelines(
        client.User(), {FromText<model::TimelineStatusTO>("timelineId: 'first-days'")});
  };

  send();
  client.RunFrames();
  EXPECT_TRUE(client.Queued().empty());
  release();
  client.RunFrames();
  EXPECT_EQ(client.Last().setInAppPurchaseTimelines->timers.at(0).timelineId, "first-days");

  send();
  client.Restart();
  // The callback belongs to the session before the restart. Running it now must not queue the old
  // timelines in the new one.
  release();
  client.RunFrames();
  EXPECT_TRUE(client.Queued().empty());
}

TEST(SetInAppPurchaseTimelinesCommand, ThatHasWaitedDoesNotOverwriteANewerOne) {
  TestClient client;
  std::function<void()> release;
  client.Online().ports.whenCurtainReleased = [&](auto callback) { release = callback; };
  client.Context().Actions().SetInAppPurchaseTimelines(client.User(), {{.timelineId = "older"}});

  // The older timelines are released and the newer ones set before a frame has run. Whatever waits
  // for the frame must therefore not put the older list last.
  release();
  client.Online().ports.whenCurtainReleased = [](auto callback) { callback(); };
  client.Context().Actions().SetInAppPurchaseTimelines(client.User(), {{.timelineId = "newer"}});
  client.RunFrames();

  EXPECT_EQ(client.Last().setInAppPurchaseTimelines->timers.at(0).timelineId, "newer");
}

TEST(RequestMachineLearnedBundleCommand, TakesThePreviousBundleAndCountsSilenceAsAnError) {
  TestClient client({.editConfig = [](auto& config) {
    config.machineLearningConfig->requirement_id = "is-lumarch";
  }});
  UserRecommendedBundles& bundles = client.User().RecommendedBundles();
  int updates = 0;
  const Subscription counting = bundles.updated.Subscribe([&] { ++updates; });
  const auto answer = [&](const std::string& reply) {
    client.Context().Actions().RequestMachineLearnedBundle(client.User());
    client.Answer(reply);
  };

  // A reply with an empty body is no news and notifies nobody, whereas a missing reply counts as
  // an error and raises the update once.
  answer("machineLearnedBundle {}");
  EXPECT_EQ(updates, 0);
  answer("");
  EXPECT_EQ(updates, 1);
  // The server may answer that an earlier recommendation still runs. The bundle is then taken from
  // the id and start time in the reply.
  answer(
      R"(machineLearnedBundle { result: RequestMachineLearnedBundleResult_STILL_ON_PREVIOUS_BUNDLE
                                   currentRecommendedBundleId: "newcomer"
                                   currentRecommendedBundleIdStartTime: )" +
      std::to_string(client.Online().NowMs()) + "}");
  ASSERT_TRUE(bundles.GetBundle());
  EXPECT_EQ(bundles.GetBundle()->step.bundle_id, "newcomer");
}

TEST(FreeTopupCommand, AddsAFullStockOfStones) {
  TestClient client;
  client.User().resources.Set(config::ResourceType::Stones, 0);
  client.User().profileExtra.freeBattleStoneTopups = 2;

  client.Context().Actions().FreeTopup(client.User());

  // The amount is 10, which fills the empty stock, and one of the two free topups is used up.
  EXPECT_EQ(client.Last().freeTopup->amount, 10);
  EXPECT_EQ(client.User().resources.Get(config::ResourceType::Stones), 10);
  EXPECT_EQ(client.User().profileExtra.freeBattleStoneTopups, 1);
}

}  // namespace
}  // namespace vorn
