// The world as a still picture behind a dialog, which blurs and takes on a tint as it comes.
#pragma once

#include <memory>
#include <vector>

#include "engine/scene/scene_object.h"
#include "foundation/math/color.h"

namespace vorn {

class BackgroundUIAcclerometer;
class Camera;
class Material;
class Picture;
class Texture;

class BackgroundUIBlur : public Component {
 public:
  static BackgroundUIBlur& Create(SceneObject& uiRoot);  // hidden, behind all else

  // Has the active ones draw the picture, and disables them. Enabling them again is the caller's.
  void BlurOutCamera(const std::vector<Handle<Camera>>& cameras);
  void BlurIn(Texture* picture);  // a ready one, which isn't changed
  void BlurOut();                 // fades away in a third of a second
  void BlurOutImmediate();

  void Declare(Settings& settings) override;

 private:
  enum class Motion { kNone, kIn, kOut };

  void OnFrame() override;
  void Show(Texture* picture);
  void ComeIn(float seconds);
  void FadeOut(float seconds);
  void DoBlurPass();

  Handle<Picture> picture_;
  Handle<BackgroundUIAcclerometer> parallax_;
  Handle<const Material> blur_;
  Color tint_{0.5f, 0.5f, 0.5f, 1};

  std::shared_ptr<Texture> captured_;
  Motion motion_ = Motion::kNone;
  float blurInTime_ = 0;  // [s]
};

}  // namespace vorn
