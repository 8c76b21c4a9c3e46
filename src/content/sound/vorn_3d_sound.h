// Plays an event on its object from its first frame until it is destroyed, while effects are on:
// <Vorn3DSound event="construction_inprogress"/>.
#pragma once

#include <string>

#include "engine/scene/component.h"

namespace vorn {

class Vorn3DSound : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void OnDestroyed() override { SetPlaying(false); }
  void SetPlaying(bool playing);

  std::string event_;
};

}  // namespace vorn
