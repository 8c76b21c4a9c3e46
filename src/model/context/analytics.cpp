/*
 * Gathers what the player did into name and value pairs and raises them as events on the context.
 * Spending and collecting add their own fields and go through TrackEvent, while TrackFBEvent
 * raises a separate event.
 */
#include "model/context/analytics.h"

#include <fmt/core.h>

#include "model/context/model_context.h"

namespace vorn {

std::string AnalyticsFlag(bool flag) {
  return flag ? "True" : "False";
}

std::string AnalyticsFloat(float number) {
  // Seven significant digits hide the noise of a float: 0.1f is written as 0.1, not as
  // 0.100000001.
  return fmt::format("{:.7g}", number);
}

void TrackEvent(ModelContext& context, const std::string& event, AnalyticsParameters parameters) {
  // `parameters` is a copy, so the caller's map keeps its empty entries.
  std::erase_if(parameters, [](const auto& parameter) { return parameter.second.empty(); });
  context.events.analytics.Raise(event, parameters);
}

void TrackSpend(ModelContext& context, const std::string& event, const config::Resource& cost,
                AnalyticsParameters parameters) {
  parameters["ig_currency_type_spend"] = Name(cost.type);
  parameters["ig_currency_quantity_spend"] = std::to_string(cost.amount);
  TrackEvent(context, event, std::move(parameters));
}

void TrackPerCost(ModelContext& context, const std::string& event,
                  std::span<const config::Resource> costs, const AnalyticsParameters& parameters) {
  // TrackSpend receives a fresh copy each time, so one cost's currency fields never reach the next
  // event.
  for (const config::Resource& cost : costs) TrackSpend(context, event, cost, parameters);
}

void TrackCollected(ModelContext& context, const std::string& item,
                    const config::Resource& collected) {
  TrackEvent(context, "ig.collect",
             {{"ig_item", item},
              {"ig_item_quantity", std::to_string(collected.amount)},
              {"ig_item_currency_type", std::string(Name(collected.type))},
              {"ig_item_group", "resource"}});
}

void TrackFBEvent(ModelContext& context, const std::string& event,
                  const AnalyticsParameters& parameters) {
  context.events.socialAnalytics.Raise(event, parameters);
}

}  // namespace vorn
