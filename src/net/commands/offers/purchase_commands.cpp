/*
 * Reports a purchase to the server at both ends of the payment. The start names the bundle and, if
 * there is one, the offer. The consumption sends the store's receipt, and the verdict in the reply
 * decides whether the purchase is closed at the store. PurchaseFlow supplies the store's details
 * and hears of each step.
 */
#include "net/commands/offers/purchase_commands.h"

#include <stdexcept>

#include "config/environment/environment_values.h"
#include "config/game_data.h"
#include "foundation/logging/logger.h"
#include "net/client/refusal.h"
#include "net/online_state.h"
#include "records/config/live.h"

namespace vorn {
namespace {

// Compares the store's product with each SKU as resolved for the running app; the first match
// wins. Without a match the store's own id is returned, so the receipt still goes out.
std::string FindSkuId(OnlineState& online, const std::string& productId) {
  for (const config::InAppPurchaseSku& sku : online.Data().inAppPurchaseSkus) {
    if (Resolve(sku.googlePlaySku, "", online.Process().app) == productId) return sku.id;
  }
  Logger::WarnCh(LogChannels::IAP, "Could not find IAP sku config for", productId);
  return productId;
}

// Takes the response by value, since the simulated rejection alters it. The simulated error is
// thrown before anything is closed, which leaves the purchase open at the store although the
// server has answered.
void HandleConsumed(const GameFeatures& tunables, PurchaseFlow& flow, const StorePurchase& purchase,
                    commands::RespConsumePurchase response) {
  if (tunables.IAP_ErrorAfterServerConsumes) {
    throw std::runtime_error(
        "IAP - feature flag requested to simulate an error after server consumes purchase");
  }
  if (tunables.IAP_SimulateServerRejectConsume) {
    response.result = commands::PurchaseResult::REJECTED;
    response.retry = true;
  }
  // `retry` decides, not the result: a rejection without it closes the purchase too. The flow
  // hears the outcome in both cases, and after the store does.
  if (!response.retry) flow.FinishAtStore(purchase);
  flow.OnConsumeFinished(response);
}

}  // namespace

VornServiceResult StartPurchaseCommand::Request(OnlineState& online, const PurchaseFlow& flow,
                                                const config::InAppPurchaseBundle& bundle,
                                                const liveconfig::TimeLimitedBundle* offer) {
  return online.Execute(ReqRepType::StartPurchase, [&](VornServiceReq& req) {
    auto& body = req.startPurchase.Ensure();
    body.bundleId = bundle.id;
    body.storeType = flow.GetStoreType();
    body.purchaseTime = online.NowMs();
    if (offer) body.timeLimitedBundleId = offer->id;
  });
}

VornServiceResult ConsumePurchaseCommand::CreateAndExecute(OnlineState& online, PurchaseFlow& flow,
                                                           const StorePurchase& purchase) {
  const std::string skuId = FindSkuId(online, purchase.productId);
  // Without a price the request goes out all the same, just without currency and amount.
  const std::optional<PurchaseFlow::LocalPrice> price = flow.FindPrice(skuId);
  if (!price) Logger::WarnCh(LogChannels::IAP, "Could not find IAP details for", skuId);

  const auto build = [&](VornServiceReq& req) {
    auto& body = req.consumePurchase.Ensure();
    body.storeType = flow.GetStoreType();
    body.receiptJson = purchase.receiptJson;
    if (price) {
      body.localCurrency = price->currency;
      body.localAmount = price->amount;
    }
    // Told while the request is being built, so before any verdict can arrive.
    flow.OnConsume(skuId);
  };
  // Keeps a copy of the purchase, as the caller's may be gone by the time of the reply.
  const auto onResponse = [&online, &flow, purchase](const VornServiceResp& resp) {
    if (const commands::RespConsumePurchase* verdict = FindVerdict(&resp)) {
      HandleConsumed(online.Context().features, flow, purchase, *verdict);
    } else {
      Logger::WarnCh(LogChannels::IAP, "No verdict on the purchase of", purchase.productId);
    }
  };
  return online.Execute(ReqRepType::ConsumePurchase, build,
                        {.onResponse = onResponse, .curtain = true});
}

// The result points into the reply and must not be used after it is gone. A reply that is not
// refused but lacks the body gives null as well.
const commands::RespConsumePurchase* ConsumePurchaseCommand::FindVerdict(
    const VornServiceResp* reply) {
  return reply && !WasRefused(*reply) ? reply->consumePurchase.get() : nullptr;
}

}  // namespace vorn
