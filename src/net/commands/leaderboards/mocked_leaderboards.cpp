/*
 * Fills leaderboard replies with invented rows instead of asking a server. The player and the
 * alliance boards both start from the same empty board and append rows numbered from the page's
 * offset, while the tiers have a fixed shape. Names, ids and positions follow the row's number and
 * carry on from page to page; scores, honor and levels follow the index on the page and start over
 * with each one. The flag seed is the one thing kept between calls.
 */
#include "net/commands/leaderboards/mocked_leaderboards.h"

#include <algorithm>
#include <string>
#include <utility>

#include "config/game_data.h"
#include "config/operations/flags.h"
#include "foundation/random/qv_random.h"
#include "foundation/time/device_clock.h"
#include "model/context/model_context.h"
#include "model/profile/player_name.h"

namespace vorn {
namespace {

// The same for as long as the program runs, so that a row keeps its flag.
int32_t SeedOfRow(config::LeaderboardType type, int32_t row) {
  // Set by the first call and then kept. The mask leaves 0 to 65535, so adding a type and a row
  // stays far below the limit of int32_t.
  static const auto seed = static_cast<int32_t>(DateTimeToUnixMs(DeviceClock::Now()) & 0xffff);
  return seed + static_cast<int32_t>(type) + row;
}

// All or nothing: offset 79 with count 20 ends at 99 and gives 20 rows, but offset 80 would end at
// 100 and gives none, not the 19 that are left. The sum is 64 bits wide, so a huge offset cannot
// overflow. A negative count comes back as it is, and the callers' loops then run no pass.
int32_t CountMockedRows(LeaderboardPage page) {
  constexpr int64_t kRows = 99;
  return int64_t{page.offset} + page.count > kRows ? 0 : page.count;
}

model::LeaderboardDataTO MadeUpEmptyBoard(config::LeaderboardType type) {
  model::LeaderboardDataTO board;
  board.type = type;
  // Beyond the 99 rows, so none of them is the user's place.
  board.myPosition = 1234;
  return board;
}

// `indexOnPage` counts from 0, and the 1 added to it keeps the divisions from dividing by zero.
// Index 0 gets honor 100000, index 3 gets 25000 and 21913 wars won.
model::AllianceTO MadeUpAlliance(const ModelContext& context, std::string id, std::string name,
                                 int32_t indexOnPage, int32_t flagSeed) {
  model::AllianceTO alliance;
  alliance.id = std::move(id);
  alliance.name = std::move(name);
  alliance.level = indexOnPage;
  alliance.honor = 100000 / (indexOnPage + 1);
  alliance.warsWon = 87654 / (indexOnPage + 1);
  alliance.modifyTime = DateTimeToUnixMs(context.Now());
  alliance.flag = RandomAllianceFlag(context.Data(), flagSeed);
  return alliance;
}

model::PlayerTO MadeUpPlayer(const GameData& data, int32_t row, int32_t seed) {
  const std::string number = std::to_string(row);
  const auto& factions = data.factionConfigs;
  // An even seed takes the first faction and an odd one the second, or the first again if there is
  // just one. The check for none comes first, as size() - 1 would wrap around.
  const std::string faction =
      factions.empty() ? "" : factions[std::min<size_t>(seed & 1, factions.size() - 1)].id;

  model::PlayerTO player;
  model::AllianceTO& alliance = player.alliance.Ensure();
  alliance.id = "alliance" + number;
  alliance.name = "Alliance " + number;
  // Mixes the upper bits into the lower ones: 0x3456 becomes 0x3455.
  alliance.flag = RandomAllianceFlag(data, seed ^ (seed >> 12));
  alliance.faction = faction;

  // Seeded by the row, so asking for the same page again starts the name from the same state.
  QVRandom random(seed);
  model::ProfileTO& profile = player.profile.Ensure();
  profile.clide = "CLIDE" + number;
  profile.name = MakeName(random);
  profile.flag = RandomPersonalFlag(data, row);
  profile.faction = faction;
  return player;
}

model::AllianceLeaderboardEntryTO MadeUpTierEntry(const ModelContext& context,
                                                  const std::string& set, int32_t offset,
                                                  int32_t index) {
  // Serves as id and name alike: "First Set" at offset 10 and index 2 gives "First Set12", with a
  // score of 11.
  const std::string name = set + std::to_string(int64_t{offset} + index);
  return {.alliance = MadeUpAlliance(context, name, name, index, /*flagSeed=*/1),
          .score = 5 * index + 1};
}

}  // namespace

model::LeaderboardDataTO CreateMockedData(const ModelContext& context, config::LeaderboardType type,
                                          LeaderboardPage page) {
  model::LeaderboardDataTO board = MadeUpEmptyBoard(type);
  for (int32_t index = 0; index < CountMockedRows(page); ++index) {
    const int32_t row = page.offset + index;
    model::PlayerLeaderBoardItemTO& item = board.items.emplace_back();
    item.position = row + 1;
    // Falls within a page and starts over on the next: position 21, the first row at offset 20,
    // has 1000000 again.
    item.score = 1000000 / (index + 1);
    item.player = MadeUpPlayer(context.Data(), row, SeedOfRow(type, row));
  }
  return board;
}

model::LeaderboardDataTO CreateMockedAllianceData(const ModelContext& context,
                                                  config::LeaderboardType type,
                                                  LeaderboardPage page) {
  model::LeaderboardDataTO board = MadeUpEmptyBoard(type);
  for (int32_t index = 0; index < CountMockedRows(page); ++index) {
    const int32_t row = page.offset + index;
    const std::string number = std::to_string(row);
    board.allianceItems.emplace_back().alliance =
        MadeUpAlliance(context, number, "Alliance " + number, index, SeedOfRow(type, row));
  }
  return board;
}

commands::RespAlliancePointsEventLeaderboard CreateMockedTiers(const ModelContext& context,
                                                               int32_t offset) {
  // The offset changes just the numbers in the names; whatever it is, three tiers of five come
  // back.
  constexpr int32_t kAlliancesInTier = 5;
  constexpr std::pair<int32_t, const char*> kTiers[] = {
      {1, "First Set"}, {2, "Second Set"}, {-1, "No Rank Set"}};

  commands::RespAlliancePointsEventLeaderboard board;
  for (const auto& [number, set] : kTiers) {
    model::AllianceLeaderboardTierTO& tier = board.tiers.emplace_back();
    tier.tierNumber = number;
    for (int32_t index = 0; index < kAlliancesInTier; ++index) {
      tier.alliances.push_back(MadeUpTierEntry(context, set, offset, index));
    }
  }
  // Kept apart from the tiers, whose lists do not contain it. Index 0 gives it a score of 1.
  board.playerEntry.Ensure() = {
      .entry = MadeUpTierEntry(context, "My Alliance", offset, 0), .rank = 30, .tierNumber = 2};
  return board;
}

}  // namespace vorn
