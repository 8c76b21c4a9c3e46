/*
 * Sends one particle per point of mana from the mana bar to a circle around a spot in the world,
 * and either brings them back or lets the circle close. Create makes the particles hidden; from
 * then on OnLateFrame places them in each frame, according to goal_. While the goal is the circle
 * its centre follows the mouse, and Deployed fixes the centre and starts the closing.
 */
#include "screens/battle/hud/mana/deploy_mana_overlay.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "config/game_data.h"
#include "engine/input/input.h"
#include "engine/templates/settings.h"
#include "engine/widgets/ui_utils.h"
#include "records/config/ui.h"
#include "screens/battle/hud/mana/battle_mana_bar.h"
#include "sim/world/entity/tile_entity.h"
#include "ui/dialogs/root_ui.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_view.h"

namespace vorn {

DeployManaOverlay* DeployManaOverlay::Create(int32_t mana, const TileEntity& unit,
                                             BattleManaBar& manaBar) {
  // Null for no mana or a prefab that can't be had, so callers have to check the result.
  if (mana <= 0) return nullptr;
  auto* overlay = RootUI::AddPrefab<DeployManaOverlay>(
      Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(
          [](const GameData& data) { return data.UIConfig().deployManaOverlayUI(); }));
  if (!overlay) return nullptr;
  overlay->manaBar_ = &manaBar;
  overlay->center_ = unit.CenterPosition();
  for (int32_t i = 0; i < mana; ++i) {
    SceneObject& particle = UIUtils::AddChild(overlay->Object(), *overlay->particle_);
    particle.SetActive(false);
    overlay->particles_.emplace_back(&particle);
  }
  return overlay;
}

void DeployManaOverlay::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("particle", particle_);
  settings.Add("spawnPeriod", spawnPeriod_);
  settings.Add("flightSeconds", flightSeconds_);
  settings.Add("loopTime", loopTime_);
  settings.Add("radius", radius_);
}

void DeployManaOverlay::Deployed(Vector2 point) {
  center_ = {point.x, point.y, 0};
  goal_ = Goal::kTechnique;
}

void DeployManaOverlay::FollowMouse() {
  const Input& input = Service<Input>();
  // With touch input, without a world view or with the pointer over the UI, the centre stays where
  // it last was.
  if (!WorldView::Current() || !input.PointerIsMouse()) return;
  if (RootUI::IsTouchBlockedByUI(/*ignorePassThrough=*/false)) return;
  center_ = WorldView::Current()->GetGroundPointFromScreen(input.PointerPosition());
}

void DeployManaOverlay::OnLateFrame() {
  constexpr float kShrinkPerSecond = 4;
  // Unscaled time keeps the flight equally fast when the battle is slowed down or sped up.
  const float step = SceneClock().UnscaledDeltaTime();
  const float longest = spawnPeriod_ + flightSeconds_;
  seconds_ += step;
  // away_ is the time spent away from the bar. It runs up to the moment when even the last
  // particle has arrived, and backwards on the way home, so turning round midway causes no jump.
  away_ = std::clamp(away_ + (goal_ == Goal::kBar ? -step : step), 0.0f, longest);
  if (goal_ == Goal::kCircle) FollowMouse();
  // At this rate a width of 1 closes in a quarter of a second.
  if (goal_ == Goal::kTechnique) width_ -= kShrinkPerSecond * step;
  const bool isBack = goal_ == Goal::kBar && away_ <= 0;
  // Without an active bar there is nothing to fly from or to, so the overlay goes as well.
  if (isBack || width_ <= 0 || !manaBar_ || !manaBar_->IsActiveAndEnabled()) {
    return Object().Destroy();
  }

  // Bar and centre are converted anew each frame, since either may move on the screen.
  const Matrix4 toLocal = Object().WorldToLocal();
  const Vector3 bar = toLocal.TransformPoint(manaBar_->AmountObject().Position());
  const Vector3 middle = toLocal.TransformPoint(
      TileViewUtils::UIPositionFromWorldView(TileViewUtils::ModelToView(center_), Object()));
  const auto count = static_cast<float>(particles_.size());
  float place = 0;  // among them, from 0 to 1
  for (SceneObject* particle : particles_) {
    // Each particle starts later by its share of spawnPeriod_. With a period of 0.4, a flight of
    // 0.6 and away_ at 0.5, the one at place 0.5 has gone (0.5 - 0.2) / 0.6, half its way. On the
    // return the last one out is home first.
    const float way = std::clamp((away_ - place * spawnPeriod_) / flightSeconds_, 0.0f, 1.0f);
    const float turn = 2 * std::numbers::pi_v<float> * (seconds_ / loopTime_ + place);
    const Vector3 onCircle =
        middle + Vector3{std::cos(turn), std::sin(turn), 0} * (radius_ * width_);
    particle->SetActive(way > 0);
    // The polynomial eases both ends: 0, 0.5 and 1 stay as they are, but 0.25 becomes about 0.16.
    particle->SetLocalPosition(Lerp(bar, onCircle, way * way * (3 - 2 * way)));
    place += 1 / count;
  }
}

REGISTER_COMPONENT(DeployManaOverlay);

}  // namespace vorn
