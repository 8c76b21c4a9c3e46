// Shows an entity whose model can't be loaded as a flat sprite, sized by its radius and coloured by
// what it is: red for a defence, yellow for a store, blue for a troop. It gets no other views.
#pragma once

#include "engine/drawing/renderers/sprite_renderer.h"
#include "view/entities/view_component.h"

namespace vorn {

class GreyBoxEntityView : public ViewComponent {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnInit() override;
  void OnUpdate() override;

  Handle<SpriteRenderer> sprite_;
};

}  // namespace vorn
