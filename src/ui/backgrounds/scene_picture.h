// A small 3D scene as a still picture, <scenePicture scene="war-land-lumarch"/>. Its camera draws
// it once for each size of the widget. All of it is on the layer "portrait".
#pragma once

#include <string>

#include "ui/backgrounds/drawn_picture.h"

namespace vorn {

class ScenePicture : public DrawnPicture {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnLateFrame() override;
  void OnDisabled() override;
  void DrawScene() const;

  std::string scene_;  // the asset's id
  float aspect_ = 0;   // width by height that it is composed for: it is squeezed into any other
};

}  // namespace vorn
