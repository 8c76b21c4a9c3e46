// A model that grows with the level of its building, and is one mesh at each:
//
//   <levelModel color="rock">                              of the shapes that name none
//     <block size="2 0.2 2"/>                              at every level
//     <levels stretch="0.2"> SHAPES </levels>              a fifth taller with each level
//     <levels from="2" to="3" rise="0.3"> SHAPES </levels> only at those, and 0.3 higher with each
//     <levelModel id="head" rise="0.3"> ... </levelModel>  its object rises in the same way
//   </levelModel>
//
// Nobody sees a building from below, so shapes have no bottom unless they say omit="".
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/drawing/meshes/shapes.h"
#include "engine/drawing/renderers/mesh_renderer.h"

namespace vorn {

class LevelModel : public MeshRenderer {
 public:
  static constexpr int32_t kTopLevel = 5;  // higher ones look the same

  // For all such models on and below the object. They begin at level 1.
  static void ShowLevel(const SceneObject& root, int32_t level);

  void Declare(Settings& settings) override;
  bool ReadElement(const Element& element, Reading& reading) override;
  void OnRead(Reading& reading) override;

 private:
  void SetLevel(int32_t level);

  std::string color_ = "#ffffff";
  float rise_ = 0;  // [units] for each level above the first
  int32_t level_ = 1;
  std::vector<Handle<Mesh>> meshes_;    // by level
  std::vector<ShapeBuilder> builders_;  // likewise, while it is read
};

}  // namespace vorn
