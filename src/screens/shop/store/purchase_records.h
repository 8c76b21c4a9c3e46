// What is written down about purchases with real money: for analytics, for the operators' log and
// in the player's own figures.
#pragma once

#include <cstdint>
#include <string>

#include "screens/shop/store/vorn_iap.h"

namespace vorn {

class StorePrices;

namespace PurchaseRecords {

void RecordStart(const config::InAppPurchaseBundle& bundle, const VornIAP::Origin& origin,
                 const StorePrices& prices);
void RecordDeferral(const StoreOrder& order);
// One that the server has answered for.
void RecordPurchase(const commands::ConsumePurchaseResult& purchase, const StorePrices& prices);

void ReportFailedPayment(int32_t errorCode, const std::string& message);
void ReportFailedValidation(const commands::RespConsumePurchase& response, bool showedDialog);

}  // namespace PurchaseRecords
}  // namespace vorn
