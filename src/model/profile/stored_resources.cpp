/*
 * Keeps one amount per resource type in a short list and applies caps to what comes in. Add and
 * Spend go through Change, which calculates in 64 bits, and then through Set, which applies the
 * cap and the lower bound and raises the event. Restore goes straight to Store and so skips all of
 * that.
 */
#include "model/profile/stored_resources.h"

#include "foundation/math/rounding.h"

#include <algorithm>

namespace vorn {

namespace {

// Far more than there are. The wire takes any number for a type, and each is looked for in a list.
constexpr size_t kMaxTypes = 256;

}  // namespace

int32_t StoredResources::Get(config::ResourceType type) const {
  for (const config::Resource& stored : amounts_) {
    if (stored.type == type) return stored.amount;
  }
  return 0;
}

int32_t StoredResources::GetCap(config::ResourceType type, bool hardCap) const {
  if (!capOf) return kNoCap;
  if (!hardCap && std::find(softCapped.begin(), softCapped.end(), type) != softCapped.end()) {
    return kNoCap;
  }
  return capOf(type);
}

bool StoredResources::CanAfford(config::ResourceType type, int32_t amount) const {
  return type == config::ResourceType::NA || Get(type) >= amount;
}

bool StoredResources::CanAfford(std::span<const config::Resource> costs) const {
  return std::all_of(costs.begin(), costs.end(),
                     [this](const config::Resource& cost) { return CanAfford(cost); });
}

bool StoredResources::CanAdd(const config::Resource& purchase) const {
  // Calculated in 64 bits against overflow. Without a cap the left side is -1 minus the stock,
  // which is too small for any purchase while the stock isn't negative.
  return int64_t{GetCap(purchase.type)} - Get(purchase.type) >= purchase.amount;
}

void StoredResources::Set(config::ResourceType type, int32_t amount) {
  const int32_t old = Get(type);
  const int32_t cap = GetCap(type);
  // A stock above its cap may fall but not rise: with a cap of 100 and a stock of 150, setting 200
  // leaves 150 and setting 120 gives 120.
  if (cap >= 0) amount = std::min(amount, std::max(cap, old));
  if (!negativeAllowed) amount = std::max(amount, 0);
  if (amount == old) return;
  Store(type, amount);
  changed.Raise(type, amount, Saturate(int64_t{amount} - old));
}

int32_t StoredResources::Add(config::ResourceType type, int32_t amount, int32_t limit) {
  return Change(type, amount, limit);
}

void StoredResources::Add(std::span<const config::Resource> gains) {
  for (const config::Resource& gain : gains) Add(gain);
}

void StoredResources::Spend(config::ResourceType type, int32_t amount) {
  // Widened before the negation, because the lowest 32-bit value has no positive counterpart in 32
  // bits.
  Change(type, -int64_t{amount}, 0);
}

void StoredResources::Spend(std::span<const config::Resource> costs) {
  for (const config::Resource& cost : costs) Spend(cost);
}

void StoredResources::Spend(const StoredResources& other) {
  for (const config::Resource& cost : other.List()) {
    if (cost.amount != 0) Spend(cost);
  }
}

void StoredResources::SetFrom(std::span<const config::Resource> amounts) {
  // From here each old amount is 0, so what is set below is cut to its cap even if the stock
  // exceeded it before.
  amounts_.clear();
  for (const config::Resource& resource : amounts) Set(resource.type, resource.amount);
}

void StoredResources::Restore(std::span<const config::Resource> amounts) {
  for (const config::Resource& resource : amounts) Store(resource.type, resource.amount);
}

int32_t StoredResources::Change(config::ResourceType type, int64_t change, int32_t limit) {
  const int32_t old = Get(type);
  int64_t sum = old + change;
  // With a limit of 100, adding 50 to 80 gives 100. A stock of 120 stays at 120, since a limit
  // doesn't take anything away.
  if (limit > 0) sum = std::min<int64_t>(sum, std::max(limit, old));
  Set(type, Saturate(sum));
  // Read back from the store, because Set may have cut the sum further.
  return Saturate(int64_t{Get(type)} - old);
}

void StoredResources::Store(config::ResourceType type, int32_t amount) {
  for (config::Resource& stored : amounts_) {
    if (stored.type == type) {
      stored.amount = amount;
      return;
    }
  }
  if (amounts_.size() < kMaxTypes) amounts_.push_back({type, amount});
}

}  // namespace vorn
