// What the user has done so far, in numbers: battles won, resources harvested, purchases.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "foundation/collections/event.h"
#include "model/profile/player_component.h"
#include "model/profile/stats_map.h"

namespace vorn {

class PlayerStats : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;

  void PopulateFromTO(const model::PlayerTO& to) override;
  void PopulateFromTO(const std::vector<model::StatTO>& stats) { stats_.PopulateFromTO(stats); }
  void PopulateToTO(model::PlayerTO& to) const override;

  int64_t GetStat(std::string_view statId) const { return stats_.GetStat(statId); }
  // Of today and the days before it, so many in all.
  int64_t GetStatSum(std::string_view statId, int32_t days = 7) const;

  void SetStat(std::string_view statId, int64_t value);
  // Stats whose name begins with "best" are records, which have no amount of the day.
  void AddStat(std::string_view statId, int64_t value);

  // A total is about to change.
  Event<> preStatChange;

 private:
  StatsMap stats_;
};

}  // namespace vorn
