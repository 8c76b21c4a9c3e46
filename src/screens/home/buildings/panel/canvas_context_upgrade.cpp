/*
 * Fills the panel with the levels, stats, time and requirements of a building or obstacle, and
 * turns a click on either button into a job. Populate() redraws it all from the entity; parts that
 * the template leaves out stay null and are passed over. UpgradeButtonClicked() chooses by the
 * state of the work between starting, skipping and finishing it. Starting and skipping go through
 * Requirements::Act with a callback that may come after dialogs, so the callback holds a handle to
 * the panel and looks the building up again.
 */
#include "screens/home/buildings/panel/canvas_context_upgrade.h"

#include <memory>

#include "config/entities/names.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "foundation/time/time_span_text.h"
#include "model/army/power_cores/power_core_rules.h"
#include "model/profile/player_env.h"
#include "model/requirements/false_dummy_predicate.h"
#include "model/requirements/requirements.h"
#include "model/requirements/time_cost.h"
#include "net/commands/home/building_work_commands.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "records/record.h"
#include "screens/home/buildings/upgrade/upgrade_button.h"
#include "screens/home/buildings/upgrade/variant_selection_dialog.h"
#include "screens/shop/premium/diamond_confirm_dialog.h"
#include "session/session.h"
#include "sim/home/home_base.h"
#include "sim/world/buildings/entity_building.h"
#include "ui/buttons/button_symbol.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/labels/populate_util.h"
#include "ui/requirements/requirement_symbol.h"
#include "ui/stats/stat_list.h"
#include "ui/stats/stat_texts.h"
#include "ui/tooltips/tooltip_anchor.h"
#include "view/cameras/iso_camera.h"

namespace vorn {
namespace {

using SceneObjectUtils::SetActiveIfExists;

// What has the price and the requirements of its next job; null when there is none to start.
const config::BuildingTemplate* NextJobOf(const EntityBuilding& building) {
  return building.IsRemovableObstacle() ? &building.Template() : building.FindNextLevel();
}

// Finds the building again after dialogs; null if it has gone or is of another level by then.
auto FinderOf(const EntityBuilding& building) {
  // The id is kept rather than the building, which may be gone by the time of the call. The
  // template tells the level: asked at level 3 and upgraded to 4 meanwhile, the two differ and the
  // result is null.
  return [id = building.Entity().Id(), level = &building.Template()]() -> EntityBuilding* {
    const TileEntity* entity = FindHomeBuilding(User(), id);
    return entity && entity->TemplateAsBuilding() == level ? entity->Building() : nullptr;
  };
}

}  // namespace

void CanvasContextUpgrade::Declare(Settings& settings) {
  CanvasContextBase::Declare(settings);
  settings.Add("itemNameLabel", itemNameLabel_);
  settings.Add("itemDescLabel", itemDescLabel_);
  settings.Add("itemLevelLabel", itemLevelLabel_);
  settings.Add("nextLevelLabel", nextLevelLabel_);
  settings.Add("nextLevelArrow", nextLevelArrow_);
  settings.Add("levels", levels_);
  settings.Add("timeToComplete", timeToComplete_);
  settings.Add("stats", stats_);
  settings.Add("statsTooltip", statsTooltip_);
  settings.Add("upgradeButton", upgradeButton_);
  settings.Add("requirement", requirement_);
  settings.Add("lockedButton", lockedButton_);
  settings.Add("variantInfo", variantInfo_);
  settings.Add("chargable", chargable_);
  settings.Add("powerCore", powerCore_);
  settings.Action("SwitchVariantClicked", this, &CanvasContextUpgrade::SwitchVariantClicked);
  settings.Action("ObstacleCloseClicked", this, &CanvasContextUpgrade::End);
}

void CanvasContextUpgrade::OnCreated() {
  // The locked button takes the same way as the other, since Requirements::Act is also what offers
  // remedies for unmet requirements.
  const auto click = [this] { UpgradeButtonClicked(); };
  if (upgradeButton_) upgradeButton_->MultiButton().AddOnClick(*this, click);
  if (lockedButton_) lockedButton_->AddOnClick(*this, click);
  // The end of the inner power core panel ends this one too, and through it the menu.
  if (powerCore_) powerCore_->ended.Add(*this, [this] { End(); });
}

EntityBuilding* CanvasContextUpgrade::Building() const {
  // Null before the first Populate() and after the entity is removed. A click can still arrive
  // then, so callers have to check.
  return CurrentEntity() && !CurrentEntity()->IsRemoved() ? CurrentEntity()->Building() : nullptr;
}

// ---- What it shows ----

void CanvasContextUpgrade::Populate(TileEntity& entity) {
  // The base has to come first: it sets the entity that Building() relies on when a button is
  // clicked later.
  CanvasContextBase::Populate(entity);
  const EntityBuilding& building = *entity.Building();
  const config::BuildingTemplate& level = building.Template();
  const QueryEnv env = GetQueryEnv(User());
  PopulateUtil::Populate(itemNameLabel_, GetName(env, &level));
  PopulateUtil::Populate(itemDescLabel_, GetDesc(env, &level, entity.VariantName()));
  ShowLevels(building);
  ShowStats(building);
  ShowUpgradeTime(building);
  if (upgradeButton_) upgradeButton_->UpdateForBuilding(building);
  ShowRequirements(building);

  SetActiveIfExists(variantInfo_, !level.variants.empty());
  if (variantInfo_) variantInfo_->Setup(entity.Variant());
  SetActiveIfExists(chargable_, !level.charges.empty());
  if (chargable_) chargable_->Populate(entity);
  SetActiveIfExists(powerCore_, ShowsPowerCore(level));
  // The line above has just decided whether this part is shown; a hidden one is not filled.
  if (powerCore_ && powerCore_->Object().IsActive()) powerCore_->Populate(entity);
}

bool CanvasContextUpgrade::ShowsPowerCore(const config::BuildingTemplate& building) const {
  return HasPowerCoreSlots(Online().Context(), &building);
}

void CanvasContextUpgrade::ShowLevels(const EntityBuilding& building) {
  const QueryEnv env = GetQueryEnv(User());
  // A building under construction already has the template of the level it will reach, so it is
  // shown as rising from one below. Being built at level 1, it reads 0 and then 1; a finished one
  // at level 3 with a next level reads 3 and then 4. A template without nextLevelLabel_ can't show
  // the step and gives the plain level.
  const bool towardsItsOwn = building.BeingBuilt() && nextLevelLabel_;
  const int32_t level = building.Template().level - (towardsItsOwn ? 1 : 0);
  const bool rises = towardsItsOwn || building.FindNextLevel();
  PopulateUtil::Populate(itemLevelLabel_, GetLevelString(env, level));
  PopulateUtil::Activate(nextLevelLabel_, rises ? GetLevelString(env, level + 1) : "");
  SetActiveIfExists(nextLevelArrow_, rises);
  SetActiveIfExists(levels_, rises);
}

void CanvasContextUpgrade::ShowStats(const EntityBuilding& building) {
  const config::BuildingTemplate* level = &building.Template();
  const EntityStatSettings ofEntity{.entity = &building.Entity()};
  // A building that is still being built is not compared with the level after it, but shows just
  // the stats it will have.
  if (stats_ && building.BeingBuilt()) {
    stats_->PopulateStats(level, ofEntity);
  } else if (stats_) {
    stats_->PopulateUpgradeStats(level, StatList::Which::kAll, ofEntity);
  }

  if (!statsTooltip_) return;
  const auto statsOf = [&](const config::BuildingTemplate* shown) {
    return GenerateStats(Online().Context(), shown, ofEntity);
  };
  // Null while the building is being built, to match the list above, and also when there is no
  // next level.
  const config::BuildingTemplate* next = building.BeingBuilt() ? nullptr : building.FindNextLevel();
  statsTooltip_->SetLook(Data().UIConfig().statTooltipPrefab());
  statsTooltip_->Set(Lang::Tran("stats-stats", "Stats"),
                     CombinedStatsString(statsOf(level), statsOf(next)));
}

void CanvasContextUpgrade::ShowUpgradeTime(const EntityBuilding& building) {
  const config::BuildingTemplate* next = building.FindNextLevel();
  std::string text;
  // The text stays empty while work is running, without a next level, and for an upgrade that
  // takes no time.
  if (!building.WorkInProgress() && next && next->upgradeSecs > 0) {
    const std::chrono::seconds time(next->upgradeSecs);
    text = Lang::Tran("timeToUpgrade", {{"time", CreateDurationString(time)}});
  }
  PopulateUtil::Activate(timeToComplete_, text);
}

void CanvasContextUpgrade::ShowRequirements(const EntityBuilding& building) {
  if (!requirement_) return;
  // No new job can start while one is running, so what was shown for the last one is cleared.
  if (building.WorkInProgress()) return requirement_->ResetRequirements();
  const config::BuildingTemplate* job = NextJobOf(building);
  // Without a job the symbol gets a predicate that is never met and carries the reason as its
  // text. Resource costs are included, so missing resources show up as well.
  const PredicatePtr predicate =
      job ? Requirements::GetBuildingPredicate(*job, User(), /*includeResourceCosts=*/true)
          : std::make_shared<FalseDummyPredicate>(Lang::Tran("upgrade-maxlevel", "Max level"));
  requirement_->SetRequirements(predicate, {.resources = true, .builders = true});
  // The button stays clickable while requirements are unmet, because the click leads to their
  // remedies. Only without a job has it nothing to offer.
  if (lockedButton_) lockedButton_->SetClickable(job != nullptr);
}

// ---- What the player does ----
// A remedy's dialog closes the menu, and the panel may end meanwhile.

void CanvasContextUpgrade::UpgradeButtonClicked() {
  EntityBuilding* building = Building();
  if (!building) return;
  if (IsoCamera* camera = IsoCamera::Current()) camera->StopZooming();
  Logger::InfoCh(LogChannels::UI, "Upgrade button clicked upgrading =",
                 building->WorkInProgress() ? "True" : "False");

  // The order decides the case: no work starts a job, work that can't be finished yet is skipped
  // at a price, and what remains is finished.
  if (!building->WorkInProgress()) return StartJob(*building);
  if (!building->CanFinishWork()) return SkipJob(*building);
  FinishBuildingWorkCommand::Enqueue(Online(), *building);
  // This comes last, because the menu destroys the panel in answer to it.
  End();
}

void CanvasContextUpgrade::StartJob(const EntityBuilding& building) {
  const config::BuildingTemplate* job = NextJobOf(building);
  if (!job) return;
  // The target is fixed at the click. It still fits when the callback runs, since the finder
  // returns only a building of the same level as then.
  const auto done = [panel = Handle<CanvasContextBase>(this), find = FinderOf(building),
                     target = building.FindNextLevel()](RequirementActionResult result) {
    // There are three outcomes. With success and the building found, the command goes out and the
    // panel stays. A cancelled action leaves the panel open too. On another failure, or when the
    // building has gone or changed its level, the panel ends if it still exists.
    if (EntityBuilding* found = result.success ? find() : nullptr) {
      StartUpgradeBuildingCommand::CreateAndEnqueue(Online(), *found, target);
    } else if (!result.cancelled && panel) {
      panel->End();
    }
  };
  Requirements::Act(*job, User(), done);
}

void CanvasContextUpgrade::SkipJob(const EntityBuilding& building) {
  // The price follows from the time left at the click and stays the same while a dialog is open.
  const config::Resource cost = TimeCost::GetSkipPrice(Data(), building.GetTimeRemainingToFinish());
  const auto done = [panel = Handle<CanvasContextBase>(this), find = FinderOf(building),
                     cost](RequirementActionResult result) {
    // Unlike after a start, the panel also ends after success. Only a cancelled payment keeps it
    // open, so the player can try again.
    if (EntityBuilding* found = result.success ? find() : nullptr) {
      PayToSkipBuildingWorkCommand::Enqueue(Online(), *found, /*transactionId=*/{});
    } else if (result.cancelled) {
      return Logger::InfoCh(LogChannels::UI, "Failed requirements for", veskel::ToJson(cost));
    }
    if (panel) panel->End();
  };
  const std::string name = GetName(GetQueryEnv(User()), &building.Template());
  Requirements::Act(cost, {.profile = User(), .purpose = WithoutWaiting(name)}, done);
}

void CanvasContextUpgrade::SwitchVariantClicked() {
  // The building may have been removed since the panel was filled; the click then does nothing.
  if (const EntityBuilding* building = Building()) VariantSelectionDialog::Show(*building);
}

REGISTER_COMPONENT(CanvasContextUpgrade);

}  // namespace vorn
