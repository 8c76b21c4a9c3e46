#include "ui/labels/fading_note.h"

#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "engine/widgets/text/label.h"

namespace vorn {

void FadingNote::Show(std::string text) {
  Service<Tweens>().KillAllOn(*note_);
  note_->SetText(std::move(text));
  note_->SetAlpha(1);
  TweenTo(*note_, &Label::Alpha, &Label::SetAlpha, 0, seconds_).With(Ease::kInCubic);
}

void FadingNote::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("note", note_);
  settings.Add("seconds", seconds_);
}

REGISTER_COMPONENT(FadingNote);

}  // namespace vorn
