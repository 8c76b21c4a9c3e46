// The attacks that a player has left, as so many swords: ui/together/wars/strikes.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/component.h"

namespace vorn {

class RaidStrikeComponent : public Component {
 public:
  void SetStrikes(int32_t strikes);  // more than there are swords show them all

  void Declare(Settings& settings) override;

 private:
  std::vector<Handle<SceneObject>> present_, absent_;  // one of the two for each sword
};

}  // namespace vorn
