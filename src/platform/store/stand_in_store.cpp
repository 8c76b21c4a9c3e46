/*
 * Plays a store whose orders live in a JSON ledger. Init provides the signing key, QueryInventory
 * sets what is sold and turns pending orders into paid ones, PurchaseProduct leads by way of the
 * sheet to Pay or Refuse, and ConsumeProduct closes a paid order. Each change loads the ledger,
 * alters it and saves it before the event is raised. Orders read before there is a key carry no
 * record and no signature, so Init has to be answered first.
 */
#include "platform/store/stand_in_store.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>
#include <system_error>

#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "foundation/time/device_clock.h"
#include "session/client.h"

namespace vorn {
namespace {

using nlohmann::json;

constexpr char kTrustedKeysFolder[] = "gateway/store_keys";
constexpr char kToldToFail[] = "The stand-in store was told to fail";
constexpr char kCannotWrite[] = "The stand-in store can't write its files";

// The names stand in the order of OrderState, which is their index. They are also what the ledger
// holds: after a change of one, entries written earlier match no state.
const char* NameInLedger(StandInStore::OrderState state) {
  constexpr const char* kNames[] = {"pending", "paid", "consumed"};
  return kNames[static_cast<size_t>(state)];
}

SkuDetails DetailsOf(const StoreProduct& product) {
  const int32_t cents = product.nominalUsdCents;
  // Whole numbers avoid rounding, and the cents are padded: 1505 gives "15.05".
  return {StandInStore::PriceText(cents), fmt::format("{}.{:02}", cents / 100, cents % 100), "USD"};
}

// Both what the ledger stores and what is signed. The state is left out and added by Enter, so an
// order's signed text stays the same when it is consumed.
json RecordOf(const StoreOrder& order) {
  return {{"orderId", order.orderId},
          {"productId", order.sku},
          {"purchaseTime", order.purchaseTime},
          {"developerPayload", order.developerPayload},
          {"purchaseToken", order.token}};
}

}  // namespace

std::string StandInStore::PriceText(int32_t usdCents) {
  const std::string amount = FormatGrouped(static_cast<float>(usdCents) / 100, 2);
  return Lang::Tran("store-price", {{"amount", amount}}, "$[amount]");
}

// ---- Its key ----

void StandInStore::Init(bool simulateAskToBuy) {
  simulateAskToBuy_ = simulateAskToBuy;
  Answer([this](bool succeeded) {
    if (!succeeded) return billingNotSupported.Raise(kToldToFail);
    // The order matters, as PublishKey has nothing to publish until the key is loaded or made.
    if (!LoadOrMakeKey() || !PublishKey()) return billingNotSupported.Raise(kCannotWrite);
    billingSupported.Raise();
  });
}

bool StandInStore::LoadOrMakeKey() {
  json ledger = Load();
  key_ = SigningKey::FromSecret(TextOf(ledger, "key"));
  if (key_) return true;
  key_ = SigningKey::Make();
  // Into the loaded ledger, so that its orders are saved along with the new key.
  ledger["key"] = key_->Secret();
  return Save(ledger);
}

bool StandInStore::PublishKey() {
  if (!key_) return false;
  try {
    Folder keys = Client::Instance().machine.persistentData.Below(kTrustedKeysFolder);
    // The file's name is the key and its content is empty; one that is already there isn't written
    // again.
    if (!keys.Has(key_->PublicKey())) keys.Write(key_->PublicKey(), "");
    return true;
  } catch (const std::system_error& error) {
    Logger::WarnCh(LogChannels::IAP, kCannotWrite, error.what());
    return false;
  }
}

// ---- The ledger ----

std::vector<StoreOrder> StandInStore::Orders(OrderState state) const {
  std::vector<StoreOrder> orders;
  // Not const, because the look-up adds a null where there are no orders yet, and a loop over null
  // does nothing.
  json ledger = Load();
  for (const json& entry : ledger["orders"]) {
    if (TextOf(entry, "state") == NameInLedger(state)) orders.push_back(ReadOrder(entry));
  }
  return orders;
}

// Tolerates damaged entries: a text that is missing or of another type becomes empty, and such a
// time becomes 0.
StoreOrder StandInStore::ReadOrder(const json& entry) const {
  const auto time = entry.find("purchaseTime");
  StoreOrder order{
      .itemType = "inapp",
      .orderId = TextOf(entry, "orderId"),
      .packageName = Client::Instance().app.appName,
      .sku = TextOf(entry, "productId"),
      .purchaseTime = time != entry.end() && time->is_number_integer() ? time->get<int64_t>() : 0,
      .developerPayload = TextOf(entry, "developerPayload"),
      .token = TextOf(entry, "purchaseToken"),
      .appstoreName = "stand-in"};
  // It vouches for nothing that isn't paid.
  if (key_ && TextOf(entry, "state") != NameInLedger(OrderState::Pending)) {
    // The signature covers exactly this text, so it has to be complete before Sign is called.
    order.originalJson = RecordOf(order).dump();
    order.signature = key_->Sign(order.originalJson);
  }
  return order;
}

// Orders are filed by their id, so entering one again replaces its entry. That is how an order
// moves from pending to paid to consumed.
bool StandInStore::Enter(const StoreOrder& order, OrderState state) {
  json ledger = Load();
  json& orders = ledger["orders"];
  if (!orders.is_object()) orders = json::object();
  (orders[order.orderId] = RecordOf(order))["state"] = NameInLedger(state);
  return Save(ledger);
}

// ---- Requests ----

void StandInStore::QueryInventory(std::vector<StoreProduct> products) {
  // Taken over at once, so these products are on sale even if the query then fails.
  products_ = std::move(products);
  Answer([this](bool succeeded) {
    if (!succeeded) return queryInventoryFailed.Raise(kToldToFail);
    // Before the purchases are listed, so that an order approved here is in this same inventory,
    // now signed. Orders gives a list of its own, which Enter doesn't disturb.
    for (const StoreOrder& order : Orders(OrderState::Pending)) Enter(order, OrderState::Paid);
    StoreInventory inventory{.purchases = Orders(OrderState::Paid)};
    for (const StoreProduct& product : products_)
      inventory.details[product.id] = DetailsOf(product);
    queryInventorySucceeded.Raise(inventory);
  });
}

void StandInStore::PurchaseProduct(const std::string& id, const std::string& developerPayload) {
  Answer([this, id, developerPayload](bool succeeded) {
    if (!succeeded) return purchaseFailed.Raise(kBroken, kToldToFail);
    const auto* product = vorn::Find(products_, [&](const auto& each) { return each.id == id; });
    if (!product) return purchaseFailed.Raise(kUnavailable, "The store doesn't sell this");
    // A consumed order doesn't count, so the product can be bought again after ConsumeProduct.
    for (const OrderState open : {OrderState::Pending, OrderState::Paid}) {
      const std::vector<StoreOrder> orders = Orders(open);
      if (vorn::Find(orders, [&](const auto& order) { return order.sku == product->storeId; })) {
        return purchaseFailed.Raise(kAlreadyOwned, "An earlier order of this is still open");
      }
    }
    // The product is copied, since a QueryInventory while the sheet is open would replace the list
    // that `product` points into.
    showSheet(*product, [this, sold = *product, developerPayload](bool pays) {
      pays ? Pay(sold, developerPayload) : Refuse(kCancelled, "Cancelled");
    });
  });
}

// The order is written first and then read back, so that a paid one is raised with its record and
// signature. If the answer stays silent, the order is still in the ledger and a later
// QueryInventory lists it.
void StandInStore::Pay(const StoreProduct& product, const std::string& developerPayload) {
  const StoreOrder order{.orderId = RandomId(),
                         .sku = product.storeId,
                         .purchaseTime = DateTimeToUnixMs(DeviceClock::Now()),
                         .developerPayload = developerPayload,
                         .token = RandomId()};
  if (!Enter(order, simulateAskToBuy_ ? OrderState::Pending : OrderState::Paid)) {
    return Refuse(kBroken, kCannotWrite);
  }
  // It is in the ledger, so no fault can make a failure of it any more.
  Answer([this, entered = ReadOrder(Load()["orders"][order.orderId])](bool) {
    (simulateAskToBuy_ ? purchaseDeferred : purchaseSucceeded).Raise(entered);
  });
}

void StandInStore::Refuse(ErrorCode code, const std::string& message) {
  // By way of Answer, so the event comes on a later frame even if the sheet replies at once. An
  // ordered failure is used up here too, though the outcome is the same.
  Answer([this, code, message](bool) { purchaseFailed.Raise(code, message); });
}

void StandInStore::ConsumeProduct(const std::string& receipt) {
  Answer([this, receipt](bool succeeded) {
    if (!succeeded) return consumeFailed.Raise(kToldToFail);
    // Only paid orders are searched, so consuming the same receipt a second time fails.
    const std::vector<StoreOrder> paid = Orders(OrderState::Paid);
    const auto* order =
        vorn::Find(paid, [&](const auto& each) { return each.Receipt() == receipt; });
    if (!order) return consumeFailed.Raise("There is no such open order");
    if (!Enter(*order, OrderState::Consumed)) return consumeFailed.Raise(kCannotWrite);
    consumeSucceeded.Raise(*order);
  });
}

}  // namespace vorn
