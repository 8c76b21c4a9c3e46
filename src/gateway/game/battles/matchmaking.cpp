/*
 * Picks one of the gateway's opponents for a player and puts together the attack that he is
 * offered. The opponents that suit the zone form a ladder, on which the current winning streak
 * gives the position. What the chosen one holds of raidable resources becomes the loot, which is
 * first limited by the stakes and the zone and then spread over his buildings. Honour, other
 * prizes and event points are added last. Without stakes no prizes are set.
 */
#include "gateway/game/battles/matchmaking.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "config/game_data.h"
#include "config/operations/battle_results.h"
#include "config/operations/pvp_battle_config.h"
#include "config/operations/resources.h"
#include "foundation/collections/lists.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "model/profile/player_stats.h"
#include "model/rewards/user_records.h"
#include "records/config/reward.h"
#include "sim/battle/resource_distribution.h"

namespace vorn {
namespace {

using config::ResourceType;

// Whoever beats the player again and again would bore him.
bool WasFoughtTwiceRunning(const gateway::Account& account, std::string_view clide) {
  constexpr size_t kEnough = 2;
  const auto& battles = account.battles;
  // The size is checked first, for with fewer battles end() - kEnough would point before the
  // beginning.
  return battles.size() >= kEnough &&
         std::all_of(battles.end() - kEnough, battles.end(), [clide](const auto& battle) {
           return battle.battleResult->defenderClide == clide;
         });
}

const model::PlayerTO* ChooseOpponent(ServedPlayer& player, const std::string& zoneId) {
  std::vector<const model::PlayerTO*> ladder;
  for (const gateway::Opponent& opponent : player.Service().Own().opponents) {
    // Only those with a layout are listed, which FindOpponent relies on when it spreads the loot.
    // An empty zone id lets in opponents of any zone.
    if (opponent.player->villageLayout &&
        (zoneId.empty() || Contains(opponent.battleZoneIds, zoneId)) &&
        !AreInOneAlliance(player.society, player.Clide(), opponent.player->profile->clide)) {
      ladder.push_back(opponent.player.get());
    }
  }
  const auto wins = static_cast<size_t>(player.User().Records().battleStreak);
  // In a newcomer's first series of victories somebody of the other side comes first.
  if (std::cmp_equal(player.User().Stats().GetStat("offence-won"), wins)) {
    // The condition holds as long as all his victories belong to the present series.
    const auto rival = std::ranges::find_if(ladder, [&](const model::PlayerTO* each) {
      return each->profile->faction != player.Store().profile->faction;
    });
    // Only the rival moves, to the front; those before him go back one place and keep their order.
    // With A, B, C and C as the rival the ladder becomes C, A, B, so a streak of 0 meets C and a
    // streak of 1 meets A.
    if (rival != ladder.end()) std::rotate(ladder.begin(), rival, rival + 1);
  }
  // Also keeps the remainders below from dividing by zero.
  if (ladder.empty()) return nullptr;
  // With three on the ladder a streak of 4 gives 4 % 3 = 1, the second. If he was the foe of the
  // last two battles, 5 % 3 = 2 gives the third. On a ladder of one both come to the same
  // opponent, who is then met again.
  const model::PlayerTO* chosen = ladder[wins % ladder.size()];
  return WasFoughtTwiceRunning(player.account, chosen->profile->clide)
             ? ladder[(wins + 1) % ladder.size()]
             : chosen;
}

// To what the stakes and the zone let be taken.
void LimitLoot(StoredResources& loot, const config::PVPBattleConfig* stakes,
               const config::BattleZoneTemplate* zone) {
  if (stakes) {
    // The minimum counts even for an opponent who has less: with stakes of 100 to 500, 30 gold
    // becomes 100 and 800 becomes 500.
    const int32_t gold = std::min(loot.Get(ResourceType::Gold), stakes->maxGold);
    loot.Set(ResourceType::Gold, std::max(gold, stakes->minGold));
  }
  if (!zone) return;
  // These come after the stakes and so have the last word: a cap of 80 gold would bring a minimum
  // of 100 down to 80. Only the upper end of a range is used.
  for (const config::ResourceRange& cap : zone->resourceCaps) {
    if (cap.range) loot.Set(cap.type, std::min(loot.Get(cap.type), cap.range->max));
  }
}

// The first that the opponent is found in.
const config::BattleZoneTemplate* FindZoneOf(const ServedPlayer& player, std::string_view clide) {
  const auto* opponent = Find(player.Service().Own().opponents, [clide](const auto& each) {
    return each.player->profile->clide == clide;
  });
  // Null for an opponent without zones, and for one that isn't among the gateway's own.
  return opponent && !opponent->battleZoneIds.empty()
             ? player.Data().GetBattleZoneConfigById(opponent->battleZoneIds.front())
             : nullptr;
}

void SetPrizes(const ServedPlayer& player, commands::PlayerToAttackTO& attack,
               const config::PVPBattleConfig& stakes, const config::BattleZoneTemplate* zone) {
  // An honorCap of 0 counts as no cap; one of 50 turns a win of 70 into 50.
  const bool isCapped = zone && zone->honorCap > 0;
  attack.winResources = {
      {ResourceType::Honour,
       isCapped ? std::min(stakes.attackWinHonor, zone->honorCap) : stakes.attackWinHonor}};
  if (stakes.platinumReward > 0) {
    attack.winResources.push_back({ResourceType::Platinum, stakes.platinumReward});
  }
  // Losses are listed as negative amounts: 12 honour to lose becomes -12.
  if (stakes.attackLossHonor > 0) {
    attack.lossResources = {{ResourceType::Honour, -stakes.attackLossHonor}};
  }
  if (zone) return;  // which pays the rest itself
  // Without a zone for the search, the opponent's own first zone tells what gold and alloy he is
  // worth; its other rewards are passed over.
  const auto* usual = FindZoneOf(player, attack.player->profile->clide);
  if (!usual) return;
  for (const auto& reward : usual->rewards) {
    const auto* currency = veskel::As<config::CurrencyReward>(reward.get());
    if (!currency || !currency->resource) continue;
    const ResourceType type = currency->resource->type;
    if (type == ResourceType::Gold || type == ResourceType::Alloy) {
      attack.winResources.push_back(*currency->resource);
    }
  }
}

int32_t DrawEventPoints(ServedPlayer& player, const std::string& zoneId) {
  const auto* zone = player.Data().GetEventBattleZoneConfigById(zoneId);
  // Zero when the id belongs to no event zone or the zone has no range.
  if (!zone || !zone->pointsRange) return 0;
  return player.MakeRandom().Range(zone->pointsRange->min, zone->pointsRange->max + 1);
}

}  // namespace

veskel::Box<commands::PlayerToAttackTO> FindOpponent(
    ServedPlayer& player, const commands::ReqFindPlayerToAttack& search) {
  const model::PlayerTO* defender = ChooseOpponent(player, search.battleZoneId);
  if (!defender) return nullptr;
  const auto* zone = FindBattleZone(player.Data(), search.battleZoneId, search.battleType);
  const config::PVPBattleConfig* stakes = FindStakes(player);
  StoredResources loot;
  for (const config::Resource& held : defender->profile->resources) {
    const auto* kind = GetResourceTemplateByType(player.Data(), held.type);
    // An unknown kind of resource is left out, like one that can't be raided.
    if (kind && kind->raidable) loot.Add(held);
  }
  // Before the loot is spread, so that the buildings' shares come from the limited sum.
  LimitLoot(loot, stakes, zone);

  commands::PlayerToAttackTO attack;
  attack.battleId = player.MakeId("battle");
  attack.battleType = search.battleType;
  attack.battleZoneId = search.battleZoneId;
  attack.player = *defender;
  ShowMembership(player.society, *attack.player);
  // The same moment for both. FinishUnattended later turns the player's clock back to the
  // snapshot's time.
  attack.villageSnapshotTimestamp = attack.battleStartTimestamp = player.nowMs;
  attack.raidable =
      SpreadLoot(player.Data(), *defender->villageLayout, loot, /*includeMines=*/true);
  if (stakes) SetPrizes(player, attack, *stakes, zone);
  if (search.battleType == config::BattleType::BTPointEvent) {
    attack.eventPointsOnWin = DrawEventPoints(player, search.battleZoneId);
  }
  return attack;
}

model::RaidableTO SpreadLoot(const GameData& data, const config::VillageLayout& layout,
                             const StoredResources& loot, bool includeMines) {
  using Kind = model::RaidableBuildingTO::RaidableBuildingType;
  model::RaidableTO raidable = CreateDistributedRaidable(data, layout, loot, includeMines);
  // A battle's record sums up only what came from buildings of a known kind.
  for (model::RaidableBuildingTO& holder : raidable.buildings) {
    // The holders come from this same layout, and the code counts on finding each of them in it.
    const config::LayoutEntity* entity = Find(layout.entities, [&](const auto& each) {
      return std::cmp_equal(each.id, holder.buildingId);
    });
    // A building that can store anything is a storage, even if it also produces; the rest count as
    // mines.
    const bool stores = data.GetBuildingById(entity->entityId)->resourceStorageAmount > 0;
    holder.type = stores ? Kind::Storage : Kind::Mine;
  }
  return raidable;
}

const config::PVPBattleConfig* FindStakes(ServedPlayer& player) {
  const UserProfile& user = player.User();
  return FindPvpBattleConfig(player.Data(), user.CastleLevel(), user.Records().battleStreak);
}

}  // namespace vorn
