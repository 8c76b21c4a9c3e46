/*
 * Fills one card with a before and an after, either for a weapon or for a troop's techniques.
 * techniquesOf_ tells the two apart: ShowWeapon() clears it and writes everything in one go, while
 * ShowTechniques() sets it and leaves the writing to ShowTechnique() and ShowStats(). Those two
 * work from techniquesOf_, level_ and techniqueIndex_, so NextTechnique() and the timed cycle only
 * move the index and draw again. SetProgress() redraws just the stat rows, which lets a tween
 * count the values up.
 */
#include "screens/army/workshop/upgrade_preview.h"

#include <algorithm>
#include <span>

#include "config/entities/techniques.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "foundation/time/time_span_text.h"
#include "model/army/power_cores/power_core_rules.h"
#include "model/profile/user_profile.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/army/troops/page/weapon_info.h"
#include "screens/army/troops/technique_info.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"
#include "ui/stats/simple_stat_bar_symbol.h"
#include "ui/stats/stat_descriptions.h"
#include "ui/symbols/content_filler.h"
#include "ui/symbols/resource_amount_symbol.h"

namespace vorn {

using SceneObjectUtils::SetAllActive;

void UpgradePreview::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("title", title_);
  settings.Add("description", description_);
  settings.Add("before", before_);
  settings.Add("after", after_);
  settings.Add("time", time_);
  settings.Add("result", result_);
  settings.Add("pictureBefore", pictureBefore_);
  // The only widget a layout must have. The others are declared with Add, so cards of different
  // extent can share this component.
  settings.Require("pictureAfter", pictureAfter_);
  settings.Add("whenBetter", whenBetter_);
  settings.Add("stats", stats_);
  settings.Add("price", price_);
  settings.Add("tooDearPrice", tooDearPrice_);
  settings.Add("cycles", cycles_);
}

void UpgradePreview::ShowPrice(const std::vector<config::Resource>& costs) {
  // Exactly one of the two price symbols receives the costs and the other an empty list. Whether
  // the user can pay is judged at this moment, so a later change of resources shows only after
  // another call.
  const bool canPay = User().resources.CanAfford(costs);
  const std::span<const config::Resource> none;
  ShowCosts({&price_, 1}, canPay ? costs : none);
  ShowCosts({&tooDearPrice_, 1}, canPay ? none : costs);
}

// ---- A weapon ----

void UpgradePreview::ShowWeapon(const config::TroopTemplate& troop) {
  // From here on SetProgress() leaves the stat rows alone; otherwise it would overwrite the
  // weapon's row with technique stats.
  techniquesOf_ = nullptr;
  const config::TroopTemplate* next = FindNextStage(Data(), troop);
  SetAllActive(next != nullptr, whenBetter_);
  PopulateUtil::Tran(title_, "weapon");
  PopulateUtil::Populate(before_, GetWeaponStageText(troop));
  LoadWeaponInto(pictureBefore_, troop);
  // With no further weapon both pictures show the present one, and the parts that speak of an
  // improvement have been switched off above.
  LoadWeaponInto(pictureAfter_, next ? *next : troop);
  if (!next) return;

  PopulateUtil::Populate(after_, GetWeaponStageText(*next));
  const int32_t highest = GetNextCap(Data(), *next);
  const std::string cap = AddCommasToNumber(highest);
  // If the new weapon's own level is already its cap, no further levels follow: level 100 with a
  // cap of 100 reads as cap reached, while level 20 with a cap of 40 announces 40.
  PopulateUtil::Populate(result_, next->level >= highest
                                      ? Lang::Tran("level-cap-reached")
                                      : Lang::Tran("level-cap-increased", {{"number", cap}},
                                                   "Level cap now increased to [number]"));
  PopulateUtil::Populate(
      time_, CreateDurationString(std::chrono::seconds(next->troopStage->upgradeTimeSeconds)));
  ShowPrice(next->costs);
  // A weapon leads no further than to the next one.
  const int32_t capNow = std::min(GetNextCap(Data(), troop), next->level - 1);
  // The list holds a single dummy element because a weapon has just this one row; its value is
  // ignored.
  ContentFiller::ContentActivate(stats_, std::vector{1}, [&](SimpleStatBarSymbol& row, int) {
    row.SetTitle(Lang::Tran("weapon-highest-level"));
    row.SetValueString(AddCommasToNumber(capNow));
    row.SetSecondaryValueString(cap);
  });
}

// ---- Techniques ----

void UpgradePreview::ShowTechniques(const config::TroopTemplate& troop, int32_t level) {
  // Compared by upgrade path, not by template, since each level of a troop has its own template. A
  // troop that merely gained a level stays on the technique being shown.
  const bool isOther =
      !techniquesOf_ || techniquesOf_->troopUpgradePath_id != troop.troopUpgradePath_id;
  techniquesOf_ = &troop;
  // Level 0 is treated as 1, so the card then reads from level 1 to level 2.
  level_ = std::max(level, 1);
  if (isOther) techniqueIndex_ = 0;
  ShowTechnique();
  // The component may have been enabled before it had a troop, when OnEnabled() found nothing to
  // cycle through, so the cycle is given its start here.
  if (isOther) OnEnabled();
}

void UpgradePreview::OnEnabled() {
  if (cycles_ && techniquesOf_ && GetTechniques(techniquesOf_).size() > 1) Start(CycleTechniques());
}

FrameRoutine UpgradePreview::CycleTechniques() {
  while (true) {
    // The lower bound of one second keeps a configured 0 or negative value from switching
    // techniques without a pause.
    co_await Seconds(std::max(Data().UIConfig().timeBetweenTechniqueRotation, 1));
    NextTechnique();
  }
}

void UpgradePreview::NextTechnique() {
  const auto count = static_cast<int32_t>(GetTechniques(techniquesOf_).size());
  // Guards the remainder below against a division by zero.
  if (count == 0) return;
  // Wraps around: with three techniques, index 2 is followed by (2 + 1) % 3 = 0.
  techniqueIndex_ = (techniqueIndex_ + 1) % count;
  ShowTechnique();
}

// The price is that of the first, for all of them rise together.
void UpgradePreview::ShowTechnique() {
  const config::TechniqueTemplate* technique = GetTechnique(techniquesOf_, techniqueIndex_);
  if (!technique) return;
  const auto* level = GetTechniqueLevelTemplate(technique, level_);
  const auto* next = GetTechniqueLevelTemplate(technique, level_ + 1);
  const std::string name = Lang::Tran(technique->name);
  PopulateUtil::Populate(title_, name);
  PopulateUtil::Populate(
      description_, TranslateDescription(Online().Context(), *technique, level, *techniquesOf_));
  PopulateUtil::Populate(before_, TechniqueLevelText(level_));
  LoadPortraitInto(pictureBefore_, PortraitOf(technique->icon()));
  LoadPortraitInto(pictureAfter_, PortraitOf(technique->icon()));
  SetAllActive(next != nullptr, whenBetter_);
  // At the highest level the name, description, present level and pictures have been written,
  // while price and stats belong to a next level and are left out.
  if (!next) return;

  PopulateUtil::Populate(after_, TechniqueLevelText(level_ + 1));
  PopulateUtil::Populate(
      result_, Lang::Tran("ability-level-increased",
                          {{"abilityname", name}, {"number", AddCommasToNumber(level_ + 1)}},
                          "[abilityname] now increased to level [number]"));
  // Looked up separately from the technique on display, so the price stays the same while the card
  // cycles. Without such a level the cost list is empty.
  const auto* priced =
      GetTechniqueLevelTemplate(GetTechniqueForUpgrading(techniquesOf_), level_ + 1);
  ShowPrice(priced ? priced->costsPerStep : std::vector<config::Resource>());
  ShowStats();
}

void UpgradePreview::SetProgress(float progress) {
  progress_ = progress;
  if (techniquesOf_) ShowStats();
}

void UpgradePreview::ShowStats() {
  const config::TechniqueTemplate* technique = GetTechnique(techniquesOf_, techniqueIndex_);
  const auto* level = GetTechniqueLevelTemplate(technique, level_);
  const auto* next = GetTechniqueLevelTemplate(technique, level_ + 1);
  if (!next) return;
  const float multiplier = DamageMultiplier(Online().Context(), *techniquesOf_, technique);
  std::vector<size_t> rising;
  // Only stats present at both levels are compared, by position. If the present level has no
  // template the list stays empty, so the row callback below never dereferences level.
  for (size_t i = 0; level && i < std::min(level->statValues.size(), next->statValues.size());
       ++i) {
    // The choice rests on the configured values, not on progress_. A rising stat therefore keeps
    // its row at progress 0, when both numbers read the same.
    if (level->statValues[i].value != next->statValues[i].value) rising.push_back(i);
  }
  const auto write = [multiplier](const config::StatValueTemplate& value) {
    const std::string number = GetTechniqueStatDisplayValue(value, multiplier);
    return value.name.empty() ? number : TranValue(number, value.unit);  // "Damage" says it
  };
  ContentFiller::ContentActivate(stats_, rising, [&](SimpleStatBarSymbol& row, size_t i) {
    const config::StatValueTemplate& value = level->statValues[i];
    row.SetTitle(value.name.empty() && value.isDamage ? Lang::Tran("troop-damage")
                                                      : Lang::Tran(value.name));
    row.SetValueString(write(value));
    // A copy, so that the shared config record stays untouched. From 100 to 120 at progress 0.5 it
    // becomes 110; at the usual 1 it is the next level's full value.
    config::StatValueTemplate risen = next->statValues[i];
    risen.value = Lerp(value.value, risen.value, progress_);
    row.SetSecondaryValueString(write(risen));
  });
}

REGISTER_COMPONENT(UpgradePreview);

}  // namespace vorn
