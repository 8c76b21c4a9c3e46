// Purchases with real money. Several bundles are sold as one product of the store, so it is the
// start of a purchase that tells what a receipt pays for. Of a receipt only what the store has
// signed is believed, and it pays once.
#include <limits>
#include <nlohmann/json.hpp>
#include <optional>

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "gateway/game/grants.h"
#include "gateway/game/operations/operations.h"
#include "gateway/game/served_player.h"
#include "model/offers/honoured_purchase.h"
#include "model/offers/user_recommended_bundles.h"
#include "model/requirements/requirements.h"

namespace vorn {
namespace {

using commands::PurchaseResult;

const config::InAppPurchaseSku* FindSku(const GameData& data, const std::string& bundleId) {
  const config::InAppPurchaseBundle* bundle = data.GetInAppPurchaseBundleById(bundleId);
  return bundle ? bundle->sku() : nullptr;
}

// Null while the config lacks the bundle, its product or some of what it holds.
const config::InAppPurchaseBundle* FindWholeBundle(const GameData& data, const std::string& id) {
  const config::InAppPurchaseBundle* bundle = data.GetInAppPurchaseBundleById(id);
  const auto isMissing = [](const auto* item) { return !item || !item->reward; };
  return FindSku(data, id) && !Find(bundle->items(), isMissing) ? bundle : nullptr;
}

commands::RespStartPurchase StartPurchase(ServedPlayer& player,
                                          const commands::ReqStartPurchase& start) {
  using Status = commands::RespStartPurchase::StartPurchaseStatus;
  if (!FindWholeBundle(player.Data(), start.bundleId)) return {Status::BundleNotAvailable};
  player.account.startedPurchases.push_back(start);
  return {Status::Ok};
}

// Empty if that is no JSON object with such a text.
std::string ReadMember(const std::string& object, const char* name) {
  const auto json = nlohmann::json::parse(object, nullptr, /*allow_exceptions=*/false);
  return json.contains(name) && json[name].is_string() ? json[name].get<std::string>() : "";
}

// When the store took the order [Unix ms]; a record that doesn't say so counts as the latest.
int64_t OrderTime(const std::string& record) {
  const auto json = nlohmann::json::parse(record, nullptr, /*allow_exceptions=*/false);
  const bool isKnown = json.contains("purchaseTime") && json["purchaseTime"].is_number_integer();
  return isKnown ? json["purchaseTime"].get<int64_t>() : std::numeric_limits<int64_t>::max();
}

bool IsSoldAs(const config::InAppPurchaseSku& sku, const std::string& productId) {
  const auto isProduct = [&](const auto& entry) { return entry.value == productId; };
  return sku.id == productId || Find(sku.googlePlaySku, isProduct);
}

// What the order is for: the last start before it or, where the device's clock is slow, the first.
// It may be one whose product can't be told, since the config lacks that just now.
std::optional<commands::ReqStartPurchase> FindStart(const ServedPlayer& player,
                                                    const std::string& productId,
                                                    int64_t orderTime) {
  std::optional<commands::ReqStartPurchase> found;
  for (const commands::ReqStartPurchase& start : player.account.startedPurchases) {
    const config::InAppPurchaseSku* sku = FindSku(player.Data(), start.bundleId);
    if (sku && !IsSoldAs(*sku, productId)) continue;
    if (!found || start.purchaseTime <= orderTime) found = start;
  }
  return found;
}

// While an order is open the store takes no other of its product, so all other starts came to
// nothing.
void ForgetStarts(ServedPlayer& player, const std::string& productId) {
  std::erase_if(player.account.startedPurchases, [&](const commands::ReqStartPurchase& start) {
    const config::InAppPurchaseSku* sku = FindSku(player.Data(), start.bundleId);
    return sku && IsSoldAs(*sku, productId);
  });
}

commands::RespConsumePurchase ConsumePurchase(ServedPlayer& player,
                                              const commands::ReqConsumePurchase& request) {
  gateway::Account& account = player.account;
  const std::string record = ReadMember(request.receiptJson, "originalJson");
  const std::string orderId = ReadMember(record, "orderId");
  const std::string productId = ReadMember(record, "productId");
  if (orderId.empty()) return {.result = PurchaseResult::EMPTY_PURCHASE};
  // It stays at the store: for the one who has paid, or until this server has the store's key.
  const std::string signature = ReadMember(request.receiptJson, "signature");
  if (!player.Service().Ports().isSignedByStore(record, signature) ||
      ReadMember(record, "developerPayload") != player.Clide()) {
    return {.result = PurchaseResult::REJECTED, .retry = true};
  }
  if (Find(account.purchases, [&](auto& each) { return each.transactionId == orderId; })) {
    return {.result = PurchaseResult::ALREADY_REDEEMED};
  }
  const std::optional<commands::ReqStartPurchase> start =
      FindStart(player, productId, OrderTime(record));
  if (!start) return {.result = PurchaseResult::REJECTED};
  const config::InAppPurchaseBundle* bundle = FindWholeBundle(player.Data(), start->bundleId);
  if (!bundle) {
    // The order is good and stays open: he gets it when the config has it again. A refusal would
    // restart his game at each login until then.
    Logger::WarnCh(kGameLog, player.Clide(),
                   "has paid for a bundle that the config lacks:", start->bundleId);
    return {.result = PurchaseResult::ACCEPTED, .retry = true};
  }
  ForgetStarts(player, productId);

  const commands::ConsumePurchaseResult purchase{.result = PurchaseResult::ACCEPTED,
                                                 .bundleId = bundle->id,
                                                 .transactionId = orderId,
                                                 .sku = bundle->sku_id,
                                                 .timeLimitedBundleId = start->timeLimitedBundleId};
  account.purchases.push_back(purchase);
  CountHonouredPurchase(player.User(), purchase);
  for (const config::InAppPurchaseBundleItem* item : bundle->items()) {
    Grant(player, {&item->reward, 1}, {config::RewardSourceType::IAP, bundle->id});
  }
  return {.result = PurchaseResult::ACCEPTED, .consumedPurchases = {purchase}};
}

// Nothing is learnt here: it is the dearest that he may have. Null for none.
const config::InAppPurchaseBundle* ChooseBundle(ServedPlayer& player) {
  const config::InAppPurchaseBundle* best = nullptr;
  for (const config::InAppPurchaseBundle& bundle : player.Data().inAppPurchaseBundles) {
    if (!bundle.sku() || !Requirements::Eval(bundle.requirement(), {player.User()})) continue;
    if (!best || bundle.sku()->nominalUsdCentsValue > best->sku()->nominalUsdCentsValue) {
      best = &bundle;
    }
  }
  return best;
}

commands::RespMachineLearnedBundle RecommendBundle(ServedPlayer& player,
                                                   const commands::ReqMachineLearnedBundle&) {
  using Result = commands::RequestMachineLearnedBundleResult;
  UserRecommendedBundles& bundles = player.User().RecommendedBundles();
  if (!bundles.IsUsable()) {
    if (const auto* chosen = ChooseBundle(player)) {
      bundles.SetBundleIdFromServer(chosen->id, player.nowMs);
    }
  }
  if (!bundles.IsUsable()) return {Result::ERROR};
  const model::ProfileExtraTO& extra = *player.Store().profileExtra;
  return {Result::STILL_ON_PREVIOUS_BUNDLE, extra.recommendedBundleIds.back(),
          extra.lastRecommendationStartTime};
}

}  // namespace

void AddPurchaseOperations(Operations& operations) {
  using Req = VornServiceReq;
  using Resp = VornServiceResp;
  operations.Answer(ReqRepType::StartPurchase, &Req::startPurchase, &Resp::startPurchase,
                    StartPurchase);
  operations.Answer(ReqRepType::ConsumePurchase, &Req::consumePurchase, &Resp::consumePurchase,
                    ConsumePurchase);
  operations.Answer(ReqRepType::MachineLearnedBundle, &Req::machineLearnedBundle,
                    &Resp::machineLearnedBundle, RecommendBundle);
}

}  // namespace vorn
