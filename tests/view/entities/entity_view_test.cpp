/*
 * Checks how the world view gives models to entities, reuses them and takes them away, and how the
 * two factories behind it keep their pools. ProbedBattle makes a paused battle in which one
 * template serves for the troops and projectiles, so a test decides what a model is made of by the
 * XML it passes in. Adding an entity makes no model yet; that happens as frames run, while removal
 * reaches the view's components at once. ProbeView records the calls it gets as a string, so their
 * order can be compared in one go.
 */
#include "view/entities/entity_view.h"

#include <gtest/gtest.h>

#include "content/device/vorn_device.h"
#include "engine/drawing/renderers/skinned_renderer.h"
#include "engine/drawing/renderers/sprite_renderer.h"
#include "engine/particles/particles.h"
#include "engine/templates/component_class.h"
#include "sim/world/entity/entity_status.h"
#include "view/entities/entity_model_factory.h"
#include "view/entities/grey_box_entity_view.h"
#include "view/entities/projectile_model_factory.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

// Writes down what its entity view tells it.
class ProbeView : public ViewComponent {
 public:
  // One word for each call, in order. Tests clear it to tell one use of the model from the next.
  std::string told;
  bool fails = false;

 private:
  void OnInit() override {
    told += "init ";
    // Bound to this use of the model: once the view is released, raising the event must add
    // nothing.
    ListenWhileBound(Entity().onPowerCoreChanged, [this] { told += "heard "; });
  }
  void OnUpdate() override { told += "update "; }
  void OnKilled() override {
    // Throws before writing, so a failed call leaves no "killed" behind.
    if (fails) throw std::runtime_error("it broke");
    told += "killed ";
  }
  void OnRelease() override { told += "release "; }
};
// Lets the XML templates below name the component as a tag.
REGISTER_COMPONENT(ProbeView);

// The small battle, standing still, with this model for every troop and projectile. The first
// troop of its attacker has a pool of one.
class ProbedBattle : public WorldScene {
 public:
  explicit ProbedBattle(std::string model, bool isLowPerformance = false)
      : WorldScene({.moreConfig = R"(mavelAssets { id: "probe" path: "probe" })",
                    .editConfig = [](config::GameConfig& config) {
                      for (auto& line : config.troopUpgradePaths) line.troopPrefab_id = "probe";
                      for (auto& shot : config.projectiles) {
                        // Cuts the list down to one entry, which then holds the probe.
                        shot.factionPrefab.assign(1, {});
                        shot.factionPrefab[0].prefab_id = "probe";
                      }
                    }}) {
    // An empty string leaves the template unwritten, so loading the probe fails; the grey box test
    // relies on this.
    if (!model.empty()) Write("probe.xml", std::move(model));
    // Set before the battle is shown, because models are made plainer for a weak device when they
    // are built.
    Service<VornDevice>().isLowPerformance = isLowPerformance;
    ShowBattle("small");
    View().debugPaused = true;
  }

  TileEntity& AddTroop() {
    TileEntity& troop = AddEntity(Data().GetTroopById("lum-vanguard-1"), {3, 20});
    // The view is made in this frame. Without it ModelOf would follow a null pointer.
    RunFrames();
    return troop;
  }
  static SceneObject& ModelOf(const TileEntity& entity) {
    return View().FindView(&entity)->ModelObject();
  }
};

TEST(EntityViews, APooledModelServesOneEntityAfterAnother) {
  ProbedBattle scene("<object><ProbeView/></object>");
  TileEntity& first = scene.AddTroop();
  const Handle<ProbeView> probe = scene.ViewOf<ProbeView>(first);
  // Compared again on the second use, to show that reuse doesn't pile up components.
  const size_t components = probe->Object().Components().size();
  EXPECT_EQ(probe->Object().Position().x, 3);
  scene.RunFrames();
  first.onPowerCoreChanged.Raise();
  first.Status().killed.Raise(first.Status());
  first.RemoveImmediately();
  // Raised after the removal on purpose. The record below has a single "heard", so the listener
  // was gone by then.
  first.onPowerCoreChanged.Raise();
  scene.RunFrames();
  EXPECT_EQ(std::exchange(probe->told, ""), "init update heard killed release ");
  // Fails if any of the three still holds: bound, active, or found by its entity.
  EXPECT_FALSE(probe->IsBound() || probe->Object().IsActive() || scene.View().FindView(&first));

  const TileEntity& second = scene.AddTroop();
  EXPECT_EQ(&probe->Entity(), &second);
  EXPECT_EQ(probe->told, "init ");
  EXPECT_EQ(probe->Object().Components().size(), components);

  // Beyond the pool there are loose copies, which end with their entities.
  TileEntity& third = scene.AddTroop();
  const Handle<ProbeView> loose = scene.ViewOf<ProbeView>(third);
  // The second troop still holds the one pooled model, so the third gets a copy. That copy is
  // destroyed with its entity, while the pooled one was kept.
  EXPECT_NE(loose, probe);
  third.RemoveImmediately();
  scene.RunFrames();
  EXPECT_FALSE(loose);
}

TEST(EntityViews, OneThatIsGoneBeforeItsTurnGetsNone) {
  ProbedBattle scene("<object><ProbeView/></object>");
  const size_t views = scene.View().EntityViews().size();
  // Removed before a frame has run, so its view was still waiting to be made.
  scene.AddEntity(Data().GetTroopById("lum-vanguard-1"), {3, 20}).RemoveImmediately();
  scene.RunFrames();
  EXPECT_EQ(scene.View().EntityViews().size(), views);
}

TEST(EntityViews, AViewThatFailsBreaksNeitherTheTickNorTheOthers) {
  ProbedBattle scene("<object><ProbeView/></object>");
  TileEntity& troop = scene.AddTroop();
  ProbeView& probe = *scene.ViewOf<ProbeView>(troop);
  probe.fails = true;
  EXPECT_NO_THROW(troop.Status().killed.Raise(troop.Status()));
  EXPECT_TRUE(scene.Logged("it broke"));
  troop.RemoveImmediately();
  // No frame has run since the removal, so the release comes within RemoveImmediately itself, and
  // the earlier exception didn't prevent it.
  EXPECT_EQ(probe.told, "init release ");
}

TEST(EntityViews, AGracefulModelLingersAndIsThenFreeForTheNext) {
  ProbedBattle scene(R"(
      <object>
        <GracefulViewComponent emittersToStopWhenRemoved="smoke" objectsToHideWhenRemoved="body"
                               secondsUntilDestruction="0.5" destroyAfterAllParticlesAreDead="true"/>
        <object id="body"/>
        <particles id="smoke" loops="true" rate="30" life="1"/>
      </object>)");
  TileEntity& first = scene.AddTroop();
  SceneObject& model = scene.ModelOf(first);
  const SceneObject& body = *model.FindChild("body");
  scene.RunSeconds(0.5f);
  first.RemoveImmediately();
  // The half second until destruction is over, but particles sent out just before the removal live
  // for a full second. At 0.8 the model still waits for them; at 1.2 they are dead and it goes.
  scene.RunSeconds(0.8f);
  EXPECT_TRUE(model.IsActive());
  EXPECT_FALSE(body.IsActive());
  scene.RunSeconds(0.4f);
  EXPECT_FALSE(model.IsActive() || scene.View().FindView(&first));

  // The next user gets the same model, so what the removal hid or stopped has to be switched on
  // again.
  EXPECT_EQ(&scene.ModelOf(scene.AddTroop()), &model);
  EXPECT_TRUE(body.IsActiveInHierarchy() && model.GetInChildren<Particles>()->emits);
}

TEST(EntityViews, ThePlainestViewTrailsAfterItsEntityAtThePaceOfTime) {
  ProbedBattle scene(R"(<object><DefaultViewComponent lerpFactor="0.25"/></object>)");
  scene.View().allowTimeManagement = false;
  SceneObject& model = scene.ModelOf(scene.AddTroop());
  // The entity is at x = 3 and the model starts 8 away. The share of the gap closed in a frame is
  // 0.25 times the time scale: 1 gives 11 - 2 = 9, and 2 gives 11 - 4 = 7. At 8 the share would be
  // 2 but stops at 1, so the model lands on 3 and doesn't overshoot.
  const std::pair<float, float> cases[] = {{0, 11}, {1, 9}, {2, 7}, {8, 3}};
  for (const auto& [timeScale, x] : cases) {
    model.SetPosition({11, 0, 20});
    SceneClock().timeScale = timeScale;
    scene.RunFrames();
    EXPECT_NEAR(model.Position().x, x, 0.001f) << timeScale;
  }
}

TEST(EntityViews, AModelThatIsMissingIsAGreyBoxAndNothingElse) {
  ProbedBattle scene("");
  const SceneObject& box = scene.ModelOf(scene.AddTroop());
  EXPECT_TRUE(scene.Logged("Cannot load asset probe"));
  // The box is the only view component on the model; no half-loaded probe is left beside it.
  ASSERT_EQ(box.GetAll<ViewComponent>().size(), 1u);
  EXPECT_TRUE(box.Get<GreyBoxEntityView>());
  const Color color = box.GetInChildren<SpriteRenderer>()->tint;
  EXPECT_TRUE(color.r == 0 && color.g == 0 && color.b >= 0.25f);
}

TEST(EntityViews, AWeakDeviceGetsAPlainerModel) {
  for (const bool weak : {false, true}) {
    ProbedBattle scene(R"(
        <object>
          <LodView lowHide="plume" lowUnskinInBattle="cape" lowUnskinInFriendly="flag"/>
          <object id="plume"/>
          <skin id="cape"><block size="1 1 1"/></skin>
          <skin id="flag"><block size="1 1 1"/></skin>
          <object id="sparkle"><UltraLODView/></object>
        </object>)",
                       weak);
    const SceneObject& model = scene.ModelOf(scene.AddTroop());
    EXPECT_EQ(model.FindChild("plume")->IsActive(), !weak);
    // On the weak device the cape loses its skinning but must keep a mesh and material to be drawn
    // with. The flag is marked for friendly worlds only, so in this battle it stays skinned.
    EXPECT_EQ(model.FindChild("cape")->Get<SkinnedRenderer>() != nullptr, !weak);
    const MeshRenderer& cape = *model.FindChild("cape")->Get<MeshRenderer>();
    EXPECT_TRUE(cape.mesh && cape.SharedMaterial());
    EXPECT_TRUE(model.FindChild("flag")->Get<SkinnedRenderer>());
    // Gone on both kinds of device, not merely hidden.
    EXPECT_FALSE(model.FindChild("sparkle"));
  }
}

// ---- The factories ----

TEST(ModelFactories, AnEffectComesFromItsPoolOrNotAtAll) {
  ProbedBattle scene("<object/>");
  EntityModelFactory& factory = *scene.View().Models();
  const config::MavelAsset* effect = Data().GetMavelAssetById("probe");
  // Drops what showing the battle had registered, so the asset starts out unknown. Asking for it
  // then must not register it in passing.
  factory.ClearCached(false);
  EXPECT_EQ(factory.GetModelForAsset(effect, {}, /*returnNullIfNotAvailable=*/true), nullptr);
  EXPECT_FALSE(factory.IsRegistered(*effect));

  int prepared = 0;
  factory.RegisterModelTemplate(effect, 2, [&](SceneObject&) { ++prepared; });
  const RoutineHandle registration = factory.RegisterCanvas();
  // Registration is a routine that runs over frames. Until it has finished, asking gives null and
  // a message in the log.
  EXPECT_EQ(factory.GetModelForAsset(effect), nullptr);
  EXPECT_TRUE(scene.Logged("cannot be used until it's ready"));
  scene.RunUntil([&] { return !registration.IsRunning(); });
  EXPECT_EQ(prepared, 2);

  Model* first = factory.GetModelForAsset(effect, Vector3{1, 2, 3});
  ASSERT_TRUE(first && factory.GetModelForAsset(effect));
  // Both copies are out. Unlike entities, effects get no loose copy beyond the pool, so callers
  // have to cope with null.
  EXPECT_EQ(factory.GetModelForAsset(effect), nullptr);

  // Its last user had hung it on something that is hidden now.
  SceneObject& carrier = SceneObject::Create("carrier");
  first->Object().SetParent(&carrier);
  first->Release();
  // The other copy is still in use, so the next request has to get this one. It must be taken off
  // the carrier first, or it would stay hidden along with it.
  carrier.SetActive(false);
  EXPECT_EQ(factory.GetModelForAsset(effect, Vector3{4, 5, 6}), first);
  EXPECT_TRUE(first->Object().IsActiveInHierarchy());
  EXPECT_EQ(first->Object().Position(), (Vector3{4, 5, 6}));
}

TEST(ModelFactories, ProjectilesAreMadeThreeAtATimeAndPreparedByTheCallThatNeedsThem) {
  ProbedBattle scene("<object/>");
  std::vector<int> preparedBy;
  std::vector<Model*> shots;
  const auto fire = [&](int call) {
    // The callback runs when this call has to make new copies, not when it gets one that was
    // ready.
    return scene.View().Projectiles()->Get(Data().projectiles.front(), nullptr,
                                           [&](SceneObject&) { preparedBy.push_back(call); });
  };
  for (int call = 1; call <= 3; ++call) shots.push_back(fire(call));
  shots[1]->Release();
  EXPECT_EQ(fire(4), shots[1]);
  EXPECT_NE(fire(5), nullptr);
  // Call 1 makes three copies and prepares them all, calls 2 and 3 use them up, and call 4 gets
  // the one released. Call 5 finds none left and makes three more.
  EXPECT_EQ(preparedBy, (std::vector{1, 1, 1, 5, 5, 5}));
}

}  // namespace
}  // namespace vorn
