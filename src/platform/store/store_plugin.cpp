/*
 * Writes an order as JSON, whole as the receipt for the server or shortened for logs, and finds
 * the store that the game uses.
 */
#include "platform/store/store_plugin.h"

#include <nlohmann/json.hpp>

#include "foundation/text/number_text.h"
#include "platform/store/stand_in_store.h"

namespace vorn {
namespace {

// An ordered_json keeps the members in this order, where a plain json would sort them by name.
nlohmann::ordered_json MembersOf(const StoreOrder& order) {
  return {{"itemType", order.itemType},
          {"orderId", order.orderId},
          {"packageName", order.packageName},
          {"sku", order.sku},
          {"purchaseTime", order.purchaseTime},
          {"purchaseState", order.purchaseState},
          {"developerPayload", order.developerPayload},
          {"token", order.token},
          {"originalJson", order.originalJson},
          {"signature", order.signature},
          {"appstoreName", order.appstoreName}};
}

}  // namespace

std::string FormatUsd(int32_t cents) {
  return "$" + FormatGrouped(static_cast<float>(cents) / 100, 2);
}

std::string StoreOrder::Receipt() const {
  return MembersOf(*this).dump();
}

std::string StoreOrder::Describe() const {
  nlohmann::ordered_json members = MembersOf(*this);
  // Removes by name, so a new confidential member of MembersOf shows up in the description unless
  // it is listed here too.
  for (const char* secret : {"token", "originalJson", "signature"}) members.erase(secret);
  return members.dump();
}

StorePlugin* StorePlugin::Find() {
  return IfLocal<StandInStore>();
}

}  // namespace vorn
