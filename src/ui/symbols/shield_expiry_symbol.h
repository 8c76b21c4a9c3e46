// How long the shield over the user's base still lasts; see ui/parts/shield_time.
#pragma once

#include <chrono>
#include <optional>

#include "engine/scene/component.h"

namespace vorn {

class Label;

class ShieldExpirySymbol : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override { OnFrame(); }
  void OnFrame() override;

  Handle<Label> timeLabel_;
  // Hidden while he has never had a shield. Without one its own object is, and then for good.
  Handle<SceneObject> display_;

  std::optional<std::chrono::seconds> shown_;
};

}  // namespace vorn
