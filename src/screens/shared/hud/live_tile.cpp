/*
 * Leads the end of the countdown, a change of the live config, being enabled and a timer run down
 * in OnFrame to LookAgain, which restarts that timer with the seconds that ShowCurrent returns.
 */
#include "screens/shared/hud/live_tile.h"

#include "config/access/live_config_handle.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/ui_scaling_sprite.h"
#include "session/session.h"
#include "ui/counters/countdown.h"

namespace vorn {

void LiveTile::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("switchRoot", switchRoot_);
  settings.Require("countdown", countdown_);
  settings.Require("buttonImage", buttonImage_);
}

void LiveTile::OnCreated() {
  Listen(countdown_->finished, [this] { LookAgain(); });
  if (Session::HasProfile()) Listen(Online().Live().configChanged, [this] { LookAgain(); });
}

void LiveTile::OnFrame() {
  secondsUntilNextLook_ -= SceneClock().DeltaTime();
  if (secondsUntilNextLook_ <= 0) LookAgain();
}

void LiveTile::LookAgain() {
  // Without a profile the timer isn't restarted, so once it has run out OnFrame tries again each
  // frame.
  if (Session::HasProfile()) secondsUntilNextLook_ = ShowCurrent();
}

}  // namespace vorn
