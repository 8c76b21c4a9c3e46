/*
 * Draws the view of one camera, with the shadows that fall into it. Run has Collect sort the
 * renderers into seen_ and casters_, sets the properties that the shaders share, draws the shadow
 * map and only then begins on the target. That order counts: DrawShadows needs the casters and
 * seenBounds_ from Collect, begins a target of its own, and sets properties that must be in place
 * when seen_ is sent. The queues, properties and shadow map stay between runs, so whatever may be
 * left from the last one is reset or switched off.
 */
#include "engine/drawing/cameras/camera_pass.h"

#include <cmath>

#include "engine/assets/assets.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/lights/shadow_frame.h"
#include "engine/drawing/lights/sun.h"
#include "engine/drawing/meshes/unit_quad.h"
#include "engine/drawing/renderers/renderer.h"
#include "engine/scene/roll.h"
#include "engine/scene/scene.h"

namespace vorn {
namespace {

const PropertyName kWorldToClip = "worldToClip", kClipToWorld = "clipToWorld",
                   kCameraPosition = "cameraPosition", kTime = "time", kTowardsSun = "towardsSun",
                   kSunColor = "sunColor", kAmbientSky = "ambientSky",
                   kAmbientEquator = "ambientEquator", kAmbientGround = "ambientGround",
                   kShadows = "SHADOWS", kFineShadows = "FINE_SHADOWS", kShadowMap = "shadowMap",
                   kWorldToShadow = "worldToShadow", kShadowTexel = "shadowTexel";

// What a camera sees: the space within six planes.
class ViewVolume {
 public:
  // A point is in view if its clip x, y and z all lie between -w and w. Each of these six
  // conditions is a plane whose factors are the matrix's last row plus or minus another, hence the
  // regrouping of columns into rows.
  explicit ViewVolume(const Matrix4& worldToClip) {
    const auto& [x, y, z, w] = worldToClip.columns;
    const Vector4 rows[] = {{x.x, y.x, z.x, w.x}, {x.y, y.y, z.y, w.y}, {x.z, y.z, z.z, w.z}};
    const Vector4 last{x.w, y.w, z.w, w.w};
    for (size_t i = 0; i < sides_.size(); ++i) {
      // Even sides are the lower limits and odd ones the upper: 0 stands for w + x >= 0, 1 for w -
      // x >= 0, and 5 for w - z >= 0.
      sides_[i] = i % 2 ? last - rows[i / 2] : last + rows[i / 2];
    }
  }

  bool MayShow(const BoundingBox& box) const {
    for (const auto& [x, y, z, offset] : sides_) {
      // Takes the corner that lies farthest inwards; if even that is outside one plane, the whole
      // box is. For the plane 1 - x >= 0, a box from x = 2 to 5 gives -2 + 1 = -1 and is dropped.
      // A box near an edge of the volume may pass unseen, which costs only its drawing.
      const float innermost = std::max(x * box.min.x, x * box.max.x) +
                              std::max(y * box.min.y, y * box.max.y) +
                              std::max(z * box.min.z, z * box.max.z);
      if (innermost + offset < 0) return false;
    }
    return true;
  }

 private:
  std::array<Vector4, 6> sides_;
};

}  // namespace

void CameraPass::Run(Gpu& gpu, const Camera& camera, const Texture& target,
                     const Properties& globals) {
  const Lighting& lighting = Service<Lighting>();
  const Sun* sun = Sun::For(camera.layers);
  const bool wantsShadows = sun && sun->shadows && lighting.shadows;
  Collect(camera, wantsShadows);

  properties_.Set(kWorldToClip, camera.WorldToClip());
  properties_.Set(kClipToWorld, Inverse(camera.WorldToClip()));
  properties_.Set(kCameraPosition, camera.Object().Position());
  properties_.Set(kTime, static_cast<float>(SceneClock().Time()));
  SetLight(sun);
  // Also turns the keyword off when no shadow was drawn, as the map and matrix of an earlier run
  // may still be set.
  properties_.SetKeyword(kShadows, wantsShadows && DrawShadows(gpu, camera, *sun, globals));

  using enum Camera::Clear;
  const bool paints = camera.clear == kSky || camera.clear == kColor;
  // The color is cleared under a sky too, so that the background shows if the lighting has none.
  gpu.Begin({.target = &target,
             .viewport = camera.PixelRect(),
             .clearColor = paints ? std::optional(camera.background) : std::nullopt,
             .clearDepth = camera.clear != kNothing});
  if (camera.clear == kSky && lighting.sky) {
    DrawOverViewport(gpu, *lighting.sky->shader, {lighting.sky.Get(), &properties_, &globals});
  }
  seen_.Send(gpu, properties_, globals);
}

void CameraPass::Collect(const Camera& camera, bool withCasters) {
  const ViewVolume volume(camera.WorldToClip());
  seen_.Reset(camera);
  seenBounds_ = {};
  casters_.clear();
  Service<Roll<Renderer>>().ForEach([&](Renderer& renderer) {
    if (!camera.layers.Has(renderer.Object().layer)) return;
    const BoundingBox bounds = renderer.Bounds();
    // Without bounds there is nothing to test, so it is always submitted, but it neither casts a
    // shadow nor widens seenBounds_.
    if (bounds.IsEmpty()) return renderer.Submit(seen_);
    // Comes before the test of the view, because a thing outside it can still throw its shadow
    // into it.
    if (withCasters && renderer.castsShadows) casters_.push_back({&renderer, bounds});
    if (!volume.MayShow(bounds)) return;
    if (withCasters) seenBounds_.Include(bounds);
    renderer.Submit(seen_);
  });
}

void CameraPass::SetLight(const Sun* sun) {
  // The sun's own ambient light goes before that of the scene.
  const Ambient& ambient = sun && sun->ambient ? *sun->ambient : Service<Lighting>().ambient;
  properties_.Set(kTowardsSun, sun ? -sun->Object().Forward() : kViewUp);
  properties_.Set(kSunColor, sun ? sun->color * sun->intensity : kBlack);
  properties_.Set(kAmbientSky, ambient.sky * ambient.intensity);
  properties_.Set(kAmbientEquator, ambient.equator * ambient.intensity);
  properties_.Set(kAmbientGround, ambient.ground * ambient.intensity);
}

// False if none falls into the view.
bool CameraPass::DrawShadows(Gpu& gpu, const Camera& camera, const Sun& sun,
                             const Properties& globals) {
  // Without seen bounds there is nothing known for a shadow to fall on.
  if (casters_.empty() || seenBounds_.IsEmpty()) return false;
  if (!shadowMaterial_) shadowMaterial_ = &Service<Assets>().Load<Material>("materials/shadow");
  ShadowFrame frame(sun, camera, seenBounds_);
  casting_.Reset(camera, shadowMaterial_);
  for (const auto& [renderer, bounds] : casters_) {
    if (frame.TakeIn(bounds)) renderer->Submit(casting_);
  }
  if (frame.IsEmpty()) return false;

  const bool isFine = Service<Lighting>().fineShadows;
  const int side = isFine ? 2048 : 1024;
  const TargetFormat format{side, side, TargetFormat::Holds::kShadows};
  // Made anew only when the side changes, that is when fineShadows has been switched.
  if (!shadowMap_ || shadowMap_->Target() != format) shadowMap_ = std::make_unique<Texture>(format);
  // Has to follow the loop above, in which the frame takes in the casters that it must fit.
  const auto [worldToClip, texelUnits] = frame.Fit(side);
  // Kept apart from properties_, whose matrix of the same name is the camera's and is still needed
  // for the view.
  shadowProperties_.Set(kWorldToClip, worldToClip);
  gpu.Begin({shadowMap_.get(), Rect::Between({}, shadowMap_->Size()), std::nullopt, true});
  casting_.Send(gpu, shadowProperties_, globals);

  constexpr Vector3 kHalf{0.5f, 0.5f, 0.5f};
  properties_.SetKeyword(kFineShadows, isFine);
  properties_.Set(kShadowMap, shadowMap_.get());
  // Halves and then shifts by a half, from clip space to the 0..1 of a texture, depth included: -1
  // becomes 0, and 0 becomes 0.5.
  properties_.Set(kWorldToShadow, Matrix4::Pose(kHalf, {}, kHalf) * worldToClip);
  // The size of one texel, first as a share of the map, such as 1/2048, then in units.
  properties_.Set(kShadowTexel, Vector4{1.0f / side, texelUnits});
  return true;
}

void DrawOverViewport(Gpu& gpu, const Shader& shader,
                      const std::array<const Properties*, 4>& properties) {
  // Doubled, a quad of side 1 is as wide and high as clip space, which goes from -1 to 1.
  const Gpu::Instance doubled{Matrix4::Pose({}, {}, {2, 2, 1})};
  gpu.Draw({.mesh = &Service<UnitQuad>(),
            .shader = &shader,
            .properties = properties,
            .instances = {&doubled, 1}});
}

}  // namespace vorn
