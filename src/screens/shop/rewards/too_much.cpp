#include "screens/shop/rewards/too_much.h"

#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "session/session.h"

namespace vorn {

bool IsTooMuch(const config::Resource& currency) {
  const StoredResources& stores = User().resources;
  if (currency.type == config::ResourceType::AllianceRaidToken) {  // only a raid has a use for them
    return int64_t{stores.Get(currency.type)} + currency.amount >
           Online().Context().PointsEvents().GetAllianceRaidTokenCap();
  }
  return stores.GetCap(currency.type) != StoredResources::kNoCap && !stores.CanAdd(currency);
}

}  // namespace vorn
