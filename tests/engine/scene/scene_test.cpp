/*
 * Checks the order in which a scene calls its components, and what loading, destruction and new
 * parents do to objects. Probe adds a letter for each callback to its own life and then passes it
 * to the static hears, which the fixture or a test sets to record or to interfere. The last test
 * lets random deeds run inside the callbacks themselves and holds each life against a pattern.
 */
#include "engine/scene/scene.h"

#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include <regex>
#include <set>

#include "engine/support/test_scene.h"
#include "engine/templates/settings.h"

namespace vorn {
namespace {

// Reports every callback, as one letter.
struct Probe : Component {
  // Shared by all probes, so whoever sets it must clear or replace it before what it captures is
  // gone.
  static inline std::function<void(Probe&, char)> hears;
  static inline int alive = 0;

  Probe() { ++alive; }
  ~Probe() override { --alive; }
  void Hear(char callback) {
    // Added before hears is called, because that may throw or set off further callbacks, whose
    // letters have to come after this one.
    life += callback;
    if (hears) hears(*this, callback);
  }
  void OnCreated() override { Hear('C'); }
  void OnEnabled() override { Hear('E'); }
  void OnFirstFrame() override { Hear('1'); }
  void OnFixedStep() override { Hear('s'); }
  void OnFrame() override { Hear('f'); }
  void OnLateFrame() override { Hear('l'); }
  void OnDisabled() override { Hear('D'); }
  void OnDestroyed() override { Hear('X'); }
  void OnPause(bool paused) override { Hear(paused ? 'P' : 'R'); }
  FrameRoutine Tick() {
    for (;;) {
      // Waits before it reports, so starting the routine adds no letter by itself.
      co_await NextFrame();
      Hear('r');
    }
  }
  using Component::Listen;

  std::string life;
};
REGISTER_ELEMENT(Probe, "probe");

struct Scenes : testing::Test, TestScene {
  Scenes() {
    Probe::hears = [this](Probe& probe, char callback) {
      heard.push_back(probe.Object().name + callback);
    };
  }
  // The scene is a base and ends after this body and after heard is gone. Its probes still get
  // callbacks then, which must not reach the lambda with this in it.
  ~Scenes() override { Probe::hears = nullptr; }

  std::string Heard() { return fmt::format("{}", fmt::join(std::exchange(heard, {}), " ")); }

  std::vector<std::string> heard;
};

TEST_F(Scenes, CallbacksComeInTheirOrder) {
  SceneObject& a =
      Make("<probe name='a'><probe name='b'/><probe name='c' active='false'/></probe>");
  // Creation goes from the children up, enabling from the parent down. The inactive c hears
  // nothing yet, not even its creation.
  EXPECT_EQ(Heard(), "bC aC aE bE");
  a.Get<Probe>()->Start(a.Get<Probe>()->Tick());
  RunFrames();
  EXPECT_EQ(Heard(), "a1 b1 as bs af bf ar al bl");

  a.Get<Probe>()->SetEnabled(false);
  a.FindChild("b")->SetActive(false);
  scene.SetPaused(true);
  RunFrames();
  // Only a hears of the pause, since b is inactive by then.
  EXPECT_EQ(Heard(), "aD bD aP ar") << "routines go on while it is disabled";

  a.SetActive(false);
  a.FindChild("c")->SetActive(true);
  a.SetActive(true);
  a.Destroy();
  // The probe of a is still disabled and b still inactive, so only c awakes, and it is created
  // only now. Destroy has no effect before the next frame.
  EXPECT_EQ(Heard(), "cC cE");
  RunFrames();
  // Although the scene is still paused, c gets a full frame before the destruction. Only c hears
  // D, as the other two were disabled before.
  EXPECT_EQ(Heard(), "c1 cs cf cl cD aX bX cX");
}

TEST_F(Scenes, WhatIsMadeInAFrameBeginsInItButGetsNoFrameCallback) {
  // Makes the object in the middle of a frame, and just once, as there is a root afterwards.
  const Subscription once = scene.phases.touches.Subscribe([&] {
    if (scene.Roots().empty()) Make("<probe name='a'/>");
  });
  RunFrames();
  EXPECT_EQ(Heard(), "aC aE a1 al");
}

TEST_F(Scenes, AnExceptionEndsOnlyItsCallback) {
  SceneObject& root = Make("<probe name='a'><probe name='b'/></probe>");
  Probe::hears = [](Probe& probe, char callback) {
    // Using an empty handle throws, here inside the frame callback of a. The probe b, whose turn
    // comes later, must still get its whole frame.
    if (callback == 'f' && probe.Object().name == "a") Handle<Probe>()->Hear('?');
  };
  RunFrames();
  EXPECT_EQ(root.FindChild("b")->Get<Probe>()->life, "CE1sfl");
  EXPECT_EQ(log.Lines(),
            std::vector<std::string>{"Error: Probe on a failed: An empty handle was used."});
}

TEST_F(Scenes, DestructionWaitsAndEmptiesHandles) {
  Event<> event;
  int calls = 0;
  const Handle<SceneObject> first = &Make("<probe/>"), second = &Make("<probe/>");
  const Handle<Probe> probe = first->Get<Probe>();
  const std::set<Handle<SceneObject>> keys{first, second};
  probe->Listen(event, [&] { ++calls; });
  first->SetActive(false);
  // The object is inactive but its probe still listens, so this call counts. After DestroyNow the
  // next one doesn't.
  event.Raise();
  probe->DestroyNow();
  event.Raise();
  EXPECT_EQ(calls, 1);
  EXPECT_FALSE(probe);
  EXPECT_FALSE(first->Get<Probe>());

  first->Destroy();
  second->Destroy(0.25f);
  EXPECT_TRUE(first);
  // Two frames are 0.2 s, short of the 0.25 s that second was given; the third frame passes it.
  RunFrames(2);
  EXPECT_FALSE(first);
  EXPECT_TRUE(second);
  RunFrames();
  EXPECT_FALSE(second);
  // Emptied handles still differ and keep their order; otherwise the set could no longer find its
  // keys.
  EXPECT_NE(first, second);
  EXPECT_TRUE(keys.contains(first));
}

TEST_F(Scenes, ALoadSparesSurvivors) {
  Write("island.xml", "<object><probe name='sea'/><probe name='sun'/></object>");
  Make("<probe name='old'/>");
  Make("<probe name='curtain'/>").survivesSceneLoads = true;
  // Drops the callbacks of the two objects just made.
  Heard();
  const Subscription onLoaded =
      scene.loaded.Subscribe([&] { heard.push_back(scene.LoadedName()); });
  std::vector<float> progress;
  FrameRoutine load = scene.LoadGradually(&Service<Assets>().Load<ObjectTemplate>("island"),
                                          [&](float done) { progress.push_back(done); });
  while (!load.Step()) EXPECT_EQ(Heard(), "");
  // The old scene stays untouched until the last step, which ends it and brings up the new one at
  // once. The curtain hears nothing of it.
  EXPECT_EQ(Heard(), "oldD oldX seaC sunC seaE sunE island");
  EXPECT_EQ(progress, (std::vector<float>{0, 0.5f, 1}));
  // The curtain, sea and sun: the outer object of the file isn't made, its children become roots.
  ASSERT_EQ(scene.Roots().size(), 3u);
  EXPECT_EQ(scene.FindObject("sun")->SiblingIndex(), 2u);
}

TEST_F(Scenes, PosesComposeAndSurviveANewParent) {
  SceneObject& arm = Make(R"(<object position="1 0 0" rotation="0 90 0" scale="2">
                               <object name="hand" position="0 0 1" rotation="30 0 0"/></object>)");
  SceneObject& hand = *arm.FindChild("hand");
  SceneObject& other = Make("<object position='0 5 0' rotation='10 20 30' scale='4'/>");
  const uint32_t version = hand.PoseVersion();
  EXPECT_EQ(hand.PoseVersion(), version);
  arm.SetLocalPosition({2, 0, 0});
  // The hand itself wasn't moved, but its version follows that of its parent.
  EXPECT_NE(hand.PoseVersion(), version);
  for (SceneObject* parent : {&arm, &other, static_cast<SceneObject*>(nullptr)}) {
    hand.SetParent(parent);
    // The arm's scale makes the hand's 1 along z into 2, its turn points that along x, and 2 + 2 =
    // 4. Each new parent has to leave this as it is.
    EXPECT_LT(Distance(hand.Position(), {4, 0, 0}), 1e-4f);
    EXPECT_LT(Distance(EulerAngles(hand.Rotation() * Euler(0, 0, 5)), {30, 90, 5}), 1e-2f);
    EXPECT_EQ(hand.Scale(), (Vector3{2, 2, 2}));
  }
  hand.SetParent(&other, Keep::kLocalPose);
  // Now the local scale of 2 is kept instead, under a parent of 4: 2 * 4 = 8.
  EXPECT_EQ(hand.Scale(), (Vector3{8, 8, 8}));
  // The hand is below other, so this would close a circle.
  EXPECT_THROW(other.SetParent(&hand), std::logic_error);
}

// Any callback does anything to anybody.
class Mischief {
 public:
  explicit Mischief(int32_t seed) : chance_(seed) {}

  void Do() {
    // A deed sets off callbacks, which may do further deeds through DoPerhaps. This ends the
    // nesting at four.
    if (depth_ > 3) return;
    ++depth_;
    std::erase(objects_, nullptr);
    SceneObject *a = Any(), *b = Any();
    Probe* probe = a ? a->Get<Probe>() : nullptr;
    // Without objects the deed is 0, which makes the first one. Several numbers create, so that
    // the scene doesn't run empty.
    const int32_t deed = a ? chance_.Range(0, 15) : 0;
    if (deed <= 3 && objects_.size() < 40) {
      objects_.push_back(&SceneObject::Create("", a));
      if (SceneObject* made = objects_.back()) made->Add<Probe>();
    }
    // At most one of these runs, as deed is fixed. So a, b and probe aren't used again after a
    // call that may have destroyed them.
    if (deed == 4) a->Destroy();
    if (deed == 5) a->DestroyNow();
    if (deed == 6 || deed == 7) a->SetActive(chance_.Chance(0.7f));
    // The check keeps a from being put below itself, which throws.
    if (deed == 8 && !b->IsWithin(*a)) a->SetParent(b);
    if (deed == 9) a->SetParent(nullptr);
    if (deed == 10) a->Add<Probe>();
    if (deed == 11 && probe) probe->DestroyNow();
    if (deed == 12 && probe) probe->SetEnabled(chance_.Chance(0.7f));
    if (deed == 13 && probe && probe->IsActiveAndEnabled()) probe->Start(probe->Tick());
    if (deed == 14 && probe) probe->StopRoutines();
    --depth_;
  }
  void DoPerhaps() {
    if (chance_.Chance(0.3f)) Do();
  }

 private:
  SceneObject* Any() { return objects_.empty() ? nullptr : chance_.PickOne(objects_)->Get(); }

  QVRandom chance_;
  std::vector<Handle<SceneObject>> objects_;
  int depth_ = 0;
};

TEST(SceneMischief, KeepsTheOrderOfCallbacksAndLeavesNothingBehind) {
  // Created once, then perhaps enabled and disabled before a frame came. The first frame comes
  // once, steps and frames only between E and D, and D before X. "CEDE1sflDX" fits; "CE1sX"
  // doesn't, as its D is missing.
  const std::regex wellLived("C(ED)*(E1[sfl]*D(E[sfl]*D)*)?X");
  for (int32_t seed = 1; seed <= 20; ++seed) {
    Mischief mischief(seed);
    int created = 0, destroyed = 0;
    bool quiet = false;
    Probe::hears = [&](Probe& probe, char callback) {
      created += callback == 'C';
      destroyed += callback == 'X';
      EXPECT_FALSE(probe.IsDestroyed()) << probe.life;
      if (std::islower(callback)) {
        EXPECT_TRUE(probe.Object().IsActiveInHierarchy() || callback == 'r') << probe.life;
      }
      // Routines also run while their probe is disabled, as in "CE1sflDr", which the pattern
      // doesn't allow. It has to go before mischief adds more letters.
      if (callback == 'r') probe.life.pop_back();
      if (callback == 'X') {
        EXPECT_TRUE(std::regex_match(probe.life, wellLived)) << probe.life;
      }
      if (!quiet) mischief.DoPerhaps();
    };
    {
      // Lives in a block of its own, so that the counts below include what is destroyed as the
      // scene ends.
      TestScene test;
      for (int frame = 0; frame < 200; ++frame) {
        for (int i = 0; i < 5; ++i) mischief.Do();
        test.RunFrames();
        for (const Probe* probe : test.scene.FindAll<Probe>(Inactive::kInclude)) {
          ASSERT_EQ(probe->IsActiveAndEnabled(),
                    probe->IsEnabled() && probe->Object().IsActiveInHierarchy());
        }
      }
      EXPECT_EQ(test.log.Lines(), std::vector<std::string>());
      // No more deeds from here on: the scene ends next, and its last callbacks only count.
      quiet = true;
    }
    // Shows that enough happened for the other checks to mean something.
    EXPECT_GT(created, 100);
    EXPECT_EQ(destroyed, created);
    // Counts constructors against destructors, so it also covers probes that were never active and
    // had neither C nor X.
    EXPECT_EQ(Probe::alive, 0);
  }
  Probe::hears = nullptr;
}

}  // namespace
}  // namespace vorn
