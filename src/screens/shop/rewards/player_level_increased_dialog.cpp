/*
 * Announces a new player level. Queue leaves the moment to the session's queue for player
 * experience, whose callback runs ShowLevelIncrease; that loads the dialog and has Setup fill in
 * the number, the prizes and the castle, if there is one for this level.
 */
#include "screens/shop/rewards/player_level_increased_dialog.h"

#include <utility>

#include "config/entities/buildings.h"
#include "config/entities/names.h"
#include "config/game_data.h"
#include "content/sound/sound.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/profile/player_env.h"
#include "records/config/ui.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shop/rewards/reward_info.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {
namespace {

// Takes the first castle, in the order of the config, that requires exactly this level. One that
// needs level 10 is found at 10 but not at 11. Null if the level allows none.
const config::BuildingTemplate* FindCastleUnlockedAt(int32_t playerLevel) {
  for (const config::BuildingTemplate& building : Data().buildings) {
    const auto* needs = veskel::As<config::PlayerLevelRequirement>(building.requirement());
    if (needs && std::cmp_equal(needs->minPlayerLevel, playerLevel) &&
        GetBuildingType(building) == config::BuildingType::Castle) {
      return &building;
    }
  }
  return nullptr;
}

}  // namespace

void PlayerLevelIncreasedDialog::Queue(const config::PlayerLevel& level) {
  // The level is captured by reference and read only when the queue runs the callback, so it has
  // to live until then.
  Session::Instance().Queues().QueuePlayerXP([&level] { ShowLevelIncrease(level); });
}

PlayerLevelIncreasedDialog* PlayerLevelIncreasedDialog::ShowLevelIncrease(
    const config::PlayerLevel& level) {
  auto* dialog =
      RootUI::LoadShowDialog<PlayerLevelIncreasedDialog>(&config::UIConfig::playerLevelUpDialog);
  if (dialog) dialog->Setup(level);
  return dialog;
}

void PlayerLevelIncreasedDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("subTitleLabel", subTitleLabel_);
  settings.Require("numberLabel", numberLabel_);
  settings.Add("prizePanels", prizePanels_);
  settings.Require("unlockPanel", unlockPanel_);
  settings.Add("unlockedLevel", unlockedLevel_);
}

// Unlike other dialogs it leaves the selection: the building that earned the level stays chosen.
void PlayerLevelIncreasedDialog::OnEnabled() {
  Service<Sound>().PostEvent("level_up");
}

void PlayerLevelIncreasedDialog::Setup(const config::PlayerLevel& level) {
  PopulateUtil::Populate(numberLabel_, level.level);
  subTitleLabel_->SetText(Lang::Tran("playerlevelup-dialog-subtitle",
                                     {{"level", std::to_string(level.level)}},
                                     "YOU ARE NOW LEVEL [level]!"));

  // The number of panels is fixed by the template. Three panels with two rewards leave the third
  // hidden; the check of `given` also keeps the index within the rewards.
  for (size_t i = 0; i < prizePanels_.size(); ++i) {
    const bool given = i < level.levelupRewards.size();
    prizePanels_[i]->Object().SetActive(given);
    if (given) prizePanels_[i]->Setup(level.levelupRewards[i].get(), 1);
  }

  const config::BuildingTemplate* castle = FindCastleUnlockedAt(level.level);
  // Switched both ways, so that a level without a castle hides the panel, and the return below
  // then leaves its contents alone.
  unlockPanel_->Object().SetActive(castle != nullptr);
  if (!castle) return;
  unlockPanel_->SetTemplate(*castle);
  PopulateUtil::Populate(unlockedLevel_, GetLevelString(GetQueryEnv(User()), castle->level));
}

REGISTER_COMPONENT(PlayerLevelIncreasedDialog);

}  // namespace vorn
