/*
 * Checks clips, the clip player and the animator by what they do to a lamp. Clips move its glow,
 * and its Hear action collects the events of clips and the callbacks of states into one string, so
 * that a test can compare both values and order. Glows runs frames of 0.1 seconds and notes the
 * glow after each; Heard returns the string and empties it. Equip must come before both, as it
 * sets the lamp they read. The expected numbers follow from the small clips and the state machine
 * written by the fixture.
 */
#include <gtest/gtest.h>

#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/support/test_scene.h"
#include "engine/templates/settings.h"
#include "foundation/math/rounding.h"

namespace vorn {
namespace {

struct Lamp : Component {
  void Declare(Settings& settings) override {
    settings.Add("glow", glow);
    settings.Add("tint", tint);
    // Clip events and Teller both reach the lamp through this name.
    settings.Action("Hear", this, &Lamp::Hear);
  }
  void Hear(const std::string& what) { heard += what; }

  float glow = 0;
  Color tint;
  std::string heard;
};
REGISTER_COMPONENT(Lamp);

// Tells the lamp of its callbacks, and on entering does what the test says.
struct Teller : StateBehaviour {
  // All tellers share this, so the fixture sets it anew for each test; otherwise a function from
  // an earlier test would remain.
  static inline std::function<void(Animator&)> whenEntered;

  void Declare(Settings& settings) override { settings.Add("meddles", meddles); }
  void OnEnter(Animator& animator, const AnimatorStateInfo& state) override {
    animator.Object().Send("Hear", "+" + std::string(state.name));
    if (meddles) whenEntered(animator);
  }
  void OnUpdate(Animator& animator, const AnimatorStateInfo&) override {
    // Advancing by no time from within an update must change nothing, neither the glows nor the
    // order of callbacks.
    if (meddles) animator.Advance(0);
  }
  void OnExit(Animator& animator, const AnimatorStateInfo& state) override {
    animator.Object().Send("Hear", "-" + std::string(state.name));
  }
  bool meddles = false;
};
REGISTER_STATE_BEHAVIOUR(Teller);

struct Motion : testing::Test, TestScene {
  Motion() {
    // The glow rises by 10 in a frame at speed 1. The events spell (*| when the clip runs
    // forwards.
    Write("rise.xml", R"(<clip><track property="glow" keys="0: 0, 0.4: 40"/>
      <event time="0" action="Hear" argument="("/><event time="0.25" action="Hear" argument="*"/>
      <event time="0.4" action="Hear" argument="|"/></clip>)");
    // Each of these holds the glow at the number in its name, so a blend shows its weights
    // directly.
    for (const std::string level : {"10", "50", "100"}) {
      Write(
          "at" + level + ".xml",
          "<clip wrap='loop' length='0.4'><track property='glow' keys='0: " + level + "'/></clip>");
    }
    // At speed 2 walk stands midway between its blends, at 75. Its way back to idle opens only at
    // half a lap. The way to flinch belongs to the layer and not to a state. The second layer has
    // no weight, so it doesn't show until a test gives it some.
    Write("machine.xml", R"(<animator>
      <parameter name="speed" type="float"/>
      <parameter name="hit" type="trigger"/>
      <parameter name="tired" type="bool"/>
      <layer>
        <state name="idle" clip="at10"><Teller/><to state="walk" when="speed > 0, !tired" seconds="0.2"/></state>
        <state name="walk" blendBy="speed">
          <blend clip="at50" at="1"/><blend clip="at100" at="3"/><Teller/>
          <to state="idle" when="tired" at="0.5" seconds="0"/>
        </state>
        <state name="flinch" clip="rise" speed="2"><Teller meddles="true"/><to state="idle" at="1" seconds="0"/></state>
        <to state="flinch" when="hit" seconds="0"/>
      </layer>
      <layer weight="0"><state name="bright" clip="at100"/></layer>
    </animator>)");
    Teller::whenEntered = [](Animator&) {};
  }

  template <class T>
  T& Equip(const std::string& component) {
    SceneObject& object = Make("<object><Lamp/>" + component + "</object>");
    lamp = object.Get<Lamp>();
    return *object.Get<T>();
  }
  std::vector<int> Glows(int frames) {
    std::vector<int> glows;
    for (int i = 0; i < frames; ++i) RunFrames(), glows.push_back(RoundToInt(lamp->glow));
    return glows;
  }
  std::string Heard() { return std::exchange(lamp->heard, ""); }

  Lamp* lamp = nullptr;
};

TEST_F(Motion, AClipMovesEveryKindOfPropertyThatIsThere) {
  SceneObject& root = Make(R"(<object>
    <ClipPlayer play="all"><clip name="all">
      <track path="arm" property="offset" keys="0: 0, 0.2: 0 4 0"/>
      <track path="arm" property="rotation" keys="0: 0 0 0, 0.2: 0 500 0"/>
      <track path="arm" property="scale" keys="smooth 0: 1, 0.2: 3"/>
      <track path="arm" property="Lamp.tint" keys="0: #000000, 0.2: #ff0000"/>
      <track path="arm/hand" property="active" keys="0: 1, 0.1: 0"/>
      <track path="leg" property="position" keys="0: 1"/>
    </clip></ClipPlayer>
    <object name="arm" position="1 1 1"><Lamp/><object name="hand"/></object></object>)");
  // One frame is half of the 0.2 seconds, so each value is halfway. The offset adds 2 to the arm's
  // own y of 1. The rotation reaches 250, half of 500, where the shortest turn would give 70.
  // There is no leg, and its track does no harm.
  RunFrames();
  const SceneObject& arm = *root.FindChild("arm");
  EXPECT_LT(Distance(arm.LocalPosition(), {1, 3, 1}), 1e-4f);
  EXPECT_NEAR(EulerAngles(arm.LocalRotation()).y, 250, 0.01f);
  EXPECT_NEAR(arm.LocalScale().z, 2, 1e-4f);
  EXPECT_NEAR(arm.Get<Lamp>()->tint.r, 0.5f, 1e-4f);
  EXPECT_FALSE(arm.FindChild("hand")->IsActive());
}

TEST_F(Motion, AClipPlaysByItsWrapAndSpeed) {
  const struct {
    ClipWrap wrap;
    float speed, start;
    std::vector<int> glows;
    const char* heard;
    bool playsOn;
  } cases[] = {
      {ClipWrap::kOnce, 1.5f, 0, {15, 30, 40, 40}, "(*|", false},
      {ClipWrap::kClamp, 1.5f, 0, {15, 30, 40, 40}, "(*|", true},
      {ClipWrap::kLoop, 1.5f, 0.25f, {25, 0, 15, 30}, "*(|*", true},
      {ClipWrap::kOnce, -1.5f, 1, {25, 10, 0, 0}, "|*(", false},
      {ClipWrap::kOnce, 0, 0.5f, {20, 20, 20, 20}, "", true},
      {ClipWrap::kOnce, 10'000, 0, {40, 40, 40, 40}, "(*|", false},
  };
  for (const auto& test : cases) {
    ClipPlayer& player = Equip<ClipPlayer>("<ClipPlayer clip='rise' play='rise'/>");
    ClipState& state = *player.Find("rise");
    state.wrap = test.wrap;
    state.speed = test.speed;
    // In the loop the second frame would land right on the seam: 0.1 + 2 * 0.15 = 0.4. The small
    // push puts it surely behind, where the glow is 0 again. The other cases stop at their ends
    // and need none.
    state.SetNormalizedTime(test.start + (test.wrap == ClipWrap::kLoop ? 1e-4f : 0));
    EXPECT_EQ(Glows(4), test.glows) << test.heard;
    EXPECT_EQ(Heard(), test.heard);
    // Once and clamp give the same glows and events; they differ only in whether the clip still
    // counts as playing after its end.
    EXPECT_EQ(player.IsPlaying("rise"), test.playsOn) << test.heard;
  }
}

TEST_F(Motion, ClipsQueueFadeAndStopWithTheirObject) {
  ClipPlayer& player = Equip<ClipPlayer>("<ClipPlayer clip='rise, at10, at50' play='rise'/>");
  player.Find("rise")->speed = 2.5f;
  EXPECT_TRUE(player.PlayQueued("at10"));
  EXPECT_FALSE(player.Play("none"));
  // At speed 2.5 rise is at 0.25 seconds, then at its end, and only after that does the queued
  // clip take over.
  EXPECT_EQ(Glows(3), (std::vector{25, 40, 10}));
  // With 0.39 instead of 0.4 the fourth frame is clearly past the end of the fade, whatever the
  // rounding. The first gives 10 + 40 * 0.1 / 0.39, about 20.
  player.CrossFade("at50", 0.39f);
  EXPECT_EQ(Glows(4), (std::vector{20, 31, 41, 50}));
  EXPECT_FALSE(player.IsPlaying("at10"));

  player.Object().SetActive(false);
  EXPECT_FALSE(player.IsPlaying());
  player.Object().SetActive(true);
  player.Find("rise")->SetNormalizedTime(0.5f);
  // Writes the values at once, without a frame: half of rise is 20.
  player.Sample();
  EXPECT_FLOAT_EQ(lamp->glow, 20);
}

TEST_F(Motion, AnAnimatorFollowsItsParameters) {
  Animator& animator = Equip<Animator>("<Animator controller='machine'/>");
  // The parameter is a float, so setting it as a bool is refused.
  EXPECT_FALSE(animator.SetBool("speed", true));
  EXPECT_EQ(Glows(1), std::vector{10});
  animator.SetFloat("speed", 2);
  // The first frame only starts the change to walk. The second is halfway through its 0.2 seconds:
  // (10 + 75) / 2 = 42.5.
  EXPECT_EQ(Glows(2), (std::vector{10, 43}));
  EXPECT_EQ(animator.CurrentState().name, "idle");
  EXPECT_EQ(animator.NextState().value().name, "walk");
  EXPECT_EQ(Glows(2), (std::vector{75, 75}));
  // In a gradual change walk is entered at the start, but idle is left only at the end.
  EXPECT_EQ(Heard(), "+idle+walk-idle");

  animator.SetBool("tired", true);
  // Walk has run for 0.3 seconds, past the middle of its first lap. The next middle is at 0.6,
  // three frames on.
  EXPECT_EQ(Glows(3), (std::vector{75, 75, 10})) << "it leaves in the middle of the next lap";
  Heard();
  animator.SetTrigger("hit");
  // At double speed the clip ends in the third frame, which already shows idle, so 40 isn't seen.
  // Its last event is heard all the same, before the state is left. As tired is still set, idle
  // doesn't go on to walk.
  EXPECT_EQ(Glows(4), (std::vector{0, 20, 10, 10}));
  EXPECT_EQ(Heard(), "-idle+flinch(*|-flinch+idle");

  animator.SetLayerWeight(1, 0.5f);
  // The second layer covers half of the first: (10 + 100) / 2 = 55.
  EXPECT_EQ(Glows(1), std::vector{55});
}

TEST_F(Motion, AnAnimatorRemembersUntilItIsActivatedAgain) {
  Animator& animator = Equip<Animator>("<Animator controller='machine'/>");
  // The animator is advanced and switched off from within its own callback. At double speed 0.1
  // seconds make half of the clip, and the state can still be read while the object is inactive.
  Teller::whenEntered = [](Animator& entered) {
    entered.Advance(0.1f);
    entered.Object().SetActive(false);
  };
  animator.SetBool("tired", true);
  animator.SetTrigger("hit");
  RunFrames(2);
  EXPECT_EQ(Heard(), "+idle-idle+flinch");
  EXPECT_EQ(animator.CurrentState().name, "flinch");
  EXPECT_FLOAT_EQ(animator.CurrentState().normalizedTime, 0.5f);

  // Activating starts over, with the first state and the parameters as the file gives them.
  animator.Object().SetActive(true);
  EXPECT_EQ(animator.CurrentState().name, "idle");
  EXPECT_FALSE(animator.GetBool("tired"));
  // Takes the controller away while one of its states is being entered. The animator must be left
  // without layers, and without an error in the log.
  Teller::whenEntered = [](Animator& entered) { entered.SetController(nullptr); };
  EXPECT_TRUE(animator.Play("flinch"));
  RunFrames(2);
  EXPECT_EQ(animator.LayerCount(), 0);
  EXPECT_EQ(log.Lines(), std::vector<std::string>());
}

TEST_F(Motion, AnOverrideKeepsItsClipsOnAnotherBase) {
  Write("bright.xml", "<animator base='machine'><replace clip='at10' with='at100'/></animator>");
  Write("plain.xml", "<animator><layer><state name='only' clip='at10'/></layer></animator>");
  Animator& animator = Equip<Animator>("<Animator controller='bright'/>");
  EXPECT_EQ(Glows(1), std::vector{100});
  AnimatorController rebased;
  // Only the replacements are carried over. The new base has other states but also plays at10, so
  // at100 must still take its place.
  rebased.replacements = animator.Controller()->replacements;
  rebased.base = &Service<Assets>().Load<AnimatorController>("plain");
  animator.SetController(&rebased);
  EXPECT_EQ(Glows(1), std::vector{100});
  EXPECT_EQ(animator.CurrentState().name, "only");
}

// The mistakes must come out when the file is read, before anything plays. Each text is loaded
// under the name bad, which is how the last one manages to be its own base.
TEST_F(Motion, MistakesAreFoundOnLoading) {
  const std::pair<const char*, const char*> cases[] = {
      {"<clip><track property='x' keys='1: 0, 1: 2'/></clip>", "the times of the keys must grow"},
      {"<object><ClipPlayer clip='rise' play='fall'/></object>", "there is no clip \"fall\""},
      {"<animator><layer><state><to state='x'/></state></layer></animator>",
       "there is no state \"x\""},
      {"<animator><layer><state speedBy='x'/></layer></animator>",
       "there must be one parameter \"x\""},
      {"<animator base='bad'/>", "it is its own base"},
  };
  for (const auto& [xml, mistake] : cases) {
    EXPECT_EQ(MistakeIn(xml), std::string("bad.xml:1: ") + mistake);
  }
}

}  // namespace
}  // namespace vorn
