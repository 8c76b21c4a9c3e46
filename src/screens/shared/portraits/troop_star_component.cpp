/*
 * Shows a star rating as objects, or else as a strip of stars, together with a matching border.
 * Both SetTroop overloads reduce their record to a number and end in SetStars, which settles the
 * objects first, because the strip shows just where they don't.
 */
#include "screens/shared/portraits/troop_star_component.h"

#include <algorithm>

#include "config/entities/troops.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "foundation/math/rounding.h"
#include "records/config/entity.h"

namespace vorn {
namespace {

template <class T>
const T* ForStars(const std::vector<T>& byStars, int32_t stars) {
  // Ratings below one are turned away before the unsigned conversion, which would make a negative
  // one huge. With five entries, a rating of 7 gives index min(5, 7) - 1 = 4, the last. On null
  // the callers leave the colour or border as it was.
  if (byStars.empty() || stars < 1) return nullptr;
  return &byStars[std::min<size_t>(byStars.size(), stars) - 1];
}

}  // namespace

void TroopStarComponent::SetStars(int32_t stars, bool isLocked) {
  const bool hasObjects = ShowStarObjects(stars);

  if (starsTile_) {
    starsTile_->SetEnabled(stars >= 1 && !hasObjects);
    const Color* color = isLocked && lockedColor_ ? &*lockedColor_ : ForStars(starColors_, stars);
    if (color) starsTile_->SetColor(*color);
    if (const AtlasSprite* star = starsTile_->Data()) {
      // The strip is as wide as its stars together: three of 20 units make 60. A negative rating
      // counts as none.
      const float width = star->rect.width * starsTile_->GetAtlas()->unitsPerTexel;
      starsTile_->SetWidth(RoundToEvenInt(width * std::max(stars, 0)));
    }
  }

  const std::string* border = isLocked && !lockedBorderSprite_.empty()
                                  ? &lockedBorderSprite_
                                  : ForStars(borderSprites_, stars);
  if (border_ && border) border_->SetSprite(*border);
}

bool TroopStarComponent::ShowStarObjects(int32_t stars) {
  bool any = false;
  int32_t count = 0;
  for (const auto& objects : starObjects_) {
    ++count;
    // For a rating of 3, cumulative shows the first three lists, otherwise the third alone.
    // Without cumulative a rating above five matches no list, so the strip takes over.
    const bool shown = cumulative_ ? stars >= count : stars == count;
    SceneObjectUtils::SetAllActive(shown, objects);
    any |= shown && !objects.empty();
  }
  return any;
}

void TroopStarComponent::SetTroop(const config::TroopTemplate* troop, bool isLocked) {
  SetStars(GetStarRating(troop), isLocked);
}

void TroopStarComponent::SetTroop(const config::TroopUpgradePath* line, bool isLocked) {
  SetStars(line ? line->troopStars : 0, isLocked);
}

void TroopStarComponent::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("showOneStar", starObjects_[0]);
  settings.Add("showTwoStar", starObjects_[1]);
  settings.Add("showThreeStar", starObjects_[2]);
  settings.Add("showFourStar", starObjects_[3]);
  settings.Add("showFiveStar", starObjects_[4]);
  settings.Add("cumulative", cumulative_);
  settings.Add("starsTile", starsTile_);
  settings.Add("starColors", starColors_);
  settings.Add("lockedColor", lockedColor_);
  settings.Add("border", border_);
  settings.Add("borderSprites", borderSprites_);
  settings.Add("lockedBorderSprite", lockedBorderSprite_);
}

REGISTER_COMPONENT(TroopStarComponent);

}  // namespace vorn
