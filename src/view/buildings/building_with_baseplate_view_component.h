// Lets a mesh into the ground where its building stands, if the scenery has a hole poker.
#pragma once

#include "engine/drawing/meshes/mesh.h"
#include "view/entities/view_component.h"

namespace vorn {

class BuildingWithBaseplateViewComponent : public ViewComponent {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnInit() override;
  void OnKilled() override { OnRelease(); }
  void OnRelease() override;

  Handle<const Mesh> baseplate_;
};

}  // namespace vorn
