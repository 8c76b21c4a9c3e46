/*
 * Turns a panel's batches into meshes and hands them to the draw list with the clipping of the
 * panel and of those above it. Show comes first and stores the alpha, the first order and whether
 * the batches are new; Submit then builds meshes if they are due and adds a draw for each batch.
 * Moving, fading or clipping changes only poses, tint and properties, so the meshes stay. Batches,
 * calls and draw orders go by the same index.
 */
#include "engine/widgets/panels/panel_renderer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/scene/scene.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/panels/model_slot.h"
#include "engine/widgets/panels/panel.h"
#include "engine/widgets/text/glyph_cache.h"
#include "engine/widgets/ui_root.h"

namespace vorn {
namespace {

// The nearest panel that clips has the first. The second is what all further ones leave.
struct PanelClips {
  PanelClips(const Panel& panel, Vector2 shift) {
    int found = 0;
    for (const Panel* above = &panel; above; above = above->ParentPanel()) {
      if (!above->Clips()) continue;
      const Rect own = above->ClipRect();
      const Rect rect = Transformed(own, SpaceBetween(above->Object(), &panel.Object()));
      // With three clipping panels the nearest fills the first rectangle, and the other two are
      // intersected in the second: 0 to 100 and 50 to 200 leave 50 to 100. The second has room for
      // one softness, that of the nearer of those two.
      Rect& kept = rects[std::min(found, 1)];
      // Submit moves the meshes by the shift; taking it off here keeps the clip's edges where they
      // were.
      kept = Intersection(kept, Rect::Between(rect.Min() - shift, rect.Max() - shift));
      if (found < 2 && above->clipping == Clipping::kSoft) softness[found] = above->softness;
      ++found;
    }
  }

  void SetIn(Properties& properties) const {
    static const PropertyName kRects[] = {"_Clip", "_OuterClip"},
                              kSoftness[] = {"_Softness", "_OuterSoftness"};
    for (int i = 0; i < 2; ++i) {
      const auto& [left, top, right, bottom] = softness[i];
      properties.Set(kRects[i],
                     Vector4{rects[i].x, rects[i].y, rects[i].Max().x, rects[i].Max().y});
      // In the order of the rectangle's edges above: left, bottom, right, top.
      properties.Set(kSoftness[i], Vector4{left, bottom, right, top});
    }
  }

  static constexpr float kFar = 1 << 20;
  // Stands for no clipping, and as the start value it leaves the first intersection unchanged.
  static constexpr Rect kAll{-kFar, -kFar, 2 * kFar, 2 * kFar};
  Rect rects[2] = {kAll, kAll};
  Insets softness[2];
};

}  // namespace

void PanelRenderer::Show(const Panel& panel, float alpha, int32_t firstOrder, bool rebuilt) {
  panel_ = &panel;
  tint.a = alpha;
  order = firstOrder;
  // Added to what is still due, because Submit may not have built the meshes of an earlier frame.
  meshesDue_ |= rebuilt;
  for (const PanelBatches::Batch& batch : batches.Batches()) {
    if (batch.slot) batch.slot->SetDrawOrder(firstOrder);
    // Slots use up an order too. From 10 on, a slot in second place gives its models 11, and the
    // batch after it gets 12, as in Submit.
    ++firstOrder;
  }
}

void PanelRenderer::MakeMeshes() {
  const auto all = batches.Batches();
  while (calls_.size() < all.size()) calls_.push_back(std::make_unique<Call>());
  for (size_t i = 0; i < all.size(); ++i) {
    // Calls are held by pointer, so a mesh and its properties stay in place when the list grows,
    // and draws can point to them.
    Mesh& mesh = calls_[i]->mesh;
    mesh.Clear();
    for (const auto& [position, uv, color, ink] : all[i].geometry.vertices) {
      mesh.positions.push_back(ToVector3(position));
      mesh.colors.push_back(color);
      mesh.uvs[0].push_back(uv);
      mesh.uvs[1].push_back({static_cast<float>(ink), 0});
    }
    for (uint32_t first = 0; first < mesh.positions.size(); first += 4) mesh.AddQuad(first);
    mesh.Changed();
  }
}

// Its vertices lie on whole pixels from its origin, so that must lie on one too.
Vector2 PanelRenderer::ShiftOntoPixels() const {
  const UiRoot* root = UiRoot::Of(Object());
  // If the panel is turned or scaled against the root, whole pixels mean nothing to its vertices,
  // and it isn't shifted.
  if (!root || !OnlyMoves(SpaceBetween(Object(), &root->Object()))) return {};
  const Vector2 pixels = root->ToScreen({}, Object());
  // An origin at pixel 10.3 is moved by -0.3 pixels, at 2 pixels per unit by -0.15 units.
  return (Vector2{std::round(pixels.x), std::round(pixels.y)} - pixels) / root->PixelsPerUnit();
}

void PanelRenderer::Submit(DrawList& list) {
  if (!panel_ || !panel_->IsEnabled() || batches.Batches().empty()) return;
  // Cleared as it is read, so when several lists ask in one frame the meshes are built once.
  if (std::exchange(meshesDue_, false)) MakeMeshes();
  static const PropertyName kGlyphs = "_Glyphs";
  const Vector2 shift = ShiftOntoPixels();
  const PanelClips clips(*panel_, shift);
  for (size_t i = 0; i < batches.Batches().size(); ++i) {
    const PanelBatches::Batch& batch = batches.Batches()[i];
    if (batch.textured && !batch.geometry.texture) continue;  // destroyed since
    auto& [mesh, properties] = *calls_[i];
    properties.Set(kMainTexture, batch.geometry.texture.Get());
    properties.Set(kGlyphs, &Service<GlyphCache>().Sheet());
    clips.SetIn(properties);

    Draw draw = DrawOf(mesh);
    if (batch.geometry.material) draw.material = batch.geometry.material;
    draw.pose = draw.pose * Matrix4::Pose(ToVector3(shift), {}, {1, 1, 1});
    draw.properties = &properties;
    draw.queue = queue.value_or(kTransparentQueue);
    draw.order += i;
    list.Add(draw);
  }
}

}  // namespace vorn
