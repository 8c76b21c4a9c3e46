#include "sim/world/buildings/stores/entity_health_bars.h"

#include <algorithm>

#include "config/game_data.h"
#include "foundation/math/rounding.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

constexpr int32_t kMaxBars = 10'000;  // they are counted one by one at every hit

}  // namespace

void EntityHealthBars::SetParent(TileEntity& parent) {
  EntityComponent::SetParent(parent);
  if (!World().IsFeatureEnabled(ClientFeatureType::AllianceRaidMultipleHealthBars)) return;
  fullBars_ = Count().full;
  onHealthChanged_ = Status().healthChanged.Subscribe([this](EntityStatus&) { OnHealthChanged(); });
}

EntityHealthBars::Bars EntityHealthBars::Count() const {
  const auto divisor = static_cast<float>(World().Data().Globals().raidGlobalHPDisplayDivisor);
  const float maxHealth = Status().MaxHealth();
  if (divisor == 0 || !(maxHealth > divisor)) return {0, Status().HealthRatio()};
  const int32_t bars = std::min(TruncateToInt(maxHealth / divisor), kMaxBars);
  const float perBar = maxHealth / static_cast<float>(bars);
  int32_t full = 0;
  // Each bar takes a point more than it holds; raid rewards have always gone by that.
  float health = Status().Health();
  for (; full < bars && health > perBar; health -= perBar + 1) ++full;
  return {full, std::clamp(health / perBar, 0.0f, 1.0f)};
}

void EntityHealthBars::OnHealthChanged() {
  const int32_t before = std::exchange(fullBars_, Count().full);
  // A raid's base gets the damage of earlier attacks before its first tick.
  const bool hasTicked = World().TickDeltaTime() > 0;
  if (fullBars_ >= before || !hasTicked) return;
  healthBarChanged_ = true;
  ++destroyedHealthBars_;
}

}  // namespace vorn
