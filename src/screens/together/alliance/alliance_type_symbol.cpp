/*
 * Shows an alliance's type as a sprite picked from a configured list, next to a text the caller
 * supplies.
 */
#include "screens/together/alliance/alliance_type_symbol.h"

#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"

namespace vorn {

void AllianceTypeSymbol::Set(AllianceType type, std::string text) {
  const auto index = static_cast<size_t>(type);
  // The enum's value is the index, so the template's icons must follow the enum's order. If the
  // list is too short, the sprite stays as it was.
  if (index < icons_.size()) typeIcon_->SetSprite(icons_[index]);
  typeLabel_->SetText(std::move(text));
}

void AllianceTypeSymbol::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("typeIcon", typeIcon_);
  settings.Require("typeLabel", typeLabel_);
  settings.Add("icons", icons_);
}

REGISTER_COMPONENT(AllianceTypeSymbol);

}  // namespace vorn
