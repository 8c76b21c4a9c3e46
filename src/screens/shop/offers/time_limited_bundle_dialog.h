// One offer for money, ui/shop/offers/dialog: what is in it, how long it stands, and its price. It
// closes when it has been bought.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "screens/shop/offers/offer.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class Countdown;
class Label;
class PortraitPanelSymbol;
class QVUIGrid;
struct ItemCounts;

class TimeLimitedBundleDialog : public BaseDialog {
 public:
  // Null for an offer that doesn't stand any more. A timeline's step may name a dialog of its own.
  static TimeLimitedBundleDialog* ShowInProgress(const std::optional<Offer>& offer,
                                                 std::string trafficSource);
  // For developers: any bundle, in the dialog that it would have. Its button only closes.
  static void ShowPreview(const config::InAppPurchaseBundle& bundle);

  void Close() override;

  void Declare(Settings& settings) override;

 protected:
  virtual void Setup(const Offer& offer);
  virtual void ShowItems(const std::vector<ItemCounts>& entries);

  Handle<QVUIGrid> items_;

 private:
  void HandlePurchaseConsumed(const std::string& skuId);

  void OnCreated() override;
  bool TrackEventsAutomatically() const override { return false; }
  std::string GetTrackingAppFunnelPage() const override { return "bundle_fullscreen"; }
  void AddTrackingParameters(AnalyticsParameters& parameters) const override;

  Handle<PortraitPanelSymbol> portrait_;
  Handle<SceneObject> countdownContainer_;
  Handle<Countdown> countdown_;
  Handle<Label> calloutText_, numberRemaining_, bundleDescription_;
  Handle<ButtonSymbol> buyButton_;

  std::optional<Offer> offer_;
  std::string trafficSource_;
  bool allowPurchases_ = true;
};

}  // namespace vorn
