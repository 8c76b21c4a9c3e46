// The home HUD's tile that turns through what is offered for money, ui/shop/offers/hud_tile.

#include <vector>

#include "config/game_data.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "model/offers/user_recommended_bundles.h"
#include "model/offers/user_timelines.h"
#include "model/profile/player_faction.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "screens/shared/hud/live_tile.h"
#include "screens/shared/portraits/load_portrait.h"
#include "screens/shop/offers/offer.h"
#include "screens/shop/offers/time_limited_bundle_dialog.h"
#include "session/session.h"
#include "ui/counters/countdown.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {
namespace {

// A time of zero or less in the config would make OnFrame switch on every frame, so it gives way
// to the default.
float PositiveOr(float seconds, float otherwise) {
  return seconds > 0 ? seconds : otherwise;
}

}  // namespace

// Holds a copy of the current offers and shows one at a time. ShowCurrent collects them anew and
// starts from the first, OnFrame moves on when the switch time has run out, and a tap opens the
// one that shown_ points to.
class InAppPurchaseBundleButton : public LiveTile {
 public:
  void Declare(Settings& settings) override {
    LiveTile::Declare(settings);
    settings.Add("headline", headline_);
    settings.Action("BundleClicked", this, &InAppPurchaseBundleButton::BundleClicked);
  }

 private:
  void OnCreated() override {
    LiveTile::OnCreated();
    if (!Session::HasProfile()) return;
    Listen(User().Timelines().updated, [this] { LookAgain(); });
    Listen(User().RecommendedBundles().updated, [this] { LookAgain(); });
  }

  void OnFrame() override {
    secondsUntilNextSwitch_ -= SceneClock().DeltaTime();
    LiveTile::OnFrame();
    // With 3 offers the index goes 0, 1, 2 and back to 0. The check for an empty list must stay,
    // since the remainder by a size of 0 is undefined.
    if (secondsUntilNextSwitch_ <= 0 && !offers_.empty()) Show((shown_ + 1) % offers_.size());
  }

  float ShowCurrent() override {
    // The new list may be shorter than the old one, so Show(0) has to bring shown_ back into
    // range. For an empty list shown_ keeps its old value, which is why its readers check the list
    // first.
    offers_ = CollectOffers();
    switchRoot_->SetActive(!offers_.empty());
    if (!offers_.empty()) Show(0);
    return PositiveOr(Data().UIConfig().bundleHUDRefreshTimeInSeconds, 60);
  }

  void Show(size_t index) {
    shown_ = index;
    secondsUntilNextSwitch_ = PositiveOr(Data().UIConfig().bundleHUDSwitchTimeInSeconds, 10);
    const Offer& offer = offers_[index];
    PopulateUtil::Populate(headline_, offer.Headline());
    countdown_->Object().SetActive(offer.end.has_value());
    if (offer.end) countdown_->SetTargetTime(*offer.end);
    const auto* own = offer.bundle->buttonPortrait();
    LoadPortraitInto(buttonImage_, PortraitOf(own ? own : offer.bundle->uiImage()));
    SetUpFactionVisuals(Object(), offer.Faction() ? offer.Faction() : User().Faction().Faction());
  }

  void BundleClicked() {
    AnalyticsParameters parameters;
    if (!offers_.empty()) {
      const Offer& offer = offers_[shown_];
      offer.AddParameters(parameters);
      // No dialog means that the offer can't be opened now, so the tile collects its offers again.
      // The parameters are filled in before that, as the reference into offers_ may not outlive
      // it. The tap is tracked in either case.
      if (!TimeLimitedBundleDialog::ShowInProgress(offer, "hud_button")) LookAgain();
    }
    TrackEvent(Online().Context(), "bundle.click", std::move(parameters));
  }

  Handle<Label> headline_;

  std::vector<Offer> offers_;
  size_t shown_ = 0;
  float secondsUntilNextSwitch_ = 0;
};

REGISTER_COMPONENT(InAppPurchaseBundleButton);

}  // namespace vorn
