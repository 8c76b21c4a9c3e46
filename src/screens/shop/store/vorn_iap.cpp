/*
 * Runs purchases with real money from the tap to the delivery. StartPurchase asks the server
 * first, PayIfAccepted then opens the store's payment, and the store answers through the events
 * bound in ListenToStore. A paid order goes into unanswered_ and is sent to the server by
 * SendReceipt; it leaves that map only on a final verdict, so it survives a change of session and
 * is sent again by Connect. Orders still open at the store also come back with each inventory.
 */
#include "screens/shop/store/vorn_iap.h"

#include <stdexcept>

#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "foundation/time/device_clock.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "net/client/refusal.h"
#include "records/record.h"
#include "screens/shop/store/purchase_messages.h"
#include "screens/shop/store/purchase_records.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/dialogs/offline_utils.h"

namespace vorn {
namespace {

using commands::PurchaseResult;

constexpr auto kIap = LogChannels::IAP;
// After a tap at 10 s, one at 11.5 s is ignored and one at 12 s counts.
constexpr std::chrono::seconds kDoubleTap{2};
constexpr float kPreCheckSeconds = 0.25f;  // at least, so that the curtain doesn't flicker

}  // namespace

// ---- The store and its prices ----

void VornIAP::Initialise() {
  Logger::InfoCh(kIap, "Initialize");
  store_ = StorePlugin::Find();
  if (!store_) return Logger::InfoCh(kIap, "There is no store for this environment");
  // Subscribing comes before Init, so that no event raised during it is missed.
  ListenToStore();
  store_->Init(Client::Instance().settings.simulateAskToBuyInSandbox.Get());
}

void VornIAP::QueryInventory() {
  // Called from several places, some of them before the store has reported in; it then does
  // nothing, and the billingSupported event asks again.
  if (!billingSupported_) return;
  Logger::InfoCh(kIap, "Querying inventory of IAPs");
  store_->QueryInventory(GetStoreProducts());
}

void VornIAP::ListenToStore() {
  const auto on = [this](auto& event, auto handler) {
    // The subscriptions are kept as members because the handlers use this object.
    subscriptions_.push_back(event.Subscribe(std::move(handler)));
  };
  on(store_->billingSupported, [this] {
    billingSupported_ = true;
    QueryInventory();
  });
  // Another config may list other products, so their prices are asked for anew.
  on(Client::Instance().config.gameHandle.configChanged, [this] { QueryInventory(); });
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
  // Prices come first, since the records of the purchases consumed below look them up.
  prices_.Update(inventory);
  for (const StoreOrder& order : inventory.purchases) {
    // An order that the server rejected may still be open at the store. Without this check each
    // inventory would send it again.
    if (!refused_.contains(order.orderId)) Consume(order);
  }
}

// ---- Up to the payment ----

void VornIAP::StartPurchase(const config::InAppPurchaseBundle& bundle, const Origin& origin) {
  if (!MayPurchase()) return;
  if (!bundle.sku()) return Logger::ErrorCh(kIap, 73, "The bundle", bundle.id, "has no product");
  hasStartedPurchase_ = true;
  purchaseTitle_ = origin.title;
  const auto preCheck = StartPurchaseCommand::Request(Online(), *this, bundle, origin.offer);
  // Recorded once the request is made, whether or not the server agrees to the sale.
  PurchaseRecords::RecordStart(bundle, origin, prices_);
  curtain_.Show(TransitionType::QuickLoad);
  Online().FlushASAP();
  // The routine goes on over later frames, so it gets the product's id and not the bundle.
  Session::Instance().Start(PayIfAccepted(preCheck, bundle.sku_id));
}

bool VornIAP::MayPurchase() {
  const DateTime now = DeviceClock::Now();
  // A clock that was set back must not bar purchases until it has caught up.
  if (now >= lastStartPurchaseTime_ && now < lastStartPurchaseTime_ + kDoubleTap) return false;
  // Set before the checks below, so a tap that ends in a message holds back the next one as well.
  lastStartPurchaseTime_ = now;

  if (Online().Context().IsFeatureEnabled(ClientFeatureType::CanBanIAP) &&
      User().Info().iapBanned) {
    PurchaseMessages::ShowBanned();
    return false;
  }
  // The store must still be the one whose events are bound here, or no answer to the payment would
  // arrive.
  if (!billingSupported_ || StorePlugin::Find() != store_) {
    PurchaseMessages::ShowNotSupported();
    return false;
  }
  return true;
}

FrameRoutine VornIAP::PayIfAccepted(VornServiceResult preCheck, std::string skuId) {
  // The wait applies even when the answer is already there.
  co_await Seconds(kPreCheckSeconds);
  // Whoever has been let go on may be in a battle by then, or buy it a second time.
  while (!preCheck.Finished() && curtain_.IsDown()) co_await NextFrame();
  // No reply means that the curtain rose before the server answered. That is treated as being
  // offline, and nothing is bought.
  const VornServiceResp* reply = preCheck.Response();
  const bool refused = reply && WasRefused(*reply);
  if (!reply || refused) {
    curtain_.Release();
    Logger::InfoCh(kIap, "Not continuing with purchase as StartPurchaseCommand wasn't happy");
    // There are three endings: no reply shows the offline dialog; a refusal that carries a
    // startPurchase answer means that the offer has been withdrawn; any other refusal tells the
    // player that nothing was paid.
    if (!refused) {
      OfflineUtils::ShowOfflineDialog();
    } else if (reply->startPurchase) {
      PurchaseMessages::ShowWithdrawn();
    } else {
      OfflineUtils::ShowNothingPaid();
    }
    co_return;
  }
  // From here on the curtain covers the store's part, and the handlers for success, deferral and
  // failure each release it.
  curtain_.Show(TransitionType::QuickLoad);
  // Kept so that FindOpenOrder can tell, if the payment fails, whether an earlier order of this
  // product is in the way.
  productBeingBought_ = skuId;
  // IsOfPlayer later compares an order's payload with this same clide.
  store_->PurchaseProduct(skuId, User().clide);
}

void VornIAP::OnPurchaseSucceeded(const StoreOrder& order) {
  Logger::LogCh(kIap, "purchase succeeded event", order.Describe());
  curtain_.Release();
  // Only a warning: the order has been paid for and is consumed all the same.
  if (!hasStartedPurchase_) {
    Logger::WarnCh(kIap, 40, "Got OnPurchaseSucceededEvent without purchase in progress!");
  }
  // This stands before Consume, so the simulated error strikes while the order is paid but not yet
  // noted here.
  if (Tunables().IAP_ErrorBeforeServerConsumes) {
    throw std::runtime_error("IAP - feature flag requested to simulate an error after purchase");
  }
  Consume(order);
}

void VornIAP::OnPurchaseDeferred(const StoreOrder& order) {
  Logger::LogCh(kIap, "OnPurchaseDeferredEvent", order.Describe());
  curtain_.Release();
  PurchaseMessages::ShowDeferred();
  PurchaseRecords::RecordDeferral(order);
}

void VornIAP::OnPurchaseFailed(int32_t errorCode, const std::string& message) {
  Logger::InfoCh(kIap, "OnPurchaseFailedEvent", errorCode, message);
  curtain_.Release();
  // A player who cancels gets no message, and no failed payment is reported.
  if (store_->IsUserCancellation(errorCode)) {
    return Logger::InfoCh(kIap, "Got OnPurchaseFailedEven for a cancel");
  }
  if (const StoreOrder* open = FindOpenOrder()) {  // the store sells none before that is settled
    IsOfPlayer(*open) ? PurchaseMessages::ShowDelayed() : PurchaseMessages::ShowPaidElsewhere();
  } else {
    PurchaseMessages::ShowFailed(message);
  }
  PurchaseRecords::ReportFailedPayment(errorCode, message);
}

const StoreOrder* VornIAP::FindOpenOrder() const {
  for (const auto& [id, order] : unanswered_) {
    // Orders may name the product by the store's id, so both sides are compared by the config's
    // id.
    const config::InAppPurchaseSku* product = FindProduct(order.sku);
    if (product && product->id == productBeingBought_) return &order;
  }
  return nullptr;
}

// ---- After the payment ----

void VornIAP::Connect(Session& session) {
  // Left in place, these entries would make SendReceipt skip the orders whose routines ended with
  // the old session.
  beingSent_.clear();  // the former session's routines are gone
  for (const auto& [id, order] : unanswered_) ConsumeAtHome(session, order);
  QueryInventory();  // the player may have changed the language
}

void VornIAP::Consume(const StoreOrder& order) {
  // Noted before looking for a session: without one nothing is sent now, and Connect picks the
  // order up later. The same order named twice keeps one entry.
  unanswered_[order.orderId] = order;
  Session* session = Session::Find();
  // A profile isn't enough: the login begins with an empty one. And a battle would go on behind the
  // curtain.
  if (session && !session->IsStopped() && session->Online().OnlineAndReady() &&
      !session->Online().ports.atBattle()) {
    Logger::InfoCh(kIap, "Consume NOW!", order.Describe());
    session->Start(SendReceipt(order));
    return;
  }
  Logger::InfoCh(kIap, "Consume at home", order.Describe());
  if (session) ConsumeAtHome(*session, order);
}

void VornIAP::ConsumeAtHome(Session& session, const StoreOrder& order) {
  // The order is copied because the queue may run this much later. The session is held by
  // reference, which works as the queue is its own.
  session.Queues().QueueCanvas([this, &session, order] { session.Start(SendReceipt(order)); });
}

bool VornIAP::IsOfPlayer(const StoreOrder& order) {
  // An order without a payload can't be put down to anyone else, so it counts as this player's.
  return order.developerPayload.empty() || order.developerPayload == User().clide;
}

// The store may have named it again meanwhile. What another account on this device has paid for
// waits there until that one is back.
FrameRoutine VornIAP::SendReceipt(StoreOrder order) {
  if (!IsOfPlayer(order) || Online().Mocked()) co_return;
  // The first check drops an order that was settled while it waited, the second one that is
  // already on its way. In this order a settled one never gets into beingSent_, where nothing
  // would take it out.
  if (!unanswered_.contains(order.orderId) || !beingSent_.insert(order.orderId).second) co_return;
  const VornServiceResult result =
      ConsumePurchaseCommand::CreateAndExecute(Online(), *this, {order.sku, order.Receipt()});
  co_await result.Wait();
  // Cleared whatever the answer, so that an order that stays open can be sent again.
  beingSent_.erase(order.orderId);
  const auto* verdict = ConsumePurchaseCommand::FindVerdict(result.Response());
  // Remembered so that OnInventory doesn't take the order up again.
  if (verdict && verdict->result == PurchaseResult::REJECTED) refused_.insert(order.orderId);
  // Else it is good, and stays at the store until the server can grant it.
  if (verdict && !(verdict->result == PurchaseResult::ACCEPTED && verdict->retry)) {
    // Final are a rejection, any other result but ACCEPTED, and ACCEPTED without retry. With no
    // verdict, or ACCEPTED with retry, the order stays.
    unanswered_.erase(order.orderId);
  } else if (delayed_.insert(order.orderId).second) {
    // The set lets this appear only once per order, however often the receipt is sent in vain.
    PurchaseMessages::ShowDelayed();
  }
}

std::optional<PurchaseFlow::LocalPrice> VornIAP::FindPrice(const std::string& skuId) const {
  // No value means that the store hasn't told the price yet, which is not the same as a price of
  // 0.
  const SkuDetails* details = prices_.Find(skuId);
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
  // This runs before the overall result is looked at, so accepted purchases count even if the
  // response as a whole asks for more.
  for (const auto& purchase : response.consumedPurchases) {
    PurchaseRecords::RecordPurchase(purchase, prices_);
  }

  if (response.result == PurchaseResult::EMPTY_PURCHASE &&
      Online().Context().IsFeatureEnabled(ClientFeatureType::PromptEmptyReceipts)) {
    Logger::WarnCh(kIap, 40, "Got OnConsumeFinished for EMPTY_PURCHASE", verdict);
    // Queued for a time outside battle. The return skips the validation dialog and the failure
    // report, as the player now decides whether to refresh.
    return Session::Instance().Queues().QueueNonBattle(
        [this] { PurchaseMessages::ShowEmptyReceipt([this] { store_->RefreshReceipt(); }); }, {},
        PlayerUi::Priority::HeavyDialog);
  }
  // A rejection is always shown, other failures only if the server asks for it.
  const bool showsDialog = response.showError || response.result == PurchaseResult::REJECTED;
  if (showsDialog) {
    Logger::WarnCh(kIap, 40, "Got OnConsumeFinished with Error/Rejection", verdict);
    PurchaseMessages::ShowValidationFailed();
  }
  // An accepted response may still have shown the dialog above, but it isn't reported as a failed
  // validation.
  if (response.result == PurchaseResult::ACCEPTED) return;
  // Asks the store for a fresh receipt only when the server wants another try; the failure is
  // reported either way.
  if (response.retry) store_->RefreshReceipt();
  PurchaseRecords::ReportFailedValidation(response, showsDialog);
}

}  // namespace vorn
