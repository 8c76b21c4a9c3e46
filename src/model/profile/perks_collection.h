// Perks and what they add up to: a player's, an alliance's, or those that a battle began with.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "foundation/collections/event.h"
#include "records/config/enums.h"
#include "records/forward.h"

namespace vorn {

class GameData;

class PerksCollection {
 public:
  PerksCollection() = default;
  PerksCollection(const GameData& data, const std::vector<std::string>& ids) { Add(data, ids); }
  virtual ~PerksCollection() = default;

  // A perk that is there already or that the config doesn't have is passed over.
  void Add(const config::PerkTemplate* perk);
  void Add(const GameData& data, const std::vector<std::string>& ids);
  void Remove(const config::PerkTemplate* perk);
  void Clear();

  virtual const std::vector<const config::PerkTemplate*>& Perks() const { return perks_; }
  std::vector<std::string> GetIds() const;

  // ---- The sum of the perks of one type ----
  float GetModifierValue(config::PerkModifierType type, float defaultValue = 0) const;
  // As a fraction by which it raises the value: 0.25 makes 125 of 100.
  float GetMultipliedValue(config::PerkModifierType type, float currentValue) const;
  // Added to the value; of an integer only whole units.
  float GetAddedValue(config::PerkModifierType type, float currentValue) const;
  int32_t GetAddedValue(config::PerkModifierType type, int32_t currentValue) const;
  uint32_t GetAddedValue(config::PerkModifierType type, uint32_t currentValue) const;

  // What the perks add up to may have changed.
  Event<> invalidated;
  virtual void Invalidate();

 protected:
  // Whether the perk counts now.
  virtual bool IsEligible(const config::PerkTemplate&) const { return true; }
  const std::vector<const config::PerkTemplate*>& OwnPerks() const { return perks_; }

 private:
  std::vector<const config::PerkTemplate*> perks_;
  // Summed when first asked for.
  mutable std::optional<std::unordered_map<config::PerkModifierType, float>> modifierValues_;
};

}  // namespace vorn
