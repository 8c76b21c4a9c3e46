#include "engine/audio/sound_device.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>
#include <fcntl.h>

#include <array>
#include <utility>

#include "foundation/logging/logger.h"
#include "system/files/file_descriptor.h"

namespace vorn {
namespace {

class MixerDevice : public SoundDevice {
 public:
  MixerDevice() { Mix_AllocateChannels(kChannels); }
  ~MixerDevice() override {
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }

  void Start(int channel, SoundSamples samples, bool loop, Loudness loudness) override {
    Stop(channel);
    Playing& playing = playing_[channel];
    playing.samples = std::move(samples);
    // The mixer only reads them.
    playing.chunk = {
        .abuf = reinterpret_cast<Uint8*>(const_cast<int16_t*>(playing.samples->data())),
        .alen = static_cast<Uint32>(playing.samples->size() * sizeof(int16_t)),
        .volume = MIX_MAX_VOLUME};
    SetLoudness(channel, loudness);
    Mix_PlayChannel(channel, &playing.chunk, loop ? -1 : 0);
  }

  void SetLoudness(int channel, Loudness loudness) override {
    Mix_SetPanning(channel, static_cast<Uint8>(loudness.left * 255),
                   static_cast<Uint8>(loudness.right * 255));
  }

  void Stop(int channel) override {
    Mix_HaltChannel(channel);
    playing_[channel] = {};
  }

  void SetPaused(bool paused) override { paused ? Mix_Pause(-1) : Mix_Resume(-1); }

 private:
  struct Playing {
    SoundSamples samples;
    Mix_Chunk chunk{};
  };
  std::array<Playing, kChannels> playing_;
};

}  // namespace

std::unique_ptr<SoundDevice> SoundDevice::Open() {
  constexpr int kBufferSamples = 1024;  // 23 ms
  // Without a sound card the drivers complain at length, past the log.
  const FileDescriptor errors(::dup(STDERR_FILENO));
  ::dup2(FileDescriptor(::open("/dev/null", O_WRONLY)).Get(), STDERR_FILENO);
  const bool started = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
  const bool open =
      started && Mix_OpenAudioDevice(kSampleRate, AUDIO_S16SYS, 2, kBufferSamples, nullptr, 0) == 0;
  ::dup2(errors.Get(), STDERR_FILENO);
  if (open) return std::make_unique<MixerDevice>();

  Logger::InfoCh(LogChannels::Audio, "No sound:", SDL_GetError());
  if (started) SDL_QuitSubSystem(SDL_INIT_AUDIO);
  return nullptr;
}

}  // namespace vorn
