// The bubble over a producer that has something to collect, or the note that the stores are full;
// and what is seen of a harvest.
#include "config/game_data.h"
#include "config/operations/resources.h"
#include "content/sound/sound.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "screens/home/buildings/overlays/canvas_building_overlay_ui.h"
#include "screens/home/buildings/overlays/collected_overlays.h"
#include "screens/home/player_hud.h"
#include "session/session.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"
#include "ui/highlights/highlights_manager.h"
#include "ui/symbols/resource_amount_symbol.h"
#include "ui/symbols/resource_looks.h"
#include "view/highlights/world_highlights.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// The resource's own effect comes first, then the one for gold. The result may still be null,
// which ShowHarvest checks.
const config::MavelAsset* GetHarvestingEffect(const GameData& data, config::ResourceType type) {
  const config::ResourceTemplate* resource = GetResourceTemplateByType(data, type);
  const config::MavelAsset* own = resource ? resource->harvestingEffect() : nullptr;
  return own ? own : data.WorldConfig().goldHarvestingEffect();
}

// UpdateDisplay chooses between bubble, note and nothing, and is called whenever one of its inputs
// may have changed: by events, by moving in or out of view, and every few seconds. ShowHarvest
// plays the effects, set off by the harvest event rather than by the tap.
class HarvestBuildingOverlay : public CanvasBuildingOverlayUI {
 public:
  void Declare(Settings& settings) override {
    CanvasBuildingOverlayUI::Declare(settings);
    settings.Require("display", display_);
    settings.Require("displayFull", displayFull_);
    settings.Add("currencyIcons", currencyIcons_);
    settings.Add("collectedOverlay", collectedOverlay_);
    settings.Add("flight", flight_);
  }

 private:
  void Begin(TileEntity& building) override {
    harvestable_ = building.FindComponent<ResourceHarvestEntity>();
    if (!harvestable_) return Object().Destroy();
    Listen(harvestable_->onHarvest, [this](auto&, int32_t amount) {
      UpdateDisplay();
      ShowHarvest(amount);
    });
    // This and the user's resources are answered at once, instead of at the next slow refresh up
    // to 5 seconds later.
    Listen(building.Building()->workStarted, [this](auto*) { UpdateDisplay(); });
    Listen(User().resources.changed, [this](auto&&...) { UpdateDisplay(); });
    // The key is made of the upgrade path and not of the entity, so producers of the same path
    // share it.
    HighlightsManager::SetHighlightKeyForObject(
        *display_, "harvest:" + building.TemplateAsBuilding()->buildingUpgradePath_id);
    for (Sprite* icon : currencyIcons_) ShowResourceIcon(icon, harvestable_->ResourceType());
    UpdateDisplay();
  }

  void OnFrame() override {
    CanvasBuildingOverlayUI::OnFrame();
    // Production grows with time and no event listened to here tells of it, so it is looked at now
    // and then.
    if (refresh_.IsDue()) UpdateDisplay();
  }

  void SetInViewablePosition(bool viewable) override {
    // Skips the work when nothing changes. Otherwise the base class has to store the new value
    // first, because UpdateDisplay reads it back.
    if (viewable == IsInViewablePosition()) return;
    CanvasBuildingOverlayUI::SetInViewablePosition(viewable);
    UpdateDisplay();
  }

  void OnTap() override {
    WorldHighlights::PanBackFrom(TrackingEntity()->Id());
    // A press that reports false may mean that the display was out of date, so it is read again at
    // once.
    if (!harvestable_->PressedOnCanvasView()) UpdateDisplay();
  }

  void UpdateDisplay() {
    // A change of visibility can call this before Begin has found the producer.
    if (!harvestable_) return;
    // At most one of the two is shown. A reached cap alone isn't enough for the note: there must
    // also be something to harvest.
    const bool shown = IsInViewablePosition() && harvestable_->HasProducedEnoughForHarvesting();
    const bool full = harvestable_->ResourceCapReached();
    display_->SetActive(shown && !full);
    displayFull_->SetActive(shown && full);
  }

  void ShowHarvest(int32_t amount) const {
    WorldView* view = WorldView::Current();
    TileEntity& building = harvestable_->Entity();
    const config::ResourceType type = harvestable_->ResourceType();
    const config::MavelAsset* effect = GetHarvestingEffect(building.World().Data(), type);
    // Loading the effect is also the condition for the rest: if it fails, there is no sound,
    // amount or flight either.
    if (!view || !effect || !LoadInto(&view->Object(), effect, building.ViewPosition())) return;

    Service<Sound>().PostEvent("gold_collect");
    if (auto* floating = view->AddOverlayUiPrefab<ResourceFloatingOverlay>(collectedOverlay_)) {
      floating->AnimateFor(building, type, amount);
    }
    // Without a HUD, or a purse for this type, the icons don't fly, but the amount has still risen
    // over the building.
    const ResourceAmountSymbol* purse =
        PlayerHud::Find() ? PlayerHud::Find()->Purse(type) : nullptr;
    if (auto* flight = purse ? view->AddOverlayUiPrefab<ResourceFlight>(flight_) : nullptr) {
      // The icons start at this overlay, not at the building's centre.
      flight->Fly(type, Object(), purse->Object());
    }
  }

  Handle<SceneObject> display_, displayFull_;
  std::vector<Handle<Sprite>> currencyIcons_;
  Handle<const ObjectTemplate> collectedOverlay_, flight_;

  // Not owned: it belongs to the building. Null until Begin.
  ResourceHarvestEntity* harvestable_ = nullptr;
  SlowRefresh refresh_;
};

}  // namespace

REGISTER_COMPONENT(HarvestBuildingOverlay);

}  // namespace vorn
