/*
 * Fills a row in fixed steps: the heading, the value in the subclass's way, then the tooltip. The
 * heading comes from the top level's stat because the one of the level itself may be null.
 */
#include "ui/stats/stat_row.h"

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"
#include "ui/stats/stat_texts.h"
#include "ui/tooltips/tooltip_anchor.h"

namespace vorn {

void StatRow::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("icon", icon_);
  settings.Add("title", title_);
  settings.Add("info", info_);
}

void StatRow::Populate(const config::EntityStat* stat, const config::EntityStat& max) {
  ShowHeading(max);
  ShowLevel(stat, max);
  SetTooltip(GetTooltipString(stat, nullptr));
}

void StatRow::PopulateUpgrade(const config::EntityStat* stat, const config::EntityStat* next,
                              const config::EntityStat& max) {
  ShowHeading(max);
  ShowUpgrade(stat, next, max);
  SetTooltip(GetTooltipString(stat, next));
}

void StatRow::ShowHeading(const config::EntityStat& stat) {
  SetName(stat.name);
  // Has to follow SetName, which sets the icon found by name; an icon of the stat's own then
  // replaces it.
  if (!stat.icon_id.empty()) PopulateUtil::Activate(icon_, stat.icon_id);
}

void StatRow::SetName(const std::string& statName) {
  // The name serves twice: "stat-speed" is the key of the title and, as "icon-stat-speed", the id
  // of the icon. Without such an asset an empty id is passed on.
  const config::MavelAsset* icon = Data().GetMavelAssetById("icon-" + statName);
  PopulateUtil::Activate(icon_, icon ? icon->id : "");
  PopulateUtil::Tran(title_, statName);
}

void StatRow::SetTitle(std::string title) {
  PopulateUtil::Populate(title_, std::move(title));
}

void StatRow::SetTooltip(std::string text) {
  if (!info_) return;
  // The mark is switched before the early return, so that a row filled again without a text loses
  // its former mark.
  info_->Object().SetActive(!text.empty());
  if (text.empty()) return;
  info_->Set(Lang::Tran("stats-additional", "Stats"), std::move(text));
  info_->SetLook(Data().UIConfig().statTooltipPrefab());
}

}  // namespace vorn
