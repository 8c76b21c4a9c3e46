/*
 * Opens the dialog for one offer, fills it and sells what it shows. ShowInProgress and ShowPreview
 * both pick the prefab through AddDialogOf and then call the virtual Setup, which passes the
 * contents on to the virtual ShowItems, so a derived dialog can change either step. The dialog
 * keeps its own copy of the offer, which the button, the purchase listener and the tracking read
 * later. It stays open while a purchase runs and closes when that is consumed, when the countdown
 * finishes, or when a tap finds the offer gone.
 */
#include "screens/shop/offers/time_limited_bundle_dialog.h"

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/logging/logger.h"
#include "model/offers/bundle_contents.h"
#include "model/offers/user_timeline.h"
#include "model/offers/user_timelines.h"
#include "model/profile/player_faction.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "screens/shop/offers/bundle_item.h"
#include "screens/shop/rewards/arrival.h"
#include "screens/shop/store/purchase_messages.h"
#include "screens/shop/store/vorn_iap.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/counters/countdown.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/faction_specific_component.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {
namespace {

// The dialog that the step of a timeline names for its offer, or the usual one.
TimeLimitedBundleDialog* AddDialogOf(const config::InAppPurchaseTimelineStep* step) {
  // A null step, or one that isn't for a bundle or names no dialog, leads to the usual dialog from
  // the UI config.
  const auto* offering = veskel::As<config::InAppPurchaseTimelineStepBundle>(step);
  return offering && offering->inProgressDialog()
             ? RootUI::AddDialogPrefab<TimeLimitedBundleDialog>(
                   Service<ResourceLoader>().Load<ObjectTemplate>(offering->inProgressDialog()))
             : RootUI::LoadShowDialog<TimeLimitedBundleDialog>(
                   &config::UIConfig::timeLimitedBundleDialog);
}

}  // namespace

TimeLimitedBundleDialog* TimeLimitedBundleDialog::ShowInProgress(const std::optional<Offer>& offer,
                                                                 std::string trafficSource) {
  // An offer may have been kept since it was collected, so it is checked again before anything is
  // opened. Callers must expect null here, when purchases are disabled, and when the dialog can't
  // be added.
  if (!offer || !offer->Stands()) return nullptr;
  if (Online().Context().device.resolve(Data().Features().disableIAPs)) return nullptr;
  const UserTimeline* timeline =
      offer->timelineId.empty() ? nullptr : User().Timelines().GetTimelineById(offer->timelineId);
  TimeLimitedBundleDialog* dialog = AddDialogOf(timeline ? timeline->StepTemplate() : nullptr);
  if (!dialog) return nullptr;
  dialog->trafficSource_ = std::move(trafficSource);
  dialog->Setup(*offer);
  return dialog;
}

void TimeLimitedBundleDialog::ShowPreview(const config::InAppPurchaseBundle& bundle) {
  const auto& steps = Data().inAppPurchaseBundleTimelineSteps;
  // The first step that offers this very bundle decides the dialog. The comparison is by address,
  // so the bundle must be the record from the game data and not a copy.
  const auto step = std::ranges::find_if(steps, [&](const auto& each) {
    const auto* offering = veskel::As<config::InAppPurchaseTimelineStepBundle>(each.get());
    return offering && offering->bundle() == &bundle;
  });
  TimeLimitedBundleDialog* dialog = AddDialogOf(step == steps.end() ? nullptr : step->get());
  if (!dialog) return;
  dialog->allowPurchases_ = false;
  // With neither an end nor a live variant, the countdown and the number remaining stay hidden.
  dialog->Setup({.bundle = &bundle});
}

void TimeLimitedBundleDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("portrait", portrait_);
  settings.Require("items", items_);
  settings.Require("countdownContainer", countdownContainer_);
  settings.Require("countdown", countdown_);
  settings.Require("calloutText", calloutText_);
  settings.Require("numberRemaining", numberRemaining_);
  settings.Require("bundleDescription", bundleDescription_);
  settings.Require("buyButton", buyButton_);
}

void TimeLimitedBundleDialog::OnCreated() {
  Listen(Service<VornIAP>().purchaseConsumed,
         [this](const std::string& skuId) { HandlePurchaseConsumed(skuId); });
  Listen(countdown_->finished, [this] { Close(); });
}

void TimeLimitedBundleDialog::Setup(const Offer& offer) {
  // The copy is needed because the button's handler, the purchase listener and the tracking run
  // after the caller's offer may be gone.
  offer_ = offer;
  if (DialogSymbol* frame = Frame()) frame->SetTitle(offer.Title());
  PopulateUtil::Activate(calloutText_, offer.Callout());
  PopulateUtil::Activate(bundleDescription_, offer.Description());
  PopulateUtil::Activate(numberRemaining_,
                         offer.live ? DescribePurchasesRemaining(*offer.live) : "");
  countdownContainer_->SetActive(offer.end.has_value());
  if (offer.end) countdown_->SetTargetTime(*offer.end);
  portrait_->SetTemplateForDialog(offer.bundle, offer.live ? &*offer.live : nullptr);
  SetUpFactionVisuals(Object(), offer.Faction() ? offer.Faction() : User().Faction().Faction());

  ShowItems(MakeDistinctItems(*offer.bundle));

  if (const config::InAppPurchaseSku* sku = offer.bundle->sku()) {
    buyButton_->SetText(Service<VornIAP>().GetPriceStr(*sku));
    // The offer is checked at the moment of the tap, as it may have ended while the dialog was
    // open. Then the dialog closes and the player is told that it was withdrawn. A preview closes
    // without a message.
    buyButton_->ResetOnClick(*this, [this] {
      if (allowPurchases_ && offer_->Stands()) return offer_->Buy(trafficSource_);
      Close();
      if (allowPurchases_) PurchaseMessages::ShowWithdrawn();
    });
  }
  AnalyticsParameters parameters;
  offer.AddParameters(parameters);
  TrackEvent("bundle.view", std::move(parameters));
}

void TimeLimitedBundleDialog::ShowItems(const std::vector<ItemCounts>& entries) {
  items_->Populate(entries, [](BundleItem& cell, const ItemCounts& entry) { cell.Setup(entry); });
  constexpr float kSecondsBetweenItems = 0.05f;
  float delay = 0;
  for (BundleItem* cell : items_->Cells<BundleItem>()) {
    // The wait is added to the one that the cell's template sets: the first cell gets 0 seconds
    // more, the second 0.05 and the third 0.1. A cell without an Arrival still takes up its turn.
    if (Arrival* arrival = cell->Object().Get<Arrival>()) arrival->delaySeconds += delay;
    delay += kSecondsBetweenItems;
  }
}

void TimeLimitedBundleDialog::HandlePurchaseConsumed(const std::string& skuId) {
  const bool closesForAny =
      Online().Context().IsFeatureEnabled(ClientFeatureType::AnyPurchaseClosesBundleDialog);
  // The listener is set up in OnCreated, before Setup has stored an offer, so offer_ may still be
  // empty.
  const bool isOurs = offer_ && offer_->bundle->sku_id == skuId;
  if (!closesForAny && !isOurs) return;
  Logger::InfoCh(LogChannels::IAP, "Closing the offer's dialog for", skuId);
  Close();
}

void TimeLimitedBundleDialog::Close() {
  // The countdown, a purchase and the button can each ask to close. This check keeps the close
  // event from being sent twice; it is sent by hand because automatic tracking is off for this
  // dialog.
  if (IsClosed()) return;
  BaseDialog::Close();
  TrackCloseEvent();
}

void TimeLimitedBundleDialog::AddTrackingParameters(AnalyticsParameters& parameters) const {
  BaseDialog::AddTrackingParameters(parameters);
  if (offer_) offer_->AddParameters(parameters);
  if (!trafficSource_.empty()) parameters["ig_traffic_source"] = trafficSource_;
}

REGISTER_COMPONENT(TimeLimitedBundleDialog);

}  // namespace vorn
