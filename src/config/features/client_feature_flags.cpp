/*
 * Decides whether a feature is on, from a developer's forced value first and otherwise from its
 * config record, which is looked up by the enumerator's name.
 */
#include "config/features/client_feature_flags.h"

#include "config/game_data.h"

namespace vorn {

std::string_view Name(ClientFeatureType type) {
  static constexpr std::string_view kNames[] = {
#define CLIENT_FEATURE(name) #name,
#include "config/features/client_features.inc"
#undef CLIENT_FEATURE
  };
  // Names and enumerators come from the same list, so the value is the index; Count has no name.
  return kNames[static_cast<size_t>(type)];
}

bool ClientFeatureFlags::IsFeatureEnabled(const GameData& data, ClientFeatureType type) const {
  // A forced value wins even when the feature has no record.
  if (const auto forced = forced_.find(type); forced != forced_.end()) return forced->second;
  const config::ClientFeatureTemplate* flag = data.GetClientFeatureById(Name(type));
  return flag && IsEnabled(*flag);
}

ClientFeatureSet ClientFeatureFlags::Freeze(const GameData& data) const {
  ClientFeatureSet features;
  for (size_t i = 0; i < static_cast<size_t>(ClientFeatureType::Count); ++i) {
    const auto type = static_cast<ClientFeatureType>(i);
    features.Set(type, IsFeatureEnabled(data, type));
  }
  return features;
}

bool ClientFeatureFlags::IsEnabled(const config::ClientFeatureTemplate& flag) const {
  return flag.enabledNonDebug && (!flag.requirement() || !passes_ || passes_(*flag.requirement()));
}

}  // namespace vorn
