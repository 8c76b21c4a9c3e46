#include "screens/battle/replay/troops_deployed.h"

#include <algorithm>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "records/net/model.h"
#include "session/session.h"
#include "sim/battle/validation/validation_limits.h"
#include "ui/symbols/content_filler.h"

namespace vorn {

std::vector<model::BattleTroopTO> ListDeployments(const model::BattleReplayTO& replay) {
  using Type = model::PlayerInputTO::Type;
  std::vector<model::BattleTroopTO> deployments;
  for (const model::PlayerInputTO& input : replay.inputs) {
    if (deployments.size() == ValidationLimits().maxSquadTroops) break;  // no battle has had more
    if (input.type != Type::DeployTroop && input.type != Type::DeployCombiner) continue;
    if (input.deployCombiner) {
      deployments.emplace_back().troopConfigId = input.deployCombiner->combinerId;
    } else if (const auto& deploy = input.deployTroop) {
      model::BattleTroopTO& troop = deployments.emplace_back();
      const auto listed =
          std::ranges::find(replay.troops, deploy->troopId, &model::BattleTroopTO::troopConfigId);
      if (listed != replay.troops.end()) troop = *listed;
      troop.troopConfigId = deploy->troopId;
      troop.techniqueLevel = deploy->techniqueLevel;
    } else {
      Logger::WarnCh(LogChannels::UI, "Error processing troop/combiner deploy input");
    }
  }
  return deployments;
}

void TroopsDeployed::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("grid", grid_);
  settings.Require("entry", entry_);  // with a TroopDeployed
  settings.Add("deployedLabel", deployedLabel_);
  settings.Add("captionKey", captionKey_);
}

void TroopsDeployed::Populate(const model::BattleResultTO& result) {
  if (!result.replay || result.replay->inputs.empty()) return;
  onEntries_.clear();
  ContentFiller::ContentFill(*grid_, *entry_, entries_, ListDeployments(*result.replay),
                             [this](TroopDeployed& entry, const model::BattleTroopTO& record) {
                               entry.Setup(record);
                               if (!entry.Template()) return;
                               onEntries_.push_back(entry.clicked.Subscribe(
                                   [this, &entry] { entryClicked.Raise(entry); }));
                             });
  ShowCaption(result);
}

void TroopsDeployed::ShowCaption(const model::BattleResultTO& result) {
  const config::FactionConfig* faction = Data().GetFactionConfigById(result.attackerFaction);
  if (!deployedLabel_ || !faction) return;
  deployedLabel_->Object().SetActive(!entries_.empty());  // he may have retreated at once
  deployedLabel_->SetText(Lang::Tran(captionKey_, {{"UserFaction", Lang::Tran(faction->name)}}));
}

void TroopsDeployed::SetSelected(const config::EntityTemplate* unit) {
  for (TroopDeployed* entry : entries_) entry->SetSelected(unit && entry->Template() == unit);
}

REGISTER_COMPONENT(TroopsDeployed);

}  // namespace vorn
