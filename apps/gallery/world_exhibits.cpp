// Home bases, and moments of the big battle.
#include <fmt/format.h>

#include "gallery/gallery.h"
#include "model/profile/player_faction.h"
#include "sim/battle/validation/recorded_battle.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/tile_world.h"
#include "sim/world/world_entities.h"
#include "view/world/world_preview.h"

namespace vorn {
namespace {

// Where the troop is that has the most others near it.
std::optional<Vector2> BusiestPlace(const TileWorld& world) {
  std::vector<Vector2> troops;
  for (const TileEntity* entity : world.Entities().All()) {
    const Vector3 place = entity->CenterPosition();
    // Only a troop's template passes the cast, which gives null for all else.
    const bool isTroop = dynamic_cast<const config::TroopTemplate*>(&entity->Template());
    if (isTroop && !entity->IsRemoved()) troops.push_back({place.x, place.y});
  }
  if (troops.empty()) return std::nullopt;
  // Counts for each troop those closer than 6, itself included, and takes the first with the
  // highest count. For troops in a row at 0, 4 and 8 the counts are 2, 3 and 2, so the middle one
  // wins. The work grows with the square of the number of troops.
  return std::ranges::max(troops, {}, [&](Vector2 one) {
    return std::ranges::count_if(troops, [one](Vector2 other) { return Distance(one, other) < 6; });
  });
}

const Exhibit kHomes("homes", [](Gallery& gallery) {
  WorldPreview preview(gallery);
  for (const std::string faction : {"lumarch", "vorthane"}) {
    // Comes before the home is built, so that the building finds this faction set.
    User().Faction().SetFaction(Data().GetFactionConfigById(faction));
    WorldPreview::BuildHomeLike("big");
    preview.ShowHome();
    preview.LookAt();
    gallery.Shot(faction);
  }
});

const Exhibit kBattle("battle", [](Gallery& gallery) {
  constexpr int kSecondsBetween = 10, kMoments = 9;
  constexpr float kCloseHeight = 28;
  WorldPreview preview(gallery);
  const TileWorld& world = preview.ShowBattle("big").World();
  for (int moment = 1; moment <= kMoments; ++moment) {
    gallery.RunSeconds(kSecondsBetween);
    // Moments 3, 6 and 9, at 30, 60 and 90 seconds, get no place and no height, and neither does
    // one without troops. The rest look at the busiest place from a height of 28.
    const std::optional<Vector2> fight = moment % 3 == 0 ? std::nullopt : BusiestPlace(world);
    preview.LookAt(fight, fight ? std::optional(kCloseHeight) : std::nullopt);
    gallery.Shot(fmt::format("{}s", moment * kSecondsBetween), 0.1f);
  }
});

}  // namespace
}  // namespace vorn
