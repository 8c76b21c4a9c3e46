#include "content/loading/resource_pool.h"

#include <gtest/gtest.h>

#include "engine/drawing/textures/texture.h"
#include "engine/support/test_scene.h"

namespace vorn {
namespace {

struct ResourcePoolTest : testing::Test, TestScene {
  Handle<Asset> Add(std::string id) { return &pool.Retain(id, std::make_unique<Texture>()); }

  ResourcePool pool;
};

TEST_F(ResourcePoolTest, ATextureEndsWithTheFrameOfItsLastRelease) {
  const Handle<Asset> texture = Add("a");
  pool.Retain("b", texture);
  EXPECT_EQ(pool.FindRetained("b"), nullptr);
  EXPECT_EQ(pool.GetDebugReportString(),
            "Resource pool report:\nRes: a (Texture), count: 2 name:\nTotal resources: 1");

  pool.Release(texture);
  RunFrames();
  EXPECT_EQ(pool.FindRetained("a"), texture.Get());
  pool.Release(texture);
  EXPECT_EQ(pool.FindRetained("a"), nullptr);
  EXPECT_TRUE(texture);
  RunFrames();
  EXPECT_FALSE(texture);
  EXPECT_EQ(pool.Count(), 0u);
}

TEST_F(ResourcePoolTest, AnOlderTextureLeavesItsIdToTheNewer) {
  const Handle<Asset> older = Add("url"), newer = Add("url");
  pool.Release(older);
  RunFrames();
  EXPECT_FALSE(older);
  ASSERT_TRUE(newer);
  EXPECT_EQ(pool.FindRetained("url"), newer.Get());
}

TEST_F(ResourcePoolTest, WhatBelongsToASourceNeverEndsHereAndMayGoAtAnyTime) {
  auto shared = std::make_unique<Texture>();
  pool.Release(shared.get());
  pool.Retain("preload_a", shared.get());
  pool.Release(shared.get());
  RunFrames();
  EXPECT_FALSE(shared->IsDestroyed());

  for (int restart = 0; restart < 3; ++restart) {
    pool.Retain("preload_a", shared.get());
    shared = std::make_unique<Texture>();
    EXPECT_EQ(pool.FindRetained("preload_a"), nullptr);
  }
  EXPECT_EQ(pool.Count(), 1u);
}

}  // namespace
}  // namespace vorn
