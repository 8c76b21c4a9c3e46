/*
 * Fills two menu widgets that present a technique. One passes the technique, its troop and its
 * level on to a portrait panel and hides itself when there is no technique; the other writes the
 * name, description, level and picture itself. The second also has an info object that can be
 * toggled: ToggleInfo and OnFrame share a frame counter, so that the release of the opening tap is
 * not taken for a closing one.
 */
#include "screens/army/troops/technique_info.h"

#include "config/entities/techniques.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "records/config/combat.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/stats/stat_descriptions.h"

namespace vorn {

std::string TechniqueLevelText(int64_t level) {
  return Lang::Tran("technique-upgrade-level", {{"level", AddCommasToNumber(level)}},
                    "Level [level]");
}

// ---- TroopTechniquePanel ----

REGISTER_COMPONENT(TroopTechniquePanel);

void TroopTechniquePanel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("panel", panel_);
}

void TroopTechniquePanel::Setup(const config::TechniqueTemplate* technique,
                                const config::TroopTemplate& troop, int32_t techniqueLevel) {
  Object().SetActive(technique != nullptr);
  if (technique) panel_->SetTemplate(*technique, troop, techniqueLevel);
}

// ---- TechniqueInfo ----

REGISTER_COMPONENT(TechniqueInfo);

void TechniqueInfo::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("title", title_);
  settings.Add("description", description_);
  settings.Add("levelLabel", levelLabel_);
  settings.Add("picture", picture_);
  settings.Add("toggleInfoTarget", toggleInfoTarget_);
  settings.Action("ToggleInfo", this, &TechniqueInfo::ToggleInfo);
}

void TechniqueInfo::Setup(const config::TechniqueTemplate& technique, int32_t techniqueLevel,
                          float damageMultiplier, bool greyedOut) {
  // The level's record is looked up first because the description is built from it, along with the
  // technique and the damage multiplier.
  const auto* level = GetTechniqueLevelTemplate(&technique, techniqueLevel);
  PopulateUtil::Tran(title_, technique.name);
  PopulateUtil::Populate(description_, TranslateDescription(technique, level, damageMultiplier));
  PopulateUtil::Populate(levelLabel_, TechniqueLevelText(techniqueLevel));
  LoadPortraitInto(picture_, PortraitOf(technique.icon()));
  if (picture_) picture_->SetGrey(greyedOut);
}

void TechniqueInfo::ToggleInfo() {
  if (!toggleInfoTarget_) return;
  toggleInfoTarget_->SetActive(!toggleInfoTarget_->IsActive());
  framesBeforeInfoCloses_ = 2;  // or the tap that opened it would
}

void TechniqueInfo::OnFrame() {
  if (!toggleInfoTarget_ || !toggleInfoTarget_->IsActive()) return;
  // ToggleInfo leaves 2 here, so the next two calls with the object showing only count down, 2 to
  // 1 to 0. From the third on, a pointer release hides the object.
  if (framesBeforeInfoCloses_ > 0) {
    --framesBeforeInfoCloses_;
  } else if (Service<Input>().PointerUp()) {
    toggleInfoTarget_->SetActive(false);
  }
}

}  // namespace vorn
