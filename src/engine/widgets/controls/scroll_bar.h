// Shows where a scroll view is, and moves it. It goes on the track's widget; the thumb is a widget
// inside that with place="free", hidden while all fits.
#pragma once

#include "engine/widgets/controls/scroll_view.h"
#include "engine/widgets/touch/control.h"

namespace vorn {

class ScrollBar : public Control {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnLateFrame() override;
  void OnPress(bool down) override;
  void OnDrag(Vector2 movement) override;
  bool KeepsDrag(Vector2 /*movement*/) const override { return true; }
  void OnWheel(float notches) override { view_->Scroll(notches); }

  bool IsHorizontal() const { return view_->direction == ScrollView::Direction::kHorizontal; }
  float Along(Vector2 vector) const { return IsHorizontal() ? vector.x : vector.y; }
  // [units] along the track, from its left or top.
  float ThumbLength() const;
  float Travel() const;
  float TouchOnTrack() const;

  Handle<ScrollView> view_;
  Handle<Widget> thumb_;
  float grip_ = 0;  // [units] from the thumb's start
};

}  // namespace vorn
