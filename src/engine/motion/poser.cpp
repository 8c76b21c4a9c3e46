/*
 * Sums clips channel by channel, blends layer over layer and writes the pose out. Add gathers
 * weighted values, EndLayer folds them into each channel's value and empties the sums, and Write
 * sends the values and marks the channels unused for the next round. Channels are found by path
 * and property, not by root, so one poser serves one root.
 */
#include "engine/motion/poser.h"

#include <algorithm>
#include <utility>

#include "foundation/collections/lists.h"

namespace vorn {

void Poser::Add(SceneObject& root, const Clip& clip, float time, float weight) {
  if (weight <= 0) return;
  const Binding& binding = Bind(root, clip);
  for (size_t i = 0; i < clip.tracks.size(); ++i) {
    Channel& channel = channels_[binding.channels[i]];
    const Vector4 value = channel.property.FromKeys(clip.tracks[i].keys.At(time), channel.rest);
    channel.layerSum = channel.layerSum + value * weight;
    channel.layerWeight += weight;
  }
}

void Poser::EndLayer(float weight) {
  for (Channel& channel : channels_) {
    // Emptied even when the layer has no weight, or its sums would leak into the next one.
    const float total = std::exchange(channel.layerWeight, 0);
    const Vector4 sum = std::exchange(channel.layerSum, {});
    if (total == 0 || weight <= 0) continue;
    const Vector4 below = std::exchange(channel.used, true) ? channel.value : channel.rest;
    // Clip weights of 0.5 in all under layer weight 1 keep half of what is below and add the sum
    // as it is. Weights of 2 give a share of 1 and halve the sum, which is the mean.
    const float share = std::min(total, 1.0f) * std::min(weight, 1.0f);
    channel.value = below * (1 - share) + sum * (share / total);
  }
}

void Poser::Write() {
  // By index: activating an object may call back, and play another clip.
  for (size_t i = 0; i < channels_.size(); ++i) {
    Channel& channel = channels_[i];
    const bool used = std::exchange(channel.used, false);
    const bool wasUsed = std::exchange(channel.wasUsed, used);
    if (used || (wasUsed && unused_ == Unused::kReturnsToRest)) {
      channel.property.Write(used ? channel.value : channel.rest);
    }
  }
}

const Poser::Binding& Poser::Bind(SceneObject& root, const Clip& clip) {
  const auto isOfClip = [&](const Binding& binding) { return binding.clip == &clip; };
  if (const Binding* known = Find(bindings_, isOfClip)) return *known;
  // Only bindings go. Channels stay, since other bindings hold their indices.
  std::erase_if(bindings_, [](const Binding& binding) { return !binding.clip; });
  Binding& binding = bindings_.emplace_back(Binding{&clip});
  for (const ClipTrack& track : clip.tracks) binding.channels.push_back(ChannelFor(root, track));
  return binding;
}

size_t Poser::ChannelFor(SceneObject& root, const ClipTrack& track) {
  const auto known = std::ranges::find_if(channels_, [&](const Channel& channel) {
    return channel.path == track.path && channel.name == track.property;
  });
  if (known != channels_.end()) return known - channels_.begin();
  SceneObject* object = track.path.empty() ? &root : root.FindChild(track.path);
  const AnimatedProperty property(object, track.property);
  channels_.push_back({track.path, track.property, property, property.Read()});
  return channels_.size() - 1;
}

}  // namespace vorn
