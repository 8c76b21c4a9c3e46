// One league: which alliances are in it, who meets whom in each round, and how it stands at any
// time.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "gateway/game/contests/wars.h"
#include "records/net/contest.h"

namespace vorn {

class ServedPlayer;

// The league of an alliance with what the config says of it.
struct LeagueSeason {
  static constexpr size_t kAlliances = 4, kRounds = 3;

  gateway::AllianceRecord& own;
  gateway::League& record;
  const config::ContestTemplate& contest;
  std::vector<TimedStage> stages;
  std::array<const gateway::AllianceRecord*, kAlliances> alliances;
  std::array<std::array<War, 2>, kRounds> wars;  // the first of each round is that of `own`

  const TimedStage* Find(config::ContestStageType type) const;
};

// None without a league, or with one that the config lacks or gives no war that is ever fought.
std::optional<LeagueSeason> FindSeason(ServedPlayer& player, gateway::AllianceRecord* own);
std::optional<LeagueSeason> FindSeason(ServedPlayer& player);  // of his alliance

// From 0. Before the first round too.
size_t RoundAt(const LeagueSeason& season, int64_t time);

// The leader first.
std::vector<model::KLProgressItemTO> DescribeTable(const ServedPlayer& player,
                                                   const LeagueSeason& season, int64_t time);
model::ContestTO DescribeLeagueStage(const ServedPlayer& player, const LeagueSeason& season,
                                     const TimedStage& stage, int64_t time);

}  // namespace vorn
