// Gives the button on its object, or the nearest above, its sounds. Only templates use it.
#include <string>

#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "ui/buttons/button_symbol.h"

namespace vorn {

// Looks for its button once, on creation, and from then on turns the button's events into sound
// events. Without a button it stays silent. A sound that the template leaves out is an empty
// string, which Post() skips.
class ButtonSounds : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Add("pressSound", pressSound_);
    settings.Add("clickSound", clickSound_);
    settings.Add("enabledSound", enabledSound_);
    settings.Add("disabledSound", disabledSound_);
  }

 private:
  void OnCreated() override {
    ButtonSymbol* button = Object().GetInParents<ButtonSymbol>();
    if (!button) return;
    Listen(button->clicked, [this] { Post(clickSound_); });
    // The event is raised for the release too, which makes no sound.
    Listen(button->pressed, [this](bool down) {
      if (down) Post(pressSound_);
    });
    // EnableUsingDisabledState() also raises false, so the disabled sound plays for a button that
    // still answers.
    Listen(button->enableChanged, [this](bool on) { Post(on ? enabledSound_ : disabledSound_); });
  }

  static void Post(const std::string& sound) {
    if (!sound.empty()) Service<Sound>().PostEvent(sound);
  }

  std::string pressSound_, clickSound_, enabledSound_, disabledSound_;
};
REGISTER_COMPONENT(ButtonSounds);

}  // namespace vorn
