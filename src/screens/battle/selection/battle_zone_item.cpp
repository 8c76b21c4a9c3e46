#include "screens/battle/selection/battle_zone_item.h"

#include "config/entities/factions.h"
#include "config/game_data.h"
#include "content/loading/load_into.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/battle/battle_payments.h"
#include "model/context/analytics.h"
#include "model/progress/battle_zone_utils.h"
#include "model/requirements/predicate_cache.h"
#include "model/requirements/requirements.h"
#include "records/config/combat.h"
#include "records/config/reward.h"
#include "records/record.h"
#include "screens/battle/selection/battle_choice.h"
#include "screens/battle/selection/difficulty_labels.h"
#include "screens/battle/selection/start_battle.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/highlights/highlights_manager.h"
#include "ui/labels/populate_util.h"
#include "ui/requirements/requirement_symbol.h"
#include "ui/symbols/event_points_symbols.h"
#include "ui/symbols/resource_amount_symbol.h"

namespace vorn {
namespace {

// What a victory there brings beside the loot.
int32_t GetPrize(const config::BattleZoneTemplate& zone, config::ResourceType type) {
  int32_t amount = 0;
  for (const auto& reward : zone.rewards) {
    const auto* currency = veskel::As<config::CurrencyReward>(reward.get());
    const config::Resource* prize = currency ? currency->resource.get() : nullptr;
    if (prize && prize->type == type) amount += prize->amount;
  }
  return amount;
}

}  // namespace

void BattleZoneItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("nameLabel", nameLabel_);
  settings.Require("difficultyLabel", difficultyLabel_);
  settings.Require("difficultyName", difficultyName_);
  settings.Add("xpReward", xpReward_);
  settings.Add("xpBonus", xpBonus_);
  settings.Add("xpIcon", xpIcon_);
  settings.Add("image", image_);
  settings.Require("button", button_);
  settings.Require("requirement", requirement_);
  settings.Require("suggestedLabel", suggestedLabel_);
  settings.Add("resourceRewards", resourceRewards_);
  settings.Add("honourReward", honourReward_);
  settings.Add("pointsReward", pointsReward_);
}

void BattleZoneItem::Populate(const config::BattleZoneTemplate& zone) {
  zone_ = &zone;
  PopulateUtil::Tran(nameLabel_, zone.name);
  LoadPortraitInto(image_, PortraitOf(Resolve(zone.uiImageByFaction, GetSquadFaction(User()))));
  difficulty_ = ShowDifficulty(BattleZoneUtils::GetPower(&zone, User()), IsSquadChosenLast(User()),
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
  SceneObjectUtils::SetActiveIfExists(xpReward_, zone_->xpMultiplier != 1);
  PopulateUtil::Populate(xpBonus_, [&] {
    return Lang::Tran("battleszone-xp-bonus-value",
                      {{"percentage", AddCommasToNumber((zone_->xpMultiplier - 1) * 100)}},
                      "[percentage]%");
  });
  LoadInto(xpIcon_, Data().UIConfig().troopXpIcon());
  size_t shown = 0;
  const auto show = [&](config::ResourceType type, int32_t most) {
    if (shown >= resourceRewards_.size() || most <= 0) return;
    resourceRewards_[shown]->Object().SetActive(true);
    resourceRewards_[shown++]->Set(type, most);
  };
  for (const config::ResourceRange& cap : zone_->resourceCaps) {
    if (cap.range) show(cap.type, cap.range->max + GetPrize(*zone_, cap.type));
  }
  for (; shown < resourceRewards_.size(); ++shown) {
    resourceRewards_[shown]->Object().SetActive(false);
  }
  if (honourReward_) {
    honourReward_->Object().SetActive(zone_->honorCap > 0);
    honourReward_->Set(config::ResourceType::Honour, zone_->honorCap);
  }
  if (!pointsReward_) return;
  const config::EventBattleZoneTemplate* ofEvent = GetEventZone(Data(), *zone_);
  pointsReward_->Object().SetActive(ofEvent && ofEvent->pointsRange);
  if (ofEvent && ofEvent->pointsRange) pointsReward_->SetAmount(ofEvent->pointsRange->max);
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
