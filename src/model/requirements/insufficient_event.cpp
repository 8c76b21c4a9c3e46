/*
 * Builds the analytics event for something the player lacks. The caller makes a transaction id
 * first and passes it in, so that it can give the same id to the steps that follow; what the item
 * is comes from the context.
 */
#include "model/requirements/insufficient_event.h"

#include "config/operations/entity_levels.h"
#include "model/context/analytics.h"
#include "model/context/model_context.h"
#include "model/profile/player_profile.h"
#include "records/config/entity.h"
#include "records/config/meta.h"

namespace vorn {
namespace {

// A chest item goes before the target, in the same order as in GetItemId, so group and id describe
// the same thing.
std::string GetItemGroup(const RequirementContext& context) {
  if (context.chestItem) return "chest";
  if (!context.target) return {};
  if (veskel::As<config::BuildingTemplate>(context.target)) return "building";
  return std::string(context.target->Type().name);
}

}  // namespace

std::string GetItemId(const RequirementContext& context) {
  if (context.chestItem) return context.chestItem->id;
  return std::string(GetId(context.target));
}

std::string NewTransactionId(const RequirementContext& context) {
  // Analytics count time in steps of 100 ns since the year 1601.
  constexpr int64_t kYear1601 = -11'644'473'600'000;
  // Subtracting the negative constant moves the start back from 1970 to 1601. At Unix time 0 the
  // id ends in 116444736000000000.
  const int64_t now = DateTimeToUnixMs(context.profile.Context().Now());
  return context.profile.clide + "-" + std::to_string((now - kYear1601) * 10'000);
}

void TrackInsufficient(const RequirementContext& context, std::string_view lacking, int32_t price,
                       const std::string& transactionId) {
  TrackEvent(context.profile.Context(), "ig.insufficient",
             {{"ig_item", GetItemId(context)},
              {"ig_currency_quantity_spend", std::to_string(price)},
              {"ig_currency_type_spend", std::string(lacking)},
              {"ig_item_group", GetItemGroup(context)},
              {"transaction_id", transactionId}});
}

}  // namespace vorn
