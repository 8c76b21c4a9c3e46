// A recorded sound, from a .wav file.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"

namespace vorn {

inline constexpr int kSampleRate = 44'100;  // [1/s]

// Left and right in turns. The device shares them, so that a sound may outlast its bundle by a
// moment.
using SoundSamples = std::shared_ptr<const std::vector<int16_t>>;

class SoundClip : public Asset {
 public:
  const SoundSamples& Samples() const { return samples_; }
  double Seconds() const { return static_cast<double>(samples_->size()) / 2 / kSampleRate; }

  void ReadBytes(std::string_view bytes) override;

 private:
  SoundSamples samples_ = std::make_shared<std::vector<int16_t>>();
};

}  // namespace vorn
