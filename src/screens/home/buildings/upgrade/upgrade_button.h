// The button of a job that takes time. It offers the job with its price, counts down what a skip
// costs while the job runs, and then offers to finish it. What a tap does is up to its screen.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/scene/component.h"
#include "foundation/time/date_time.h"
#include "records/forward.h"

namespace vorn {

class EntityBuilding;
class MultiCostButton;
class ResourceAmountSymbol;

class UpgradeButton : public Component {
 public:
  // It hides for a building that has only one level.
  void UpdateForBuilding(const EntityBuilding& building);

  void SetUpgrading(DateTime finishTime);                                      // the server's time
  void SetUpgradable(std::span<const config::Resource> costs, int32_t level);  // 0: a removal
  void SetEmpty();                                                             // at the top level

  MultiCostButton& MultiButton() const { return *button_; }

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;
  void UpdateSkipTime();

  Handle<MultiCostButton> button_;
  bool showsPrice_ = true;  // not where a tap only turns to the page with the job's own button
  std::vector<Handle<ResourceAmountSymbol>> lockedPrices_;  // while something else hides the button
  std::optional<DateTime> finishTime_;                      // while a job runs
};

}  // namespace vorn
