/*
 * Reports each stage of a purchase to analytics and to the logs. RecordStart describes what is
 * about to be bought, RecordDeferral an order awaiting approval, and RecordPurchase what the
 * server has accepted, which it also counts in the player's figures. The two Report functions
 * write failures to logs. Analytics parameters are gathered in one map, where values that aren't
 * known are mostly left out.
 */
#include "screens/shop/store/purchase_records.h"

#include <fmt/format.h>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/offers/honoured_purchase.h"
#include "model/offers/user_timeline.h"
#include "model/offers/user_timelines.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_profile.h"
#include "platform/analytics/analytics.h"
#include "records/config/live.h"
#include "screens/shop/store/store_prices.h"
#include "session/client.h"
#include "session/session.h"
#include "system/remote_log/logstash_logger.h"

namespace vorn {
namespace {

using commands::PurchaseResult;

// A new name here would lose what devices have already noted, and TrackHonoured relies on that to
// tell a first payment.
constexpr char kHasMadeIapBefore[] = "HasMadeIAPBefore";  // in the device's preferences

void AddLocalPrice(AnalyticsParameters& parameters, const SkuDetails* details) {
  // Without the store's details both keys are left out, so a missing price can't be mistaken for a
  // price of zero.
  if (!details) return;
  parameters["iap_local_paid"] = details->priceValue;
  parameters["iap_local_currency"] = details->currencyCode;
}

void AddOffersOf(AnalyticsParameters& parameters, const commands::ConsumePurchaseResult& purchase) {
  // A timeline is looked for only when the purchase names no limited bundle, so one purchase isn't
  // put down to both.
  const UserTimeline* timeline = purchase.timeLimitedBundleId.empty()
                                     ? User().Timelines().GetTimelineOffering(purchase)
                                     : nullptr;
  if (timeline) AddBundleParameters(parameters, &timeline->Template(), timeline->StepTemplate());
  const auto isIt = [&](const auto& offer) { return offer.id == purchase.timeLimitedBundleId; };
  AddTimeLimitedBundleParameters(parameters,
                                 Find(Online().Context().Live().timeLimitedBundles, isIt));
}

void TrackHonoured(AnalyticsParameters& parameters, int32_t cents) {
  Service<Analytics>().TrackEvent("iap.consume", parameters);
  // Cents become whole units here: 499 is sent as 4.99.
  Analytics::TrackFBPurchase(static_cast<float>(cents) / 100, parameters);
  Preferences& preferences = Client::Instance().machine.preferences;
  // A first payment needs both signs: the player's total equals this purchase alone, and the
  // device has noted none. With 499 cents paid a total of 499 passes and 998 doesn't. A second
  // account on the same device is held back by the device's note.
  if (User().Stats().GetStat("iap-spend") == cents && preferences.GetInt(kHasMadeIapBefore) == 0) {
    Analytics::TrackFBEvent("FirstPayment", parameters);
  }
  // Set only after the check above, which would otherwise never pass.
  preferences.SetInt(kHasMadeIapBefore, 1);
  preferences.Save();
}

void SendToRemoteLog(const std::string& message, LogFields fields) {
  // Without a remote log the message is dropped.
  if (LogstashLogger* remoteLog = LogstashLogger::Instance()) {
    remoteLog->SendWithStandardFields(message, std::move(fields));
  }
}

}  // namespace

void PurchaseRecords::RecordStart(const config::InAppPurchaseBundle& bundle,
                                  const VornIAP::Origin& origin, const StorePrices& prices) {
  // The product is used unchecked; StartPurchase has already turned away bundles that have none.
  const int32_t cents = bundle.sku()->nominalUsdCentsValue;
  AnalyticsParameters parameters{{"iap_bundle", bundle.id}, {"iap_sku", bundle.sku_id}};
  if (const UserTimeline* timeline = origin.timeline) {
    parameters["iap_timeline"] = timeline->Template().id;
    if (const std::optional<DateTime> next = timeline->NextEvent()) {
      // What is sent is the time left until the timeline's next event, in seconds with fractions,
      // and not the time that has passed.
      const std::chrono::duration<double> left = *next - Online().Context().Now();
      parameters["ig_time_taken"] = fmt::to_string(left.count());
    }
    AddBundleParameters(parameters, &timeline->Template(), timeline->StepTemplate());
  }
  AddTimeLimitedBundleParameters(parameters, origin.offer);
  if (!origin.trafficSource.empty()) parameters["ig_traffic_source"] = origin.trafficSource;
  parameters["iap_usd_cents"] = std::to_string(cents);

  // A product whose price the store hasn't told is logged as an error, but the purchase goes on
  // and the event is sent without the local price.
  const SkuDetails* details = prices.Find(bundle.sku_id);
  AddLocalPrice(parameters, details);
  if (!details) {
    Logger::ErrorCh(LogChannels::IAP, 73, "Non fatal error: Didn't get SKU details for",
                    bundle.sku_id, "in" + prices.KnownIds());
  }
  Service<Analytics>().TrackEvent("iap.buy", parameters);
  // This event gets the amount as its own argument and no parameters.
  Analytics::TrackFBEvent("fb_mobile_initiated_checkout", {}, static_cast<float>(cents) / 100);
}

void PurchaseRecords::RecordDeferral(const StoreOrder& order) {
  // There is no price or bundle here, as the order tells only the product and perhaps an order id.
  AnalyticsParameters parameters{{"iap_sku", order.sku}};
  if (!order.orderId.empty()) parameters["iap_order_id"] = order.orderId;
  Service<Analytics>().TrackEvent("iap.deferred", parameters);
}

void PurchaseRecords::RecordPurchase(const commands::ConsumePurchaseResult& purchase,
                                     const StorePrices& prices) {
  // Purchases with another result are only logged: they reach neither analytics nor the player's
  // figures.
  if (purchase.result != PurchaseResult::ACCEPTED) {
    return Logger::WarnCh(LogChannels::IAP, "consumePurchase on purchase with result",
                          purchase.result);
  }
  AnalyticsParameters parameters{{"iap_sku", purchase.sku}};
  // The server may name the product by the store's id, and FindProduct understands both.
  const config::InAppPurchaseSku* sku = FindProduct(purchase.sku);
  if (sku) {
    // The copy carries the config's id, because the steps below look things up by it. The original
    // stays as the server sent it, for the parameters further down.
    commands::ConsumePurchaseResult byConfigId = purchase;
    byConfigId.sku = sku->id;
    parameters["iap_usd_cents"] = std::to_string(sku->nominalUsdCentsValue);
    AddOffersOf(parameters, byConfigId);  // before the purchase ends them
    AddLocalPrice(parameters, prices.Find(sku->id));
    // Counted before TrackHonoured runs, which reads the player's spending to tell a first
    // payment.
    CountHonouredPurchase(User(), byConfigId);
  } else {
    Logger::ErrorCh(LogChannels::IAP, 41, "OnConsume sku not found", purchase.sku);
  }
  if (!purchase.bundleId.empty()) parameters["iap_bundle"] = purchase.bundleId;
  if (!purchase.transactionId.empty()) parameters["iap_order_id"] = purchase.transactionId;
  // An unknown product is still reported, with an amount of 0, though it hasn't been counted for
  // the player.
  TrackHonoured(parameters, sku ? sku->nominalUsdCentsValue : 0);
}

void PurchaseRecords::ReportFailedPayment(int32_t errorCode, const std::string& message) {
  const std::string report = fmt::format("Got OnPurchaseFailedEvent {} {}", errorCode, message);
  // Codes of 0 and below go to the remote log, while 1 and above only cause a local warning.
  errorCode < 1 ? SendToRemoteLog(report, {{"errorCode", "71"}})
                : Logger::WarnCh(LogChannels::IAP, report);
}

void PurchaseRecords::ReportFailedValidation(const commands::RespConsumePurchase& response,
                                             bool showedDialog) {
  // The same texts serve the message and its fields, so the two can't disagree.
  const std::string result(Name(response.result));
  const std::string retry = AnalyticsFlag(response.retry);
  const std::string showError = AnalyticsFlag(response.showError);
  // Whether a dialog was shown is sent apart from showError, as OnConsumeFinished also shows one
  // for a rejection without that flag.
  SendToRemoteLog(fmt::format("Purchase Validation Failed, result={} retry={} showError={}", result,
                              retry, showError),
                  {{"errorCode", "70"},
                   {"purchaseRetry", retry},
                   {"purchaseDidShowErrorDialog", AnalyticsFlag(showedDialog)},
                   {"purchaseResult", result},
                   {"purchaseShowError", showError}});
}

}  // namespace vorn
