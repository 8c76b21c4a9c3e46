/*
 * Starts the console once, fills its menu, then registers the key plugin and binds four Ctrl
 * chords, one that shows the bindings and three that change the world's tick rate.
 */
#include "devtools/start_debug_console.h"

#include <utility>

#include "devtools/console/kz_c_key_binding.h"
#include "devtools/console/kz_console.h"
#include "devtools/tools/debug_console_menus.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

void SetTickRate(float rate) {
  if (WorldView* view = WorldView::Current()) {
    view->AddTickRateMultiplier(TickRateModifier::Debug, rate);
  }
}

void BindKeys(KzCKeyBinding& keys) {
  constexpr char kControl[] = "Left Ctrl";
  const auto bind = [&](const char* key, std::function<void()> action, const char* description) {
    keys.Bind(KzCKeyBinding::BindType::Down, {kControl, key}, std::move(action), description);
  };
  bind(
      "K", [&keys] { keys.ToggleShowBindings(); }, "These keys");
  bind(
      "1", [] { SetTickRate(1); }, "The world at its own speed");
  bind(
      "2", [] { SetTickRate(0.25f); }, "Four times slower");
  bind(
      "3", [] { SetTickRate(4); }, "Four times faster");
}

}  // namespace

void StartDebugConsole(bool isEditor) {
  // A console that is already there keeps its entries and keys, so none are added twice.
  if (KzConsole::Find()) return;
  KzConsole& console = KzConsole::Start(/*visible=*/false, isEditor);
  // The temporary does its work in its constructor and is gone at the semicolon.
  DebugConsoleMenus{console.Menu()};
  BindKeys(console.RegisterPlugin<KzCKeyBinding>());
}

}  // namespace vorn
