/*
 * Runs in-app purchases from the price list to the server's verdict. Initialise hands the
 * configured products to the store plugin and listens to its events; the inventory that comes back
 * fills prices_ and brings up purchases that are still open. StartPurchase asks the server first,
 * and PayIfAccepted lets the store take the payment once the server hasn't refused. Paid orders,
 * fresh or still open, go to Consume, which keeps them in unanswered_ until the server has replied
 * to their receipt. OnConsumeFinished then turns the reply into analytics, dialogs and log
 * entries.
 */
#include "screens/store/vorn_iap.h"

#include <fmt/format.h>

#include <stdexcept>

#include "config/environment/environment_values.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/time/device_clock.h"
#include "model/offers/honoured_purchase.h"
#include "model/offers/user_timeline.h"
#include "model/offers/user_timelines.h"
#include "model/profile/player_info.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_profile.h"
#include "platform/analytics/analytics.h"
#include "records/config/live.h"
#include "records/record.h"
#include "screens/store/purchase_messages.h"
#include "session/client.h"
#include "session/session.h"
#include "system/remote_log/logstash_logger.h"
#include "ui/dialogs/offline_utils.h"

namespace vorn {
namespace {

using commands::PurchaseResult;

constexpr auto kIap = LogChannels::IAP;
// Counted from the last tap that wasn't itself dropped: of taps at 0 s, 1.5 s and 2.5 s, the first
// and the third get through.
constexpr std::chrono::seconds kDoubleTap{2};
constexpr float kPreCheckSeconds = 0.25f;  // at least, so that the curtain doesn't flicker
constexpr char kHasMadeIapBefore[] = "HasMadeIAPBefore";  // in the device's preferences

// Products whose store id resolves to nothing are left out, so an empty list means that there is
// nothing to sell here, and Initialise stops.
std::vector<StoreProduct> GetStoreProducts() {
  std::vector<StoreProduct> products;
  for (const config::InAppPurchaseSku& sku : Data().inAppPurchaseSkus) {
    const std::string storeId = Resolve(sku.googlePlaySku, "");
    if (!storeId.empty()) products.push_back({sku.id, storeId, sku.name, sku.nominalUsdCentsValue});
  }
  return products;
}

// By the config's id, or else by the store's.
const config::InAppPurchaseSku* FindProduct(const std::string& id) {
  if (const auto* sku = Data().GetInAppPurchaseSkuById(id)) return sku;
  // An empty id must not reach the comparison, or it would match the first product whose store id
  // resolves to nothing.
  return Find(Data().inAppPurchaseSkus,
              [&](const auto& sku) { return !id.empty() && Resolve(sku.googlePlaySku, "") == id; });
}

// Without details the event simply goes out with no local price; the nominal price in US cents is
// added by the callers and doesn't depend on this.
void AddLocalPrice(AnalyticsParameters& parameters, const SkuDetails* details) {
  if (!details) return;
  parameters["iap_local_paid"] = details->priceValue;
  parameters["iap_local_currency"] = details->currencyCode;
}

// The timeline is looked up by the config's id, so purchase.sku must have been translated from the
// store's id before. It must also still be in progress, which is why this can't wait until the
// purchase has been counted.
void AddOffersOf(AnalyticsParameters& parameters, const commands::ConsumePurchaseResult& purchase) {
  if (const UserTimeline* timeline =
          User().Timelines().GetInProgressTimelineWithSKU(purchase.sku)) {
    AddBundleParameters(parameters, &timeline->Template(), timeline->StepTemplate());
  }
  const auto isIt = [&](const auto& offer) { return offer.id == purchase.timeLimitedBundleId; };
  AddTimeLimitedBundleParameters(parameters,
                                 Find(Online().Context().Live().timeLimitedBundles, isIt));
}

void TrackHonoured(AnalyticsParameters& parameters, int32_t cents) {
  Service<Analytics>().TrackEvent("iap.consume", parameters);
  // Cents become whole units here: 499 is tracked as 4.99.
  Analytics::TrackFBPurchase(static_cast<float>(cents) / 100, parameters);
  Preferences& preferences = Client::Instance().machine.preferences;
  // Both tests must hold for a first payment: the account's whole spending equals this one
  // purchase, and this device has not recorded one yet. With a purchase of 499, a stat of 499
  // passes, while 998 shows that something was bought earlier.
  if (User().Stats().GetStat("iap-spend") == cents && preferences.GetInt(kHasMadeIapBefore) == 0) {
    Analytics::TrackFBEvent("FirstPayment", parameters);
  }
  // Set after the test above, which could otherwise never pass.
  preferences.SetInt(kHasMadeIapBefore, 1);
  preferences.Save();
}

void SendToRemoteLog(const std::string& message, LogFields fields) {
  if (LogstashLogger* remoteLog = LogstashLogger::Instance()) {
    remoteLog->SendWithStandardFields(message, std::move(fields));
  }
}

// The dialog flag is reported apart from the server's showError, because a rejected purchase
// brings up the dialog even when showError is off.
void ReportFailedValidation(const commands::RespConsumePurchase& response, bool showedDialog) {
  const std::string result(Name(response.result));
  const std::string retry = AnalyticsFlag(response.retry);
  const std::string showError = AnalyticsFlag(response.showError);
  SendToRemoteLog(fmt::format("Purchase Validation Failed, result={} retry={} showError={}", result,
                              retry, showError),
                  {{"errorCode", "70"},
                   {"purchaseRetry", retry},
                   {"purchaseDidShowErrorDialog", AnalyticsFlag(showedDialog)},
                   {"purchaseResult", result},
                   {"purchaseShowError", showError}});
}

}  // namespace

// ---- The store and its prices ----

void VornIAP::Initialise() {
  std::vector<StoreProduct> products = GetStoreProducts();
  if (products.empty()) {
    return Logger::InfoCh(kIap, "Not initializing IAP, no SKUs for this platform");
  }
  Logger::InfoCh(kIap, "Initialize", store_ != nullptr);
  // A repeated call keeps the store and its subscriptions, so no handler is registered twice; it
  // just asks for the inventory again. If billing isn't supported yet, the query is left to the
  // billingSupported handler.
  if (store_) {
    if (billingSupported_) store_->QueryInventory();
    return;
  }
  store_ = StorePlugin::Find();
  if (!store_) return Logger::InfoCh(kIap, "There is no store for this environment");
  for (const StoreProduct& product : products) Logger::InfoCh(kIap, "Map SKU", product.storeId);
  // The handlers must be in place before Init, or an event that it raises straight away would be
  // lost.
  ListenToStore();
  store_->Init(std::move(products), Client::Instance().settings.simulateAskToBuyInSandbox.Get());
}

// Each handler captures this object, and the subscriptions are kept in a member so that they last
// beyond this call.
void VornIAP::ListenToStore() {
  const auto on = [this](auto& event, auto handler) {
    subscriptions_.push_back(event.Subscribe(std::move(handler)));
  };
  on(store_->billingSupported, [this] {
    // MayPurchase turns everybody away until this has been set. The query that follows brings both
    // the prices and the open purchases.
    billingSupported_ = true;
    Logger::InfoCh(kIap, "Querying inventory of IAPs");
    store_->QueryInventory();
  });
  on(store_->billingNotSupported, [this](const std::string& message) {
    billingSupported_ = false;
    Logger::WarnCh(kIap, "Got OnBillingNotSupportedEvent", message);
  });
  on(store_->queryInventorySucceeded, std::bind_front(&VornIAP::OnInventory, this));
  on(store_->queryInventoryFailed, [](const std::string& message) {
    Logger::WarnCh(kIap, "Got OnQueryInventoryFailedEvent", message);
  });
  on(store_->purchaseSucceeded, std::bind_front(&VornIAP::OnPurchaseSucceeded, this));
  on(store_->purchaseDeferred, std::bind_front(&VornIAP::OnPurchaseDeferred, this));
  on(store_->purchaseFailed, std::bind_front(&VornIAP::OnPurchaseFailed, this));
  on(store_->consumeSucceeded, [](const StoreOrder& order) {
    Logger::LogCh(kIap, "Got OnConsumeSucceededEvent", order.Describe());
  });
  on(store_->consumeFailed,
     [](const std::string& message) { Logger::WarnCh(kIap, "Got OnConsumeFailedEvent", message); });
}

void VornIAP::OnInventory(const StoreInventory& inventory) {
  Logger::InfoCh(
      kIap, "Got OnQueryInventorySucceededEvent, with open purchases:", inventory.purchases.size());
  // Works through the config rather than the answer, so that products the store knows nothing
  // about get logged. Such a product keeps the details of an earlier query, if there was one.
  for (const config::InAppPurchaseSku& sku : Data().inAppPurchaseSkus) {
    if (const auto found = inventory.details.find(sku.id); found != inventory.details.end()) {
      Logger::InfoCh(kIap, "SKU", sku.id, "price=", found->second.price);
      prices_[sku.id] = found->second;
    } else {
      Logger::WarnCh(kIap, "SKU", sku.id, "has NO details");
    }
  }
  // These were begun at the store but not finished there, for example because the app ended in
  // between. They take the same way to the server as a fresh purchase.
  for (const StoreOrder& order : inventory.purchases) Consume(order);
}

const SkuDetails* VornIAP::FindDetails(const std::string& skuId) const {
  const auto found = prices_.find(skuId);
  return found == prices_.end() ? nullptr : &found->second;
}

// The store's own text is preferred, as it is in the currency the player pays in. Until the
// inventory has arrived, or if the text is empty, the nominal price in dollars stands in.
std::string VornIAP::GetPriceStr(const config::InAppPurchaseSku& sku) const {
  const SkuDetails* details = FindDetails(sku.id);
  return details && !details->price.empty() ? details->price : FormatUsd(sku.nominalUsdCentsValue);
}

// ---- Up to the payment ----

void VornIAP::StartPurchase(const config::InAppPurchaseBundle& bundle, const Origin& origin) {
  if (!MayPurchase()) return;
  // TrackStart dereferences the product without a check and relies on this one.
  if (!bundle.sku()) return Logger::ErrorCh(kIap, 73, "The bundle", bundle.id, "has no product");
  hasStartedPurchase_ = true;
  // The request is made before the tracking and the flush, so that the flush can take it along.
  const auto preCheck = StartPurchaseCommand::Request(Online(), *this, bundle, origin.offer);
  TrackStart(bundle, origin);
  curtain_.Show(TransitionType::QuickLoad);
  Online().FlushASAP();
  // The routine runs on after this method has returned, so it gets its own copy of the product's
  // id instead of a reference into the bundle.
  Session::Instance().Start(PayIfAccepted(preCheck, bundle.sku_id));
}

bool VornIAP::MayPurchase() {
  const DateTime now = DeviceClock::Now();
  // A clock that was set back must not bar purchases until it has caught up.
  if (now >= lastStartPurchaseTime_ && now < lastStartPurchaseTime_ + kDoubleTap) return false;
  // Noted before the checks below, so that a double tap on a refused purchase doesn't bring up the
  // same message twice.
  lastStartPurchaseTime_ = now;

  if (Online().Context().IsFeatureEnabled(ClientFeatureType::CanBanIAP) &&
      User().Info().iapBanned) {
    PurchaseMessages::ShowBanned();
    return false;
  }
  // The store at hand must be the very one that Initialise subscribed to; another would take the
  // payment without anyone here listening for its result.
  if (!billingSupported_ || StorePlugin::Find() != store_) {
    PurchaseMessages::ShowNotSupported();
    return false;
  }
  return true;
}

void VornIAP::TrackStart(const config::InAppPurchaseBundle& bundle, const Origin& origin) const {
  const int32_t cents = bundle.sku()->nominalUsdCentsValue;
  AnalyticsParameters parameters{{"iap_bundle", bundle.id}, {"iap_sku", bundle.sku_id}};
  if (const UserTimeline* timeline = origin.timeline) {
    parameters["iap_timeline"] = timeline->Template().id;
    // This is the time left until the timeline's next event, in seconds: an event 90.5 seconds
    // away gives 90.5. A timeline without a next event leaves the parameter out.
    if (const std::optional<DateTime> next = timeline->NextEvent()) {
      const std::chrono::duration<double> left = *next - Online().Context().Now();
      parameters["ig_time_taken"] = fmt::to_string(left.count());
    }
    AddBundleParameters(parameters, &timeline->Template(), timeline->StepTemplate());
  }
  AddTimeLimitedBundleParameters(parameters, origin.offer);
  if (!origin.trafficSource.empty()) parameters["ig_traffic_source"] = origin.trafficSource;
  parameters["iap_usd_cents"] = std::to_string(cents);

  const SkuDetails* details = FindDetails(bundle.sku_id);
  AddLocalPrice(parameters, details);
  // Missing details don't stop the purchase. The log lists the ids that do have details, which
  // tells an empty inventory from a single missing product.
  if (!details) {
    std::string known;
    for (const auto& [id, each] : prices_) known += " " + id;
    Logger::ErrorCh(kIap, 73, "Non fatal error: Didn't get SKU details for", bundle.sku_id,
                    "in" + known);
  }
  Service<Analytics>().TrackEvent("iap.buy", parameters);
  Analytics::TrackFBEvent("fb_mobile_initiated_checkout", {}, static_cast<float>(cents) / 100);
}

// The curtain is already up when this begins. The two waits come one after the other, so the
// longer one decides: a reply after 0.1 s is acted on at about 0.25 s, one after 3 s at about 3 s.
FrameRoutine VornIAP::PayIfAccepted(VornServiceResult preCheck, std::string skuId) {
  using Status = commands::RespStartPurchase::StartPurchaseStatus;
  co_await Seconds(kPreCheckSeconds);
  co_await preCheck.Wait();
  const VornServiceResp* reply = preCheck.Response();
  // Just this one status counts as a refusal. A reply with another status, or with no
  // startPurchase part, lets the payment go ahead, while no reply at all is treated as being
  // offline.
  const bool refused = reply && reply->startPurchase &&
                       reply->startPurchase->status == Status::BundleNotAvailable;
  if (!reply || refused) {
    curtain_.Release();
    Logger::InfoCh(kIap, "Not continuing with purchase as StartPurchaseCommand wasn't happy");
    if (refused) {
      PurchaseMessages::ShowWithdrawn();
    } else {
      OfflineUtils::ShowOfflineDialog();
    }
    co_return;
  }
  // Stays up while the store is busy; the handlers for a succeeded, deferred or failed purchase
  // release it.
  curtain_.Show(TransitionType::QuickLoad);
  store_->PurchaseProduct(skuId, User().clide);
}

void VornIAP::OnPurchaseSucceeded(const StoreOrder& order) {
  Logger::LogCh(kIap, "purchase succeeded event", order.Describe());
  curtain_.Release();
  // Worth a warning but no reason to stop: the order is paid, so its receipt must still reach the
  // server.
  if (!hasStartedPurchase_) {
    Logger::WarnCh(kIap, 40, "Got OnPurchaseSucceededEvent without purchase in progress!");
  }
  // Thrown before Consume, so the order is neither remembered in unanswered_ nor sent to the
  // server, as if the app had failed right after the payment.
  if (Tunables().IAP_ErrorBeforeServerConsumes) {
    throw std::runtime_error("IAP - feature flag requested to simulate an error after purchase");
  }
  Consume(order);
}

// A deferred purchase still waits for approval and isn't paid, so no receipt goes to the server
// from here.
void VornIAP::OnPurchaseDeferred(const StoreOrder& order) {
  Logger::LogCh(kIap, "OnPurchaseDeferredEvent", order.Describe());
  curtain_.Release();
  PurchaseMessages::ShowDeferred();
  AnalyticsParameters parameters{{"iap_sku", order.sku}};
  if (!order.orderId.empty()) parameters["iap_order_id"] = order.orderId;
  Service<Analytics>().TrackEvent("iap.deferred", parameters);
}

void VornIAP::OnPurchaseFailed(int32_t errorCode, const std::string& message) {
  Logger::InfoCh(kIap, "OnPurchaseFailedEvent", errorCode, message);
  curtain_.Release();
  // The curtain is gone by now, and a player who cancelled needs neither a message nor a report.
  if (store_->IsUserCancellation(errorCode)) {
    return Logger::InfoCh(kIap, "Got OnPurchaseFailedEven for a cancel");
  }
  PurchaseMessages::ShowFailed(message);
  const std::string report = fmt::format("Got OnPurchaseFailedEvent {} {}", errorCode, message);
  // Codes of zero and below go to the remote log, the others to the channel's warnings: -1 is
  // sent, 3 is just logged.
  errorCode < 1 ? SendToRemoteLog(report, {{"errorCode", "71"}}) : Logger::WarnCh(kIap, report);
}

// ---- After the payment ----

void VornIAP::Connect(Session& session) {
  // Gives another try to the orders that got no reply in an earlier session or came in before
  // there was one.
  for (const auto& [id, order] : unanswered_) ConsumeAtHome(session, order);
}

void VornIAP::Consume(const StoreOrder& order) {
  // Kept before anything is sent, so that a lost reply doesn't lose the order. The order id as key
  // means that an order reported by both the purchase event and the inventory is held once.
  unanswered_[order.orderId] = order;
  Session* session = Session::Find();
  // A profile isn't enough: the login begins with an empty one.
  if (session && !session->IsStopped() && session->Online().OnlineAndReady()) {
    Logger::InfoCh(kIap, "Consume NOW!", order.Describe());
    session->Start(SendReceipt(order));
    return;
  }
  Logger::InfoCh(kIap, "Consume after the login", order.Describe());
  if (session) ConsumeAtHome(*session, order);
}

void VornIAP::ConsumeAtHome(Session& session, const StoreOrder& order) {
  // The order is captured by value, since the reference may point into unanswered_, whose entry
  // can be erased before the queue gets here.
  session.Queues().QueueCanvas([this, &session, order] { session.Start(SendReceipt(order)); });
}

// Takes the order by value because the routine outlives the call that started it.
FrameRoutine VornIAP::SendReceipt(StoreOrder order) {
  const VornServiceResult result =
      ConsumePurchaseCommand::CreateAndExecute(Online(), *this, {order.sku, order.Receipt()});
  co_await result.Wait();
  // Any reply settles the order, even one that turns it down. Without a reply it stays for the
  // next Connect.
  if (result.Response()) unanswered_.erase(order.orderId);
}

std::optional<PurchaseFlow::LocalPrice> VornIAP::FindPrice(const std::string& skuId) const {
  const SkuDetails* details = FindDetails(skuId);
  if (!details) return std::nullopt;
  return LocalPrice{details->currencyCode, details->priceValue};
}

void VornIAP::OnConsume(const std::string& skuId) {
  Logger::InfoCh(kIap, "OnConsume", skuId);
  purchaseConsumed.Raise(skuId);
}

void VornIAP::FinishAtStore(const StorePurchase& purchase) {
  store_->ConsumeProduct(purchase.receiptJson);
}

void VornIAP::OnConsumeFinished(const commands::RespConsumePurchase& response) {
  const std::string verdict = veskel::ToJson(response);
  Logger::InfoCh(kIap, "OnConsumeFinished", verdict);
  // Comes before the branches below, so that accepted purchases are counted even if the response
  // as a whole has another result. RecordPurchase checks each one's own result.
  for (const auto& purchase : response.consumedPurchases) RecordPurchase(purchase);

  if (response.result == PurchaseResult::EMPTY_PURCHASE &&
      Online().Context().IsFeatureEnabled(ClientFeatureType::PromptEmptyReceipts)) {
    Logger::WarnCh(kIap, 40, "Got OnConsumeFinished for EMPTY_PURCHASE", verdict);
    // This ends the handling: the receipt is refreshed from the dialog's callback, and no failed
    // validation is reported. With the feature off, an empty purchase takes the general path
    // below.
    return Session::Instance().Queues().QueueNonBattle(
        [this] { PurchaseMessages::ShowEmptyReceipt([this] { store_->RefreshReceipt(); }); }, {},
        PlayerUi::Priority::HeavyDialog);
  }
  const bool showsDialog = response.showError || response.result == PurchaseResult::REJECTED;
  if (showsDialog) {
    Logger::WarnCh(kIap, 40, "Got OnConsumeFinished with Error/Rejection", verdict);
    PurchaseMessages::ShowValidationFailed();
  }
  // An accepted response with showError set has shown its dialog by now, but isn't reported as a
  // failed validation.
  if (response.result == PurchaseResult::ACCEPTED) return;
  if (response.retry) store_->RefreshReceipt();
  ReportFailedValidation(response, showsDialog);
}

void VornIAP::RecordPurchase(const commands::ConsumePurchaseResult& purchase) const {
  if (purchase.result != PurchaseResult::ACCEPTED) {
    return Logger::WarnCh(kIap, "consumePurchase on purchase with result", purchase.result);
  }
  AnalyticsParameters parameters{{"iap_sku", purchase.sku}};
  const config::InAppPurchaseSku* sku = FindProduct(purchase.sku);
  if (sku) {
    // The server may name the product by the store's id, whereas the timelines and prices_ go by
    // the config's. The copy carries the config's id to the helpers.
    commands::ConsumePurchaseResult byConfigId = purchase;
    byConfigId.sku = sku->id;
    parameters["iap_usd_cents"] = std::to_string(sku->nominalUsdCentsValue);
    AddOffersOf(parameters, byConfigId);  // before the purchase ends them
    AddLocalPrice(parameters, FindDetails(sku->id));
    CountHonouredPurchase(User(), byConfigId);
  } else {
    Logger::ErrorCh(kIap, 41, "OnConsume sku not found", purchase.sku);
  }
  if (!purchase.bundleId.empty()) parameters["iap_bundle"] = purchase.bundleId;
  if (!purchase.transactionId.empty()) parameters["iap_order_id"] = purchase.transactionId;
  // A product missing from the config is still tracked, with a value of 0 and without a price in
  // its parameters.
  TrackHonoured(parameters, sku ? sku->nominalUsdCentsValue : 0);
}

}  // namespace vorn
