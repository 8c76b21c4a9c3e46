/*
 * Empties a widget's geometry for refilling and appends quads to it.
 */
#include "engine/widgets/panels/widget_geometry.h"

#include "engine/widgets/pivot.h"

namespace vorn {

void WidgetGeometry::Clear() {
  vertices.clear();
  texture = nullptr;
  material = nullptr;
}

void WidgetGeometry::AddQuad(const Rect& rect, const Rect& uv, Color color, Ink ink) {
  // Position and uv take the same corner, so bottom left shows the uv rectangle's lower end.
  for (const Vector2 corner : {Vector2{0, 0}, {0, 1}, {1, 1}, {1, 0}}) {
    vertices.push_back({PointOf(rect, corner), PointOf(uv, corner), color, ink});
  }
}

}  // namespace vorn
