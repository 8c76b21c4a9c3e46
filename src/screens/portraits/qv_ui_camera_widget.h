// A model that moves, as a widget: panels order, clip, fade and tint it like any picture.
//
//   <cameraWidget id="model" width="280" height="280"/>
//   model_->Show(ModelOf(troop));
//
// It draws anew only when it is in view and something has changed or moves, and has a stage and a
// texture only while it is active. For a list, still pictures are far cheaper: load_portrait.h.
#pragma once

#include <memory>

#include "engine/widgets/sprites/picture.h"
#include "screens/portraits/portrait.h"

namespace vorn {

class PortraitStage;

class QVUICameraWidget : public Picture {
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
  float NaturalWidth() const override { return 0; }  // its texture follows its size
  float NaturalHeight(float /*width*/) const override { return 0; }
  bool IsElastic() const override { return true; }

  FrameRoutine Load();
  void Strike();
  Vector2 SizeInPixels() const;
  bool IsInView() const;
  bool ModelMoves() const;

  bool continuous_ = false;  // it draws in every frame, as for a model that a tween moves

  ModelPortrait wanted_;
  bool greyedOut_ = false;
  Handle<PortraitStage> stage_;
  Handle<SceneObject> model_;
  std::shared_ptr<Texture> target_;
  bool needsRender_ = false;
};

}  // namespace vorn
