#include "content/sound/sound.h"

#include <gtest/gtest.h>

#include <thread>

#include "content/sound/player_sounds.h"
#include "engine/assets/assets.h"
#include "engine/scene/scene.h"
#include "engine/templates/object_template.h"
#include "model/profile/faction_choice.h"
#include "model/profile/faction_sounds.h"
#include "net/support/test_client.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

// The demo's sounds, for a Lumarch player.
struct Sounding : testing::Test {
  Sounding() {
    assets.Mount(std::make_unique<AssetFolder>(own));
    sound.RestoreDeviceSettings(client.settings);
  }

  void RunFrames(int frames) {
    for (int i = 0; i < frames; ++i) {
      client.frameTime += TestClient::kFrame;
      scene.RunFrame();
    }
  }
  // Sounds are decoded by a worker. No game time passes.
  bool Soon(const std::function<bool()>& holds) {
    for (int i = 0; i < 20'000 && !holds(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      scene.RunFrame();
    }
    return holds();
  }
  bool MusicPlays() const { return sound.IsEventActive("Music"); }

  TestClient client;
  Folder own = client.folder.Below("assets");
  Scene scene{client.machine.clock, client.machine.routines};
  Assets& assets = Service<Assets>();
  const AssetSource& demo = assets.Mount(std::make_unique<AssetFolder>(UnpackedAssets()));
  Sound& sound = Service<Sound>();
};

TEST_F(Sounding, TheRulesAreHeardWhileEffectsAreOn) {
  PlayerSounds player(client.Context());
  EXPECT_FALSE(sound.PostEvent("gold_collect")) << "it isn't loaded";
  sound.LoadUISFX();
  player.LoadFactionSounds();
  ASSERT_TRUE(Soon([&] { return sound.PostPrefixed("gold", "_collect"); }));
  ASSERT_TRUE(
      Soon([&] { return StartAmbiance(client.Context()), sound.IsEventActive("lum_amb_home"); }));
  EXPECT_FALSE(sound.PostPrefixed("", "gold_collect"));

  sound.SetSfxEnabled(false);
  EXPECT_FALSE(client.settings.sfxEnabled.Get());
  EXPECT_FALSE(sound.PostEvent("gold_collect"));
  StopAmbiance(client.Context());
  EXPECT_FALSE(sound.IsEventActive("lum_amb_home"));
}

TEST_F(Sounding, AnObjectsSoundFollowsTheSwitchAndEndsWithIt) {
  sound.LoadUISFX();
  ASSERT_TRUE(Soon([&] { return sound.PostEvent("counter"); }));
  own.Write("site.xml", "<object><Vorn3DSound event='construction_inprogress'/></object>");
  SceneObject& site = assets.Load<ObjectTemplate>("site").Instantiate();
  RunFrames(1);
  for (const bool on : {true, false, true}) {
    sound.SetSfxEnabled(on);
    EXPECT_EQ(sound.IsEventActive("construction_inprogress", &site), on);
  }
  site.DestroyNow();
  EXPECT_FALSE(sound.IsEventActive("construction_inprogress"));
}

TEST_F(Sounding, MusicThatWasStoppedDuringItsGapStaysSilent) {
  sound.leavesGapBeforeMusic = true;
  sound.SwitchMusic(Music::Canvas);
  ASSERT_TRUE(Soon([&] { return sound.IsMusicActive(); }));
  RunFrames(19);
  EXPECT_FALSE(MusicPlays());
  RunFrames(1);
  EXPECT_TRUE(MusicPlays());

  sound.StopMusic();
  EXPECT_TRUE(sound.SwitchMusic(Music::Canvas));
  sound.SetMusicEnabled(false);
  RunFrames(30);
  EXPECT_FALSE(MusicPlays());
  sound.SetMusicEnabled(true);
  RunFrames(20);
  EXPECT_TRUE(MusicPlays());
}

struct HeardSound : SoundDevice {
  void Start(int, SoundSamples begun, bool, Loudness loudness) override {
    samples = std::move(begun);
    left = loudness.left;
  }
  void SetLoudness(int, Loudness loudness) override { left = loudness.left; }
  void Stop(int) override {}
  void SetPaused(bool) override {}

  SoundSamples samples;  // of the last that began
  float left = 0;
};

const HeardSound& ListenToDevice() {
  auto device = std::make_unique<HeardSound>();
  const HeardSound& heard = *device;
  Service<Audio>().SetDevice(std::move(device));
  return heard;
}

TEST_F(Sounding, WhoJoinsTheOtherSideHearsItsVoiceAndStillThatOfHisTroops) {
  const HeardSound& heard = ListenToDevice();
  const PlayerSounds player(client.Context());
  sound.AddAudioPrefab("gunner", &assets.LoadAny("audio/troops/gunner_en"), true);
  for (const std::string side : {"lumarch", "vorthane"}) {
    SelectFaction(client.User(), *client.Data().GetFactionConfigById(side));
    ASSERT_TRUE(Soon([&] { return sound.PostVOEvent("battle_start"); }));
    const auto& line = assets.Load<SoundClip>("audio/" + side + "/voice/battle_start_en");
    EXPECT_EQ(heard.samples, line.Samples()) << side;
  }
  EXPECT_TRUE(sound.PostVOEvent("gunner"));
}

TEST_F(Sounding, TheMusicsVolumeIsHeardAtOnceAndAtTheNextStart) {
  const HeardSound& heard = ListenToDevice();
  sound.SwitchMusic(Music::Canvas);
  ASSERT_TRUE(Soon([&] { return MusicPlays(); }));
  RunFrames(60);
  const float full = heard.left;
  ASSERT_GT(full, 0);

  sound.SetMusicVolume(0.25f);
  RunFrames(30);
  EXPECT_NEAR(heard.left, full / 4, 0.001f);
  Service<Audio>().SetGroupVolume("Music", 1);
  sound.RestoreDeviceSettings(client.settings);
  RunFrames(30);
  EXPECT_NEAR(heard.left, full / 4, 0.001f);
}

TEST_F(Sounding, ScreensWithTheSamePieceOfMusicDontBeginItAnew) {
  sound.SwitchMusic(Music::Canvas);
  ASSERT_TRUE(Soon([&] { return MusicPlays(); }));
  sound.leavesGapBeforeMusic = true;
  ASSERT_TRUE(Soon([&] { return sound.SwitchMusic(Music::BattleSelect); }));
  EXPECT_TRUE(MusicPlays());
  ASSERT_TRUE(Soon([&] { return sound.SwitchMusic(Music::Battle); }));
  EXPECT_FALSE(MusicPlays());
}

TEST_F(Sounding, ARestartDropsVoicesAndKeepsTheMusicWithoutItsBundle) {
  const Asset& clip = assets.LoadAny("audio/interface/tap");
  EXPECT_FALSE(sound.PostVOEvent("hello"));
  EXPECT_TRUE(sound.AddAudioPrefab("hello", &clip, false));
  EXPECT_FALSE(sound.AddAudioPrefab("hello", &clip, true));
  EXPECT_TRUE(sound.PostVOEvent("hello"));
  EXPECT_FALSE(sound.AddAudioPrefab("nothing", nullptr, false));
  EXPECT_TRUE(client.Logged("AudioPrefab is null for entry nothing"));
  sound.SwitchMusic(Music::Battle);
  ASSERT_TRUE(Soon([&] { return MusicPlays(); }));

  sound.StopMusic();
  sound.RemoveAllDynamicAudio();
  assets.Unmount(demo);
  EXPECT_FALSE(sound.PostVOEvent("hello"));
  EXPECT_TRUE(sound.SwitchMusic(Music::Battle));
  RunFrames(2);
  EXPECT_TRUE(MusicPlays());
}

}  // namespace
}  // namespace vorn
