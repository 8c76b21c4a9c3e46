/*
 * Places the thumb from the view's progress in each late frame, and turns touches on the track
 * back into progress. Both ways use the same Travel, the track's length less the thumb's, so that
 * they agree.
 */
#include "engine/widgets/controls/scroll_bar.h"

#include <algorithm>

#include "engine/templates/settings.h"
#include "engine/widgets/widget.h"
#include "foundation/math/rounding.h"

namespace vorn {

void ScrollBar::Declare(Settings& settings) {
  Control::Declare(settings);
  settings.Require("view", view_);
  settings.Require("thumb", thumb_);
}

float ScrollBar::ThumbLength() const {
  constexpr float kLeastLength = 24;
  const float track = Along(OwnWidget().Size());
  const float shown =
      Along(view_->ClipRect().Size()) / std::max(Along(view_->ContentBounds().Size()), 1.0f);
  // On a track of 200, a view that shows 300 of 1000 gets a thumb of 60. The track's length is
  // applied last, so a short track wins over kLeastLength.
  return Round(std::min(std::max(track * shown, kLeastLength), track));
}

float ScrollBar::Travel() const {
  return Along(OwnWidget().Size()) - ThumbLength();
}

float ScrollBar::TouchOnTrack() const {
  const Rect track = OwnWidget().LocalRect();
  const Vector2 point = TouchIn(Object()).value_or(Vector2());
  return IsHorizontal() ? point.x - track.x : track.Max().y - point.y;
}

void ScrollBar::OnLateFrame() {
  thumb_->Object().SetActive(!view_->Fits());
  const Rect track = OwnWidget().LocalRect();
  const float length = ThumbLength(), start = Along(view_->Progress()) * Travel();
  const Rect thumb = IsHorizontal()
                         ? Rect{track.x + start, track.y, length, track.height}
                         : Rect{track.x, track.Max().y - start - length, track.width, length};
  PlaceOver(*thumb_, thumb);
}

void ScrollBar::OnPress(bool down) {
  if (!down) return;
  // Beside the thumb, that jumps under the touch.
  grip_ = TouchOnTrack() - Along(view_->Progress()) * Travel();
  // With a thumb of 60 that starts at 40, a touch at 50 grips it at 10; one at 150 takes it by its
  // middle, 30.
  if (grip_ < 0 || grip_ > ThumbLength()) grip_ = ThumbLength() / 2;
  OnDrag({});
}

void ScrollBar::OnDrag(Vector2 /*movement*/) {
  // A thumb as long as its track would mean a division by zero below.
  if (Travel() <= 0) return;
  Vector2 progress = view_->Progress();
  (IsHorizontal() ? progress.x : progress.y) = (TouchOnTrack() - grip_) / Travel();
  view_->SetProgress(progress);
}

REGISTER_COMPONENT(ScrollBar);

}  // namespace vorn
