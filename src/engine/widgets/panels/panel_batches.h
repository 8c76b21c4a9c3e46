// The geometry of one panel's widgets, in its space and in their order, joined into as few draw
// calls as their textures allow. Texts and plain colours go with any texture.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/widgets/panels/widget_geometry.h"
#include "foundation/math/matrix4.h"

namespace vorn {

class ModelSlot;
class Widget;

class PanelBatches {
 public:
  struct Batch {
    WidgetGeometry geometry;
    bool textured = false;
    Handle<ModelSlot> slot;  // instead of geometry
  };

  // Each frame: Begin, Add each widget that shows in the tree's order, End. That gives whether the
  // batches are new; if nothing has changed, nothing is built.
  void Begin(float pixelsPerUnit);
  void Add(Widget& widget, const Matrix4& pose, float alpha, int32_t depth);
  bool End();

  std::span<const Batch> Batches() const { return std::span(batches_).first(used_); }

 private:
  struct Entry {
    bool operator==(const Entry&) const = default;

    int32_t depth, order;
    Widget* widget;
    uint64_t fill;
    float alpha;
    Matrix4 pose;
  };

  Batch& BatchFor(const WidgetGeometry& geometry, bool textured);
  Batch& NewBatch();
  void Append(const Entry& entry);

  float pixelsPerUnit_ = 1;
  std::vector<Entry> entries_, built_;
  std::vector<Batch> batches_;  // those beyond `used_` keep their memory
  size_t used_ = 0;
};

bool OnlyMoves(const Matrix4& pose);  // within the plane: it neither turns nor scales

}  // namespace vorn
