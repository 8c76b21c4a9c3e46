// A model that moves, as a widget: panels order, clip, fade and tint it like any picture.
//
//   <cameraWidget id="model" width="280" height="280"/>
//   model_->Show(ModelOf(troop));
//
// One that is wider than high or moves far may want some of what PortraitStage::Place offers.
//
// It draws anew only when it is in view and something has changed or moves, and has a stage and a
// texture only while it is active. For a list, still pictures are far cheaper: load_portrait.h.
#pragma once

#include "screens/shared/portraits/portrait.h"
#include "screens/shared/portraits/portrait_stage.h"
#include "ui/backgrounds/drawn_picture.h"

namespace vorn {

class QVUICameraWidget : public DrawnPicture {
 public:
  // What it has shown goes at once, and what was still on its way is dropped; so an empty one
  // clears it. A model that is `greyedOut` stands still.
  void Show(ModelPortrait model, bool greyedOut = false);

  SceneObject* Model() const { return model_; }  // null until it has come
  Event<SceneObject&> modelShown;                // again whenever the widget is activated

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;

  FrameRoutine Load();
  void Strike();
  bool ModelMoves() const;

  bool continuous_ = false;  // it draws in every frame, as for a model that a tween moves
  PortraitStage::Place place_;

  ModelPortrait wanted_;
  bool greyedOut_ = false;
  Handle<PortraitStage> stage_;
  Handle<SceneObject> model_;
  bool needsRender_ = false;
};

}  // namespace vorn
