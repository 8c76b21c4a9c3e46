/*
 * Checks what hangs on a fighter's model: health bar, effect overlays, target marks and speech
 * bubbles. The fixture pauses a small battle and adds one troop, so its health and effects change
 * only when a test changes them, while frames still run for the views. Tests set the state through
 * the troop and then search the model or the scene for what appeared. Counts over the scene are
 * compared with one taken before, as other objects may have effects too.
 */
#include <gtest/gtest.h>

#include "config/access/config.h"
#include "engine/widgets/text/label.h"
#include "records/config/game.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/combat/effects/effects_factory.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/world/entity/entity_status.h"
#include "ui/curtain/transition.h"
#include "view/anchors/transform_tracking_ui.h"
#include "view/effects/vfx_fade_out.h"
#include "view/entities/entity_model_factory.h"
#include "view/status/health_bar.h"
#include "view/status/speech_bubble.h"
#include "view/status/speech_bubble_manager.h"
#include "view/status/targeted_overlay.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

// The small battle before its first tick, with a troop of the defender's in a corner.
struct StatusView : testing::Test, WorldScene {
  StatusView() {
    ShowBattle("small");
    // Set before any frame runs, or the battle would begin to tick.
    View().debugPaused = true;
    troop = &AddEntity(Data().GetTroopById("lum-vanguard-1"), {2, 2});
    // The view is made in the next frame, so the model can't be asked for earlier.
    RunFrames();
    model = &View().FindView(troop)->ModelObject();
  }

  // Inactive children are skipped, so a bar that is merely hidden gives null as well.
  HealthBar* ShownBar() const { return model->GetInChildren<HealthBar>(); }
  void SetHealth(float share) { troop->Status().SetHealth(troop->Status().MaxHealth() * share); }
  EntityEffect& Ignite() {
    return *World().EffectsCaster().SelfCast(*troop, Data().GetEffectById("burning")).front();
  }
  // Removal takes hold in a tick of the effects. The paused battle makes none, so one of zero
  // length is made by hand.
  void End(EntityEffect& effect) {
    effect.Remove();
    troop->Effects().Tick(0);
  }
  static size_t LastingEffects() { return Scene::Current().FindAll<VFXFadeOut>().size(); }

  TileEntity* troop = nullptr;
  // A handle and not a pointer, as the view can be released during a test.
  Handle<SceneObject> model;
};

TEST_F(StatusView, TheBarShowsWhileItIsWoundedAndWhatAHitTookLingers) {
  EXPECT_EQ(ShownBar(), nullptr);
  SetHealth(0.5f);
  const HealthBar* bar = ShownBar();
  ASSERT_NE(bar, nullptr);
  EXPECT_EQ(bar->Percent(), 0.5f);
  RunSeconds(0.2f);
  // The share that the hit took stays for a while before it shrinks. At 0.75 seconds it is about
  // halfway from 1 down to 0.5.
  EXPECT_EQ(bar->DamagePercent(), 1);
  RunSeconds(0.55f);
  EXPECT_NEAR(bar->DamagePercent(), 0.75f, 0.04f);

  SetHealth(1);
  EXPECT_EQ(ShownBar(), nullptr);
  SetHealth(0.8f);
  // The same bar is shown again. It starts from the healed level of 1, not from the 0.75 at which
  // it was hidden.
  EXPECT_EQ(bar->DamagePercent(), 1) << "it has risen with the healing";
}

TEST_F(StatusView, WhoComesWoundedHasHisBarAtOnce) {
  TileEntity& wounded = AddEntity(Data().GetTroopById("lum-vanguard-1"), {4, 2});
  wounded.Status().SetHealth(wounded.Status().MaxHealth() / 2);
  RunFrames();
  const HealthBar* bar = View().FindView(&wounded)->ModelObject().GetInChildren<HealthBar>();
  ASSERT_NE(bar, nullptr);
  EXPECT_EQ(bar->Percent(), 0.5f);
}

TEST_F(StatusView, EffectsOfOneKindShareAnOverlayUntilTheLastEnds) {
  const size_t before = LastingEffects();
  EntityEffect &first = Ignite(), &second = Ignite();
  EXPECT_EQ(LastingEffects(), before + 1);
  End(first);
  // Gives a fade-out the time to finish, so an overlay that ended too early would be missed by the
  // count.
  RunSeconds(1);
  EXPECT_EQ(LastingEffects(), before + 1);
  End(second);
  RunSeconds(1);
  EXPECT_EQ(LastingEffects(), before);

  Ignite();
  troop->onPowerCoreChanged.Raise();  // which ends all effects, and doesn't say so
  RunSeconds(1);
  EXPECT_EQ(LastingEffects(), before);
}

TEST_F(StatusView, ABoostThatItsBearerFeedsOnIsSeen) {
  View().Models()->RegisterModelTemplate(Data().GetMavelAssetById("fx-storing"), 1);
  const auto sparkles = [] { return Scene::Current().FindAll<VFXAutoReleaser>().size(); };
  World().EffectsCaster().SelfCast(*troop, Data().GetEffectById("boost-fed"));
  // Taken after the cast, so that only what the boost itself adds is counted.
  const size_t before = sparkles();
  World().AttackerState()->boostCasted.Raise(Data().boosts.front());
  EXPECT_EQ(sparkles(), before + 1);
}

TEST_F(StatusView, AMarkChangesWithItsModeAndNothingOutlivesTheView) {
  using Mode = EntityStatus::HighlightMode;
  const size_t before = LastingEffects();
  // Half a second is enough for the previous mark to go, so at most one is found. The handle that
  // is returned turns empty when its mark is destroyed.
  const auto markFor = [&](Mode mode) {
    troop->Status().SetTargetedFromUI(mode, EntityStatus::HighlightTargeter::Spell);
    RunSeconds(0.5f);
    const auto marks = Scene::Current().FindAll<TargetedOverlay>();
    EXPECT_EQ(marks.size(), mode == Mode::None ? 0u : 1u);
    return Handle(marks.empty() ? nullptr : marks[0]);
  };
  const Handle<TargetedOverlay> targetable = markFor(Mode::Targetable);
  markFor(Mode::Targeted);
  EXPECT_FALSE(targetable);
  markFor(Mode::None);

  const Handle<TargetedOverlay> mark = markFor(Mode::Targeted);
  SetHealth(0.9f);
  Ignite();
  View().FindView(troop)->Release();
  // The model is still there after the release. Hidden children are searched too, since a bar that
  // was only switched off would have outlived its view.
  EXPECT_EQ(model->GetInChildren<HealthBar>(Inactive::kInclude), nullptr);
  RunSeconds(1);
  EXPECT_FALSE(mark);
  EXPECT_EQ(LastingEffects(), before);
}

TEST(HealthBars, ACitadelCountsItsBars) {
  WorldScene scene({.moreConfig = R"(
      clientFeatures { id: "AllianceRaidMultipleHealthBars" enabledNonDebug: true })"});
  scene.ShowBattle("raid");
  TileEntity* citadel = nullptr;
  for (const EntityView* view : scene.View().EntityViews()) {
    const auto* building = view->Entity()->TemplateAsBuilding();
    // Stays null if the raid has no building with several bars, which the assertion below catches.
    if (building && building->multipleHealthBars) citadel = view->Entity();
  }
  ASSERT_NE(citadel, nullptr);
  const HealthBar* bar = scene.View().FindView(citadel)->ModelObject().GetInChildren<HealthBar>();
  ASSERT_NE(bar, nullptr);

  const float maxHealth = citadel->Status().MaxHealth();
  // The health is split into equal bars of at least 10'000 each: 25'000 would make 2 bars of
  // 12'500. The citadel needs 10'000 or more, or this would divide by zero.
  const float perBar = maxHealth / std::floor(maxHealth / 10'000);
  // One and a half bars left: the current one is half full, and the count includes it, hence "x2".
  // On the last bar there is no label.
  citadel->Status().SetHealth(1.5f * perBar);
  EXPECT_NEAR(bar->Percent(), 0.5f, 0.001f);
  EXPECT_EQ(bar->Object().GetInChildren<Label>()->Text(), "x2");
  citadel->Status().SetHealth(0.25f * perBar);
  EXPECT_NEAR(bar->Percent(), 0.25f, 0.001f);
  EXPECT_EQ(bar->Object().GetInChildren<Label>(), nullptr);
}

TEST_F(StatusView, WhoComesBehindTheHudFallsSilent) {
  RunUntil([] { return !Transition::Transitioning(); });
  const Component* bubble =
      Service<SpeechBubbleManager>().TryShow(*Data().GetSpeechBubbleGroupById("lum-won"), *model);
  ASSERT_NE(bubble, nullptr);
  const auto isRead = [&] {
    RunFrames(2);
    return bubble->Object().GetInChildren<Label>() != nullptr;
  };
  EXPECT_TRUE(isRead());
  // Larger than the screen, so it covers the speaker wherever he stands.
  SceneObject& plate =
      Show(R"(<sprite sprite="solid" width="2000" height="2000"><TouchArea/></sprite>)");
  EXPECT_FALSE(isRead());
  // Uncovering him doesn't bring the words back, since a bubble once silenced stays silent.
  plate.SetActive(false);
  EXPECT_FALSE(isRead()) << "he begins in the middle of his sentence";
}

TEST_F(StatusView, WhoStandsAtTheScreensEdgeSaysNothingThatItCuts) {
  RunUntil([] { return !Transition::Transitioning(); });
  const Component* bubble =
      Service<SpeechBubbleManager>().TryShow(*Data().GetSpeechBubbleGroupById("lum-won"), *model);
  ASSERT_NE(bubble, nullptr);
  RunFrames(2);
  EXPECT_NE(bubble->Object().GetInChildren<Label>(), nullptr);
  // Pushes the bubble away from the speaker and over the edge of the screen, without moving him or
  // the camera.
  bubble->Object().Get<TransformTrackingUI>()->offset = {0, 0, -25};
  RunFrames(2);
  EXPECT_EQ(bubble->Object().GetInChildren<Label>(), nullptr);
}

TEST_F(StatusView, WhoIsOutOfSightYetIsReadOnceHeArrives) {
  RunUntil([] { return !Transition::Transitioning(); });
  Handle<Component> bubble;
  TransformTrackingUI* place = nullptr;
  Vector3 overHim;
  // The bubble is opened within a frame and moved out of sight in the same callback, so it is
  // never drawn over him first. `place` makes this happen once, and `overHim` keeps the offset for
  // his arrival.
  Subscription inFrame = Scene::Current().phases.tweens.Subscribe([&] {
    if (place) return;
    bubble =
        Service<SpeechBubbleManager>().TryShow(*Data().GetSpeechBubbleGroupById("lum-won"), *model);
    place = bubble->Object().Get<TransformTrackingUI>();
    overHim = std::exchange(place->offset, Vector3{0, 0, -25});
  });
  // The bubble may be gone by the last check, so the handle is tested before it is used.
  const auto isRead = [&] { return bubble && bubble->Object().GetInChildren<Label>(); };
  RunSeconds(3);
  EXPECT_FALSE(isRead());
  place->offset = overHim;
  RunSeconds(3);
  EXPECT_TRUE(isRead());
  RunSeconds(2);
  EXPECT_FALSE(isRead());
}

TEST(SpeechBubbles, AreFewInAllAndForEachOccasion) {
  WorldScene scene({.moreConfig = R"(
      speechBubbleTriggers { id: "once" max: 1 }
      speechBubbleGroups { id: "a" trigger_id: "once" speechBubbles { text: "speech-lum-won" duration: 1 } }
      speechBubbleGroups { id: "b" speechBubbles { text: "speech-lum-lost" } }
      speechBubbleGroups { id: "rare" speechBubbles { text: "speech-lum-won" chance: 0.005 } }
      speechBubbleGroups { id: "mute" speechBubbles {} })"});
  scene.ShowBattle("small");
  SceneObject& speaker = SceneObject::Create("speaker");
  const auto said = [&](std::initializer_list<const char*> groups) {
    std::string shown;
    for (const char* id : groups) {
      const auto& group = *Data().GetSpeechBubbleGroupById(id);
      shown += Service<SpeechBubbleManager>().TryShow(group, speaker) ? id : "-";
    }
    return shown;
  };
  // "rare" has a chance of 0.005 and "mute" has no text. The second "a" exceeds the one that its
  // trigger allows, and the third "b" would be a fourth bubble, where three is the limit.
  EXPECT_EQ(said({"rare", "mute", "a", "a", "b", "b", "b"}), "--a-bb-");
  EXPECT_EQ(Scene::Current().Find<SpeechBubble>()->Object().GetInChildren<Label>()->Text(),
            "We brought the dawn!");
  scene.RunSeconds(1.5f);
  // The first "a" lasted 1 second and has freed its place. Its trigger counts the bubbles open
  // now, so "a" may speak again, and that makes three with both "b" still up.
  EXPECT_EQ(said({"a", "b"}), "a-");
}

}  // namespace
}  // namespace vorn
