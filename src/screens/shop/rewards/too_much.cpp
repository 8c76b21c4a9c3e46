#include "screens/shop/rewards/too_much.h"

#include "session/session.h"

namespace vorn {

bool IsTooMuch(const config::Resource& currency) {
  const StoredResources& stores = User().resources;
  return stores.GetCap(currency.type) != StoredResources::kNoCap && !stores.CanAdd(currency);
}

}  // namespace vorn
