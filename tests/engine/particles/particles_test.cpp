/*
 * Runs particle systems frame by frame in a test scene and checks how many particles live, where
 * they are and how large they have grown. Each system is made from a line of XML, and the live
 * counts after successive frames are compared as one string of digits. A particle has age 0 at the
 * end of the frame it appears in, so a life of 0.25 shows it in two frames.
 */
#include "engine/particles/particles.h"

#include <gtest/gtest.h>

#include "engine/support/test_scene.h"

namespace vorn {
namespace {

// Frames are an eighth of a second, which floats add up exactly.
struct ParticlesTest : testing::Test, TestScene {
  // Runs after the constructor of TestScene, so it replaces the 0.1 s set there.
  ParticlesTest() { frameTime = std::chrono::milliseconds(125); }

  std::string Counts(const Particles& particles, int frames) {
    std::string counts;
    for (int i = 0; i < frames; ++i) RunFrames(), counts += std::to_string(particles.LiveCount());
    return counts;
  }
};

TEST_F(ParticlesTest, ComeByRateAndBurstAndGoWhenTheirLifeIsOver) {
  // Rate 4 gives a particle in frames 2 and 4, and each shows for four frames: 0 1 1 2 2 1 1 0. A
  // duration of 0.0625 fits twice into a frame, so that loop bursts twice in each.
  const std::pair<const char*, const char*> cases[] = {
      {R"(<particles rate="4" duration="0.5" life="0.5"/>)", "01122110"},
      {R"(<particles rate="16" loops="true" limit="5"/>)", "24555555"},
      {R"(<particles life="0.25"><burst count="3"/><burst time="0.5" count="2"/></particles>)",
       "33002200"},
      {R"(<particles life="0.125" duration="0.375" loops="true"><burst count="3"/></particles>)",
       "30030030"},
      {R"(<particles life="0.125" duration="0.0625" loops="true"><burst count="1"/></particles>)",
       "22222222"},
      {R"(<particles rate="8" playsAtOnce="false"/>)", "00000000"},
  };
  for (const auto& [xml, counts] : cases)
    EXPECT_EQ(Counts(*Make(xml).Get<Particles>(), 8), counts) << xml;
}

TEST_F(ParticlesTest, ArePausedStoppedSwitchedAndRestarted) {
  Particles& particles = *Make(R"(<particles rate="8" loops="true" duration="9" life="0.375">
      <burst count="4"/></particles>)")
                              .Get<Particles>();
  EXPECT_EQ(Counts(particles, 2), "56");
  particles.Pause();
  EXPECT_EQ(Counts(particles, 3), "666");
  particles.Play();
  // The seventh joins; then the burst and the first one by rate go as another comes: 7 - 5 + 1 =
  // 3. The paused frames added nothing to their age.
  EXPECT_EQ(Counts(particles, 2), "73");
  particles.emits = false;
  EXPECT_EQ(Counts(particles, 3), "210");
  EXPECT_TRUE(particles.IsPlaying());
  particles.emits = true;
  EXPECT_EQ(Counts(particles, 2), "12");

  particles.Object().SetActive(false);
  particles.Object().SetActive(true);
  EXPECT_EQ(Counts(particles, 1), "5");
  particles.Stop();
  EXPECT_TRUE(particles.IsPlaying());
  // Nothing new comes after Stop, and the system counts as playing until its last particles are
  // gone.
  EXPECT_EQ(Counts(particles, 3), "550");
  EXPECT_FALSE(particles.IsPlaying());
}

TEST_F(ParticlesTest, FlyFallAndGrowAndAreLeftBehindOrNot) {
  for (const bool follows : {false, true}) {
    Particles& particles =
        *Make(R"(<particles rotation="0 90 0" direction="0 0 1" speed="3" gravity="4"
        life="2" size="2" growth="0 0, 1 1"><burst count="1"/></particles>)")
             .Get<Particles>();
    particles.followsObject = follows;
    RunFrames();
    particles.Object().SetPosition({0, 0, 10});
    RunSeconds(1);
    // One second after the first frame: 3 along x, where the turn by 90 degrees takes z, and 4 / 2
    // down.
    EXPECT_LT(Distance(particles.Bounds().Center(), {3, -2, follows ? 10.0f : 0}), 0.001f);
    EXPECT_NEAR(particles.Bounds().Size().x, 1, 0.001f);
  }
}

TEST_F(ParticlesTest, StayWithinTheirShapeAndSpread) {
  Particles& particles =
      *Make(R"(<particles shape="disc" room="4" size="0" spread="30" speed="10" life="9">
      <burst count="500"/></particles>)")
           .Get<Particles>();
  RunFrames();
  EXPECT_LT(Distance(particles.Bounds().Size(), {4, 0, 4}), 0.3f);
  RunSeconds(1);
  // With a tilt of 30 degrees at most, the slowest climbs 10 * cos 30 = 8.66.
  EXPECT_NEAR(particles.Bounds().min.y, 8.66f, 0.05f);
  // The limit is 4 + 2 * 10 * sin 30 = 14, for two particles that leave opposite rims at full
  // tilt.
  EXPECT_NEAR(particles.Bounds().Size().x, 13, 1);
}

}  // namespace
}  // namespace vorn
