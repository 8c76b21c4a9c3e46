/*
 * Follows the views that show stored or produced goods, and the pad that a drone leaves and comes
 * back to. Piles and heaps are read from the number of visible pieces or from their scale after
 * the store has changed. The pad is driven directly through its interface and checked state by
 * state.
 */
#include <gtest/gtest.h>

#include <chrono>

#include "sim/world/buildings/stores/entity_resource_storage.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"
#include "view/buildings/army/drone_pad_view_component.h"
#include "view/buildings/economy/storage_view_component.h"
#include "view/support/building_scene.h"

namespace vorn {
namespace {

TEST(StorageViews, APileShowsItsFirstPiecesByFullness) {
  WorldScene scene;
  SceneObject& pile = SceneObject::Create("pile");
  for (int i = 0; i < 4; ++i) SceneObject::Create("piece", &pile);
  // Four pieces share 1000. 300 is worth 1.2 pieces and shows one; 625 is 2.5 and shows two, but
  // 875 is 3.5 and shows four, so halves go to the even number. Amounts past the capacity show all
  // four, and 0 hides what was shown before.
  for (const auto& [amount, expected] :
       {std::pair{300, "1000"}, {625, "1100"}, {875, "1111"}, {0, "0000"}, {5000, "1111"}}) {
    StorageViewComponent::ActivateBasedOnFullness(pile, amount, 1000);
    std::string shown;
    for (const auto& piece : pile.Children()) shown += piece->IsActiveInHierarchy() ? '1' : '0';
    EXPECT_EQ(shown, expected) << amount;
  }
}

TEST(StorageViews, FollowTheirStore) {
  BuildingScene scene;
  scene.ShowBattle("small");
  scene.View().debugPaused = true;
  const auto store = [](const TileEntity& building, int32_t gold) {
    building.FindComponent<EntityResourceStorage>()->resources.Set(config::ResourceType::Gold,
                                                                   gold);
  };

  const TileEntity& vault = scene.Build("vault-1");
  const SceneObject& pile = *scene.ModelOf(vault).FindChild("gold_pile");
  // No time runs between the cases. The sparkle from the rise to 5000 is therefore still there at
  // 1000, and the drop must not add a second one.
  const struct {
    int32_t gold, pieces, sparkles;
  } cases[] = {{2500, 3, 0}, {5000, 6, 1}, {1000, 1, 1}};
  for (const auto& expected : cases) {
    store(vault, expected.gold);
    EXPECT_EQ(scene.CountShown("model", pile), expected.pieces) << expected.gold;
    EXPECT_EQ(scene.CountShown("storing"), expected.sparkles) << expected.gold;
  }

  const TileEntity& castle = *scene.FindEntity("castle");
  const SceneObject& treasure = *scene.ModelOf(castle).FindChild("levelModel/treasure");
  store(castle, 0);
  scene.RunSeconds(2.1f);
  EXPECT_LT(treasure.LocalScale().y, 0.1f);
  store(castle, 2000);
  scene.RunSeconds(1);
  // The treasure grows over time: unfinished after one second, at its exact full height after 2.1
  // in all.
  EXPECT_LT(treasure.LocalScale().y, 0.9f);
  scene.RunSeconds(1.1f);
  EXPECT_FLOAT_EQ(treasure.LocalScale().y, 1);
}

TEST(ProductionViews, TheHeapGrowsUntilItIsCollected) {
  BuildingScene scene;
  scene.ShowHome();
  const TileEntity& mine = *scene.FindEntity("gold-mine");
  auto& harvest = *mine.FindComponent<ResourceHarvestEntity>();
  const SceneObject& heap = *scene.ModelOf(mine).FindChild("gold_heap/heap");
  scene.Pass(std::chrono::hours(5));
  scene.RunFrames(2);
  EXPECT_FLOAT_EQ(heap.LocalScale().y, 1);

  harvest.Harvest(scene.World().Now(), harvest.ResourceCap());
  scene.RunFrames(5);
  // Collecting doesn't empty the heap at a stroke. After five frames it must still be well up, and
  // a second later nearly down.
  EXPECT_GT(heap.LocalScale().y, 0.6f);
  scene.RunSeconds(1);
  EXPECT_LT(heap.LocalScale().y, 0.3f);
}

TEST(DronePadViews, LetTheDroneGoAndReturnOnlyInTurn) {
  using enum DronePad::State;
  BuildingScene scene;
  scene.ShowHome();
  scene.View().debugPaused = true;  // or the drone would work the pad too
  const auto& entity = *scene.FindEntity("drone-pad")->FindComponent<DronePadEntity>();
  ASSERT_NE(entity.view, nullptr);
  DronePad& pad = *entity.view;
  EXPECT_GT(pad.DroneSpawnPosition().value().y, 0);

  // A return to a full pad changes nothing. The same goes for a return during the release and a
  // release from an empty pad, so the states can only go round from Full through Releasing, Empty
  // and Reclaiming.
  pad.DroneReturn();
  EXPECT_EQ(pad.CurrentState(), Full);
  pad.DroneRelease();
  scene.RunFrames(3);
  pad.DroneReturn();
  EXPECT_EQ(pad.CurrentState(), Releasing);
  scene.RunSeconds(1);
  pad.DroneRelease();
  EXPECT_EQ(pad.CurrentState(), Empty);
  pad.DroneReturn();
  EXPECT_EQ(pad.CurrentState(), Reclaiming);
  scene.RunSeconds(1);
  EXPECT_EQ(pad.CurrentState(), Full);

  WorldView::ClearCurrent();
  // The entity outlives its view, so the pointer must be cleared or it would dangle.
  EXPECT_EQ(entity.view, nullptr);
}

}  // namespace
}  // namespace vorn
