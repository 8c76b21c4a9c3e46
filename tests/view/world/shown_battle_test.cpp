// Whole battles and bases with all their views.

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <map>
#include <optional>
#include <set>

#include "engine/drawing/renderers/renderer.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/validation/packaged_battles.h"
#include "sim/battle/world_display_bridge.h"
#include "sim/movement/home/canvas_troop_nav.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/world_entities.h"
#include "source_tree.h"
#include "view/cameras/iso_camera.h"
#include "view/entities/entity_model_factory.h"
#include "view/support/world_scene.h"
#include "view/world/world_view_events.h"

namespace vorn {
namespace {

// Reads pairs of name and digest parted by blanks. A file that cannot be opened gives an empty
// map, which the test has to refuse, or it would pass without a battle.
std::map<std::string, std::string> PinnedDigests() {
  std::map<std::string, std::string> digests;
  std::ifstream file(SourceTree() / "demo/battles/digests.txt");
  for (std::string name, digest; file >> name >> digest;) digests[name] = digest;
  return digests;
}

// The parameter multiplies the tick rate of the view, so more or fewer ticks fall into a frame.
class ShownBattleAtPace : public testing::TestWithParam<float> {};

// Plays the pinned battles to their end with their views. The digest has to be the same at each
// pace, so it tells when a view or the length of a frame has had an influence on the simulation.
TEST_P(ShownBattleAtPace, KeepsItsDigest) {
  const auto digests = PinnedDigests();
  ASSERT_FALSE(digests.empty());
  WorldScene scene;
  for (const auto& [name, digest] : digests) {
    const RecordedBattle& battle = scene.ShowBattle(name);
    scene.View().AddTickRateMultiplier(TickRateModifier::Debug, GetParam());
    // The validator stops with that tick, and a frame may hold more.
    const Subscription onStage =
        battle.World().BattleDirector()->stageChanged.Subscribe([&](BattleDirectorStage stage) {
          scene.View().debugPaused = stage == BattleDirectorStage::Finished;
        });
    scene.RunUntil([&] { return battle.IsFinished(); }, 1000);
    EXPECT_EQ(DigestOf(battle.Result()), digest) << name;
    for (const std::string& line : scene.log.Lines()) {
      EXPECT_EQ(line.find("No pool was made"), std::string::npos) << name << ": " << line;
    }
    // The finish has paused the view, and the next battle would not get going.
    scene.View().debugPaused = false;
  }
}

INSTANTIATE_TEST_SUITE_P(NormalFastAndSlow, ShownBattleAtPace, testing::Values(1.0f, 4.0f, 0.5f));

// Compares how far a model moved in a frame with how far it should have moved by the steps of the
// simulation. Ticks and frames are followed apart: the entity's step is renewed with a tick, the
// shown place with each frame.
class Walk {
 public:
  // Once a frame. Nothing unless the entity has gone straight on at one speed for some ticks.
  std::optional<float> Observe(const EntityView& view) {
    const TileEntity& troop = *view.Entity();
    // Several frames share a tick. Without this test the later ones would see a step of zero and
    // take the troop for standing.
    if (tick_ != troop.World().TickNumber()) {
      tick_ = troop.World().TickNumber();
      const Vector3 step = troop.CenterPosition() - std::exchange(center_, troop.CenterPosition());
      // The first step is measured from the origin and says nothing; it differs from the steps
      // around it, so the count of steady ticks starts after it.
      const bool steady = Magnitude(step) > 0.05f && Magnitude(step - step_) < 0.01f;
      steadyTicks_ = steady ? steadyTicks_ + 1 : 0;
      step_ = step;
    }
    // Kept up to date before the early return, or the first way to be measured would reach back
    // over several frames.
    const Vector3 shown = view.ModelObject().Position();
    const float way = Magnitude(shown - std::exchange(shown_, shown));
    if (steadyTicks_ < 5) return {};
    // With a step of 0.3 and three frames to a tick, 0.1 is due; a way of 0.12 is then off by 0.2.
    // Steady ticks have a step above 0.05, so the division below does not meet a step of zero.
    const float due = Magnitude(step_) * SceneClock().DeltaTime() / SceneClock().fixedDeltaTime;
    return std::abs(way / due - 1);
  }

 private:
  uint32_t tick_ = 0;
  int steadyTicks_ = 0;
  Vector3 center_, step_, shown_;
};

// Three frames lie between two ticks, and in slow motion more. None of them may do the others'
// work.
TEST(ShownBattle, TroopsMoveEvenlyBetweenTicks) {
  for (const float pace : {1.0f, 0.3f}) {
    WorldScene scene;
    scene.ShowBattle("raid");
    scene.View().AddTickRateMultiplier(TickRateModifier::Debug, pace);

    // By how much of its due the way of a frame was off, for each troop that walked steadily.
    std::map<const TileEntity*, Walk> walks;
    std::vector<float> errors;
    scene.RunUntil([&] {
      for (const EntityView* view : scene.View().EntityViews()) {
        if (!view->Entity()->TemplateAsTroop()) continue;
        // The map makes a Walk at first sight and keeps it, since a result needs the frames
        // before.
        if (const auto error = walks[view->Entity()].Observe(*view)) errors.push_back(*error);
      }
      return errors.size() >= 300;
    });
    // Of 300 errors the one at index 270 is tested, so nine tenths of the frames must be off by
    // less than a fifth.
    std::ranges::sort(errors);
    EXPECT_LT(errors[errors.size() * 9 / 10], 0.2f) << pace;  // the rest are stops and turns
  }
}

// Of all that was ever seen in use, what is still alive.
class Census {
 public:
  // Adds to the sets and takes nothing out, so what has gone out of use since is still looked for
  // in Counts. Inactive renderers are included, or what is merely hidden would be missed.
  void NoteWhatIsInUse() {
    for (const Renderer* renderer : Scene::Current().FindAll<Renderer>(Inactive::kInclude)) {
      for (size_t slot = 0; slot < renderer->MaterialCount(); ++slot) {
        const Material* material = renderer->SharedMaterial(slot);
        if (!material) continue;
        materials_.insert(material);
        textures_.insert(material->GetTexture(kMainTexture));
      }
    }
  }

  // Materials and textures are counted by the noted handles that are not null, which leaves out
  // the destroyed ones. Objects and components are counted afresh from the scene.
  std::map<std::string, size_t> Counts() const {
    const auto isAlive = [](const auto& handle) { return handle != nullptr; };
    return {{"objects", CountObjects(Scene::Current().Roots())},
            {"components", Scene::Current().FindAll<Component>(Inactive::kInclude).size()},
            {"materials", std::ranges::count_if(materials_, isAlive)},
            {"textures", std::ranges::count_if(textures_, isAlive)},
            {"assets", Service<Assets>().LoadedCount()}};
  }

 private:
  // Counts the list itself and, by recursion, what hangs beneath it.
  static size_t CountObjects(const SceneObject::List& objects) {
    size_t count = objects.size();
    for (const auto& object : objects) count += CountObjects(object->Children());
    return count;
  }

  std::set<Handle<const Material>> materials_;
  std::set<Handle<const Texture>> textures_;
};

// A home and a battle, ten times over, make the twenty worlds. Rounds end in the middle of the
// battle and are counted three seconds later, so that what goes with a delay has had time to go.
TEST(ShownBattle, TwentyWorldsInARowLeaveNothingBehind) {
  WorldScene scene;
  Census census;
  std::vector<std::map<std::string, size_t>> counts;
  for (int round = 0; round < 10; ++round) {
    // What is chosen by chance would be loaded in any round.
    Scene::Current().chance = QVRandom(1);
    scene.ShowHome();
    scene.RunSeconds(1);
    census.NoteWhatIsInUse();

    scene.ShowBattle("big");
    scene.View().AddTickRateMultiplier(TickRateModifier::FastForward, 4);
    scene.RunUntil([&] { return scene.World().TickNumber() >= 200; });
    census.NoteWhatIsInUse();

    // In the thick of it.
    scene.View().DestroyBackground();
    WorldView::ClearCurrent();
    scene.RunSeconds(3);
    counts.push_back(census.Counts());
  }
  // The first round may load what then stays, so the second is the measure: the eight after it
  // must not end with more or less.
  EXPECT_EQ(counts.back(), counts[1]);
}

TEST(ShownHome, HasItsShuttleAndItsStrollersInSight) {
  WorldScene scene;
  scene.ShowHome();
  scene.RunSeconds(2);
  // A reference on purpose: after the second ShowHome the same list is looked at with its new
  // content.
  const std::vector<EntityView*>& views = scene.View().EntityViews();
  EXPECT_TRUE(std::ranges::any_of(
      views, [](const EntityView* view) { return view->Entity()->shuttleTemplate; }));

  scene.BuildHomeLike("small");  // the first base was built before he had troops
  scene.ShowHome();
  EXPECT_TRUE(std::ranges::any_of(views, [](const EntityView* view) {
    return view->Entity()->FindComponent<CanvasTroopNav>();
  }));
}

TEST(ShownHome, IsLetGoOfAtOnceWhenTheServerReplacesIt) {
  WorldScene scene;
  scene.BuildHomeLike("big");
  // Serves just as an address to compare with, since the world it names is replaced below.
  const TileWorld* old = &scene.ShowHome();
  scene.RunSeconds(1);
  scene.AddEntity(Data().GetTroopById("lum-vanguard-1"), {2, 20});  // and waits for its view
  ASSERT_GT(scene.View().EntityViews().size(), 100u);
  const Handle<SceneObject> overlays = &scene.View().OverlayUi();
  const TileWorld* toldOf = nullptr;
  // The listener reads the world from the view, so the event has to come while the view still has
  // the old one.
  const Subscription onLeaving = Service<WorldViewEvents>().leavingWorld.Subscribe(
      [&](WorldView& view) { toldOf = view.World(); });

  // No frame runs between this call and the checks up to RunSeconds: world, views and factory must
  // be let go of within the call.
  scene.BuildHomeLike("small");
  EXPECT_EQ(toldOf, old);
  EXPECT_EQ(scene.View().World(), nullptr);
  EXPECT_FALSE(WorldView::IsReady());
  EXPECT_TRUE(scene.View().EntityViews().empty());
  EXPECT_EQ(EntityModelFactory::Instance(), nullptr);
  scene.RunSeconds(1);
  // Unlike the rest, the overlay's object is given a second to go.
  EXPECT_FALSE(overlays);

  const TileWorld& home = scene.ShowHome();
  scene.RunSeconds(1);
  EXPECT_NE(scene.View().FindView(home.Entities().FindCastle()), nullptr);
  // The new home must not just be shown but also tick, which nine ticks in the second prove.
  EXPECT_GE(home.TickNumber(), 9u);
}

TEST(ShownHome, IsNotListenedToWhileAnotherWorldIsShown) {
  WorldScene scene;
  TileWorld& home = scene.ShowHome();
  scene.ShowBattle("small");
  // Paused, so that the battle's own course adds no views and the count stays comparable.
  scene.View().debugPaused = true;
  const size_t views = scene.View().EntityViews().size();
  const uint32_t ticks = home.TickNumber();

  // Changes the hidden home in two ways that a view would react to, a new entity and a camera
  // lock. Neither may reach the battle on the screen.
  home.Factory().Add(*Data().GetTroopById("lum-vanguard-1"), *home.DefensiveOwner(), 0, {2, 20, 0});
  config::LockCameraAction lock;
  lock.locked = true;
  home.DisplayBridge().cameraLocking.Set(lock);
  scene.RunSeconds(1);
  EXPECT_EQ(scene.View().EntityViews().size(), views);
  EXPECT_TRUE(scene.View().camera->draggable);
  // The home that is not shown gets no ticks either.
  EXPECT_EQ(home.TickNumber(), ticks);
}

}  // namespace
}  // namespace vorn
