/*
 * Plays events from small sound banks on a device that just remembers what it was told, so that
 * tests compare levels and loudness as text. Each clip has one constant level, which identifies
 * it: 1 is tap, 2 calm and 3 wild. Audio works out voices, distance, fades and group volumes as
 * frames pass, and the device hears the result. The last test opens a real mixer and looks for its
 * output in a file.
 */
#include "engine/audio/audio.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <thread>

#include "engine/support/test_scene.h"
#include "foundation/math/rounding.h"

namespace vorn {
namespace {

// Mono, 16 bits, every sample at this level.
std::string WaveFile(uint32_t samples, int16_t level) {
  // Writes as many bytes as the type of the number has, in the machine's byte order, so each
  // argument below needs the width of its header field. The two hexadecimal numbers fill two
  // 16-bit fields each: 1 and 1, then 2 and 16.
  const auto bytes = [](auto number) {
    return std::string(reinterpret_cast<const char*>(&number), sizeof number);
  };
  std::string file = "RIFF" + bytes(36 + 2 * samples) + "WAVEfmt " + bytes(16) + bytes(0x10001) +
                     bytes(kSampleRate) + bytes(2 * kSampleRate) + bytes(0x100002) + "data" +
                     bytes(2 * samples);
  for (uint32_t i = 0; i < samples; ++i) file += bytes(level);
  return file;
}

struct HeardDevice : SoundDevice {
  void Start(int channel, SoundSamples samples, bool, Loudness loudness) override {
    playing[channel] = {RoundToInt(samples->front() / 1000.0), loudness};
  }
  void SetLoudness(int channel, Loudness loudness) override {
    // Throws for a channel that isn't playing, so a late call fails the test.
    playing.at(channel).second = loudness;
  }
  void Stop(int channel) override { playing.erase(channel); }
  void SetPaused(bool) override {}

  std::map<int, std::pair<int32_t, Loudness>> playing;
};

struct Sounds : testing::Test, TestScene {
  Sounds() {
    Write("tap.wav", WaveFile(kSampleRate / 4, 1000));
    Write("calm.wav", WaveFile(100, 2000));
    Write("wild.wav", WaveFile(100, 3000));
    Write("base.xml", R"(<sounds>
      <group name="Music" within="All" volume="0.8" duckedBy="Voice" duckedTo="0.5"/>
      <preset name="Indoors" group="All" volume="0.25"/>
      <event name="tap" clip="tap" voices="2"/>
      <event name="word" clip="tap" group="Voice"/>
      <event name="hum" clip="calm" loop="true" range="10"/>
      <event name="Music" group="Music" loop="true" fadeSeconds="0.2"/>
      <option of="Music" name="Calm" clip="calm"/>
    </sounds>)");
    Write("battle.xml", "<sounds><option of='Music' name='Wild' clip='wild'/></sounds>");
    audio.AddBank(Service<Assets>().Load<SoundBank>("base"));
    auto heard = std::make_unique<HeardDevice>();
    // Audio owns the device; this pointer is good until SetDevice is called again.
    device = heard.get();
    audio.SetDevice(std::move(heard));
  }

  // For each sound its level in thousands, and how loud it is on either side [%].
  std::string Playing() const {
    std::string text;
    for (const auto& [channel, sound] : device->playing) {
      text += fmt::format("{}:{}/{} ", sound.first, RoundToInt(sound.second.left * 100),
                          RoundToInt(sound.second.right * 100));
    }
    return text;
  }

  Audio& audio = Service<Audio>();
  HeardDevice* device;
};

TEST_F(Sounds, AnEventLastsAsLongWithoutADevice) {
  // Two voices are allowed: the third call succeeds, yet two sounds are heard.
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(audio.Play("tap"));
  EXPECT_EQ(Playing(), "1:100/100 1:100/100 ");
  EXPECT_FALSE(audio.Play("unknown"));
  audio.SetDevice(nullptr);
  audio.Play("tap");
  RunFrames(3);
  EXPECT_TRUE(audio.IsActive("tap"));
  RunFrames();
  EXPECT_FALSE(audio.IsActive("tap"));
}

TEST_F(Sounds, ALoopFollowsItsObjectAndEndsWithIt) {
  audio.listener = &Make("<object/>");
  SceneObject &near = Make("<object/>"), &far = Make("<object position='0 0 20'/>");
  audio.Play("hum", &near);
  audio.Play("hum", &far);
  near.SetPosition({5, 0, 0});
  RunFrames();
  // At 5 of a range of 10 the near one has half its loudness on the right, where it is, and less
  // on the left. The far one is silent but keeps its channel.
  EXPECT_EQ(Playing(), "2:25/50 2:0/0 ");
  audio.Stop("hum", &far);
  EXPECT_TRUE(audio.IsActive("hum", &near) && !audio.IsActive("hum", &far));
  near.Destroy();
  RunFrames(2);
  EXPECT_EQ(Playing(), "");
}

TEST_F(Sounds, MusicSwitchesFadesAndMakesRoom) {
  EXPECT_FALSE(audio.Play("Music"));
  EXPECT_FALSE(audio.SetSwitch("Music", "Wild"));
  EXPECT_TRUE(audio.SetSwitch("Music", "Calm") && audio.Play("Music"));
  RunFrames(2);
  EXPECT_EQ(Playing(), "2:80/80 ");
  audio.Play("word");
  RunFrames();
  // 0.8 for the group times 0.5 while a voice speaks.
  EXPECT_EQ(Playing(), "2:40/40 1:100/100 ");
  audio.SetGroupVolume("Music", 0.5f);
  audio.AddPreset("Indoors");
  RunFrames(5);
  // The word is over, which leaves 0.8 * 0.5 * 0.25: the group, the volume set here, and the
  // preset on All, which contains Music.
  EXPECT_EQ(Playing(), "2:10/10 ");

  const SoundBank& battle = Service<Assets>().Load<SoundBank>("battle");
  audio.AddBank(battle);
  audio.SetSwitch("Music", "Wild");
  RunFrames();
  // Half way through the fade of 0.2 seconds both clips have half of 10.
  EXPECT_EQ(Playing(), "2:5/5 3:5/5 ");
  RunFrames();
  audio.RemoveBank(battle);
  EXPECT_EQ(Playing(), "");
}

TEST_F(Sounds, ADamagedFileIsNamed) {
  // The header takes 44 bytes, so the cut falls inside it.
  Write("cut.wav", WaveFile(100, 1).substr(0, 30));
  EXPECT_TRUE(MistakeIn("<sounds><event name='x' clip='cut'/></sounds>").starts_with("cut.wav: "));
}

TEST_F(Sounds, TheMixerPlaysAtTheLoudnessThatItIsTold) {
  Folder folder(testing::TempDir());
  const std::string file = fmt::format("ostvale-sound-{}", getpid());
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", folder.PathOf(file).c_str(), 1);
  auto mixer = SoundDevice::Open();
  ASSERT_TRUE(mixer);
  // It loops, so the pattern keeps coming while the file is polled. 0x4e20 is stored as 20 4e, and
  // the right side stays zero.
  mixer->Start(3, std::make_shared<std::vector<int16_t>>(200, 0x4e20), true, {1, 0});
  const std::string leftOnly("\x20\x4e\0\0\x20\x4e\0\0", 8);
  const auto wasHeard = [&] {
    return folder.Read(file).value().find(leftOnly) != std::string::npos;
  };
  for (int i = 0; i < 1000 && !wasHeard(); ++i)
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  EXPECT_TRUE(wasHeard());
  mixer.reset();
  folder.Delete(file);

  setenv("SDL_AUDIODRIVER", "none-such", 1);
  EXPECT_FALSE(SoundDevice::Open());
  unsetenv("SDL_AUDIODRIVER");
}

}  // namespace
}  // namespace vorn
