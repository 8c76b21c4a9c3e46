// Mixes clips into one pose and writes it to the objects: what a clip player and an animator share.
#pragma once

#include <string>
#include <vector>

#include "engine/motion/animated_property.h"
#include "engine/motion/clip.h"

namespace vorn {

class Poser {
 public:
  // What becomes of a property when no clip moves it any more.
  enum class Unused { kStays, kReturnsToRest };

  explicit Poser(Unused unused) : unused_(unused) {}

  // For each layer, the lowest first: its clips, then EndLayer. Where their weights add up to less
  // than 1, the layers below show through, and below those the values from before any clip.
  void Add(SceneObject& root, const Clip& clip, float time, float weight);
  void EndLayer(float weight);
  void Write();

 private:
  // One property of one object.
  struct Channel {
    std::string path, name;
    AnimatedProperty property;
    Vector4 rest, value, layerSum;
    float layerWeight = 0;
    bool used = false, wasUsed = false;
  };
  struct Binding {
    Handle<const Clip> clip;
    std::vector<size_t> channels;  // for each track
  };

  const Binding& Bind(SceneObject& root, const Clip& clip);
  size_t ChannelFor(SceneObject& root, const ClipTrack& track);

  Unused unused_;
  std::vector<Channel> channels_;
  std::vector<Binding> bindings_;
};

}  // namespace vorn
