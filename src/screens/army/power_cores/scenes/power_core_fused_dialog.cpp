/*
 * Shows what a fusion has brought a power core. The caller gives the core, those that went into
 * it, its level before and the result. Texts and bars are filled first, then the stage is opened,
 * and the base class keeps the panel hidden until that stage has finished or the wait runs out.
 */
#include "screens/army/power_cores/scenes/power_core_fused_dialog.h"

#include <span>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/army/power_cores/power_core_changes.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/army/power_cores/power_core_stats.h"
#include "screens/army/power_cores/scenes/power_core_fusion_view.h"
#include "ui/stats/simple_stat_bar_symbol.h"
#include "ui/stats/stat_descriptions.h"

namespace vorn {

void PowerCoreFusedDialog::Declare(Settings& settings) {
  PowerCoreSceneDialog::Declare(settings);
  settings.Require("nameLabel", nameLabel_);
  settings.Require("descriptionLabel", descriptionLabel_);
  settings.Require("statBars", statBars_);
}

void PowerCoreFusedDialog::Show(const config::PowerCoreTemplate& core,
                                const std::vector<const config::PowerCoreTemplate*>& fusedCores,
                                int32_t levelBefore, const PowerCoreFusion& fusion) {
  auto* dialog =
      RootUI::LoadShowDialog<PowerCoreFusedDialog>(&config::UIConfig::powerCoreFusedDialog);
  if (!dialog) return;
  dialog->Setup(core, levelBefore, fusion);
  // The stage may begin after this call has returned. So the list is copied into the callback,
  // while the core is only referred to and has to outlive it.
  dialog->PlayOn<PowerCoreFusionView>(
      &config::UIConfig::powerCoreFusionView,
      [&core, fusedCores](PowerCoreFusionView& stage) { stage.Fuse(core, fusedCores); });
}

void PowerCoreFusedDialog::Setup(const config::PowerCoreTemplate& core, int32_t levelBefore,
                                 const PowerCoreFusion& fusion) {
  const int32_t levelAfter = fusion.newLevel;
  nameLabel_->SetText(Lang::Tran(core.name));
  descriptionLabel_->SetText(TranslateDescription(
      &core, Find(core.upgradeLevels,
                  [=](const config::PowerCoreLevel& level) { return level.level == levelAfter; })));
  // The first bar tells the gain, the others the stats. From level 3 to 5 it reads "Level" with 3
  // and then 5. If the core stays at level 3 and gains 1200, it has the experience title and
  // "+1,200", and the next level is not shown.
  SimpleStatBarSymbol& gain = *statBars_.front();
  const bool hasRisen = levelAfter != levelBefore;
  gain.SetTitle(hasRisen ? Lang::Tran("powercore-levelname", "Level")
                         : Lang::Tran("stat-experience"));
  gain.SetValueString(hasRisen ? std::to_string(levelBefore)
                               : "+" + AddCommasToNumber(fusion.xpGained));
  gain.SetSecondaryValueString(std::to_string(levelAfter));
  gain.SetNextValueVisibility(hasRisen);
  ShowCoreStats(std::span(statBars_).subspan(1), core, levelBefore, levelAfter);
}

REGISTER_COMPONENT(PowerCoreFusedDialog);

}  // namespace vorn
