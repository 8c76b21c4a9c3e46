/*
 * Shows a place as a number, and swaps in a medal sprite and another number colour when the place
 * is among those that have one.
 */
#include "screens/together/rankings/place_symbol.h"

#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void PlaceSymbol::SetPlace(int32_t place) {
  // The length of the medal list decides who gets one: with three sprites, place 3 takes
  // medals_[2], while 0 and 4 take none.
  const bool hasMedal = place >= 1 && place <= static_cast<int32_t>(medals_.size());
  PopulateUtil::Populate(number_, place);
  number_->SetColor(hasMedal ? colorOnMedal_ : color_);
  medal_->Object().SetActive(hasMedal);
  if (hasMedal) medal_->SetSprite(medals_[place - 1]);
}

void PlaceSymbol::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("number", number_);
  settings.Require("medal", medal_);
  settings.Add("medals", medals_);
  settings.Add("color", color_);
  settings.Add("colorOnMedal", colorOnMedal_);
}

REGISTER_COMPONENT(PlaceSymbol);

}  // namespace vorn
