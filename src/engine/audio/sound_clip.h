// A recorded sound, from a .wav file.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/assets/decoded.h"

namespace vorn {

inline constexpr int kSampleRate = 44'100;  // [1/s]

// Left and right in turns. The device shares them, so that a sound may outlast its bundle by a
// moment.
using SoundSamples = std::shared_ptr<const std::vector<int16_t>>;

class SoundClip : public Asset {
 public:
  SoundClip() = default;
  // A copy shares the samples, which may still be on their way, and outlasts the other's bundle.
  SoundClip(const SoundClip& other) : Asset(), samples_(other.samples_) {}

  const SoundSamples& Samples() const { return samples_->Get(); }
  double Seconds() const { return static_cast<double>(Samples()->size()) / 2 / kSampleRate; }

  void ReadBytes(std::string_view bytes) override;

 private:
  std::shared_ptr<Decoded<SoundSamples>> samples_ =
      std::make_shared<Decoded<SoundSamples>>(std::make_shared<std::vector<int16_t>>());
};

}  // namespace vorn
