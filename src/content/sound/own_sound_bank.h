// A bank with copies of all its clips, so that it outlasts the bundle that they came from. The
// samples are shared.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/audio/sound_bank.h"

namespace vorn {

class OwnSoundBank : public SoundBank {
 public:
  explicit OwnSoundBank(const SoundBank& original);
  // One clip, as an option of a switch event.
  OwnSoundBank(std::string switchEvent, std::string option, const SoundClip& clip);

 private:
  void TakeOver(std::vector<Handle<const SoundClip>>& clips);

  std::vector<std::unique_ptr<SoundClip>> clips_;
};

}  // namespace vorn
