/*
 * Reveals a label's text by giving its characters alphas worked out from the time since the start.
 * Restart takes the text and zeroes the time, OnLateFrame adds real time and calls Show, and once
 * the last character is opaque Finish clears the alphas and raises the events.
 */
#include "engine/widgets/text/typewriter.h"

#include <algorithm>

#include "engine/templates/settings.h"

namespace vorn {
namespace {

// Not within a number such as 1.5, and once for three dots.
bool EndsSentence(char32_t code, char32_t next) {
  return code == U'。' ||
         ((code == '.' || code == '!' || code == '?') && (next == ' ' || next == '\n'));
}

}  // namespace

Label& Typewriter::GetLabel() const {
  if (Label* label = Object().Get<Label>()) return *label;
  throw Mistake("a Typewriter needs a label on its object");
}

void Typewriter::OnRead(Reading& /*reading*/) {
  GetLabel();
}

void Typewriter::Restart() {
  text_ = GetLabel().Text();
  seconds_ = 0;
  typing_ = true;
  Show();
}

// The pace is worked out each time, since it may be set after the start.
bool Typewriter::Show() {
  Label& label = GetLabel();
  const auto& characters = label.Fitted().Text().characters;
  alphas_.clear();
  float start = 0;
  for (size_t i = 0; i < characters.size(); ++i) {
    // At 20 a second the third character starts at 0.15 s; with a fade of 0.1 s its alpha at 0.2 s
    // is 0.5.
    start += 1 / std::max(charactersPerSecond, 1.0f);
    if (i > 0 && EndsSentence(characters[i - 1].code, characters[i].code)) start += stopSeconds;
    const float age = seconds_ - start;
    // Without a fade an age of 0 already gives 1, so nothing is divided by zero.
    alphas_.push_back(age < 0 ? 0 : age >= fadeSeconds ? 1 : age / fadeSeconds);
  }
  label.SetCharacterAlphas(alphas_);
  return alphas_.empty() || alphas_.back() == 1;
}

void Typewriter::OnLateFrame() {
  // Compared before typing_ is asked, so that a new text also restarts one that has finished.
  if (GetLabel().Text() != text_) return Restart();
  if (!typing_) return;
  seconds_ += SceneClock().UnscaledDeltaTime();
  if (Show()) Finish();
}

void Typewriter::Finish() {
  if (!typing_) return;
  text_ = GetLabel().Text();
  // Typing is over before the events, so a listener may call Restart, and a nested Finish returns
  // at once.
  OnDisabled();
  finished.Raise();
  onFinished_();
}

void Typewriter::OnDisabled() {
  typing_ = false;
  if (Label* label = Object().Get<Label>()) label->SetCharacterAlphas({});
}

void Typewriter::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("charactersPerSecond", charactersPerSecond);
  settings.Add("fadeSeconds", fadeSeconds);
  settings.Add("stopSeconds", stopSeconds);
  settings.Add("onFinished", onFinished_);
  settings.Action("Finish", this, &Typewriter::Finish);
}

REGISTER_COMPONENT(Typewriter);

}  // namespace vorn
