#include "content/pools/pool.h"

#include <gtest/gtest.h>

#include "engine/support/test_scene.h"

namespace vorn {
namespace {

struct PoolTest : testing::Test, TestScene {
  SceneObject& original = Make("<object name='spark' active='false'><ClipPlayer/></object>");
  Pool& pool = Pool::Create(&original, nullptr);
};

TEST_F(PoolTest, ACopyIsEquippedActiveHandedOutInactiveAndUsedAgainInTurn) {
  int equippedActive = 0;
  pool.constructor = [&](PooledObject& copy) {
    equippedActive += copy.Object().IsActiveInHierarchy();
  };
  pool.Allocate(2);
  EXPECT_EQ(pool.Object().name, "pool_spark");
  EXPECT_EQ(equippedActive, 2);

  PooledObject *first = pool.Get(), *second = pool.Get();
  EXPECT_EQ(pool.Get(), nullptr);
  EXPECT_FALSE(first->Object().IsActive());
  EXPECT_EQ(first->Animations().size(), 1u);
  EXPECT_TRUE(pool.IsContained(*first));
  EXPECT_FALSE(Pool::Create(nullptr, nullptr).IsContained(*first));

  second->Object().SetParent(nullptr);
  second->Object().SetActive(true);
  for (PooledObject* copy : {second, second, first}) copy->Release();
  EXPECT_FALSE(second->Object().IsActive());
  EXPECT_EQ(second->Object().Parent(), nullptr);
  for (PooledObject* next : {second, first, {}}) EXPECT_EQ(pool.Get(), next);

  const Handle<PooledObject> handedOut = second;
  pool.Object().Destroy();
  RunFrames();
  EXPECT_FALSE(handedOut);
}

TEST_F(PoolTest, AnAllocationIsSpreadOverFrames) {
  pool.AllocateAsync(45);
  EXPECT_EQ(pool.Count(), 45);
  for (const size_t made : {1, 21, 41, 45, 45}) {
    EXPECT_EQ(pool.NumInstancesLeft(), made);
    RunFrames();
  }
}

TEST_F(PoolTest, AnEmptyPoolGrowsAtOnceOrOnItsTurns) {
  pool.emptyPoolPolicy = Pool::EmptyPolicy::kGrow;
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(pool.Get());
  EXPECT_EQ(pool.Count(), 3);

  Pool::Create(nullptr, nullptr);  // takes the even frames
  pool.smoothGrowth = true;
  EXPECT_TRUE(pool.Get());
  std::vector<int> grownIn;
  for (int frame = 1; frame <= 30; ++frame) {
    const int32_t before = pool.Count();
    RunFrames();
    if (pool.Count() > before) grownIn.push_back(frame);
  }
  EXPECT_EQ(grownIn, (std::vector{5, 15}));
}

TEST_F(PoolTest, DestroyedCopiesArePassedOverAndADestroyedTemplateMakesNone) {
  pool.Allocate(13);
  for (int i = 0; i < 12; ++i) pool.Object().Children()[0]->DestroyNow();
  EXPECT_EQ(pool.Get(), nullptr);
  EXPECT_TRUE(pool.Get());

  pool.emptyPoolPolicy = Pool::EmptyPolicy::kGrow;
  original.DestroyNow();
  EXPECT_EQ(pool.Get(), nullptr);
}

}  // namespace
}  // namespace vorn
