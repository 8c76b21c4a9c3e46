/*
 * Draws a core as three sprites, from a bare template or from a player's core. Both overloads end
 * in Show, which picks the pictures from the template and then gives all layers the same grey
 * state.
 */
#include "screens/army/power_cores/power_core_2d.h"

#include "config/game_data.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "model/army/power_cores/power_core.h"
#include "model/army/power_cores/power_core_rules.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void PowerCore2D::SetUpFromPowerCore(const config::PowerCoreTemplate* core) {
  Show(core, false);
}

void PowerCore2D::SetUpFromPowerCore(const PowerCore& core, bool greyOverride) {
  // Availability is read once, at this call, so the owner must call again when it may have
  // changed. With `greyOverride` the picture keeps its colours whatever the answer.
  Show(core.Template(), !greyOverride && !IsPowerCoreAvailable(Online().Context(), core));
}

void PowerCore2D::Show(const config::PowerCoreTemplate* core, bool grey) {
  PopulateUtil::Activate(core_, core ? core->icon_id : "");
  PopulateUtil::Activate(frame_, core ? core->frame_id : "");
  if (core && core->colourTemplate()) {
    PopulateUtil::Activate(coreBackground_, core->colourTemplate()->backgroundSprite_id);
  }
  // Declare takes the layers with Add, not Require, so each is checked for null before it is
  // greyed.
  for (Sprite* layer : {coreBackground_.Get(), core_.Get(), frame_.Get()}) {
    if (layer) layer->SetGrey(grey);
  }
}

void PowerCore2D::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("coreBackground", coreBackground_);
  settings.Add("core", core_);
  settings.Add("frame", frame_);
}

REGISTER_COMPONENT(PowerCore2D);

}  // namespace vorn
