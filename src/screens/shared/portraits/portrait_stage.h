// A private set with a camera and a light, on which one model is drawn into a texture. It frames
// each model by its shape, so that none needs a camera of its own. See ui/shared/portraits/stage.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "engine/drawing/textures/image.h"
#include "engine/scene/component.h"
#include "foundation/math/geometry.h"
#include "foundation/math/vector2.h"
#include "screens/shared/portraits/portrait.h"

namespace vorn {

class Camera;
class ObjectTemplate;
class Sun;
class Texture;

class PortraitStage : public Component {
 public:
  // A root of the scene, which its maker destroys. Null if the config names no template for it.
  static PortraitStage* Create();

  // Once. A building's model hears of its record by the message `prepare`.
  SceneObject& Put(const ObjectTemplate& model, const ModelPortrait& how, std::string_view prepare);

  // Where in its picture a model is.
  struct Place {
    float sideRoom = 0;   // the share of the width, on either side, that only its gestures reach
    float headRoom = 0;   // the same of the height, above it
    bool stands = false;  // at the bottom, not in the middle
  };
  void Draw(Texture& target, const Place& place);  // on a transparent ground
  Image Photograph(int width, int height);         // with smooth edges; transparent without a Gpu

  void Declare(Settings& settings) override;

 private:
  struct Framing {
    void Declare(Settings& settings);

    float pitch = 0, turn = 0;  // [degrees] of the camera: downwards, and round the model
    float fill = 1;             // the share of the picture that the model takes
    float leastSize = 0.1f;     // [units] a smaller model isn't enlarged any further

    // A model that has an object of this name shows only what lies above it, and `below` it.
    std::string focus;
    float below = 0;  // in heights of what lies above
  };

  void Frame(SceneObject& model, const Framing& framing, float zoom);
  void Light(const SceneObject& model);

  Handle<Camera> camera_;
  Handle<Sun> sun_;
  Handle<SceneObject> rig_;  // holds those two
  Handle<SceneObject> objectContainer_;
  std::array<Framing, 4> framings_;  // by Shot

  // A model that is darker than this on average gets more light, by this factor at most.
  float brightness_ = 0, mostGain_ = 1;

  Vector2 framedSize_{1, 1};  // [units]
  Vector3 eyeOnMiddle_;       // from where the camera has the model in the middle of the picture
};

}  // namespace vorn
