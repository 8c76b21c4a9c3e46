#include "screens/battle/selection/battle_zone_item.h"

#include "config/entities/factions.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/army/squads/player_squads.h"
#include "model/battle/battle_payments.h"
#include "model/context/analytics.h"
#include "model/profile/player_faction.h"
#include "model/progress/battle_zone_utils.h"
#include "model/requirements/predicate_cache.h"
#include "model/requirements/requirements.h"
#include "records/config/combat.h"
#include "screens/battle/selection/difficulty_labels.h"
#include "screens/battle/selection/start_battle.h"
#include "screens/portraits/load_portrait.h"
#include "session/session.h"
#include "sim/battle/setups/setup_queries.h"
#include "ui/buttons/button_symbol.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/highlights/highlights_manager.h"
#include "ui/labels/populate_util.h"
#include "ui/requirements/requirement_symbol.h"
#include "ui/symbols/resource_amount_symbol.h"

namespace vorn {
namespace {

const config::FactionConfig* FactionOfPictures() {
  const ModelContext& context = Online().Context();
  const TroopShuttle* squad = User().Squads().GetActiveShuttle();
  return squad ? GetFactionFromShuttle(context, *squad, /*returnProfileFactionIfNull=*/true)
               : GetUserFaction(context);
}

}  // namespace

bool BattleZoneItem::UseMaxSquadPower() {
  return Online().Context().IsFeatureEnabled(
      ClientFeatureType::RevertBattleZoneAndTroopSelectSwitch);
}

void BattleZoneItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("nameLabel", nameLabel_);
  settings.Require("difficultyLabel", difficultyLabel_);
  settings.Require("difficultyName", difficultyName_);
  settings.Add("xpBonus", xpBonus_);
  settings.Add("image", image_);
  settings.Require("button", button_);
  settings.Require("requirement", requirement_);
  settings.Require("suggestedLabel", suggestedLabel_);
  settings.Add("resourceRewards", resourceRewards_);
}

void BattleZoneItem::Populate(const config::BattleZoneTemplate& zone) {
  zone_ = &zone;
  PopulateUtil::Tran(nameLabel_, zone.name);
  LoadPortraitInto(image_, PortraitOf(Resolve(zone.uiImageByFaction, FactionOfPictures())));
  difficulty_ = ShowDifficulty(BattleZoneUtils::GetPower(&zone, User()), UseMaxSquadPower(),
                               *difficultyLabel_, *difficultyName_);
  ShowRewards();
  requirement_->SetRequirements(Online().Context().Predicates().Create(zone.requirements()));
  button_->SetupCost(AreBattleStonesOn(Data()) ? zone.battleCost.get() : nullptr);
  button_->SetText(Lang::Tran("battlezone-battle", "Battle"));
  button_->ResetOnClick(*this, [this] { HandleClick(); });
  HighlightsManager::SetHighlightKeyForObject(button_->Object(), "battlezone:" + zone.id);
}

void BattleZoneItem::SetSuggested(bool suggested) {
  suggestedLabel_->SetActive(suggested);
}

void BattleZoneItem::ShowRewards() {
  PopulateUtil::Populate(xpBonus_, [&] {
    return Lang::Tran("battleszone-xp-bonus-value",
                      {{"percentage", AddCommasToNumber((zone_->xpMultiplier - 1) * 100)}},
                      "[percentage]%");
  });
  size_t shown = 0;
  const auto show = [&](config::ResourceType type, int32_t most) {
    if (shown >= resourceRewards_.size() || most <= 0) return;
    resourceRewards_[shown]->Object().SetActive(true);
    resourceRewards_[shown++]->Set(type, most);
  };
  for (const config::ResourceRange& cap : zone_->resourceCaps) {
    if (cap.range) show(cap.type, cap.range->max);
  }
  show(config::ResourceType::Honour, zone_->honorCap);
  for (; shown < resourceRewards_.size(); ++shown) {
    resourceRewards_[shown]->Object().SetActive(false);
  }
}

void BattleZoneItem::HandleClick() {
  if (search_.IsRunning() || !Requirements::Eval(zone_->requirements(), {User()})) return;
  search_ = StartPvPBattle(*zone_);
  if (!difficulty_) return;
  TrackEvent(Online().Context(), "app.view",
             {{"app_funnel_page", "BattleZonesDialog-" + difficulty_->name}});
}

REGISTER_COMPONENT(BattleZoneItem);

}  // namespace vorn
