/*
 * Gives a subclass what it needs to draw itself only when that is worthwhile: a test of whether
 * any of it can be seen, and a borrowed texture that follows its size in pixels. FitTarget() has
 * to come before Target(), which dereferences the texture unchecked, and DropTarget() makes the
 * next FitTarget() borrow again.
 */
#include "ui/backgrounds/drawn_picture.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/drawing.h"
#include "engine/drawing/textures/target_pool.h"
#include "engine/scene/scene.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/panels/panel.h"
#include "engine/widgets/ui_root.h"

namespace vorn {

bool DrawnPicture::IsInView() const {
  const auto overlaps = [this](const SceneObject& space, const Rect& rect) {
    // Each rectangle is in the coordinates of its own object, so the widget's is brought into that
    // space before they are compared.
    return !Intersection(Transformed(LocalRect(), SpaceBetween(Object(), &space)), rect).IsEmpty();
  };
  for (const SceneObject* above = &Object(); above; above = above->Parent()) {
    const Panel* panel = above->Get<Panel>();
    if (panel && panel->Clips() && !overlaps(*above, panel->ClipRect())) return false;
  }
  const UiRoot* root = UiRoot::Of(Object());
  return root && overlaps(root->Object(), root->LocalRect());
}

bool DrawnPicture::FitTarget() {
  // Where several samples for a pixel are dear, a larger texture makes the edges smooth.
  const int samples = Service<Drawing>().samples;
  // A widget of 200 by 100 pixels gets a target of that size with multisampling, and one of 400 by
  // 200 without.
  const Vector2 pixels = SizeInPixels() * (samples > 1 ? 1.0f : 2.0f);
  const TargetFormat format{.width = static_cast<int>(pixels.x),
                            .height = static_cast<int>(pixels.y),
                            .samples = samples};
  // The whole format is compared, so a change in the number of samples also calls for a new
  // target.
  if (target_ && target_->Target() == format) return false;
  target_ = Service<TargetPool>().Borrow(format);
  SetTexture(target_.get());
  return true;
}

void DrawnPicture::DropTarget() {
  // The widget stops using the texture before this hold on it ends.
  SetTexture(nullptr);
  target_.reset();
}

Vector2 DrawnPicture::SizeInPixels() const {
  const UiRoot* root = UiRoot::Of(Object());
  const Vector2 pixels = Size() * (root ? root->PixelsPerUnit() : 1);
  // Half of the largest side, because FitTarget() may double it. The lower limit of 1 gives even a
  // collapsed widget a target with an area.
  constexpr float kMost = Image::kMaxSide / 2;
  return {std::clamp(std::round(pixels.x), 1.0f, kMost),
          std::clamp(std::round(pixels.y), 1.0f, kMost)};
}

}  // namespace vorn
