// A small panel of news in a ToastStacker; see ui/shared/toasts/notification.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/scene_object.h"
#include "records/forward.h"

namespace vorn {

class ButtonSymbol;
class LabelSymbol;

class Toast : public Component {
 public:
  static constexpr float kFadeSeconds = 0.25f;

  bool sticky = false;  // newer ones don't push it out

  void SetTexts(std::string title, std::string subtitle);
  void SetAction(std::function<void()> action);  // of a tap on it
  // What the record leaves out stays as the template has it.
  void SetNotification(const config::DefaultNotification& notification);

  void TweenIn();
  void Remove();  // it fades out, if it can be seen, and is destroyed

  void Declare(Settings& settings) override;

 private:
  Handle<LabelSymbol> labels_;  // the title and the subtitle
  Handle<ButtonSymbol> button_;
};

}  // namespace vorn
