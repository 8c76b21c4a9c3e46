/*
 * Lets the player tap a building of the attacked base and shows what is known about it. OnFrame
 * reads the input and passes each change to Select, which alone sets selected_, the highlight on
 * the building and the visibility of the panel. For a new building Select calls UpdateInfo, which
 * fills the texts, stats, raid line, portrait and power core. The values are read at that moment
 * and not refreshed while the panel stays open.
 */
#include "screens/battle/hud/scouting/building_info_tip.h"

#include <string>
#include <string_view>

#include "config/entities/names.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/tweens/tweener.h"
#include "engine/widgets/text/label.h"
#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/profile/player_env.h"
#include "screens/army/power_cores/power_core_menu_item.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/raid_world_setup.h"
#include "sim/battle/triggers/world_triggers.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_power_core.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/buildings/stores/mana_storage.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/space/tile_map.h"
#include "ui/dialogs/escape_key.h"
#include "ui/dialogs/root_ui.h"
#include "ui/labels/populate_util.h"
#include "ui/stats/entity_stat_names.h"
#include "ui/stats/stat_texts.h"
#include "ui/visibility/fading.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// The line is hidden without a text.
void FillInfoLine(SceneObject* line, Label* label, std::string text) {
  SceneObjectUtils::SetActiveIfExists(line, !text.empty());
  PopulateUtil::Populate(label, std::move(text));
}

// Empty if the entity has no such stat, which makes FillInfoLine hide the line.
std::string StatValueIn(const EntityStats& stats, std::string_view name) {
  const config::EntityStat* stat = FindStat(stats, name);
  return stat ? GetLocalisedValue(*stat, {.round = true}) : std::string();
}

}  // namespace

void BuildingInfoTip::Declare(Settings& settings) {
  WorldDependent::Declare(settings);
  // The only part a template must have, since Select uses it unchecked. The others may be absent.
  settings.Require("infoContainer", infoContainer_);
  settings.Add("nameLabel", nameLabel_);
  settings.Add("descLabel", descLabel_);
  settings.Add("levelLabel", levelLabel_);
  settings.Add("buildingIcon", buildingIcon_);
  settings.Add("health", health_);
  settings.Add("healthAmount", healthAmount_);
  settings.Add("damage", damage_);
  settings.Add("damageAmount", damageAmount_);
  settings.Add("mana", mana_);
  settings.Add("manaAmount", manaAmount_);
  settings.Add("raidInfo", raidInfo_);
  settings.Add("raidText", raidText_);
  settings.Add("powerCoreInfo", powerCoreInfo_);
  settings.Add("updateAnimation", updateAnimation_);
  settings.Add("fadeSeconds", fadeSeconds_);
}

// ---- The selection ----

void BuildingInfoTip::SetAvailable(bool available) {
  available_ = available;
  // OnFrame does nothing while unavailable, so a building still selected has to be let go here.
  if (!available) Select(nullptr);
}

void BuildingInfoTip::OnFrame() {
  if (!available_ || !View() || !World()) return;
  // Comes before the rest, so that neither the escape key nor a tap deals with a building that has
  // left the world.
  if (selected_ && selected_->IsRemoved()) Select(nullptr);
  if (selected_) AwaitEscape(*this, [this] { Select(nullptr); });
  // A press on the UI closes the tip. Taps are read separately below, and one that hits no
  // selectable building closes it too, as GetBuildingAt returns null.
  if (Service<Input>().PointerDown() && RootUI::IsTouchHittingUI(/*ignorePassThrough=*/true)) {
    Select(nullptr);
  }
  if (const std::optional<Vector2> tap = tap_.Read()) Select(GetBuildingAt(*tap));
}

TileEntity* BuildingInfoTip::GetBuildingAt(Vector2 screenPoint) const {
  const TileContainer* tile = World()->Tiles().Get(View()->GetGroundPointFromScreen(screenPoint));
  TileEntity* building = tile ? tile->GetBuilding() : nullptr;
  // Walls never get a tip. Whoever passes has a Selectable(), on which Select relies without a
  // check.
  if (!building || building->IsWall() || !building->Selectable()) return nullptr;
  return building->Selectable()->IsSelectableByAttacker() ? building : nullptr;
}

void BuildingInfoTip::Select(TileEntity* building) {
  // Nothing was selected and nothing will be, so there is no need to fade the panel again.
  if (!selected_ && !building) return;
  // A removed building is not told that it is deselected; only the pointer to it is dropped.
  // Tapping the selected building again deselects and reselects it, which brings its values up to
  // date.
  if (selected_ && !selected_->IsRemoved()) selected_->Selectable()->SetSelected(false);
  selected_ = building;
  SetActiveFading(*infoContainer_, building != nullptr, fadeSeconds_);
  // Leaves the old texts in place, so that the panel fades out with its content instead of going
  // blank first.
  if (!building) return;
  building->Selectable()->SetSelected(true);
  UpdateInfo(*building);
  // Raised last, when the building is highlighted and the panel is filled, so whoever reacts to it
  // finds the selection complete.
  building->World().Triggers().TriggerSelectedEvent(building->Selectable());
}

// ---- What it tells ----

void BuildingInfoTip::UpdateInfo(const TileEntity& building) {
  // The order matters for the next three: ShowRaidInfo may write over the health that ShowStats
  // has filled in.
  ShowTexts(building);
  ShowStats(building);
  ShowRaidInfo(building);
  LoadPortraitInto(buildingIcon_,
                   PortraitOf(building.TemplateAsBuilding(), building.Owner().Faction()));
  const EntityPowerCore* carried = building.PowerCore();
  // The panel is reused for one building after another, so it is also switched off here when this
  // one carries no core.
  SceneObjectUtils::SetActiveIfExists(powerCoreInfo_, carried != nullptr);
  if (powerCoreInfo_ && carried) powerCoreInfo_->Populate(&carried->PowerCore(), true);
  if (updateAnimation_) updateAnimation_->Restart();
}

void BuildingInfoTip::ShowTexts(const TileEntity& building) {
  const QueryEnv env = GetQueryEnv(User());
  const config::FactionConfig* faction = building.Owner().Faction();
  std::string description = GetDesc(env, &building.Template(), {}, faction);
  if (building.Building()->BeingUpgraded()) {
    description += "\n" + Lang::Tran("CurrentlyUpgrading", "Currently Upgrading");
  }
  PopulateUtil::Populate(nameLabel_, GetName(env, &building.Template(), faction));
  PopulateUtil::Populate(descLabel_, std::move(description));
  PopulateUtil::Populate(levelLabel_, GetLevelString(env, building.TemplateAsBuilding()->level));
}

void BuildingInfoTip::ShowStats(const TileEntity& building) {
  const config::EntityTemplate& level = building.Template();
  const EntityStats stats = GenerateStats(Online().Context(), &level, {.entity = &building});
  const EntityStatus& status = building.Status();
  const bool isDamaged = status.Health() < status.MaxHealth();  // by earlier attacks in a raid
  // A damaged building shows the health it has left, cut to a whole number: 1234.7 counts as 1234.
  // An intact one shows the rounded stat of its level.
  FillInfoLine(health_, healthAmount_,
               isDamaged ? AddCommasToNumber(TruncateToInt(status.Health()))
                         : StatValueIn(stats, EntityStatNames::HealthOf(level)));
  FillInfoLine(damage_, damageAmount_, StatValueIn(stats, EntityStatNames::kDps));
  const auto* storage = building.FindComponent<ManaStorage>();
  // A building without storage, or one that gives off nothing, counts as 0 and has its mana line
  // hidden rather than showing a zero.
  const int32_t mana = storage ? storage->ManaGivenOff() : 0;
  FillInfoLine(mana_, manaAmount_, mana > 0 ? std::to_string(mana) : std::string());
}

// A raid's buildings keep the damage of earlier attacks.
void BuildingInfoTip::ShowRaidInfo(const TileEntity& building) {
  const bool isRaid = dynamic_cast<const RaidWorldSetup*>(&building.World().Setup()) != nullptr;
  const std::string_view key = GetDescription(&building.Template());
  // Both are needed for the line: the setup of a raid and a description key for this building.
  // Otherwise the text is empty, the line is hidden and the health stays as ShowStats left it.
  const std::string text = isRaid && !key.empty() ? Lang::Tran(key) : std::string();
  FillInfoLine(raidInfo_, raidText_, text);
  if (text.empty()) return;
  // Here the current health replaces the stat even if the building is intact.
  PopulateUtil::Populate(healthAmount_, std::to_string(TruncateToInt(building.Status().Health())));
}

REGISTER_COMPONENT(BuildingInfoTip);

}  // namespace vorn
