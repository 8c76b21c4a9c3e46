/*
 * Sets up the buttons for replaying and sharing a battle, and passes their clicks on to
 * PostBattleManager. SetUpShareReplayButtons has to be called first, as it supplies the world;
 * before that, and after the world has ended, clicks do nothing.
 */
#include "screens/battle/results/share_replay_handler.h"

#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "screens/battle/results/post_battle_manager.h"
#include "session/session.h"
#include "sim/world/tile_world.h"
#include "ui/buttons/button_symbol.h"

namespace vorn {

void ShareReplayHandler::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("replayButton", replayButton_);
  settings.Add("shareButton", shareButton_);
  settings.Action("ShowReplay", this, &ShareReplayHandler::ShowReplay);
  settings.Action("ShareReplay", this, &ShareReplayHandler::ShareReplay);
}

void ShareReplayHandler::SetUpShareReplayButtons(TileWorld& world) {
  world_ = &world;
  Listen(world.ending, [this] { world_ = nullptr; });
  const bool canView = PostBattleManager::CanReplay(world);
  if (replayButton_) replayButton_->Object().SetActive(canView);
  if (!shareButton_) return;
  shareButton_->Object().SetActive(canView && User().InAlliance());
  // Being seen and being clickable are separate: with the feature off, a member of an alliance
  // sees the button but can't use it.
  shareButton_->SetClickable(
      Online().Context().IsFeatureEnabled(ClientFeatureType::PostBattleShareReplay) &&
      PostBattleManager::CanShareReplay(world));
}

void ShareReplayHandler::ShowReplay() {
  if (world_) PostBattleManager::Replay(*world_, /*recordScreen=*/false);
}

void ShareReplayHandler::ShareReplay() {
  if (!world_) return;
  // The answer may come when this component is gone, so the callback holds the button's handle and
  // not this. A failed attempt leaves the button enabled for another.
  PostBattleManager::ShareReplay(*world_, [button = shareButton_](bool shared) {
    if (shared && button) button->Disable();
  });
}

REGISTER_COMPONENT(ShareReplayHandler);

}  // namespace vorn
