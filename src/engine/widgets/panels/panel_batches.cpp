/*
 * Turns the widgets of one panel into a short list of batches, and does so only when something
 * differs from the last build. Add collects an entry for each widget, End sorts them and compares
 * them with those built before, and only then is geometry copied. Neighbours in drawing order
 * share a batch if material and texture allow it; a model slot gets a batch of its own, which
 * splits the geometry before it from that after it.
 */
#include "engine/widgets/panels/panel_batches.h"

#include <algorithm>
#include <cmath>

#include "engine/widgets/panels/model_slot.h"
#include "engine/widgets/widget.h"

namespace vorn {

bool OnlyMoves(const Matrix4& pose) {
  return pose.columns[0] == Matrix4().columns[0] && pose.columns[1] == Matrix4().columns[1];
}

void PanelBatches::Begin(float pixelsPerUnit) {
  pixelsPerUnit_ = pixelsPerUnit;
  entries_.clear();
}

void PanelBatches::Add(Widget& widget, const Matrix4& pose, float alpha, int32_t depth) {
  // This must come before the entry is made, which records the geometry's fill number for the
  // comparison in End.
  widget.FillIfDue(pixelsPerUnit_);
  if (widget.Geometry().vertices.empty() && !dynamic_cast<ModelSlot*>(&widget)) return;
  entries_.push_back(
      {depth, static_cast<int32_t>(entries_.size()), &widget, widget.fill_, alpha, pose});
}

bool PanelBatches::End() {
  // The sort isn't stable, so the order of adding is part of the key and keeps widgets of equal
  // depth in tree order.
  std::ranges::sort(entries_, {},
                    [](const Entry& entry) { return std::pair(entry.depth, entry.order); });
  if (entries_ == built_) return false;
  built_ = entries_;
  used_ = 0;
  for (const Entry& entry : entries_) {
    if (auto* slot = dynamic_cast<ModelSlot*>(entry.widget)) {
      NewBatch().slot = slot;
    } else {
      Append(entry);
    }
  }
  return true;
}

PanelBatches::Batch& PanelBatches::NewBatch() {
  // Batches are reused from the front, so a rebuild of the same size needs no new ones. The
  // reference holds only until the next call, which may move them all.
  if (used_ == batches_.size()) batches_.emplace_back();
  Batch& batch = batches_[used_++];
  batch.geometry.Clear();
  batch.textured = false;
  batch.slot = nullptr;
  return batch;
}

PanelBatches::Batch& PanelBatches::BatchFor(const WidgetGeometry& geometry, bool textured) {
  Batch* last = used_ > 0 ? &batches_[used_ - 1] : nullptr;
  // Only the last batch is tried, since joining an earlier one would change what covers what. A
  // plain plate, a sprite of texture A and a text make one batch; a sprite of texture B then
  // starts the second.
  const bool joins = last && !last->slot && last->geometry.material == geometry.material &&
                     (!textured || !last->textured || last->geometry.texture == geometry.texture);
  Batch& batch = joins ? *last : NewBatch();
  batch.geometry.material = geometry.material;
  if (textured) batch.geometry.texture = geometry.texture;
  batch.textured |= textured;
  return batch;
}

// What is only moved lies on whole pixels: a plate with each corner, a text as a whole.
void PanelBatches::Append(const Entry& entry) {
  const WidgetGeometry& geometry = entry.widget->Geometry();
  // The first vertex speaks for the whole widget. There is one, as Add lets only model slots
  // through without any, and End doesn't send those here.
  const Ink ink = geometry.vertices.front().ink;
  auto& vertices =
      BatchFor(geometry, ink == Ink::kTexture || ink == Ink::kGreyTexture).geometry.vertices;
  const auto onPixel = [this](Vector2 point) {
    constexpr float kHalf = 0.51f;  // so that a half goes the same way despite rounding errors
    return Vector2{std::floor(point.x * pixelsPerUnit_ + kHalf),
                   std::floor(point.y * pixelsPerUnit_ + kHalf)} /
           pixelsPerUnit_;
  };
  const bool onlyMoved = OnlyMoves(entry.pose);
  const Vector2 origin = ToVector2(entry.pose.Translation()), textOrigin = onPixel(origin);
  for (WidgetVertex vertex : geometry.vertices) {
    // Each corner of a plate is rounded, so plates that share an edge still meet. Glyphs keep
    // their distances, as only the text's origin is rounded. At 2 pixels per unit, 1.25 becomes
    // 2.5 pixels, then 3, and so 1.5 units.
    vertex.position = !onlyMoved ? ToVector2(entry.pose.TransformPoint(ToVector3(vertex.position)))
                      : vertex.ink == Ink::kGlyph ? textOrigin + vertex.position
                                                  : onPixel(origin + vertex.position);
    vertex.color.a *= entry.alpha;
    vertices.push_back(vertex);
  }
}

}  // namespace vorn
