// What a widget draws: coloured quads in its own space, from one texture and from the glyphs.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/handle.h"
#include "foundation/math/color.h"
#include "foundation/math/rect.h"

namespace vorn {

class Material;
class Texture;

inline constexpr float kInvisibleAlpha = 0.001f;  // and below

// Where a quad's colour comes from, before that of its corners is multiplied in.
enum class Ink : uint8_t { kTexture, kGreyTexture, kGlyph, kPlain };

struct WidgetVertex {
  Vector2 position;
  Vector2 uv;  // v is up; for a glyph in texels of the glyph cache
  Color color;
  Ink ink;
};

struct WidgetGeometry {
  void Clear();
  // Its corners are bottom left, top left, top right, bottom right.
  void AddQuad(const Rect& rect, const Rect& uv, Color color, Ink ink);
  void AddPlain(const Rect& rect, Color color) { AddQuad(rect, {}, color, Ink::kPlain); }

  float pixelsPerUnit = 1;             // of the window that it is filled for
  std::vector<WidgetVertex> vertices;  // four for each quad
  Handle<Texture> texture;
  Handle<Material> material;  // instead of the toolkit's own
};

}  // namespace vorn
