#include "ui/dialogs/escape_key.h"

#include <utility>

#include "engine/input/input.h"
#include "engine/scene/scene.h"

namespace vorn {
namespace {

// Frame callbacks come in the order in which their components were shown. So the last one to ask
// lies on top, and is told once all have been asked.
class EscapeKey {
 public:
  EscapeKey() : onFrame_(Scene::Current().phases.tweens.Subscribe([this] { Tell(); })) {}

  void Await(Component& component, std::function<void()> taken) {
    topmost_ = &component;
    taken_ = std::move(taken);
  }

 private:
  void Tell() {
    const auto taken = std::exchange(taken_, nullptr);
    if (!taken || !topmost_) return;
    Service<Input>().ClaimKey("Escape");
    taken();
  }

  Handle<Component> topmost_;
  std::function<void()> taken_;
  Subscription onFrame_;
};

}  // namespace

void AwaitEscape(Component& component, std::function<void()> taken) {
  if (Service<Input>().KeyDown("Escape")) Service<EscapeKey>().Await(component, std::move(taken));
}

}  // namespace vorn
