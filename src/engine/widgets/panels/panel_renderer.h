// Hands a panel's batches to the cameras; the panel adds it to its own object. Besides _MainTex its
// shader gets _Glyphs, and two clip rectangles with their softness; see shaders/widget.glsl.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/drawing/renderers/renderer.h"
#include "engine/widgets/panels/panel_batches.h"

namespace vorn {

class Panel;

class PanelRenderer : public Renderer {
 public:
  PanelBatches batches;

  // After the batches' End, or Hide for a frame in which it doesn't show. Its calls take the
  // orders from `firstOrder` on.
  void Show(const Panel& panel, float alpha, int32_t firstOrder, bool rebuilt);
  void Hide() { panel_ = nullptr; }

  void Submit(DrawList& list) override;

 private:
  struct Call {
    Mesh mesh;
    Properties properties;
  };

  std::string_view DefaultMaterial() const override { return "materials/widget"; }
  void MakeMeshes();
  Vector2 ShiftOntoPixels() const;

  Handle<const Panel> panel_;
  std::vector<std::unique_ptr<Call>> calls_;  // one for each batch, and spare ones
  bool meshesDue_ = false;
};

}  // namespace vorn
