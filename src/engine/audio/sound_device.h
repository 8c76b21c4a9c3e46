// Where sound comes out: a fixed number of channels, each playing one clip.
#pragma once

#include <memory>

#include "engine/audio/sound_clip.h"

namespace vorn {

class SoundDevice {
 public:
  static constexpr int kChannels = 32;

  struct Loudness {
    float left = 0;  // from 0 to 1
    float right = 0;
  };

  // The machine's. Null, with a line in the log, if it has none.
  static std::unique_ptr<SoundDevice> Open();
  virtual ~SoundDevice() = default;

  virtual void Start(int channel, SoundSamples samples, bool loop, Loudness loudness) = 0;
  virtual void SetLoudness(int channel, Loudness loudness) = 0;
  virtual void Stop(int channel) = 0;
  virtual void SetPaused(bool paused) = 0;
};

}  // namespace vorn
