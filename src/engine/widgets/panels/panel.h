// Draws the widgets on and below its object, down to the next panel; fades and clips all below it.
// Moving or fading a panel rebuilds no geometry, so what scrolls is a panel.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "engine/scene/scene_object.h"
#include "engine/widgets/pivot.h"
#include "foundation/math/rect.h"

namespace vorn {

class PanelRenderer;

enum class Clipping { kNone, kHard, kSoft };
constexpr std::string_view NamesOf(Clipping) {
  return "none hard soft";
}

class Panel : public Component {
 public:
  // The greater is drawn later, and of equals the one that comes later in the tree. Unless it is
  // set, it is that of the panel above it.
  int32_t Depth() const;
  void SetDepth(int32_t depth) { depth_ = depth; }

  float Alpha() const { return alpha_; }
  void SetAlpha(float alpha) { alpha_ = alpha; }

  Panel* ParentPanel() const;

  // ---- Clipping ----
  Clipping clipping = Clipping::kNone;
  Insets softness{8, 8, 8, 8};  // [units] over which a soft clip fades, inwards from each edge
  bool Clips() const { return clipping != Clipping::kNone; }

  // In its own space. Unless one is set, it is the rectangle of the nearest widget on or above its
  // object, which stays where it is when a panel below that widget moves.
  Rect ClipRect() const;
  void SetClipRect(std::optional<Rect> rect) { clip_ = rect.value_or(kNoClipRect); }

  void Declare(Settings& settings) override;

 protected:
  void OnCreated() override;  // who overrides it calls it too

 private:
  friend class WidgetSystem;

  static constexpr Rect kNoClipRect{0, 0, -1, -1};

  std::optional<int32_t> depth_;
  float alpha_ = 1;
  Rect clip_ = kNoClipRect;
  Handle<PanelRenderer> renderer_;
};

}  // namespace vorn
