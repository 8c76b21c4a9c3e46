// Purchases with real money. The server hears of one before the store takes the payment, and
// afterwards it checks the receipt and credits what was bought.
#pragma once

#include <optional>
#include <string>

#include "net/client/service_command.h"

namespace vorn {

class OnlineState;

// A payment that the store has taken and not yet seen consumed.
struct StorePurchase {
  std::string productId;    // the store's own
  std::string receiptJson;  // never for a log
};

// What the commands need of whoever deals with the store. A product is named by its id in the
// config or, where that lacks it, by the store's.
class PurchaseFlow {
 public:
  struct LocalPrice {
    std::string currency;
    std::string amount;
  };

  virtual ~PurchaseFlow() = default;

  virtual commands::StoreType GetStoreType() const = 0;
  virtual std::optional<LocalPrice> FindPrice(const std::string& skuId) const = 0;
  virtual void OnConsume(const std::string& skuId) = 0;
  // From then on the store delivers the purchase no more.
  virtual void FinishAtStore(const StorePurchase& purchase) = 0;
  virtual void OnConsumeFinished(const commands::RespConsumePurchase& response) = 0;
};

// `offer` is the one through which the bundle is bought, or null.
namespace StartPurchaseCommand {
VornServiceResult Request(OnlineState& online, const PurchaseFlow& flow,
                          const config::InAppPurchaseBundle& bundle,
                          const liveconfig::TimeLimitedBundle* offer);
}

// Holds the curtain until it ends. The purchase stays open at the store unless the server has
// settled it. `flow` outlives the online state.
namespace ConsumePurchaseCommand {
VornServiceResult CreateAndExecute(OnlineState& online, PurchaseFlow& flow,
                                   const StorePurchase& purchase);
// Null if the server has given none: it declines, or there was no reply at all.
const commands::RespConsumePurchase* FindVerdict(const VornServiceResp* reply);
}  // namespace ConsumePurchaseCommand

}  // namespace vorn
