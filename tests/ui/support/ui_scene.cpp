/*
 * Wires the interface into the session as it begins: the curtain and the ports are connected
 * first, then whatever the caller's own function adds, if there is one.
 */
#include "ui/support/ui_scene.h"

#include "engine/widgets/text/label.h"
#include "ui/connect_ui.h"

namespace vorn {

UiScene::UiScene(const SessionOptions& options, const std::function<void(Session&)>& connect)
    : SessionScene(options, [&connect](Session& begun) {
        ConnectCurtainToLoads();
        ConnectUi(begun);
        if (connect) connect(begun);
      }) {
  root = &ui.Widgets();
}

std::string UiScene::TextOf(std::string_view name) const {
  return Get<Label>(name).Text();
}

}  // namespace vorn
