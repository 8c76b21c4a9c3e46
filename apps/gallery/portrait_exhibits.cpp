// The portrait of every troop, combiner and building, and the parts that picture things.
#include "config/entities/combiners.h"
#include "config/entities/levels.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "engine/assets/assets.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/object_template.h"
#include "engine/widgets/ui_utils.h"
#include "gallery/gallery.h"
#include "model/army/power_cores/power_core.h"
#include "model/context/home_world.h"
#include "model/profile/user_profile.h"
#include "screens/army/power_cores/power_core_2d.h"
#include "screens/army/power_cores/power_core_building_overlay.h"
#include "screens/army/power_cores/power_core_indicator.h"
#include "screens/army/power_cores/power_core_menu_item.h"
#include "screens/army/power_cores/power_core_owner_panel.h"
#include "screens/army/troops/troop_xp_gain.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "screens/shared/portraits/connect_portraits.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shared/portraits/qv_ui_camera_widget.h"
#include "session/session.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "ui/requirements/requirement_dialog.h"
#include "view/world/world_preview.h"

namespace vorn {
namespace {

// For the shots with many portraits; the others keep Shot's half second.
constexpr float kSecondsForAllPortraits = 2;

// Finds a part by the name of its object. The object must exist in the sample and hold a T itself,
// not in a child, since both results are used at once.
template <class T>
T& PartOf(SceneObject& sample, std::string_view id) {
  return *SceneObjectUtils::FindByName(sample, id)->Get<T>();
}

// Adds one more copy of a template under a named object of the sample and returns its T, ready to
// be filled. The template needs T on its outermost object.
template <class T = PortraitPanelSymbol>
T& AddCell(SceneObject& sample, std::string_view cell, std::string_view to = "cells") {
  return *UIUtils::AddChild(*SceneObjectUtils::FindByName(sample, to),
                            Service<Assets>().Load<ObjectTemplate>(cell))
              .Get<T>();
}

void ShowAllTroops(Gallery& gallery) {
  SceneObject& sheet = gallery.Show("samples/portraits/sheet");
  for (const config::TroopUpgradePath& line : Data().troopUpgradePaths) {
    // Each upgrade line is pictured once, by its level 1; the levels above it get no cell.
    const config::TroopTemplate* troop = GetTroopLevel(Data(), &line, 1);
    // Lines whose first troop has no class are left out of the sheet.
    if (GetTroopClass(troop)) AddCell(sheet, "ui/parts/troop_portrait").SetTemplate(*troop);
  }
  // Combiners join the same sheet, after the troops, each by its lowest level.
  for (const config::CombinerIdentity& combiner : Data().combinerIdentities) {
    AddCell(sheet, "ui/parts/troop_portrait")
        .SetTemplate(*GetLowestLevelTemplate(Data(), combiner), false, true);
  }
  gallery.Shot("troops", kSecondsForAllPortraits);
}

// Pictures each building line at the last of its levels, as the given faction has it. The
// faction's id goes into the picture's name, so that one faction's sheet doesn't replace
// another's.
void ShowAllBuildings(Gallery& gallery, const config::FactionConfig& faction) {
  SceneObject& sheet = gallery.Show("samples/portraits/sheet");
  for (const config::BuildingUpgradePath& line : Data().buildingUpgradePaths) {
    const auto& levels = Data().BuildingLevels(line.id);
    // A line without levels has no last one to take.
    if (levels.empty()) continue;
    AddCell(sheet, "samples/portraits/building").SetTemplate(*levels.back(), {.faction = &faction});
  }
  gallery.Shot("buildings-" + faction.id, kSecondsForAllPortraits);
}

void ShowPortraitParts(Gallery& gallery) {
  SceneObject& sample = gallery.Show("samples/portraits/parts");
  // Returns a reference, so that SetTemplate works on the part in the sample itself.
  const auto symbol = [&](const char* id) -> auto& {
    return PartOf<PortraitPanelSymbol>(sample, id);
  };
  const config::TroopTemplate& troop = *Data().GetTroopById("lum-vanguard-1");
  symbol("liveTroop").SetTemplate(troop);
  symbol("lockedTroop").SetTemplate(*Data().GetTroopById("vor-cinder-1"), true);
  // The live building shows its last level and the plain one below its first, so the pair covers
  // both ends of a line.
  symbol("liveBuilding").SetTemplate(*Data().BuildingLevels("bolt-tower").back());
  symbol("building").SetTemplate(*Data().BuildingLevels("mortar").front());
  symbol("lockedBuilding")
      .SetTemplate(*Data().BuildingLevels("arc-coil").front(), {.greyedOut = true});
  symbol("walls").SetTemplate(*Data().BuildingLevels("wall").front(), {.quantity = 25});

  model::TroopExperienceEarnedTO earned;
  // The same troop as in "liveTroop" above, so the experience shown belongs to a troop that exists
  // in the data.
  earned.troopId = troop.id;
  PartOf<TroopXpGain>(sample, "xp").Setup(earned);
  PartOf<EmblemSymbol>(sample, "alliance")
      .Setup(Data().emblems.back().image(), &Data().flagColours.front());

  // Lives to the end of this function, so the pointers handed to the panels below are still valid
  // when the shot is taken. The troop is assigned before any panel is filled, so that the owner
  // panel has an owner to show.
  PowerCore core(Data(), "red-thirst", 2);
  core.AssignTroop("lum-beacon");
  PartOf<PowerCoreIndicator>(sample, "indicator").Setup(core);
  PartOf<PowerCoreOwnerPanel>(sample, "owner").Populate(&core);
  PartOf<QVUICameraWidget>(sample, "coreModel").Show(ModelOf(core.Template()));
  PartOf<PowerCoreMenuItem>(sample, "equipped").Populate(&core);
  // Null stands for a place without a core; the item after it is filled with null as well, but
  // with two more arguments, to picture the other case.
  PartOf<PowerCoreMenuItem>(sample, "empty").Populate(nullptr);
  PartOf<PowerCoreMenuItem>(sample, "later").Populate(nullptr, false, 5);
  // These go under "cores" and not the default "cells", with one picture for each core in the
  // data.
  for (const config::PowerCoreTemplate& each : Data().powerCores) {
    AddCell<PowerCore2D>(sample, "ui/parts/core_picture", "cores").SetUpFromPowerCore(&each);
  }
  gallery.Shot("parts", kSecondsForAllPortraits);
}

void ShowCoresOnBuildings(Gallery& gallery) {
  // Connected before the base is built and the core is set, so that the overlays are there when
  // the core arrives.
  ConnectPowerCoreOverlays(Session::Instance());
  WorldPreview preview(gallery);
  WorldPreview::BuildHomeLike("big");
  for (TileEntity* entity : preview.ShowHome().Entities().All()) {
    // Not every entity is a building, so that is asked before its id is read. The prefix accepts a
    // bolt-tower of any level.
    if (!entity->TemplateAsBuilding() ||
        !entity->TemplateAsBuilding()->id.starts_with("bolt-tower"))
      continue;
    // The core is set in the user's world under the id of the entity in view, which ties the two
    // together. One is enough, so the loop ends after the camera has been turned to it.
    User().World()->SetPowerCore(entity->Id(), std::make_shared<PowerCore>(Data(), "spyglass", 1));
    preview.LookAt(Vector2{entity->CenterPosition().x, entity->CenterPosition().y}, 30);
    break;
  }
  gallery.Shot("core-on-building");
}

const Exhibit kPortraits("portraits", [](Gallery& gallery) {
  ShowAllTroops(gallery);
  // Clears before each faction's sheet, which also removes the troops before the first one.
  for (const config::FactionConfig& faction : Data().factionConfigs) {
    gallery.Clear();
    ShowAllBuildings(gallery, faction);
  }
  gallery.Clear();
  ShowPortraitParts(gallery);

  gallery.Clear();
  // Comes before the dialog, whose building needs a portrait. The sheets above fill their symbols
  // directly and don't wait for it.
  ConnectPortraits(Session::Instance());
  RequirementDialog::Show({.title = "Castle level 3",
                           .desc = "Upgrade your Castle to build this.",
                           .building = Data().BuildingLevels("castle").back()},
                          {});
  gallery.Shot("requirement");

  gallery.Clear();
  // Comes last, since it builds a whole base and turns the camera to it, which would otherwise
  // stand behind the other pictures.
  ShowCoresOnBuildings(gallery);
});

}  // namespace
}  // namespace vorn
