#include "engine/audio/sound_device.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>
#include <fcntl.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <utility>

#include "foundation/logging/logger.h"
#include "system/files/file_descriptor.h"

namespace vorn {
namespace {

bool OpenMixer() {
  constexpr int kBufferSamples = 1024;  // 23 ms
  // Without a sound card the drivers complain at length, past the log.
  const FileDescriptor errors(::dup(STDERR_FILENO));
  ::dup2(FileDescriptor(::open("/dev/null", O_WRONLY)).Get(), STDERR_FILENO);
  const bool started = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
  const bool open =
      started && Mix_OpenAudioDevice(kSampleRate, AUDIO_S16SYS, 2, kBufferSamples, nullptr, 0) == 0;
  ::dup2(errors.Get(), STDERR_FILENO);
  if (open) {
    Mix_AllocateChannels(SoundDevice::kChannels);
  } else {
    Logger::InfoCh(LogChannels::Audio, "No sound:", SDL_GetError());
    if (started) SDL_QuitSubSystem(SDL_INIT_AUDIO);
  }
  return open;
}

void CloseMixer() {
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

// The mixer is open when it is made. Once its card has been unplugged or the desktop's sound server
// has ended, it looks for another, and what is repeated plays on there.
class MixerDevice : public SoundDevice {
 public:
  MixerDevice() { SDL_AddEventWatch(&NoteLoss, this); }
  ~MixerDevice() override {
    SDL_DelEventWatch(&NoteLoss, this);
    if (isOpen_) CloseMixer();
  }

  void Start(int channel, SoundSamples samples, bool loop, Loudness loudness) override {
    Mend();
    Stop(channel);
    Playing& playing = playing_[channel];
    playing.samples = std::move(samples);
    playing.loop = loop;
    // The mixer only reads them.
    playing.chunk = {
        .abuf = reinterpret_cast<Uint8*>(const_cast<int16_t*>(playing.samples->data())),
        .alen = static_cast<Uint32>(playing.samples->size() * sizeof(int16_t)),
        .volume = MIX_MAX_VOLUME};
    SetLoudness(channel, loudness);
    Play(channel);
  }

  void SetLoudness(int channel, Loudness loudness) override {
    Mend();
    if (!isOpen_) return;
    Mix_SetPanning(channel, static_cast<Uint8>(loudness.left * 255),
                   static_cast<Uint8>(loudness.right * 255));
  }

  void Stop(int channel) override {
    if (isOpen_) Mix_HaltChannel(channel);
    playing_[channel] = {};
  }

  void SetPaused(bool paused) override {
    if (isOpen_) paused ? Mix_Pause(-1) : Mix_Resume(-1);
  }

 private:
  using Clock = std::chrono::steady_clock;
  struct Playing {
    SoundSamples samples;
    Mix_Chunk chunk{};
    bool loop = false;
  };

  // Called on any thread. A device that nobody has opened has the number 0.
  static int NoteLoss(void* device, SDL_Event* event) {
    if (event->type == SDL_AUDIODEVICEREMOVED && !event->adevice.iscapture &&
        event->adevice.which != 0) {
      static_cast<MixerDevice*>(device)->isLost_ = true;
    }
    return 0;
  }

  void Play(int channel) {
    if (isOpen_) Mix_PlayChannel(channel, &playing_[channel].chunk, playing_[channel].loop ? -1 : 0);
  }

  // Looking for one takes a frame or two, so it waits longer each time.
  void Mend() {
    constexpr std::chrono::seconds kFirstWait{2}, kLongestWait{60};
    if (isOpen_ && isLost_.exchange(false)) {
      CloseMixer();
      isOpen_ = false;
      wait_ = kFirstWait;
      nextTry_ = Clock::now() + wait_;
    }
    if (isOpen_ || Clock::now() < nextTry_) return;
    isOpen_ = OpenMixer();
    wait_ = std::min(2 * wait_, kLongestWait);
    nextTry_ = Clock::now() + wait_;
    for (int channel = 0; channel < kChannels; ++channel) {
      if (playing_[channel].loop) Play(channel);
    }
  }

  std::array<Playing, kChannels> playing_;
  bool isOpen_ = true;
  std::atomic<bool> isLost_ = false;
  std::chrono::seconds wait_{};
  Clock::time_point nextTry_;
};

}  // namespace

std::unique_ptr<SoundDevice> SoundDevice::Open() {
  return OpenMixer() ? std::make_unique<MixerDevice>() : nullptr;
}

}  // namespace vorn
