// Tells the analytics services what the player did, by way of the context's events.
#pragma once

#include <map>
#include <span>
#include <string>

#include "records/config/values.h"

namespace vorn {

class ModelContext;

using AnalyticsParameters = std::map<std::string, std::string>;

// How the services want a flag and a fraction written: "True"; seven digits at most.
std::string AnalyticsFlag(bool flag);
std::string AnalyticsFloat(float number);

// A parameter without a value, such as the id of a transaction that has none, is left out.
void TrackEvent(ModelContext& context, const std::string& event,
                AnalyticsParameters parameters = {});

// With what was paid, as "ig_currency_type_spend" and "ig_currency_quantity_spend".
void TrackSpend(ModelContext& context, const std::string& event, const config::Resource& cost,
                AnalyticsParameters parameters);

// One such event for each part of a price.
void TrackPerCost(ModelContext& context, const std::string& event,
                  std::span<const config::Resource> costs, const AnalyticsParameters& parameters);

// The player has harvested that from `item`.
void TrackCollected(ModelContext& context, const std::string& item,
                    const config::Resource& collected);

// An app event of the social network.
void TrackFBEvent(ModelContext& context, const std::string& event,
                  const AnalyticsParameters& parameters = {});

}  // namespace vorn
