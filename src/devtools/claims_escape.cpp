// On a tool: while it is shown, Escape calls it instead of the game, which would ask whether to
// quit. Of several, the one that was made first gets it.

#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"

namespace vorn {
namespace {

class ClaimsEscape : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("onEscape", onEscape_);
  }

 private:
  void OnCreated() override {
    // Before any frame callback could see the key.
    Listen(Scene::Current().phases.touches, [this] {
      Input& input = Service<Input>();
      if (!IsActiveAndEnabled() || !input.KeyDown("Escape")) return;
      input.ClaimKey("Escape");
      onEscape_();
    });
  }

  ActionCall onEscape_;
};
REGISTER_COMPONENT(ClaimsEscape);

}  // namespace
}  // namespace vorn
