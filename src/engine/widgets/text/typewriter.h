// Reveals the text of its object's label, character by character. The label keeps its full size
// meanwhile, so no word jumps to the next line.
#pragma once

#include <string>
#include <vector>

#include "engine/templates/action_call.h"
#include "engine/widgets/text/label.h"

namespace vorn {

// It begins when it is enabled, and again whenever the label gets another text.
class Typewriter : public Component {
 public:
  float charactersPerSecond = 20;  // of real time
  float fadeSeconds = 0;           // of each character
  float stopSeconds = 0;           // the pause after a sentence

  void Restart();
  void Finish();  // shows all now
  bool IsTyping() const { return typing_; }
  Event<> finished;

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  void OnEnabled() override { Restart(); }
  void OnDisabled() override;
  void OnLateFrame() override;
  bool Show();  // true once all of it shows
  Label& GetLabel() const;

  ActionCall onFinished_;
  std::string text_;
  std::vector<float> alphas_;  // of each character
  float seconds_ = 0;
  bool typing_ = false;
};

}  // namespace vorn
