/*
 * Checks how a stock of resources answers to adding, spending, caps and debts. The cap comes from
 * the capOf callback, so a test sets it before the calls that should obey it. Add answers with the
 * change it really made, and the same clipped figure goes to those who subscribed to changed.
 */
#include "model/profile/stored_resources.h"

#include <gtest/gtest.h>

#include <limits>

namespace vorn {
namespace {

using config::Resource;
using enum config::ResourceType;

constexpr int32_t kMax = std::numeric_limits<int32_t>::max();

TEST(StoredResources, AddsUpToTheCap) {
  struct Case {
    int32_t cap, stored, added, limit;
    int32_t change;
  };
  // A limit of 0 means that there is none. With 900 stored, a cap of 2000 and a limit of 1200, the
  // room is 1200 - 900 = 300. The last row stops at the largest int32_t instead of wrapping round.
  for (const Case& c : {
           Case{StoredResources::kNoCap, 900, 500, 0, 500},
           Case{1000, 900, 500, 0, 100},
           Case{1000, 900, 500, 1200, 100},  // the stricter one counts
           Case{2000, 900, 500, 1200, 300},
           Case{1000, 1200, 1, 0, 0},  // a store may have gone since
           Case{1000, 1200, -100, 0, -100},
           Case{StoredResources::kNoCap, 5, 1, 4, 0},
           Case{0, 0, 500, 0, 0},
           Case{StoredResources::kNoCap, 200, -300, 0, -200},
           Case{StoredResources::kNoCap, kMax - 5, 100, 0, 5},
       }) {
    StoredResources store;
    // The stock goes in before capOf is set, so that a case can begin above its cap, as 1200 over
    // 1000 does.
    store.Restore(std::vector<Resource>{{Gold, c.stored}});
    store.capOf = [&](config::ResourceType) { return c.cap; };
    EXPECT_EQ(store.Add(Gold, c.added, c.limit), c.change) << c.stored << " + " << c.added;
    EXPECT_EQ(store.Get(Gold), c.stored + c.change);
  }
}

TEST(StoredResources, ASoftCapBindsOnlyThoseWhoAskForIt) {
  StoredResources store;
  store.capOf = [](config::ResourceType) { return 3; };
  store.softCapped = {Stones};
  store.Add(Stones, 10);
  EXPECT_EQ(store.Get(Stones), 10);
  EXPECT_EQ(store.GetCap(Stones), StoredResources::kNoCap);
  EXPECT_EQ(store.GetCap(Stones, /*hardCap=*/true), 3);
  // Exactly filling the store is allowed: 3 of 3 fits, 4 does not.
  EXPECT_TRUE(store.CanAdd({Gold, 3}));
  EXPECT_FALSE(store.CanAdd({Gold, 4}));
}

TEST(StoredResources, DebtsNeedLeave) {
  StoredResources losses;
  losses.negativeAllowed = true;
  losses.Spend(Gold, 100);
  EXPECT_EQ(losses.Get(Gold), -100);
}

TEST(StoredResources, TellsOfEachRealChange) {
  StoredResources store;
  std::vector<std::array<int32_t, 2>> changes;
  const Subscription subscription =
      store.changed.Subscribe([&](config::ResourceType, int32_t amount, int32_t change) {
        changes.push_back({amount, change});
      });
  store.Restore(std::vector<Resource>{{Gold, 50}});
  store.Set(Gold, 50);
  store.Add(Gold, 20);
  store.Spend(Gold, 100);
  // Restore and a Set to the same amount report nothing. Spending 100 of 70 reports -70, what was
  // really taken.
  EXPECT_EQ(changes, (std::vector<std::array<int32_t, 2>>{{70, 20}, {0, -70}}));
}

TEST(StoredResources, KeepTheirOrder) {
  StoredResources store;
  store.Add(std::vector<Resource>{{Stones, 1}, {Gold, 2}, {Alloy, 3}});
  store.Spend(Stones, 1);
  store.Add(Gold, 5);
  ASSERT_EQ(store.List().size(), 3u);
  EXPECT_EQ(store.List()[0].type, Stones);
  // A resource spent down to zero keeps its entry, and so its place in the list.
  EXPECT_EQ(store.List()[0].amount, 0);
  EXPECT_EQ(store.List()[1].amount, 7);

  store.SetFrom(std::vector<Resource>{{Alloy, 9}});
  EXPECT_EQ(store.List().size(), 1u);
}

TEST(StoredResources, AffordsEveryPartOfACost) {
  StoredResources store;
  store.Add(Gold, 100);
  // A part of type NA costs nothing, whatever its amount.
  EXPECT_TRUE(store.CanAfford(std::vector<Resource>{{Gold, 100}, {NA, 1000000}}));
  EXPECT_FALSE(store.CanAfford(std::vector<Resource>{{Gold, 100}, {Alloy, 1}}));
}

}  // namespace
}  // namespace vorn
