// The health of a building while it repairs itself.
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/entity/tile_entity.h"
#include "view/anchors/world_tracking_ui.h"

namespace vorn {
namespace {

// Health is read anew in each late frame, so the bar follows the repair without listening to an
// event. The overlay ends itself once nothing is left to repair.
class RepairingOverlay : public WorldTrackingUI {
 public:
  void Declare(Settings& settings) override {
    WorldTrackingUI::Declare(settings);
    settings.Require("barForeground", barForeground_);
    settings.Require("lowHealthColor", lowHealthColor_);
    settings.Require("highHealthColor", highHealthColor_);
    settings.Require("highHealthThreshold", highHealthThreshold_);
  }

 private:
  void OnLateFrame() override {
    WorldTrackingUI::OnLateFrame();
    if (!TrackingEntity()) return;
    const float health = TrackingEntity()->Status().HealthRatio();
    // The return matters: after Destroy() the bar must not be touched again. A ratio above 1
    // counts as full too.
    if (health >= 1) return Object().Destroy();
    // The comparison is strict: with a threshold of 0.5, a health of exactly 0.5 still gets the
    // low colour.
    barForeground_->SetColor(health > highHealthThreshold_ ? highHealthColor_ : lowHealthColor_);
    barForeground_->SetFillAmount(health);
  }

  Handle<Sprite> barForeground_;
  Color lowHealthColor_, highHealthColor_;
  float highHealthThreshold_ = 0;  // a share of full health
};

}  // namespace

REGISTER_COMPONENT(RepairingOverlay);

}  // namespace vorn
