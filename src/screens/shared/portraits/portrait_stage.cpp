/*
 * Draws one model into a texture, framed and lit by its own shape and colours. Put comes first: it
 * makes and poses the copy, then Frame and Light measure it and leave behind the framed size, the
 * eye's position and the sun's strength. Draw fits these to the target's shape and can be repeated
 * for a model that moves. Photograph draws at double size, then halves and tidies the pixels it
 * reads back.
 */
#include "screens/shared/portraits/portrait_stage.h"

#include <algorithm>
#include <bit>
#include <memory>
#include <vector>

#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/lights/sun.h"
#include "engine/drawing/renderers/skinned_renderer.h"
#include "engine/drawing/textures/target_pool.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "engine/templates/component_class.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "screens/shared/showcase/power_core_3d_object.h"
#include "view/buildings/army/shuttle_view_component.h"
#include "view/buildings/building_view_component.h"

namespace vorn {
namespace {

// Of the vertices themselves: the box round a box that is seen aslant is far too wide.
BoundingBox OutlineOf(const SceneObject& model, const Matrix4& worldToView) {
  BoundingBox outline;
  for (MeshRenderer* renderer : model.GetAllInChildren<MeshRenderer>()) {
    // A skinned mesh is measured in its current pose, so Put has to advance the animators before
    // it calls Frame.
    auto* skin = dynamic_cast<SkinnedRenderer*>(renderer);
    const Mesh* mesh = skin ? &skin->BakedPose() : renderer->mesh.Get();
    if (!mesh || !renderer->IsEnabled()) continue;
    const Matrix4 toView = worldToView * renderer->Object().LocalToWorld();
    for (const Vector3& position : mesh->positions)
      outline.Include(toView.TransformPoint(position));
  }
  return outline;
}

// From 0 to 1, by the colours of its vertices.
float BrightnessOf(const SceneObject& model) {
  // Starting with one white sample keeps the result above zero, as Light divides by it, and lets a
  // model without vertex colours count as fully bright.
  float sum = 1, count = 1;
  for (const MeshRenderer* renderer : model.GetAllInChildren<MeshRenderer>()) {
    if (!renderer->mesh) continue;
    for (const Color& color : renderer->mesh->colors) sum += (color.r + color.g + color.b) / 3;
    count += static_cast<float>(renderer->mesh->colors.size());
  }
  return sum / count;
}

SceneObject* FindShown(SceneObject& root, std::string_view name) {
  if (!root.IsActive()) return nullptr;
  if (root.name == name) return &root;
  for (const auto& child : root.Children()) {
    if (SceneObject* found = FindShown(*child, name)) return found;
  }
  return nullptr;
}

// One pixel for each four. The transparent ones among them don't darken it.
Image Halved(const Image& large) {
  Image halved(large.width / 2, large.height / 2);
  const size_t row = size_t{4} * large.width;
  uint8_t* to = halved.bytes.data();
  for (int y = 0; y < halved.height; ++y) {
    const uint8_t* from = large.PixelBytes(0, 2 * y);
    for (int x = 0; x < halved.width; ++x, from += 8, to += 4) {
      const int alpha = from[3] + from[7] + from[row + 3] + from[row + 7];
      if (alpha == 0) continue;
      for (size_t i = 0; i < 3; ++i) {
        // The colours count as already multiplied by alpha, and the division undoes that: one
        // opaque pixel of 200 beside three empty ones gives 200 * 255 / 255 = 200, with an alpha
        // of 63. The cap keeps a larger sum from wrapping round in the byte.
        const int sum = from[i] + from[4 + i] + from[row + i] + from[row + 4 + i];
        to[i] = static_cast<uint8_t>(std::min(sum * 255 / alpha, 255));
      }
      to[3] = static_cast<uint8_t>(alpha / 4);
    }
  }
  return halved;
}

// What the picture's edge has cut off from all else, such as the tip of something in orbit.
void RemoveScraps(Image& image) {
  enum class Part : uint8_t { kUnknown, kScrap, kFigure };
  const size_t width = image.width, height = image.height, largest = width * height / 200;
  std::vector<Part> parts(width * height);
  std::vector<size_t> scrap;
  bool isScrap = true;
  const auto visit = [&](size_t x, size_t y) {
    const size_t at = y * width + x;
    // Before column 0 or row 0 the unsigned coordinate wraps to a huge number, so two comparisons
    // cover all four edges.
    if (x >= width || y >= height || image.bytes[4 * at + 3] == 0) return;
    if (parts[at] == Part::kFigure) isScrap = false;
    if (parts[at] != Part::kUnknown) return;
    parts[at] = Part::kScrap;
    scrap.push_back(at);
    if (scrap.size() > largest) isScrap = false;
  };
  const auto removeFrom = [&](size_t x, size_t y) {
    scrap.clear();
    isScrap = true;
    visit(x, y);
    // The list is also the queue of the flood fill and grows while it is walked, hence the index.
    // The fill stops once the patch is too large or touches one that was kept, so a big figure
    // needn't be walked in full.
    for (size_t i = 0; i < scrap.size() && isScrap; ++i) {
      const size_t column = scrap[i] % width, row = scrap[i] / width;
      visit(column - 1, row), visit(column + 1, row);
      visit(column, row - 1), visit(column, row + 1);
    }
    for (const size_t at : scrap) {
      if (isScrap) image.bytes[4 * at + 3] = 0;
      parts[at] = Part::kFigure;
    }
  };
  for (size_t x = 0; x < width; ++x) removeFrom(x, 0), removeFrom(x, height - 1);
  for (size_t y = 0; y < height; ++y) removeFrom(0, y), removeFrom(width - 1, y);
}

}  // namespace

PortraitStage* PortraitStage::Create() {
  const auto* stage = Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(
      [](const GameData& data) { return data.UIConfig().buildingPortraitMaker(); });
  if (!stage || !stage->Root().Get<PortraitStage>()) return nullptr;
  SceneObject& object = stage->Instantiate();
  object.survivesSceneLoads = true;
  return object.Get<PortraitStage>();
}

SceneObject& PortraitStage::Put(const ObjectTemplate& model, const ModelPortrait& how,
                                std::string_view prepare) {
  const Framing& framing = framings_[static_cast<size_t>(how.shot)];
  SceneObject& copy = model.Instantiate(objectContainer_);
  if (how.building) {
    copy.GetOrAdd<BuildingViewComponent>();
    copy.Broadcast(prepare, how.building);
  }
  auto* core = how.core ? copy.Get<PowerCore3DObject>() : nullptr;
  if (core) core->Setup(*how.core);
  auto* shuttle = how.faction ? copy.Get<ShuttleViewComponent>() : nullptr;
  if (shuttle) shuttle->ShowFaction(how.faction);
  for (Animator* animator : copy.GetAllInChildren<Animator>()) animator->Advance(0);
  copy.SetLayerOfSubtree(Object().layer);
  Frame(copy, framing, how.zoom > 0 ? how.zoom : 1);
  Light(copy);
  return copy;
}

void PortraitStage::Frame(SceneObject& model, const Framing& framing, float zoom) {
  constexpr float kRoomToMove = 10;  // [units] before and behind the model
  // Both rotations must be set before the view matrix is read, since the outline is measured along
  // the camera's axes.
  rig_->SetLocalRotation(Euler(0, framing.turn, 0));
  SceneObject& eye = camera_->Object();
  eye.SetLocalRotation(Euler(framing.pitch, 0, 0));
  const Matrix4 worldToView = camera_->WorldToView();
  BoundingBox seen = OutlineOf(model, worldToView);
  if (seen.IsEmpty()) return;

  if (const SceneObject* focus =
          framing.focus.empty() ? nullptr : FindShown(model, framing.focus)) {
    const Vector3 at = worldToView.TransformPoint(focus->Position());
    const BoundingBox whole = seen;
    // With the focus at height 8, the model's top at 10 and `below` at 0.5, the cut is at 8 - 2 *
    // 0.5 = 7, unless the model ends above that. The width then follows from this new height, so
    // the frame is square.
    seen.min.y = std::max(whole.min.y, at.y - (whole.max.y - at.y) * framing.below);
    seen.min.x = at.x - seen.Size().y / 2;
    seen.max.x = at.x + seen.Size().y / 2;
  }

  const Vector3 size = seen.Size(), center = seen.Center();
  framedSize_ = Vector2{std::max(size.x, framing.leastSize), std::max(size.y, framing.leastSize)} /
                (framing.fill * zoom);
  // The outline is relative to the eye, so its middle is turned into world axes and added to the
  // eye's present position. The camera ends up 10 units before the nearest vertex and sees to 10
  // behind the farthest.
  eyeOnMiddle_ =
      eye.Position() + eye.Rotation() * Vector3{center.x, center.y, seen.min.z - kRoomToMove};
  camera_->far = size.z + 2 * kRoomToMove;
}

void PortraitStage::Light(const SceneObject& model) {
  // At least one, so a bright model isn't dimmed. With brightness_ at 0.6, a model of 0.2 asks for
  // a gain of 3 and gets 2 if mostGain_ is 2. The sun is changed in place, so a second Put would
  // stack its gain on the first.
  const float gain = std::max(1.0f, std::min(brightness_ / BrightnessOf(model), mostGain_));
  sun_->intensity *= gain;
  if (sun_->ambient) sun_->ambient->intensity *= gain;
}

// All stages stand in one place. Only for the time of the drawing is this one's model on the layer
// that their cameras see, and its sun on, which would light the world too.
void PortraitStage::Draw(Texture& target, const Place& place) {
  // The mask becomes the index of its lowest set bit: 0b100000 gives layer 5.
  objectContainer_->SetLayerOfSubtree(std::countr_zero(camera_->layers.bits));
  sun_->SetEnabled(true);

  camera_->target = &target;
  const float aspect = camera_->Aspect() * (1 - 2 * place.sideRoom);
  const float height = framedSize_.y / (1 - place.headRoom);
  // The tighter side decides. A framed size of 4 by 2 in a square target with a sideRoom of 0.1
  // has an aspect of 0.8, so the width needs 4 / 0.8 = 5 units of height, and halfHeight is 2.5.
  camera_->halfHeight = std::max(height, framedSize_.x / aspect) / 2;
  // Raising the eye lowers the model in the picture: with a halfHeight of 2.5 and a framed height
  // of 2, a rise of 1.5 puts the frame's bottom on the lower edge.
  const float rise = place.stands ? camera_->halfHeight - framedSize_.y / 2 : 0;
  camera_->Object().SetPosition(eyeOnMiddle_ + camera_->Object().Rotation() * Vector3{0, rise, 0});
  camera_->DrawNow();

  sun_->SetEnabled(false);
  objectContainer_->SetLayerOfSubtree(Object().layer);
}

Image PortraitStage::Photograph(int width, int height) {
  if (!Service<Drawing>().IsOn()) return Image(width, height);
  const std::shared_ptr<Texture> target = Service<TargetPool>().Borrow({2 * width, 2 * height});
  Draw(*target, {});
  Image photograph = Halved(Service<Drawing>().ReadBack(*target));
  RemoveScraps(photograph);
  return photograph;
}

void PortraitStage::Framing::Declare(Settings& settings) {
  settings.Add("pitch", pitch);
  settings.Add("turn", turn);
  settings.Add("fill", fill);
  settings.Add("leastSize", leastSize);
  settings.Add("focus", focus);
  settings.Add("below", below);
}

void PortraitStage::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("camera", camera_);
  settings.Require("sun", sun_);
  settings.Require("rig", rig_);
  settings.Add("brightness", brightness_);
  settings.Add("mostGain", mostGain_);
  settings.Require("objectContainer", objectContainer_);
  // The names bind in the array's order, and Put indexes it by the value of the Shot, so this
  // order has to match that enum.
  auto& [building, figure, bust, item] = framings_;
  settings.Add("building", building);
  settings.Add("figure", figure);
  settings.Add("bust", bust);
  settings.Add("item", item);
}

REGISTER_COMPONENT(PortraitStage);

}  // namespace vorn
