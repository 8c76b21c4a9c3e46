/*
 * Sends one particle for each point of mana from a building to the mana bar, and destroys its own
 * object once that is done. Create makes all the particles at once, hidden and with staggered
 * waits. From then on OnLateFrame drops the ones that have arrived, finds both ends of the way in
 * the overlay's own space and lets Fly move the rest.
 */
#include "screens/battle/hud/mana/harvest_mana_overlay.h"

#include <algorithm>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/ui_utils.h"
#include "records/config/ui.h"
#include "screens/battle/hud/mana/battle_mana_bar.h"
#include "sim/world/entity/tile_entity.h"
#include "ui/dialogs/root_ui.h"
#include "view/world/tile_view_utils.h"

namespace vorn {

void HarvestManaOverlay::Create(const TileEntity& giver, int32_t mana, BattleManaBar& manaBar) {
  auto* overlay = RootUI::AddPrefab<HarvestManaOverlay>(
      Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(
          [](const GameData& data) { return data.UIConfig().harvestManaOverlayUI(); }));
  if (!overlay) return;
  overlay->manaBar_ = &manaBar;
  overlay->viewPosition_ = giver.ViewPosition();
  for (int32_t i = 0; i < mana; ++i) {
    SceneObject& particle = UIUtils::AddChild(overlay->Object(), *overlay->particle_);
    particle.SetActive(false);
    // The waits are staggered by index: at 0.1 s, the third particle sets out after 0.2 s. With no
    // mana the list stays empty, and the first late frame ends the overlay.
    overlay->particles_.push_back({&particle, overlay->intervalSeconds_ * static_cast<float>(i)});
  }
}

void HarvestManaOverlay::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("particle", particle_);
  settings.Add("intervalSeconds", intervalSeconds_);
  settings.Add("travelSpeed", travelSpeed_);
}

void HarvestManaOverlay::OnLateFrame() {
  std::erase_if(particles_, [](const Particle& particle) { return particle.progress >= 1; });
  if (particles_.empty() || !manaBar_ || !manaBar_->IsActiveAndEnabled()) return Object().Destroy();

  // Anew in each frame, since the camera may move.
  const Matrix4 toLocal = Object().WorldToLocal();
  const Vector3 from =
      toLocal.TransformPoint(TileViewUtils::UIPositionFromWorldView(viewPosition_, Object()));
  const Vector3 to = toLocal.TransformPoint(manaBar_->AmountObject().Position());
  for (Particle& particle : particles_) Fly(particle, from, to);
}

// It gets faster as it closes in.
void HarvestManaOverlay::Fly(Particle& particle, Vector3 from, Vector3 to) {
  const float seconds = SceneClock().DeltaTime();
  particle.waitSeconds -= seconds;
  if (particle.waitSeconds > 0) return;

  // Dividing by what is left makes the steps grow. Over 360 units at 360 units/s, a frame of 0.1 s
  // adds 0.1 at the start, but 0.2 from halfway. The floor of 1 keeps the divisor above zero.
  const float distanceLeft = std::max(Distance(from, to) * (1 - particle.progress), 1.0f);
  particle.progress = std::min(particle.progress + travelSpeed_ * seconds / distanceLeft, 1.0f);
  particle.object->SetLocalPosition(from + (to - from) * particle.progress);
  particle.object->SetActive(particle.progress < 1);
  if (particle.progress >= 1) manaBar_->Glow();
}

REGISTER_COMPONENT(HarvestManaOverlay);

}  // namespace vorn
