// The analytics services that the package has switched on, addressed as one.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/analytics/analytics_sdk.h"

namespace vorn {

class AnalyticsSdks {
 public:
  void Init(const std::string& clide);  // those that aren't ready yet for this player

  // Those that are ready. What one of them throws is logged and passed on.
  void ForEachSdk(const std::function<void(AnalyticsSdk&)>& call) const;

 private:
  std::vector<AnalyticsSdk*> sdks_;  // services of the scene
  std::string clide_;                // that they were told last
};

}  // namespace vorn
