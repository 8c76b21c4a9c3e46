/*
 * Checks the behaviours that run in animator states and the components around an Animator: one
 * that keeps its state while hidden, one that passes on clip events and one that chooses its
 * controller. Graphs are written inline, and the state tests step them with Advance by exact
 * times, where a step of zero lets a state be entered before time passes. Results are read from
 * the parameters, the speed, the layer weight or the material.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/drawing/textures/texture.h"
#include "engine/motion/animator.h"
#include "engine/support/test_scene.h"
#include "session/support/session_scene.h"
#include "view/animation/animation_event_handler.h"
#include "view/animation/animator_controller_alternatives.h"
#include "view/animation/animator_state_saver.h"

namespace vorn {
namespace {

// A state without a clip lasts a second.
Animator& MakeAnimated(TestScene& scene, const std::string& graph, const std::string& beside = "") {
  SceneObject& object = scene.Make("<object><Animator><controller>" + graph +
                                   "</controller></Animator>" + beside + "</object>");
  return *object.Get<Animator>();
}

TEST(AnimatorStateSaver, AHiddenModelGoesOnWhereItWasWhileTheSaverIsInUse) {
  for (const bool inUse : {true, false}) {
    TestScene scene;
    Animator& animator = MakeAnimated(scene, R"(
        <parameter name="pace" type="float"/><parameter name="waiting" type="trigger"/>
        <layer><state name="idle"><to state="walk" when="pace > 0" seconds="5"/></state>
               <state name="walk"/></layer>)",
                                      "<AnimatorStateSaver/>");
    animator.SetFloat("pace", 2);
    animator.SetTrigger("waiting");
    // The empty step starts the transition to walk, so the next 0.4 seconds already count for that
    // state, which lasts one second: its normalized time is 0.4. The fade takes 5 seconds and is
    // far from done when the object is hidden.
    animator.Advance(0);
    animator.Advance(0.4f);  // in the middle of the fade
    animator.Object().Get<AnimatorStateSaver>()->inUse = inUse;
    animator.Object().SetActive(false);
    animator.Object().SetActive(true);

    // A saver in use brings back state, time and parameters, even the trigger that no transition
    // has consumed. Otherwise the animator starts afresh in idle with its parameters at their
    // defaults.
    EXPECT_EQ(animator.CurrentState().name, inUse ? "walk" : "idle");
    EXPECT_FLOAT_EQ(animator.CurrentState().normalizedTime, inUse ? 0.4f : 0);
    EXPECT_EQ(animator.GetFloat("pace"), inUse ? 2 : 0);
    EXPECT_EQ(animator.GetBool("waiting"), inUse);
  }
}

TEST(StateBehaviours, OnlyThePlainIdleComesTwiceAndBothEndsOfARangeAreDrawn) {
  TestScene scene;
  Animator& animator = MakeAnimated(scene, R"(
      <parameter name="numIdleAnims" type="int" value="3"/><parameter name="idleRandom" type="float"/>
      <parameter name="style" type="int"/>
      <layer><state name="idle"><SetRandomIdle/><SetRandomInteger parameter="style" least="4" most="5"/>
             <to state="idle" at="1" seconds="0"/></state></layer>)");
  std::set<int32_t> idles, styles;
  for (int32_t round = 0, last = 0; round < 100; ++round) {
    // The state leads back to itself at its end, so each step of a second enters it again and
    // draws both numbers anew.
    animator.Advance(1);
    const int32_t idle = animator.GetInt("idleRandom");
    // Only 0, the plain idle, may follow itself; each other one has to differ from the one before.
    EXPECT_TRUE(idle == 0 || idle != last);
    idles.insert(last = idle);
    styles.insert(animator.GetInt("style"));
  }
  // With so few values, a hundred rounds leave next to no chance that one never comes up. Three
  // idles give 0 to 2, and for the style both least and most are included.
  EXPECT_EQ(idles, (std::set{0, 1, 2}));
  EXPECT_EQ(styles, (std::set{4, 5}));
}

TEST(StateBehaviours, WhatAStateChangesLastsAsLongAsItDoes) {
  TestScene scene;
  // Equal limits make the random speed a certain 2, so the state of one second is over in half a
  // second.
  Animator& animator = MakeAnimated(scene, R"(
      <parameter name="busy" type="bool"/>
      <layer><state name="act"><StateBooleanSetter parameter="busy"/><SetLayerWeight weightOnEntry="0.5"/>
                               <RandomiseAnimSpeed minSpeed="2" maxSpeed="2"/></state>
             <state name="rest"/></layer>)");
  animator.Advance(0);
  animator.Advance(0.25f);
  EXPECT_TRUE(animator.GetBool("busy"));
  EXPECT_EQ(animator.speed, 2);
  EXPECT_EQ(animator.LayerWeight(0), 0.5f);
  // Now at 0.498 of 0.5 seconds, the state is still playing, but the flag has already been taken
  // back.
  animator.Advance(0.248f);
  EXPECT_FALSE(animator.GetBool("busy")) << "just before its end";

  animator.Play("act");
  animator.Advance(0);
  EXPECT_TRUE(animator.GetBool("busy"));
  // Leaving by Play skips the end of the state, yet both the flag and the speed must be restored.
  animator.Play("rest");
  animator.Advance(0);
  EXPECT_FALSE(animator.GetBool("busy")) << "left early";
  EXPECT_EQ(animator.speed, 1);
}

TEST(StateBehaviours, AStateCanChangeTheLookOfItsModelAlone) {
  SessionScene scene;
  const SceneObject& model = scene.Make(R"(
      <model material="materials/unlit"><block/><Animator><controller>
        <parameter name="wind" type="float" value="0.25"/>
        <layer>
          <state name="plain"/>
          <state name="waving">
            <SetShader shader="shaders/swaying"/>
            <SetMaterialPropertyFloat targetPropertyName="_Sway" sourceParameterName="wind" invert="true"/>
          </state>
          <state name="printed">
            <SetMaterialPropertyTexture targetPropertyName="_MainTex" texture="effects/sprites_sheet"/>
          </state>
        </layer></controller></Animator></model>)");
  Animator& animator = *model.Get<Animator>();
  const MeshRenderer& mesh = *model.Get<MeshRenderer>();
  // Taken before any state is entered, so it still refers to the material that other models would
  // use as well.
  const Material& shared = *mesh.SharedMaterial();
  const auto enter = [&](const char* state) {
    animator.Play(state);
    for (int i = 0; i < 2; ++i) animator.Advance(0.1f);
  };
  enter("printed");
  EXPECT_EQ(mesh.SharedMaterial()->GetTexture(kMainTexture)->Name(), "effects/sprites_sheet");
  enter("waving");
  EXPECT_EQ(mesh.SharedMaterial()->shader->Name(), "shaders/swaying");
  // Inverted means one minus the parameter: 1 - 0.25.
  EXPECT_EQ(mesh.SharedMaterial()->GetFloat("_Sway"), 0.75f);
  // The states have changed a material of this mesh alone; the shared one keeps its shader.
  EXPECT_EQ(shared.shader->Name(), "shaders/unlit");
}

TEST(AnimationEventHandler, PassesOnTheCuesOfAClip) {
  TestScene scene;
  // The player starts the clip by itself, and both events lie within the second that is run. Their
  // arguments, "sound" and "end", arrive as enum values in the order of their times.
  SceneObject& stage = scene.Make(R"(<object><AnimationEventHandler/><ClipPlayer play="show">
      <clip name="show" length="1"><event time="0.2" action="ReceiveEvent" argument="sound"/>
        <event time="0.6" action="ReceiveEvent" argument="end"/></clip></ClipPlayer></object>)");
  std::vector<AnimationEventType> cues;
  const Subscription onCue = stage.Get<AnimationEventHandler>()->eventReceived.Subscribe(
      [&](AnimationEventType cue) { cues.push_back(cue); });
  scene.RunSeconds(1);
  EXPECT_EQ(cues, (std::vector{AnimationEventType::kPostSound, AnimationEventType::kAnimationEnd}));
}

TEST(AnimatorControllerAlternatives, TheTunablePicksABaseForScreensAndLeavesTheAssetAlone) {
  SessionScene scene;
  for (const std::string name : {"plain", "first", "second"}) {
    scene.Write(name + ".xml", R"(<animator><layer><state name="idle"/></layer></animator>)");
  }
  // Used for both battle and screens below, so a base exchanged for one could show up in the
  // other.
  scene.Write("dressed.xml", R"(<animator base="plain"/>)");
  auto& alternatives = *scene
                            .Make(R"(<object><AnimatorControllerAlternatives battle="dressed"
                                     ui="dressed" uiBases="first, second"/></object>)")
                            .Get<AnimatorControllerAlternatives>();

  // The choice counts from one: 2 takes the second base, while 0 and 3, which match none, fall
  // back to the first. It is set anew for the same component, so it must be read at each call.
  for (const auto& [choice, base] : {std::pair{0, "first"}, {2, "second"}, {3, "first"}}) {
    scene.client.tunables.TeamScreen_uiControllerAlternative = choice;
    EXPECT_EQ(alternatives.GetController(AnimatorControllerType::UI)->Graph().Name(), base);
  }
  // Still the base written in the asset, after the screens have been given others.
  EXPECT_EQ(alternatives.GetController(AnimatorControllerType::Battle)->Graph().Name(), "plain");
  // No controller was named for this type, and that gives null rather than one of the others.
  EXPECT_EQ(alternatives.GetController(AnimatorControllerType::Canvas), nullptr);
}

}  // namespace
}  // namespace vorn
