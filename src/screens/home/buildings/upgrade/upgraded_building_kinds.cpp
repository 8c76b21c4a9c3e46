// What the dialog after an upgrade tells about each kind of building.

#include <algorithm>
#include <string>
#include <vector>

#include "config/entities/assets.h"
#include "config/entities/buildings.h"
#include "config/entities/troop_progress.h"
#include "content/sound/sound.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/profile/player_faction.h"
#include "records/config/entity.h"
#include "records/config/game.h"
#include "screens/home/buildings/upgrade/castle_unlock_cell.h"
#include "screens/home/buildings/upgrade/upgraded_building_dialog.h"
#include "session/session.h"
#include "ui/stats/stat_list.h"
#include "ui/symbols/resource_looks.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

// The stats of the new level against those of the previous one.
class UpgradedDefaultDialog : public UpgradedBuildingDialog {
 public:
  // The stat list is required because Populate uses it without a test.
  void Declare(Settings& settings) override {
    UpgradedBuildingDialog::Declare(settings);
    settings.Require("stats", stats_);
  }

 private:
  void Populate(const Upgrade& upgrade) override {
    // A first build has no previous level to compare with, so its list is hidden.
    const EntityStatSettings ofEntity{.entity = &upgrade.entity};
    stats_->Object().SetActive(upgrade.previous != nullptr);
    // A previous template of level 0 offers nothing to compare with, so the reached level's stats
    // are shown plain. From level 1 on, the list gets the previous template and the entity
    // instead.
    if (upgrade.previous && upgrade.previous->level == 0) {
      stats_->PopulateStats(&upgrade.reached, ofEntity);
    } else {
      stats_->PopulateUpgradeStats(upgrade.previous, StatList::Which::kAll, ofEntity);
    }
  }

  Handle<StatList> stats_;
};

// What it makes in an hour or, for a workshop, the highest level that troops reach with it.
class UpgradedProductionDialog : public UpgradedBuildingDialog {
 public:
  void Declare(Settings& settings) override {
    UpgradedBuildingDialog::Declare(settings);
    settings.Require("topLabel", topLabel_);
    settings.Require("bottomLabel", bottomLabel_);
    // The icon may be absent from a template, while both labels must be there, since Populate
    // writes to them unchecked.
    settings.Add("icon", icon_);
  }

 private:
  static bool IsWorkshop(const config::BuildingTemplate& level) {
    return GetBuildingType(level) == config::BuildingType::TroopUpgrade;
  }

  // Null counts as 0, so a first build counts up from nothing. A rate of 0.5 per second becomes
  // 1800 per hour.
  static float ValueOf(const config::BuildingTemplate* level) {
    if (!level) return 0;
    return IsWorkshop(*level) ? static_cast<float>(GetHighestCap(Data(), level))
                              : level->productionResourcePerSec * 3600;
  }

  void Populate(const Upgrade& upgrade) override {
    const bool isWorkshop = IsWorkshop(upgrade.reached);
    const float value = ValueOf(&upgrade.reached);
    // The new value alone picks the decimals for both ends: 0.002 to 0.004 per second counts from
    // 7.2 to 14.4 with none, while a new value of 7.2 gets two. A workshop's levels are whole at
    // any size.
    PrepareCount(ValueOf(upgrade.previous), value, value < 10 && !isWorkshop ? 2 : 0);
    ShowResourceIcon(icon_, upgrade.reached.productionResource);
    if (!isWorkshop) return;

    // Other producers keep the label texts of their template. Without a rival faction its name in
    // the text is left empty.
    const config::FactionConfig* rival = GetOppositeFaction(Online().Context());
    topLabel_->SetText(Lang::Tran("workshop-building-upgrade-top", "MAXIMUM WEAPON LEVEL"));
    bottomLabel_->SetText(Lang::Tran(
        "workshop-building-upgrade-bottom", {{"faction", rival ? Lang::Tran(rival->name) : ""}},
        "Maximum Weapon level increased! Increase a [faction]'s weapon to increase "
        "their maximum level cap and make them more effective in battle!"));
  }

  Handle<Label> topLabel_, bottomLabel_;
  Handle<Sprite> icon_;
};

// How much all the user's stores hold now.
class UpgradedStorageDialog : public UpgradedBuildingDialog {
 public:
  void Declare(Settings& settings) override {
    UpgradedBuildingDialog::Declare(settings);
    settings.Require("description", description_);
    settings.Add("pathInfos", pathInfos_);
    settings.Add("icon", icon_);
  }

 private:
  // Pairs a building's upgrade path with the translation key of its description.
  struct UpgradePathInfo {
    void Declare(Settings& settings) {
      settings.Require("upgradePathKey", upgradePathKey);
      settings.Require("textKey", textKey);
    }
    std::string upgradePathKey, textKey;
  };

  void Populate(const Upgrade& upgrade) override {
    const config::BuildingTemplate& reached = upgrade.reached;
    // The user's cap is taken to include the new level already, so the start is found by
    // subtracting what this building added. With 300 before, 500 now and a cap of 1200, it counts
    // from 1000 to 1200. Without a limit it counts this building alone, from 300 to 500, and a
    // first build adds all it holds.
    const int32_t own = reached.resourceStorageAmount;
    const int32_t added = own - (upgrade.previous ? upgrade.previous->resourceStorageAmount : 0);
    const int32_t cap = User().resources.GetCap(reached.resourceStorageType);
    const int32_t total = cap < 0 ? own : cap;  // a resource without a limit has no total
    PrepareCount(static_cast<float>(total - added), static_cast<float>(total));
    ShowResourceIcon(icon_, reached.resourceStorageType);

    // An upgrade path that isn't listed leaves the template's description as it is.
    const auto info = std::ranges::find(pathInfos_, reached.buildingUpgradePath_id,
                                        &UpgradePathInfo::upgradePathKey);
    if (info != pathInfos_.end()) description_->SetText(Lang::Tran(info->textKey));
  }

  Handle<Label> description_;
  Handle<Sprite> icon_;
  std::vector<UpgradePathInfo> pathInfos_;
};

// What the castle's new level has unlocked.
class UpgradedCastleDialog : public UpgradedBuildingDialog {
 public:
  void Declare(Settings& settings) override {
    UpgradedBuildingDialog::Declare(settings);
    settings.Require("unlocks", unlocks_);
  }

 private:
  void Populate(const Upgrade& upgrade) override {
    CastleUnlockCell::PopulateGrid(*unlocks_, upgrade.reached.level);
    // The sound goes out as the grid is filled and doesn't wait for a marker of the opening clip.
    Service<Sound>().PostEvent("level_up");
  }

  Handle<QVUIGrid> unlocks_;
};

REGISTER_COMPONENT(UpgradedDefaultDialog);
REGISTER_COMPONENT(UpgradedProductionDialog);
REGISTER_COMPONENT(UpgradedStorageDialog);
REGISTER_COMPONENT(UpgradedCastleDialog);

}  // namespace vorn
