/*
 * Checks the life of a bundle that the server recommends: asking for it, waiting, showing it,
 * pausing and asking again. A fake server counts the requests, and the tests supply the answers
 * themselves and move the clock. Nothing ticks in between, so state changes show up when the
 * bundles are queried, after a login or after a purchase.
 */
#include "model/offers/user_recommended_bundles.h"

#include <gtest/gtest.h>

#include <chrono>

#include "model/context/demo_player.h"
#include "model/context/player_actions.h"
#include "records/net/base_ops.h"

namespace vorn {
namespace {

using std::chrono::minutes;

// The demo recommends bundles from castle level 3 on: for two days, and a third one passes before
// the next. It waits half an hour for the server.
struct RecommendedBundlesTest : testing::Test, DemoPlayer {
  struct CountingActions : PlayerActions {
    int requests = 0;
    void RequestMachineLearnedBundle(UserProfile&) override { ++requests; }
  };

  RecommendedBundlesTest() {
    // The context takes ownership, and the plain pointer stays behind only to read the count.
    context.ports.actions = std::unique_ptr<PlayerActions>(actions);
    context.ports.makeHomeWorld = nullptr;  // the player keeps the one there is
  }

  // Stores the profile and loads it again, so only what is written to the record survives.
  void LogIn() { user.PopulateFromTO(user.PopulateToTO(), false); }
  int64_t Now() const { return DateTimeToUnixMs(now); }

  CountingActions* actions = new CountingActions;
  UserRecommendedBundles& bundles = user.RecommendedBundles();
};

TEST_F(RecommendedBundlesTest, AreForThosePlayersOnly) {
  World().castleLevel = 2;
  LogIn();
  EXPECT_FALSE(bundles.ValidForUse());
  // An answer that nobody asked for must not bring an offer to a player whose castle is too low.
  bundles.SetBundleIdFromServer("newcomer", Now());
  EXPECT_FALSE(bundles.GetBundle());
  EXPECT_EQ(actions->requests, 0);
}

TEST_F(RecommendedBundlesTest, StandForAWhile) {
  LogIn();
  EXPECT_EQ(actions->requests, 1);
  // While the answer is awaited the recommendations are valid for use although there is no bundle
  // yet.
  EXPECT_TRUE(bundles.ValidForUse());
  EXPECT_FALSE(bundles.GetBundle());

  bundles.SetBundleIdFromServer("newcomer", Now());
  ASSERT_TRUE(bundles.GetBundle());
  EXPECT_EQ(bundles.GetBundle()->step.bundle()->id, "newcomer");
  EXPECT_EQ(bundles.GetBundle()->visibleEnd, now + minutes(2 * 24 * 60));

  now += minutes(24 * 60);
  LogIn();  // the offer survives
  EXPECT_TRUE(bundles.GetBundle());
  // Exactly two days after the answer the offer is over: the end isn't part of its span.
  now += minutes(24 * 60);
  EXPECT_FALSE(bundles.GetBundle());
  EXPECT_TRUE(bundles.ValidForUse());
  EXPECT_EQ(actions->requests, 1);
  // Three days and a minute have passed since the answer. The query itself sends the next request,
  // as the count shows.
  now += minutes(24 * 60 + 1);
  EXPECT_TRUE(bundles.ValidForUse());
  EXPECT_EQ(actions->requests, 2);
}

TEST_F(RecommendedBundlesTest, GiveUpOnASilentServer) {
  LogIn();
  // At exactly 30 minutes the wait still holds, and a minute later it is given up without another
  // request.
  now += minutes(30);
  EXPECT_TRUE(bundles.ValidForUse());
  now += minutes(1);
  EXPECT_FALSE(bundles.ValidForUse());
  EXPECT_EQ(actions->requests, 1);
}

TEST_F(RecommendedBundlesTest, AskAgainAfterAUselessAnswerButNotAtOnce) {
  LogIn();
  for (int i = 0; i < 3; ++i) {
    // An unknown bundle is as useless as an answer without a time. Neither causes a request at
    // once, but after 31 minutes the query at the end of the round sends one, so the count grows
    // by one per round.
    bundles.SetBundleIdFromServer("no-bundle", Now());
    bundles.SetBundleIdFromServer("newcomer", 0);  // without a time it is over
    EXPECT_TRUE(bundles.ValidForUse());
    EXPECT_EQ(actions->requests, 1 + i);
    now += minutes(31);
    EXPECT_TRUE(bundles.ValidForUse());
  }
}

TEST_F(RecommendedBundlesTest, GiveWayToTheNextOncePurchased) {
  LogIn();
  bundles.SetBundleIdFromServer("newcomer", Now());
  bundles.OnBundlePurchased({.bundleId = "market-basket"});
  EXPECT_TRUE(bundles.GetBundle());
  // Buying the recommended bundle ends the offer and asks for the next one immediately, without
  // the pause.
  bundles.OnBundlePurchased({.bundleId = "newcomer"});
  EXPECT_FALSE(bundles.GetBundle());
  EXPECT_EQ(actions->requests, 2);

  bundles.SetBundleIdFromServer("newcomer", Now());
  // Without a bundle id the product decides: "handful" is what "newcomer" sells, "chestful" isn't.
  bundles.OnBundlePurchased({.sku = "chestful"});
  EXPECT_TRUE(bundles.GetBundle());
  bundles.OnBundlePurchased({.sku = "handful"});  // the server may say no more
  EXPECT_FALSE(bundles.GetBundle());
}

}  // namespace
}  // namespace vorn
