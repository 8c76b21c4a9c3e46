// A short confirmation or hint over whatever is on the screen. A new one replaces the last.
#pragma once

#include <optional>
#include <string>

#include "engine/scene/scene_object.h"
#include "foundation/time/date_time.h"

namespace vorn {

class Label;
class Widget;

class AlertToast : public Component {
 public:
  // Null if there is no template for it.
  static AlertToast* AddToRootUI(std::string messageText, float seconds);
  static void RemoveFromRootUI();  // the last one, if it's still there

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;
  void KeepOffHud();
  // Both in units to the right of the middle.
  std::optional<float> FindRoom(bool isAtTop) const;
  void Place(bool isAtTop, float aside);

  Handle<Label> message_;
  Handle<Widget> heightOfPurses_;       // above the message, where that stands below them
  DateTime expireTime_ = kMaxDateTime;  // by the device's clock
};

}  // namespace vorn
