// Amounts by type of resource: a player's stock, and the loot, losses and costs of a battle.
#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <vector>

#include "foundation/collections/event.h"
#include "records/config/values.h"

namespace vorn {

class StoredResources {
 public:
  static constexpr int32_t kNoCap = -1;

  StoredResources() = default;

  // ---- The rules of this store; without any it takes every amount from 0 up ----
  std::function<int32_t(config::ResourceType)> capOf;  // kNoCap for none
  // The cap of these counts only for those who ask for the hard one: a reward may exceed it.
  std::vector<config::ResourceType> softCapped;
  bool negativeAllowed = false;

  // The type, its new amount and the change. After an amount was changed by Set, Add or Spend.
  Event<config::ResourceType, int32_t, int32_t> changed;

  // ---- Reading ----
  int32_t Get(config::ResourceType type) const;
  int32_t GetCap(config::ResourceType type, bool hardCap = false) const;

  // In the order in which the types first came in, with those that went back to 0.
  const std::vector<config::Resource>& List() const { return amounts_; }

  // ResourceType::NA costs nothing.
  bool CanAfford(config::ResourceType type, int32_t amount) const;
  bool CanAfford(const config::Resource& cost) const { return CanAfford(cost.type, cost.amount); }
  bool CanAfford(std::span<const config::Resource> costs) const;

  // Whether it fits below the cap. Never for a type without one.
  bool CanAdd(const config::Resource& purchase) const;

  // ---- Writing: a cap limits what comes in. What exceeded it before stays until it is spent ----
  void Set(config::ResourceType type, int32_t amount);

  // Gives the change that was made. A limit above 0 is a further cap for this one change.
  int32_t Add(config::ResourceType type, int32_t amount, int32_t limit = 0);
  int32_t Add(const config::Resource& gain) { return Add(gain.type, gain.amount); }
  void Add(std::span<const config::Resource> gains);
  void Add(const StoredResources& other) { Add(other.List()); }

  void Spend(config::ResourceType type, int32_t amount);
  void Spend(const config::Resource& cost) { Spend(cost.type, cost.amount); }
  void Spend(std::span<const config::Resource> costs);
  void Spend(const StoredResources& other);

  // Forgets every amount, without an event, and sets these.
  void SetFrom(std::span<const config::Resource> amounts);

  // Takes amounts as they were stored once: no caps, no event. Types that aren't listed stay.
  void Restore(std::span<const config::Resource> amounts);

 private:
  int32_t Change(config::ResourceType type, int64_t change, int32_t limit);
  void Store(config::ResourceType type, int32_t amount);

  std::vector<config::Resource> amounts_;
};

}  // namespace vorn
