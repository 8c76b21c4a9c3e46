/*
 * Tints the two sprites of a small badge with the colours that a power core's template names. The
 * overload for a core only passes its template on.
 */
#include "screens/army/power_cores/power_core_indicator.h"

#include <string_view>

#include "config/game_data.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "foundation/text/color_text.h"
#include "model/army/power_cores/power_core.h"

namespace vorn {

void PowerCoreIndicator::Setup(const config::PowerCoreTemplate* core) {
  const auto tint = [](Sprite* sprite, std::string_view hex) {
    if (sprite) sprite->SetColor(hex.empty() ? kWhite : GetColorFromHexString(hex));
  };
  // A null template and one without a colour record both end in white, so a badge that is filled
  // again never keeps the tint of its last core.
  const config::PowerCoreColourTemplate* colours = core ? core->colourTemplate() : nullptr;
  tint(flare_, colours ? colours->troopGridItemFlareColor : "");
  tint(core_, colours ? colours->troopGridItemCoreColor : "");
}

void PowerCoreIndicator::Setup(const PowerCore& core) {
  Setup(core.Template());
}

void PowerCoreIndicator::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("flare", flare_);
  settings.Add("core", core_);
}

REGISTER_COMPONENT(PowerCoreIndicator);

}  // namespace vorn
