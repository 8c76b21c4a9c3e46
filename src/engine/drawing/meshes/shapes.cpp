/*
 * Turns a tree of shape elements into one mesh. For each element, Add reads the settings into a
 * Shape, which starts with its holder's style, and multiplies its poses into the holder's. A
 * <shapes> hands both on to its children; any other kind makes its faces once, paints them and
 * appends them under every pose to the list of its part. Fill comes last and strings the parts
 * together. The limits on counts, copies and vertices are checked before the memory for them is
 * taken.
 */
#include "engine/drawing/meshes/shapes.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>

#include "engine/drawing/meshes/solids.h"
#include "engine/templates/settings.h"
#include "foundation/random/qv_random.h"

namespace vorn {
namespace {

constexpr std::array<std::string_view, 8> kShapeNames{"block", "prism", "cone",    "sphere",
                                                      "ring",  "plane", "outline", "shapes"};
constexpr int kMaxCount = 256;  // of sides, cells, points and copies
constexpr size_t kMaxVertices = 1 << 20;

// Compared as a float before the cast, since a number that doesn't fit an int has no defined
// result there. What passes is cut off, not rounded: 2.9 cells are 2.
int CountFrom(int least, float count, std::string_view name) {
  if (count >= least && count <= kMaxCount) return static_cast<int>(count);
  throw Mistake(fmt::format("{} must be from {} to {}", name, least, kMaxCount));
}

// Which of the `known` words the text has, as bits.
int WordsAmong(std::string_view known, std::string_view text) {
  // A word's bit is its place among the known ones, so "x z" among "x y z" gives 1 + 4 = 5.
  // Writing a word twice changes nothing.
  int bits = 0;
  for (const std::string_view word : Words(text)) bits |= 1 << ParseEnumName(word, known);
  return bits;
}

// Each of the inner poses within each of the outer.
std::vector<Matrix4> Multiplied(const std::vector<Matrix4>& outer,
                                const std::vector<Matrix4>& inner) {
  constexpr size_t kMaxCopies = kMaxCount * kMaxCount;
  // Checked before the loop: several settings multiply, and so do nested holders, so that small
  // numbers soon make millions.
  if (outer.size() * inner.size() > kMaxCopies) {
    throw Mistake(fmt::format("too many copies: more than {}", kMaxCopies));
  }
  std::vector<Matrix4> poses;
  for (const Matrix4& a : outer) {
    for (const Matrix4& b : inner) poses.push_back(a * b);
  }
  return poses;
}

// The same points always give the same sizes and turns.
std::vector<Matrix4> Scattered(const Outline& points, float vary, float spinDegrees) {
  // Made anew for each call, so its sequence starts over. The order of the points and of the two
  // draws decides what each copy gets.
  QVRandom chance;
  std::vector<Matrix4> poses;
  for (const Vector2 point : points) {
    const float size = chance.Shake(1, vary);
    const Quaternion turn = Euler(0, chance.Shake(0, spinDegrees), 0);
    poses.push_back(Matrix4::Pose({point.x, 0, point.y}, turn, {size, size, size}));
  }
  return poses;
}

}  // namespace

// One element's settings, with the defaults for those it leaves out. Only `style` comes from the
// holder; the holder's position, rotation and scale arrive through the poses instead. `kind` is a
// view of the element's name, so the element must outlive this.
struct ShapeBuilder::Shape {
  // What it takes from the one that holds it.
  struct Inherited {
    Color color = kWhite;
    bool glow = false;
    std::string omit;
    Handle<SceneObject> bone, mirrorBone;
    int32_t part = 0;
  };

  void Declare(Settings& settings);
  void DeclareMeasures(Settings& settings);
  std::vector<Matrix4> Poses() const;
  MeshData Faces() const;
  void Paint(MeshData& faces) const;

  std::string_view kind;
  Inherited style;

  Vector3 position, scale{1, 1, 1}, step;
  Quaternion rotation;
  int32_t repeat = 1, around = 1;
  std::string mirror;
  Outline at;
  float vary = 0, spin = 0;

  std::optional<Color> top, fade, checker;
  Rise rise;
  Vector3 size{1, 1, 1};
  Vector2 area{1, 1}, cells{1, 1};
  int32_t sides = 8;
  float radius = 0.5f, inner = 0;
  bool half = false;
  Outline points;
};

// Needs `kind` to be set already, as that decides which measures are offered. The style's fields
// hold the holder's values by now, and an attribute replaces them.
void ShapeBuilder::Shape::Declare(Settings& settings) {
  settings.Add("position", position);
  settings.Add("rotation", rotation);
  settings.Add("scale", scale);
  settings.Add("repeat", repeat);
  settings.Add("step", step);
  settings.Add("at", at);
  settings.Add("vary", vary);
  settings.Add("spin", spin);
  settings.Add("mirror", mirror);
  settings.Add("around", around);
  settings.Add("color", style.color);
  settings.Add("glow", style.glow);
  settings.Add("omit", style.omit);
  settings.Add("bone", style.bone);
  settings.Add("mirrorBone", style.mirrorBone);
  settings.Add("part", style.part);
  if (kind != "shapes") DeclareMeasures(settings);
}

// Falls through from the common to the special, and each kind leaves once it has its own. So a
// sphere gets no lean, a cone no top or taper, and only prism, cone, ring and outline reach the
// height.
void ShapeBuilder::Shape::DeclareMeasures(Settings& settings) {
  if (kind == "plane") {
    settings.Add("size", area);
    settings.Add("cells", cells);
    settings.Add("checker", checker);
    return;
  }
  settings.Add("fade", fade);
  if (kind != "block" && kind != "outline") {
    settings.Add("sides", sides);
    settings.Add("radius", radius);
  }
  if (kind == "sphere") return settings.Add("half", half);
  settings.Add("lean", rise.lean);
  if (kind != "cone") {
    settings.Add("top", top);
    settings.Add("taper", rise.taper);
  }
  if (kind == "block") return settings.Add("size", size);
  settings.Add("height", rise.height);
  if (kind == "ring") settings.Require("inner", inner);
  if (kind == "outline") settings.Require("points", points);
}

// Each step wraps the poses so far from outside, so their order matters: the whole row is put at
// each point, then all of that is mirrored, then turned. repeat 2, mirror "x" and around 6 make 2
// * 2 * 6 = 24 poses. No count may be 0, so there is at least one pose.
std::vector<Matrix4> ShapeBuilder::Shape::Poses() const {
  std::vector<Matrix4> poses, turns;
  for (int i = 0; i < CountFrom(1, repeat, "repeat"); ++i) {
    poses.push_back(Matrix4::Pose(position + step * i, rotation, scale));
  }
  if (!at.empty()) poses = Multiplied(Scattered(at, vary, spin), poses);
  const int mirrored = WordsAmong("x y z", mirror);
  constexpr Vector3 kFlips[] = {{-1, 1, 1}, {1, -1, 1}, {1, 1, -1}};
  for (int axis = 0; axis < 3; ++axis) {
    // The empty pose keeps the originals beside their mirror images, so each axis doubles the
    // copies: "x z" makes four.
    if (mirrored >> axis & 1) poses = Multiplied({{}, Matrix4::Pose({}, {}, kFlips[axis])}, poses);
  }
  for (int i = 0; i < CountFrom(1, around, "around"); ++i) {
    turns.push_back(Matrix4::Pose({}, Euler(0, 360.0f * i / around, 0), {1, 1, 1}));
  }
  return Multiplied(turns, poses);
}

MeshData ShapeBuilder::Shape::Faces() const {
  // Measures that a kind doesn't offer keep their defaults, none of which is negative, so one
  // check does for all kinds. The lean may be negative.
  if (std::min({size.x, size.y, size.z, area.x, area.y, radius, inner, rise.height, rise.taper.x,
                rise.taper.y}) < 0) {
    throw Mistake("a measure is negative");
  }
  const int omitted = WordsAmong("bottom top", style.omit);
  Rise way = rise;
  way.hasBottom = !(omitted & 1);
  way.hasTop = !(omitted & 2);
  // With no taper the top corners fall together, which makes the walls triangles and leaves out
  // the top lid.
  if (kind == "cone") way.taper = {};
  if (kind == "block") way.height = size.y;
  CountFrom(3, sides, "sides");

  if (kind == "block") return Extruded(RectangleOutline({size.x, size.z}), way);
  if (kind == "sphere") return SphereSolid(sides, radius, half, way.hasBottom);
  if (kind == "ring") return RingSolid(sides, radius, inner, way);
  if (kind == "plane") {
    return GridOfQuads(area, CountFrom(1, cells.x, "cells"), CountFrom(1, cells.y, "cells"));
  }
  if (kind != "outline") return Extruded(RegularOutline(sides, radius), way);
  CountFrom(3, points.size(), "the number of points");
  return Extruded(points, way);
}

// Must run after Faces, which has made sure that a plane has at least one column to divide by.
// Later colours win: fade, then top, then checker.
void ShapeBuilder::Shape::Paint(MeshData& faces) const {
  BoundingBox bounds;
  for (const Vector3 vertex : faces.positions) bounds.Include(vertex);
  const auto columns = static_cast<size_t>(cells.x);
  for (size_t i = 0; i < faces.positions.size(); ++i) {
    Color color = style.color;
    // A flat shape has no height to divide by and keeps its plain colour.
    if (fade && bounds.Size().y > 0) {
      color = color + (*fade - color) * ((faces.positions[i].y - bounds.min.y) / bounds.Size().y);
    }
    if (top && NearlyEqual(faces.normals[i], kViewUp)) color = *top;
    // Relies on GridOfQuads making four vertices for each cell, row after row. With 3 columns,
    // vertex 5 is in cell 1, column 1 of row 0: odd, so it is checkered. Vertex 17 is in cell 4,
    // column 1 of row 1: even, so it isn't.
    if (checker && (i / 4 % columns + i / 4 / columns) % 2 == 1) color = *checker;
    faces.colors.push_back(color);
    // Only after the test for the top, which needs the real normal.
    if (style.glow) faces.normals[i] = {};
  }
}

bool ShapeBuilder::Add(const Element& element, Reading& reading) {
  if (std::ranges::find(kShapeNames, element.name) == kShapeNames.end()) return false;
  Add(element, reading, Shape(), {Matrix4()});
  return true;
}

void ShapeBuilder::Add(const Element& element, Reading& reading, const Shape& holder,
                       const std::vector<Matrix4>& holderPoses) {
  At(element.place, [&] {
    if (std::ranges::find(kShapeNames, element.name) == kShapeNames.end()) {
      throw Mistake(fmt::format("<{}> is no shape", element.name));
    }
    Shape shape{.kind = element.name, .style = holder.style};
    // The children are left out here, since they are shapes of their own and are added below.
    reading.ReadRecord({element.name, element.attributes, {}, element.place, {}},
                       Settings::Of(shape));
    const std::vector<Matrix4> poses = Multiplied(holderPoses, shape.Poses());
    if (shape.kind == "shapes") {
      for (const Element& child : element.children) Add(child, reading, shape, poses);
    } else if (element.children.empty()) {
      AddFaces(shape, shape.style.bone, poses);
      // The flip is outermost, so it mirrors the finished copies, across the middle of the other
      // bone's space.
      if (SceneObject* other = shape.style.mirrorBone) {
        AddFaces(shape, other, Multiplied({Matrix4::Pose({}, {}, {-1, 1, 1})}, poses));
      }
    } else {
      throw Mistake("only <shapes> holds others");
    }
  });
}

void ShapeBuilder::AddFaces(const Shape& shape, SceneObject* bone,
                            const std::vector<Matrix4>& poses) {
  MeshData faces = shape.Faces();
  // Counts over the whole builder and before anything is appended. A block has 24 vertices, so
  // 65536 copies of it would be 1572864 and are refused.
  vertices_ += faces.positions.size() * poses.size();
  if (vertices_ > kMaxVertices) {
    throw Mistake(fmt::format("too many vertices: more than {}", kMaxVertices));
  }
  shape.Paint(faces);
  if (bone) {
    // Number 0 is the null for what has no bone, so the first real one gets 1. Faces without a
    // bone leave the list empty, and Append fills in zeros if others in the mesh have one.
    const size_t number = std::ranges::find(bones_, bone) - bones_.begin();
    if (number == bones_.size()) bones_.push_back(bone);
    faces.bones.resize(faces.positions.size(), static_cast<uint16_t>(number));
  }
  const size_t part = CountFrom(0, shape.style.part, "part");
  // May leave empty parts in between, so that the numbers still match the renderer's materials.
  if (part >= parts_.size()) parts_.resize(part + 1);
  for (const Matrix4& pose : poses) parts_[part].Append(faces, pose);
}

void ShapeBuilder::Fill(Mesh& mesh) const {
  mesh.Clear();
  for (const MeshData& part : parts_) {
    // Noted before the part is appended, as Append adds to the last one. Parts with 36, 0 and 12
    // indices give the starts 36 and 36.
    if (&part != &parts_.front()) mesh.partStarts.push_back(mesh.indices.size());
    mesh.Append(part);
  }
  mesh.Changed();
}

}  // namespace vorn
