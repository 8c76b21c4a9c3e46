#include "content/sound/own_sound_bank.h"

#include <utility>

namespace vorn {

OwnSoundBank::OwnSoundBank(const SoundBank& original) {
  groups = original.groups;
  presets = original.presets;
  events = original.events;
  options = original.options;
  for (SoundEvent& event : events) TakeOver(event.clips);
  for (SoundOption& option : options) TakeOver(option.clips);
}

OwnSoundBank::OwnSoundBank(std::string switchEvent, std::string option, const SoundClip& clip) {
  options.push_back({std::move(switchEvent), std::move(option), {&clip}});
  TakeOver(options.back().clips);
}

void OwnSoundBank::TakeOver(std::vector<Handle<const SoundClip>>& clips) {
  for (auto& clip : clips) {
    if (clip) clip = clips_.emplace_back(std::make_unique<SoundClip>(*clip)).get();
  }
}

}  // namespace vorn
