/*
 * Tells interface templates from other ones, puts them on the screen and logs the flaws found
 * there. Showing one first installs handlers for crashes, then brings in a backdrop, then adds the
 * template to the root of the interface. The search for flaws goes over the roots in the current
 * scene, so it is of use once something is shown.
 */
#include "look/interface.h"

#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <string_view>

#include "engine/assets/assets.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/scene/scene.h"
#include "engine/widgets/flaws.h"
#include "engine/widgets/panels/model_slot.h"
#include "engine/widgets/ui_root.h"
#include "foundation/logging/logger.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {
namespace {

// Some screens need more than a player: a battle, an alliance, a choice. Their openers see to it.
void ExplainCrash(int /*signal*/) {
  constexpr std::string_view kAdvice =
      "look: this needs what the game hands it; see it in ./run gallery or by ./run drive\n";
  // POSIX allows write and _Exit in a signal handler, while stdio or an ordinary exit could hang
  // there.
  [[maybe_unused]] const auto written = ::write(STDERR_FILENO, kAdvice.data(), kAdvice.size());
  std::_Exit(1);
}

}  // namespace

bool IsInterface(const ObjectTemplate& subject) {
  const SceneObject& object = subject.Root();
  // A model speaks against an interface unless it sits inside a ModelSlot; the one found here
  // decides.
  const MeshRenderer* model = object.GetInChildren<MeshRenderer>();
  return object.GetInChildren<Widget>() && !object.GetInChildren<Camera>() &&
         (!model || model->Object().GetInParents<ModelSlot>());
}

SceneObject& ShowAsInterface(const ObjectTemplate& subject) {
  // SIGABRT also covers an exception that nobody catches, for that ends in abort.
  for (const int crash : {SIGSEGV, SIGABRT}) std::signal(crash, ExplainCrash);
  Service<Assets>().Load<ObjectTemplate>("samples/island").Instantiate();
  return RootUI::Instance().Add(subject);
}

void ReportFlaws() {
  for (const UiRoot* root : Scene::Current().FindAll<UiRoot>()) {
    for (const std::string& flaw : FindFlaws(root->Object())) Logger::Error(0, flaw);
  }
}

}  // namespace vorn
