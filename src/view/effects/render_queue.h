// Where models are drawn among other things, for templates. Screens that want models between their
// widgets put them into <models>.
#pragma once

#include <cstdint>
#include <string_view>

#include "engine/widgets/panels/model_slot.h"

namespace vorn {

// Gives all renderers on and below its object a queue; see draw_list.h.
class SetRenderQueue : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;

  int32_t renderQueue_ = 3000;
  bool includeInactive_ = false;
};

// The models below it stay just before or behind a widget of their panel, whatever depth that gets.
class RenderQueueModifier : public ModelSlot {
 public:
  enum class RenderType { kFront, kBack };
  friend constexpr std::string_view NamesOf(RenderType) { return "front back"; }

  Handle<Widget> target;
  RenderType type = RenderType::kFront;

  void Declare(Settings& settings) override;

 private:
  void OnLateFrame() override;
};

}  // namespace vorn
