// Experience on its flight from the building that earned it to the player's level.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/scene/scene_object.h"

namespace vorn {

class ResourceAmountSymbol;
class TileEntity;

class XpEarnedOverlay : public Component {
 public:
  // It flies on while it is hidden, and ends itself when it has arrived.
  void Fly(int32_t amount, const TileEntity& from, const SceneObject& to,
           std::function<void()> onFinished);

  void Declare(Settings& settings) override;

 private:
  Handle<ResourceAmountSymbol> resource_;
  float lingerSeconds_ = 0.5f, flightSeconds_ = 1;
};

}  // namespace vorn
