/*
 * Shows who carries a power core. A troop line gives portrait, name, stars and a frame in its
 * faction's look; otherwise the carrier is taken for a building, whose name comes from the primary
 * world and whose picture is one icon shared by all buildings.
 */
#include "screens/army/power_cores/power_core_owner_panel.h"

#include "config/entities/entity_common.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "model/army/power_cores/power_core.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shared/portraits/troop_star_component.h"
#include "session/session.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {

void PowerCoreOwnerPanel::Populate(const PowerCore* core) {
  Object().SetActive(core && core->IsEquipped());
  // This also guards against null: the object was made active only for a core that is equipped.
  if (!Object().IsActive()) return;

  const config::TroopUpgradePath* line = core->AssignedTroopUpgradePath();
  // Set both ways, so that a panel which last showed a troop loses stars and frame for a building.
  SceneObjectUtils::SetActiveIfExists(ownerStars_, line != nullptr);
  SceneObjectUtils::SetActiveIfExists(portraitFrame_, line != nullptr);
  if (line) {
    const config::TroopIdentityTemplate* troop = line->troopIdentity();
    LoadPortraitInto(ownerPortrait_, PortraitOf(line));
    PopulateUtil::Tran(ownerName_, troop ? troop->name : "");
    if (portraitFrame_ && troop) SetUpFactionVisuals(*portraitFrame_, troop->faction());
    if (ownerStars_) ownerStars_->SetTroop(line);
    return;
  }

  const TileWorld* world = PrimaryWorld();
  const TileEntity* building =
      world ? world->Entities().GetEntityById(core->AssignedBuildingId()) : nullptr;
  const auto& categories = Data().powerCoreCategoryConfig;
  LoadPortraitInto(ownerPortrait_,
                   PortraitOf(categories ? categories->assignedBuildingIcon() : nullptr));
  // Without a world, or with an id that is not in it, the name stays empty while the icon still
  // shows.
  PopulateUtil::Tran(ownerName_, building ? GetName(&building->Template()) : "");
}

void PowerCoreOwnerPanel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("ownerPortrait", ownerPortrait_);
  settings.Add("ownerName", ownerName_);
  settings.Add("ownerStars", ownerStars_);
  settings.Add("portraitFrame", portraitFrame_);
}

REGISTER_COMPONENT(PowerCoreOwnerPanel);

}  // namespace vorn
