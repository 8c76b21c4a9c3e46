// What developers see.
#include "devtools/console/kz_console.h"
#include "devtools/performance/performance_monitor.h"
#include "devtools/start_debug_console.h"
#include "devtools/tools/feature_flags_ui.h"
#include "devtools/tools/system_font_test.h"
#include "foundation/logging/logger.h"
#include "gallery/gallery.h"

namespace vorn {
namespace {

const Exhibit kDevtools("devtools", [](Gallery& gallery) {
  // The setting is on before the monitor is toggled, and the second Toggle after the shot undoes
  // the first, so that the console's pictures come without it.
  gallery.client.settings.showPerformance.Set(true);
  PerformanceMonitor::Toggle();
  gallery.Shot("performance", 1.5f);
  PerformanceMonitor::Toggle();

  StartDebugConsole(/*isEditor=*/true);
  KzConsole& console = *KzConsole::Find();
  // Logged once the console has been started and before it is pictured, so that there are entries
  // to list and Latest() has one to inspect.
  Logger::WarnCh(LogChannels::Config, "No valid difficulty template for power ratio 0.12");
  Logger::WarnCh(LogChannels::Comms, "A reply is cut off");
  console.SetVisible(true);
  console.Select(ConsoleMenu::Channels);
  gallery.Shot("console_channels", 0.5f);
  console.Select(ConsoleMenu::Menu);
  gallery.Shot("console_menu", 0.5f);
  console.Inspect(console.Log().Latest());
  gallery.Shot("console_inspector", 0.5f);
  // Hidden before the tunables open, as they are closed before the font test, because this exhibit
  // never calls Clear between its shots.
  console.SetVisible(false);

  FeatureFlagsUI& tunables = FeatureFlagsUI::Create();
  tunables.SwitchCategory("Deploy");
  gallery.Shot("tunables", 0.5f);
  tunables.Close();

  SystemFontTest::Show();
  gallery.Shot("system_fonts", 0.5f);
});

}  // namespace
}  // namespace vorn
