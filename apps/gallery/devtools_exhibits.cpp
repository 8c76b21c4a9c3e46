// What developers see.
#include "devtools/performance/performance_monitor.h"
#include "gallery/gallery.h"

namespace vorn {
namespace {

const Exhibit kDevtools("devtools", [](Gallery& gallery) {
  gallery.client.settings.showPerformance.Set(true);
  PerformanceMonitor::Toggle();
  gallery.Shot("performance", 1.5f);
});

}  // namespace
}  // namespace vorn
