// Lets a model linger after its entity is gone, such as a rocket whose smoke has yet to clear.
#pragma once

#include <vector>

#include "engine/particles/particles.h"
#include "view/entities/view_component.h"

namespace vorn {

class GracefulViewComponent : public ViewComponent {
 public:
  bool Removable() const override { return false; }
  void Declare(Settings& settings) override;

 private:
  void OnInit() override;
  void OnRelease() override;
  void OnDisabled() override;

  void ShowAlive(bool alive);
  FrameRoutine Linger();

  std::vector<Handle<Particles>> emittersToStopWhenRemoved_;
  std::vector<Handle<SceneObject>> objectsToHideWhenRemoved_;
  float secondsUntilDestruction_ = 0;
  bool destroyAfterAllParticlesAreDead_ = false;  // after those seconds

  bool lingering_ = false;
};

}  // namespace vorn
