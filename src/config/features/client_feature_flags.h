// The switches that turn parts of the client on, player by player: each has a record in the game
// config, with a requirement that the player may have to meet.
#pragma once

#include <bitset>
#include <cstdint>
#include <functional>
#include <map>
#include <string_view>

#include "records/forward.h"

namespace vorn {

class GameData;

enum class ClientFeatureType : uint8_t {
#define CLIENT_FEATURE(name) name,
#include "config/features/client_features.inc"
#undef CLIENT_FEATURE
  Count
};

std::string_view Name(ClientFeatureType type);

// All switches as they stood at one moment. A battle keeps the set that it began with.
class ClientFeatureSet {
 public:
  bool IsFeatureEnabled(ClientFeatureType type) const { return on_[static_cast<size_t>(type)]; }
  void Set(ClientFeatureType type, bool enabled) { on_[static_cast<size_t>(type)] = enabled; }

  bool operator==(const ClientFeatureSet&) const = default;

 private:
  std::bitset<static_cast<size_t>(ClientFeatureType::Count)> on_;
};

class ClientFeatureFlags {
 public:
  using Passes = std::function<bool(const config::RequirementTemplate&)>;

  // `passes` judges requirements; without it every one counts as met.
  explicit ClientFeatureFlags(Passes passes = {}) : passes_(std::move(passes)) {}

  // A feature without a record is off.
  bool IsFeatureEnabled(const GameData& data, ClientFeatureType type) const;
  ClientFeatureSet Freeze(const GameData& data) const;

  // The record's own say, whatever is forced.
  bool IsEnabled(const config::ClientFeatureTemplate& flag) const;

  // For developers. Lasts as long as this object.
  void DebugForceFeatureEnabled(ClientFeatureType type, bool enabled) { forced_[type] = enabled; }

 private:
  Passes passes_;
  std::map<ClientFeatureType, bool> forced_;
};

}  // namespace vorn
