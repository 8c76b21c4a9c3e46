// Power cores have gone into another one: ui/army/power_cores/fused, over a stage of its own.
#pragma once

#include <cstdint>
#include <vector>

#include "records/forward.h"
#include "screens/army/power_cores/scenes/power_core_scene_dialog.h"

namespace vorn {

class Label;
class SimpleStatBarSymbol;
struct PowerCoreFusion;

class PowerCoreFusedDialog : public PowerCoreSceneDialog {
 public:
  static void Show(const config::PowerCoreTemplate& core,
                   const std::vector<const config::PowerCoreTemplate*>& fusedCores,
                   int32_t levelBefore, const PowerCoreFusion& fusion);

  void Declare(Settings& settings) override;

 private:
  void Setup(const config::PowerCoreTemplate& core, int32_t levelBefore,
             const PowerCoreFusion& fusion);

  Handle<Label> nameLabel_, descriptionLabel_;
  std::vector<Handle<SimpleStatBarSymbol>> statBars_;  // the first tells what it has gained
};

}  // namespace vorn
