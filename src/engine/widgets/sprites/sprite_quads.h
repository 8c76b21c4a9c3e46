// The ways of laying a picture over a rectangle, and of cutting the result off.
#pragma once

#include <string_view>

#include "engine/widgets/panels/widget_geometry.h"
#include "engine/widgets/pivot.h"

namespace vorn {

// Where a fill goes as it grows. The round ones begin at the top.
enum class FillDirection { kRight, kLeft, kUp, kDown, kClockwise, kAnticlockwise };
constexpr std::string_view NamesOf(FillDirection) {
  return "right left up down clockwise anticlockwise";
}

class SpriteQuads {
 public:
  SpriteQuads(WidgetGeometry& geometry, Color color, Ink ink)
      : geometry_(geometry), color_(color), ink_(ink) {}

  void Add(const Rect& rect, const Rect& uv);
  // Borders that don't fit shrink together.
  void AddSliced(const Rect& rect, const Insets& border, const Rect& uv, const Rect& middleUv);
  void AddTiled(const Rect& rect, const Rect& uv, Vector2 tileSize);

  // These change all that was added.
  void Flip(const Rect& rect, bool x, bool y);
  void Cut(const Rect& rect, FillDirection direction, float amount);
  // At the top left and at the bottom right, where plates are cut: how far along the edges.
  void CutCorners(const Rect& rect, Vector2 lengths);

 private:
  struct HalfPlane {
    Vector2 point, inwards;
  };
  // Adds what lies in both half planes of each quad.
  void AddWithin(const std::vector<WidgetVertex>& quads, HalfPlane first, HalfPlane second);

  WidgetGeometry& geometry_;
  Color color_;
  Ink ink_;
};

}  // namespace vorn
