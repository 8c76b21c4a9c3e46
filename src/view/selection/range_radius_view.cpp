/*
 * Create hangs a copy of the configured circles on a model, its rings and scales come from the
 * template through Declare, and SetRange then sizes both.
 */
#include "view/selection/range_radius_view.h"

#include <algorithm>

#include "config/game_data.h"
#include "content/loading/load_into.h"
#include "engine/templates/settings.h"
#include "session/session.h"
#include "view/buildings/building_view_utils.h"

namespace vorn {
namespace {

// At a scale of 1, a range of 5 gives (5 - 0.5) * 2 = 9 units across, so the ring runs half a tile
// inside the range.
void ShowRing(SceneObject* ring, float range, float scale) {
  if (!ring) return;
  ring->SetActive(range >= 1);
  if (range >= 1) ring->SetLocalScale(Vector3{1, 1, 1} * (scale * (range - 0.5f) * 2));
}

}  // namespace

REGISTER_COMPONENT(RangeRadiusView);

RangeRadiusView* RangeRadiusView::Create(SceneObject& parent) {
  return ComponentOfCopy<RangeRadiusView>(AddToModel(parent, Data().WorldConfig().rangeRadius()));
}

// Sorted first, so the smaller value goes to the inner ring in whichever order they come.
void RangeRadiusView::SetRange(float min, float max) {
  ShowRing(minRing_, std::min(min, max), minScale_);
  ShowRing(maxRing_, std::max(min, max), maxScale_);
}

void RangeRadiusView::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("minRing", minRing_);
  settings.Add("maxRing", maxRing_);
  settings.Add("minScale", minScale_);
  settings.Add("maxScale", maxScale_);
}

}  // namespace vorn
