// Draws what lies along its object's z, to the screen or into a texture, once in each frame while
// it is active and enabled: <camera fieldOfView="30" layers="all -ui" background="sea"/>.
#pragma once

#include <optional>
#include <string_view>

#include "engine/drawing/textures/texture.h"
#include "engine/scene/component.h"
#include "engine/scene/layers.h"
#include "foundation/math/geometry.h"
#include "foundation/math/rect.h"

namespace vorn {

class Camera : public Component {
 public:
  // What it does first. Without a sky (see lighting.h) the first two are the same.
  enum class Clear { kSky, kColor, kDepth, kNothing };
  friend constexpr std::string_view NamesOf(Clear) { return "sky color depth nothing"; }

  static Camera* Main();              // the active and enabled one that says main="true", or null
  static std::vector<Camera*> All();  // that are active and enabled, by their order

  bool isMain = false;
  float order = 0;  // the greater draws later
  LayerMask layers;
  Clear clear = Clear::kColor;
  Color background = kBlack;
  Handle<Texture> target;  // instead of the screen; when that is destroyed it draws nothing
  // Its picture of the whole screen stays as it is, however things move, until the camera moves. A
  // frame in which nothing over it has changed isn't drawn at all.
  bool isStill = false;

  // ---- The lens ----
  bool orthographic = false;
  float fieldOfView = 60;  // [degrees] from bottom to top, in perspective
  float halfHeight = 5;    // [units] of what an orthographic one sees
  float near = 0.3f;       // [units]
  float far = 1000;
  std::optional<Matrix4> projection;  // instead of the first three

  Matrix4 Projection() const;
  Matrix4 WorldToView() const;  // its object's scale doesn't count
  Matrix4 WorldToClip() const { return Projection() * WorldToView(); }

  // ---- Where it draws ----
  Rect viewport{0, 0, 1, 1};  // in shares of its target
  Rect PixelRect() const;
  float Aspect() const;  // width by height

  // ---- Between the world and its picture ----
  // A screen point is in pixels from the target's bottom left; a viewport point goes from 0 to 1
  // across the camera's rectangle. The z of both is the distance in front of the camera [units].
  Vector3 WorldToScreen(Vector3 point) const;
  Vector3 ScreenToWorld(Vector3 point) const;
  Vector3 WorldToViewport(Vector3 point) const;
  Vector3 ViewportToWorld(Vector3 point) const;
  Ray RayThrough(Vector2 screenPoint) const;  // from the near plane

  // ---- Drawing ----
  // Also when it is disabled, and from inside another camera's hooks.
  void DrawNow();
  Event<> beforeDrawing, afterDrawing;  // are raised without drawing too

  void Declare(Settings& settings) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Vector2 TargetSize() const;

  bool isDrawing_ = false;
};

}  // namespace vorn
