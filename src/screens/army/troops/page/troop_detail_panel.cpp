/*
 * Fills a panel with a troop's level, power, story, technique and weapon, and then either its
 * stats or the chest that may hold it. SetTemplate is the way in for all of it: it keeps the
 * troop's line, and the listeners from OnCreated use that line to call it again when the player's
 * troop changes. Many parts are optional, so one class serves layouts that have only some of them.
 * ShowCrystal also keeps the shop's offer, which HandleTryBuyChest uses later.
 */
#include "screens/army/troops/page/troop_detail_panel.h"

#include <cmath>

#include "config/entities/chests.h"
#include "config/entities/levels.h"
#include "config/entities/names.h"
#include "config/entities/techniques.h"
#include "config/entities/troop_progress.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/army/power_cores/power_core_rules.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/power_level.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"
#include "model/shop/shop_config_utils.h"
#include "records/config/entity.h"
#include "screens/army/troops/page/troop_upgrade_control.h"
#include "screens/army/troops/page/weapon_info.h"
#include "screens/army/troops/technique_info.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shop/premium/buy_chest.h"
#include "session/session.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/labels/populate_util.h"
#include "ui/stats/entity_stat_names.h"
#include "ui/stats/entity_stats.h"
#include "ui/stats/stat_bar_symbol.h"
#include "ui/symbols/content_filler.h"

namespace vorn {

using SceneObjectUtils::SetActiveIfExists;

namespace {

// In the word that its class has for it, such as "Short".
std::string GetRangeDescriptionText(const config::TroopClass& troopClass) {
  // The value's name serves both as the end of the key and as the fallback text: "Short" gives the
  // key "troop-range-description-Short".
  const std::string range(Name(troopClass.rangeDescription));
  return Lang::Tran("troop-range-description-" + range, range);
}

// For its bar: even the shortest has some length.
float StepsOf(config::TroopClassRangeDescription range) {
  // A value of 0 gives 1 step and a value of 2 gives 3.
  return static_cast<float>(range) + 1;
}

// As the troop has it with the power core that it carries, which colours the figure.
config::EntityStat WithPowerCore(config::EntityStat stat, const config::TroopTemplate& troop) {
  const ModelContext& context = Online().Context();
  // Both start at 1, so a stat that matches no branch below comes out equal and is returned
  // unchanged.
  float plain = 1, withCore = 1;
  if (stat.name == EntityStatNames::HealthOf(troop)) {
    plain = static_cast<float>(troop.hp);
    withCore = HealthWithCore(context, troop);
  } else if (stat.name == EntityStatNames::kDps || stat.name == EntityStatNames::kHealPerSec) {
    // The stat is a rate while this is a multiplier; only the ratio of the two multipliers is
    // used, so the units need not agree.
    plain = troop.damageMultiplier;
    withCore = DamageMultiplier(context, troop);
  } else if (stat.name == EntityStatNames::kWalkSpeed) {
    plain = GetSpeed(&troop);
    withCore = SpeedWithCore(context, troop);
  }
  // Nothing to colour when the core changes nothing; the test for zero also keeps the division
  // below valid.
  if (plain == withCore || plain == 0) return stat;
  using Kind = config::EffectModificationType;
  // A multiplier that goes from 1 to 1.25 turns a stat of 80 into 100 and marks it Increased.
  // `stat` is a copy, so the caller's own stays as it was.
  stat.value *= withCore / plain;
  stat.effectModification = withCore > plain ? Kind::Increased : Kind::Decreased;
  return stat;
}

}  // namespace

void TroopDetailPanel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("levelLabel", levelLabel_);
  settings.Add("powerLabel", powerLabel_);
  settings.Add("backstoryLabel", backstoryLabel_);
  settings.Add("portrait", portrait_);
  settings.Add("greyIfLocked", greyIfLocked_);
  settings.Add("techniquePanel", techniquePanel_);
  settings.Add("weapon", weapon_);
  settings.Add("stats", stats_);
  settings.Add("statsUnlockedContainer", statsUnlockedContainer_);
  settings.Add("statsLockedContainer", statsLockedContainer_);
  settings.Add("chestPromptPortrait", chestPromptPortrait_);
  settings.Add("buyChestButton", buyChestButton_);
  settings.Add("upgradeControl", upgradeControl_);
  settings.Action("HandleTryBuyChest", this, &TroopDetailPanel::HandleTryBuyChest);
}

void TroopDetailPanel::OnCreated() {
  PlayerTroops& troops = User().Troops();
  // Takes whatever arguments the two events send and ignores them: the line alone decides what is
  // shown.
  const auto refresh = [this](const auto&...) {
    if (!line_) return;
    const OwnedTroop owned = User().Troops().GetTroopLevelByUpgradePathId(line_->id);
    // Takes the level from the owned record, so a troop that has gone up replaces the level on
    // show. A locked line is left alone, with the template it was last given.
    if (!IsLocked(Data(), owned.get())) SetTemplate(*GetTemplate(Data(), owned.get()));
  };
  Listen(troops.troopsChanged, refresh);
  Listen(troops.techniqueLevelUpgraded, refresh);
}

void TroopDetailPanel::SetTemplate(const config::TroopTemplate& troop) {
  // Set before the rest, because ShowCrystal, the upgrade control and the listeners all work from
  // the line.
  line_ = troop.troopUpgradePath();
  const OwnedTroop owned = User().Troops().GetTroopLevelByUpgradePathId(troop.troopUpgradePath_id);
  const bool isLocked = IsLocked(Data(), owned.get());
  // May be null; the troop's own level then stands as the denominator, so level 5 reads 5/5.
  const config::TroopTemplate* highest = GetMaxTroopLevel(Data(), line_);
  levelLabel_->SetText(
      Lang::Tran("level-number-of-number",
                 {{"Numerator", AddCommasToNumber(troop.level)},
                  {"Denominator", AddCommasToNumber(highest ? highest->level : troop.level)}},
                 "Level [Numerator]/[Denominator]"));
  PopulateUtil::Populate(powerLabel_, GetTroopPowerText(User(), &troop));
  PopulateUtil::Populate(backstoryLabel_,
                         [&] { return GenerateTranslatedBackstory(GetQueryEnv(User()), &troop); });
  // Grey needs both: the layout must ask for it and the troop must be locked.
  if (portrait_) portrait_->SetTemplate(troop, greyIfLocked_ && isLocked);
  if (techniquePanel_) {
    techniquePanel_->Setup(GetTechnique(&troop, 0), troop,
                           User().Troops().GetTechniqueLevelForTemplate(&troop));
  }
  SetActiveIfExists(weapon_, !isLocked);
  if (weapon_) weapon_->Setup(troop);

  // A layout without a container for the locked case shows the stats of a locked troop as well.
  const bool showsCrystal = isLocked && statsLockedContainer_;
  SetActiveIfExists(statsUnlockedContainer_, !showsCrystal);
  SetActiveIfExists(statsLockedContainer_, showsCrystal);
  if (showsCrystal) {
    ShowCrystal(troop);
  } else {
    ShowStats(troop);
  }
  // Set up on every call, which is why a caller that wants the buttons hidden must say so again
  // afterwards.
  if (upgradeControl_) upgradeControl_->Setup(line_);
}

void TroopDetailPanel::ShowUpgradeButtons(bool show) {
  if (upgradeControl_) upgradeControl_->ShowButtons(show);
}

void TroopDetailPanel::ShowStats(const config::TroopTemplate& troop) {
  constexpr float kWholeFrom = 10;  // what follows the point is then of no interest
  const auto stats = GenerateStatsWithMinMaxLevels(Online().Context(), &troop,
                                                   EntityStatNames::GetDefaultStats(troop));
  const config::TroopClass* troopClass = GetTroopClass(&troop);
  // Fills the rows that the layout has with the generated stats, in their order.
  ContentFiller::ContentActivate(stats_, stats, [&](StatBarSymbol& row, const auto& stat) {
    config::EntityStat shown = WithPowerCore(stat.current, troop);
    // Without a class there is no word and no scale for the range, so it is then treated as a
    // plain number.
    const bool isRange = shown.name == EntityStatNames::kRange && troopClass;
    if (isRange) shown.textValue = GetRangeDescriptionText(*troopClass);
    // Comes after the power core, so it is the raised figure that decides: 9.6 stays 9.6, while
    // 12.4 becomes 12.
    if (shown.value >= kWholeFrom) shown.value = std::round(shown.value);
    // A stat without a maximum is given its own value as the maximum.
    row.Populate(&shown, stat.max.value_or(shown));
    // Must follow Populate, to replace the bar made from the number with one in steps, measured
    // against those of `large`.
    if (isRange) {
      row.SetBar(StepsOf(troopClass->rangeDescription),
                 StepsOf(config::TroopClassRangeDescription::large));
    }
    if (shown.name == EntityStatNames::kDps) {
      // A healer's figure comes under the same stat name as damage, so only the title tells them
      // apart.
      row.SetTitle(Lang::Tran(IsHealer(&troop) ? "troop-info-hps" : "troop-damage"));
    }
  });
}

void TroopDetailPanel::ShowCrystal(const config::TroopTemplate& troop) {
  if (!chestPromptPortrait_ || !line_) return;
  const config::ClientChestTemplate* chest = line_->troopUnlockSuggestedChest();
  // The chest that the line itself suggests wins; failing that, the first source is taken and the
  // later ones change nothing.
  for (const auto* source : GetSourceChests(GetQueryEnv(User()), *line_, GetTroopFaction(&troop))) {
    if (!chest) chest = source;
  }
  chestPromptPortrait_->Object().SetActive(chest != nullptr);
  if (chest) chestPromptPortrait_->SetTemplate(*chest);

  // One for nothing comes only now and then, which is for the shop to tell.
  offeredChest_ = ShopConfigUtils::GetShopChestItem(Online().Context(), chest);
  // An offer without a cost, or with an amount of 0, keeps the button hidden. The tests run from
  // left to right, so nothing is read through a null pointer.
  const bool isForSale = offeredChest_ && offeredChest_->cost && offeredChest_->cost->amount > 0;
  SetActiveIfExists(buyChestButton_, isForSale);
  if (buyChestButton_ && isForSale) buyChestButton_->SetupCost(*offeredChest_->cost);
}

void TroopDetailPanel::HandleTryBuyChest() {
  // Uses the offer that ShowCrystal last found; it is null when the shop had none for that chest,
  // and a tap then does nothing.
  if (offeredChest_) BuyOfferedChest({.chest = *offeredChest_});
}

REGISTER_COMPONENT(TroopDetailPanel);

}  // namespace vorn
