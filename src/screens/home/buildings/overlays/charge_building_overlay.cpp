// The gauge of a building that can be charged: how strong its charge is, and how long it lasts.
#include <algorithm>
#include <string>
#include <vector>

#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "records/config/entity.h"
#include "screens/home/buildings/overlays/canvas_building_overlay_ui.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/entity_building_charges.h"
#include "ui/labels/populate_util.h"

namespace vorn {
namespace {

// The last one serves for all higher counts.
template <class T>
T EntryForCharges(const std::vector<T>& list, int32_t charges, T otherwise) {
  // Must come first: for an empty list size() - 1 would wrap round to a huge index.
  if (list.empty()) return otherwise;
  // With three entries, 5 charges give index 2 and -1 gives index 0. Negative counts are raised to
  // 0 before the cast, which would make them huge.
  return list[std::min(static_cast<size_t>(std::max(charges, 0)), list.size() - 1)];
}

// Colour and icon follow the charges' changed event, while the fill and the time left are set anew
// each frame. Begin finds the charges that all the other methods read.
class ChargeBuildingOverlay : public CanvasBuildingOverlayUI {
 public:
  void Declare(Settings& settings) override {
    CanvasBuildingOverlayUI::Declare(settings);
    settings.Require("display", display_);
    settings.Require("timeLeftContainer", timeLeftContainer_);
    settings.Require("timeLeftLabel", timeLeftLabel_);
    settings.Require("fillSprite", fillSprite_);
    settings.Require("iconSprite", iconSprite_);
    settings.Require("chargeColors", chargeColors_);
    settings.Add("iconSpriteNames", iconSpriteNames_);
  }

 private:
  void Begin(TileEntity& building) override {
    charges_ = building.FindComponent<EntityBuildingCharges>();
    // charges_ stays null here, which OnFrame checks.
    if (!charges_) return Object().Destroy();
    // The event tells only of later changes, so the present level is shown by hand right after.
    Listen(charges_->changed, [this] { ShowLevel(); });
    ShowLevel();
    ShowTimeLeft();
  }

  void OnFrame() override {
    CanvasBuildingOverlayUI::OnFrame();
    if (charges_) ShowTimeLeft();
  }

  void OnTap() override { SelectBuilding(charges_->Entity()); }

  void ShowLevel() {
    const int32_t level = charges_->Charges();
    // Without colours in the template both sprites become fully transparent.
    const Color color = EntryForCharges(chargeColors_, level, Color{0, 0, 0, 0});
    // Falls back to the sprite's present name, so a template without names keeps its icon.
    iconSprite_->SetSprite(EntryForCharges(iconSpriteNames_, level, iconSprite_->SpriteName()));
    iconSprite_->SetColor(color);
    fillSprite_->SetColor(color);
  }

  void ShowTimeLeft() {
    // Hidden while the building is being worked on, even if it holds a charge.
    display_->SetActive(IsInViewablePosition() && !charges_->Entity().Building()->WorkInProgress());
    const config::BuildingCharge* charge = charges_->GetCurrentCharge();
    const TimeSpan left = charges_->GetChargeTimeRemaining();
    // 0 stands for no charge, and keeps the division below from dividing by zero. With 900 of 3600
    // seconds left the gauge is filled to 0.25.
    const auto duration = static_cast<float>(charge ? charge->durationSeconds : 0);
    fillSprite_->SetFillAmount(duration > 0 ? std::chrono::duration<float>(left).count() / duration
                                            : 0);
    timeLeftContainer_->SetActive(charge != nullptr);
    // Without a charge the label keeps its old text, unseen because its container is off.
    if (charge) PopulateUtil::Populate(timeLeftLabel_, left);
  }

  Handle<SceneObject> display_, timeLeftContainer_;
  Handle<Label> timeLeftLabel_;
  Handle<Sprite> fillSprite_, iconSprite_;
  std::vector<Color> chargeColors_;  // both by the number of charges, from 0
  std::vector<std::string> iconSpriteNames_;

  // Not owned: it belongs to the building. Null until Begin has found it.
  EntityBuildingCharges* charges_ = nullptr;
};

}  // namespace

REGISTER_COMPONENT(ChargeBuildingOverlay);

}  // namespace vorn
