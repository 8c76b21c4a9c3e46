/*
 * Prices resources in premium currency and works out what a bundle gives and costs. GetCost takes
 * the price from lookup points if the resource has them, otherwise from a formula for its type.
 * GetCostToBuyResource then rounds it to a plain figure of at least 1. A bundle without a cost of
 * its own is priced by the amount that it would give.
 */
#include "config/operations/resource_cost.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "config/game_data.h"
#include "config/operations/resources.h"
#include "foundation/logging/logger.h"
#include "foundation/math/rounding.h"

namespace vorn {
namespace {

// Between two of the points the price runs straight; from the last one on it stays the same.
double GetCostByLookup(const std::vector<config::ResourceCostLookup>& points, int32_t amount) {
  const config::ResourceCostLookup* below = nullptr;
  const config::ResourceCostLookup* above = nullptr;
  for (const config::ResourceCostLookup& point : points) {
    if (std::cmp_less_equal(point.fromAmount, amount)) {
      if (!below || point.fromAmount > below->fromAmount) below = &point;
    } else {
      if (!above || point.fromAmount < above->fromAmount) above = &point;
    }
  }
  // With no point above, all of them lie at or below the amount. The caller passes no empty list,
  // so there is one to read.
  if (!above) return below->currencyPerDiamond;

  const double startAmount = below ? static_cast<double>(below->fromAmount) : 0;
  const double startCost = below ? below->currencyPerDiamond : 1;
  // From 100 at cost 5 to 200 at cost 9, an amount of 150 costs 5 + 50 * 4 / 100 = 7. Before the
  // first point the line starts at amount 0 and cost 1. The divisor is above zero, because the
  // upper point lies beyond the amount.
  return startCost + (amount - startAmount) * (above->currencyPerDiamond - startCost) /
                         (static_cast<double>(above->fromAmount) - startAmount);
}

// Nothing for what is not for sale.
std::optional<double> GetCost(const GameData& data, config::ResourceType type, int32_t amount) {
  const config::ResourceTemplate* resource = GetResourceTemplateByType(data, type);
  if (!resource) return {};
  if (!resource->costLookups.empty()) return GetCostByLookup(resource->costLookups, amount);
  if (!(resource->costToBuyBase > 0)) return {};

  const double base = resource->costToBuyBase;
  const double factor = resource->costToBuyCo;
  // The power of ten in the amount: 1000 gives about 3, so Gold and Alloy raise the base to 2 and
  // Platinum to 5.
  const double magnitude = std::log(amount) / std::log(10.0);
  switch (type) {
    case config::ResourceType::Platinum:
      return factor * std::pow(base, magnitude + 2);
    case config::ResourceType::Gold:
    case config::ResourceType::Alloy:
      return factor * std::pow(base, magnitude - 1);
    case config::ResourceType::Stones:
      return static_cast<float>(amount) * resource->costToBuyBase;
    default:
      return {};
  }
}

// Two digits that mean something, the rest zeros; halves go up.
double RoundCost(double cost) {
  // The place value of the second digit: 100 for a cost of 1234.
  const double unit = std::pow(10, std::floor(std::log10(cost)) - 1);
  // Below 100 it rounds to whole numbers: 12.5 becomes 13.
  if (unit <= 1) return std::floor(cost) + (std::fmod(cost * 10, 10) >= 5 ? 1 : 0);
  // The digit after the last one kept decides: 1234 becomes 1200 and 1250 becomes 1300.
  return unit * (std::floor(cost / unit) + (std::fmod(cost / (unit / 10), 10) >= 5 ? 1 : 0));
}

}  // namespace

int32_t GetCostToBuyResource(const GameData& data, config::ResourceType type, int32_t amount) {
  const std::optional<double> cost = GetCost(data, type, std::max(amount, 0));
  if (!cost) Logger::Warn("Cannot buy", type);
  // An empty optional compares as less than 0, so what has no price ends up at 1, as does a cost
  // of 0, whose logarithm RoundCost couldn't use.
  return cost > 0 ? std::max(TruncateToInt(RoundCost(*cost)), 1) : 1;
}

config::Resource GetPurchaseResource(const config::ResourceBundle& bundle, int32_t storageCap) {
  // A fill of 0 means that the bundle states a fixed amount. Otherwise 25 percent of a storage of
  // 1000 gives 250.
  if (bundle.percentageFill == 0) return {bundle.type, bundle.absoluteAmount};
  const float amount = static_cast<float>(storageCap) * bundle.percentageFill / 100;
  return {bundle.type, std::max(RoundToEvenInt(amount), 0)};
}

config::Resource GetSpendResource(const GameData& data, const config::ResourceBundle& bundle,
                                  int32_t storageCap) {
  if (bundle.cost) return *bundle.cost;
  const config::Resource purchase = GetPurchaseResource(bundle, storageCap);
  return {config::ResourceType::Premium,
          GetCostToBuyResource(data, purchase.type, purchase.amount)};
}

}  // namespace vorn
