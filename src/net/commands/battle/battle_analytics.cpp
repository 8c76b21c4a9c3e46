/*
 * Turns the start and end of battles into analytics events, for attacks on players and for
 * campaign nodes. A start is one spending event. An end is a series: one event for each amount
 * collected, then one for the outcome with the battle's figures. Small helpers add groups of
 * parameters to a map that is passed along. PvPEndAnalytics is built ahead of Track and holds on
 * to values of the user that the battle's settlement may change.
 */
#include "net/commands/battle/battle_analytics.h"

#include <fmt/format.h>

#include <utility>
#include <vector>

#include "config/game_data.h"
#include "foundation/math/rounding.h"
#include "model/alliance/alliance.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/contests/user_contests.h"
#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "model/profile/user_profile.h"
#include "model/progress/user_campaign.h"
#include "model/rewards/user_records.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/results/attack_settlement.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/host/world_host.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

using fmt::to_string;

// It always names the cost of the game's plain battle, whatever was paid.
void TrackBattleStart(UserProfile& user, const std::string& event, AnalyticsParameters parameters) {
  // The cost may be missing from the config; the amount is then 0. The powers come from the user
  // as he is now, unlike those at the end of a battle, which the director holds.
  const auto& cost = user.Context().Data().WorldConfig().battleCost;
  parameters["ig_item_group"] = "battle";
  parameters["pv_max_squad_power"] = to_string(user.Troops().GetMaxSquadPower());
  parameters["pv_selected_squad_power"] = to_string(user.Squads().GetCurrentSquadPower());
  TrackSpend(user.Context(), event, {config::ResourceType::Stones, cost ? cost->amount : 0},
             std::move(parameters));
}

void AddSquadPowers(AnalyticsParameters& parameters, const BattleDirector& director) {
  parameters["pv_max_squad_power"] = to_string(director.maxSquadPower);
  parameters["pv_selected_squad_power"] = to_string(director.selectedSquadPower);
}

void AddDefenderAlliance(AnalyticsParameters& parameters, const WorldPlayerInfo& defender) {
  // A defender without an alliance gets no entry at all, instead of an empty one.
  if (defender.alliance) parameters["pv_defender_alliance_id"] = to_string(defender.alliance->Id());
}

void AddDefenderStanding(AnalyticsParameters& parameters, const PlayerProfile* defender) {
  // Without a profile the honour is reported as 0, whereas the role is left out when there is no
  // profile, membership or role.
  parameters["pv_defender_honor"] =
      to_string(defender ? defender->resources.Get(config::ResourceType::Honour) : 0);
  const AllianceMember* member = defender ? defender->AllianceMembership() : nullptr;
  if (member && member->Role()) parameters["pv_defender_role"] = member->Role()->id;
}

void AddMatchMaking(AnalyticsParameters& parameters, const commands::MatchMakingPickStats& pick) {
  parameters.insert({
      {"pv_defender_rating", to_string(pick.defenderDefensiveRating)},
      {"pv_defender_power", to_string(pick.defenderDefensivePower)},
      {"pv_defender_eff_power", to_string(pick.defenderDefensiveEffPower)},
      {"pv_defender_score", to_string(pick.defenderDefensiveScore)},
      {"pv_attack_score", to_string(pick.attackerOffensiveScore)},
      {"pv_attack_power", to_string(pick.attackerOffensivePower)},
      {"pv_attack_rating", to_string(pick.attackerOffensiveRating)},
      {"pv_attack_defensive_power", to_string(pick.attackerDefensivePower)},
      {"pv_attack_defensive_rating", to_string(pick.attackerDefensiveRating)},
      {"pv_attack_defensive_score", to_string(pick.attackerDefensiveScore)},
      {"pv_power_mapping", AnalyticsFloat(pick.difficulty)},
      {"pv_power", to_string(pick.power)},
      {"pv_ghost", AnalyticsFlag(pick.ghost)},
      {"pv_queue", pick.queue},
      {"pv_attack_eff_score", to_string(pick.attackerBattleZoneLimitedOffensiveScore)},
  });
}

std::string GetContestType(const PVPWorldSetup& setup, UserProfile& user) {
  // War goes first, so a war battle counts as such even while the user has tournament fights left.
  // The tournament applies while at least one fight remains; all else is plain PvP.
  if (setup.isWar) return "KingdomLeague";
  const auto* standing = user.Contests().PersonalTournament().FindPlayerProgress(user.clide);
  return standing && standing->fightsRemaining > 0 ? "PersonalTournament" : "PvP";
}

}  // namespace

// ---- Against a player ----

void TrackPvPStart(const PVPWorldSetup& setup, const std::string& battleZoneId) {
  // The setup must have its user, defender and opponent in place, since all three are dereferenced
  // unchecked. Only the player inside the opponent may be null, which gives an empty list of
  // troops.
  UserProfile& user = *setup.User();
  AnalyticsParameters parameters = {
      {"transaction_id", setup.battleId},
      {"pv_node", to_string(user.Records().battleStreak)},
      {"pv_battlezone", battleZoneId},
      {"pv_defender_id", setup.Defender()->clide},
      {"defender_troops", GetDefenderTroopsStringFromPlayerTO(setup.playerToAttack->player.get())}};
  AddDefenderAlliance(parameters, *setup.Defender());
  AddPointsEventParameters(parameters, setup);
  TrackBattleStart(user, "pvp.start", std::move(parameters));
}

// Streak and contest type are copied here because settling the attack can change both: a user on
// his last tournament fight has 1 left now and is filed under the tournament, but with 0 left he
// would count as plain PvP. The world must carry a PVPWorldSetup, or the cast throws
// std::bad_cast. It must also outlive this object, which keeps references.
PvPEndAnalytics::PvPEndAnalytics(const TileWorld& world, int32_t castleLevel)
    : world_(world),
      setup_(dynamic_cast<const PVPWorldSetup&>(world.Setup())),
      user_(*setup_.User()),
      castleLevel_(castleLevel),
      streakBefore_(user_.Records().battleStreak),
      contestType_(GetContestType(setup_, user_)) {}

void PvPEndAnalytics::Track(const SettledAttack& attack) const {
  const model::BattleResultTO& result = attack.result;
  const StoredResources& stolen = world_.BattleDirector()->StolenResources();
  const WorldAttackerState& attacker = *world_.AttackerState();

  for (const config::Resource& gain : attack.gains.resources) {
    // Gains are joined with the loot of the same type: a gain of 50 with 200 stolen is sent as
    // 250. For honour the gain stands alone. A sum of 0 sends nothing, but a negative one does go
    // out.
    const int64_t loot = gain.type == config::ResourceType::Honour ? 0 : stolen.Get(gain.type);
    if (gain.amount + loot != 0) TrackCollected(result, Name(gain.type), gain.amount + loot);
  }
  // Null when the attacker used no boost.
  if (const config::BattleBoost* boost = attacker.GetBoostUsed()) {
    TrackEvent(user_.Context(), "boost.use",
               {{"transaction_id", result.battleId},
                {"ig_item", boost->id},
                {"ig_item_quantity", "1"},
                {"ig_item_group", "BattleBoost"}});
  }
  for (const config::ResourceTemplate& resource : world_.Data().resourceTemplates) {
    // Raidable types are reported even when nothing of them was stolen, with amount 0.
    if (resource.raidable) TrackCollected(result, Name(resource.type), stolen.Get(resource.type));
  }
  TrackOutcome(result);
  TrackCollected(result, "Mana", attacker.ManaEarned());
}

AnalyticsParameters PvPEndAnalytics::DescribeBattle(const model::BattleResultTO& result) const {
  // The base shared by the collecting events and the outcome. The streak is the one stored at
  // construction, which matches the battle's start if nothing changed it in between.
  return {{"transaction_id", result.battleId},
          {"pv_node", to_string(streakBefore_)},
          {"pv_battlezone", result.battleZoneId},
          {"ig_item_group", "battle"}};
}

void PvPEndAnalytics::TrackCollected(const model::BattleResultTO& result, std::string_view type,
                                     int64_t amount) const {
  // Starts from a fresh map for each call, so one resource's type and amount can't leak into the
  // next event.
  AnalyticsParameters parameters = DescribeBattle(result);
  parameters["ig_item_currency_type"] = type;
  parameters["ig_item_quantity"] = to_string(amount);
  TrackEvent(user_.Context(), "ig.collect", std::move(parameters));
}

void PvPEndAnalytics::TrackOutcome(const model::BattleResultTO& result) const {
  const BattleDirector& director = *world_.BattleDirector();
  AnalyticsParameters parameters = DescribeBattle(result);
  parameters.insert({{"pv_honor_change", to_string(result.attackerHonourChange)},
                     {"pv_battle_duration", to_string(TruncateToInt(director.TimeSinceStart()))},
                     {"pv_damage", to_string(result.destruction)},
                     {"pv_defender_hq_level", to_string(castleLevel_)},
                     {"pv_contest_type", contestType_}});
  AddDefenderAlliance(parameters, *setup_.Defender());
  AddDefenderStanding(parameters, setup_.Defender()->profile);
  AddSquadPowers(parameters, director);
  const ContestStageBase& tournament = user_.Contests().PersonalTournament();
  // The tournament adds its own fields while it is waiting, active or just over, even if this
  // battle wasn't one of its fights.
  if (tournament.IsWaitingActiveOrPost()) tournament.PopulateAnalyticFields(parameters);
  // Absent when the setup came without matchmaking figures.
  if (setup_.matchMakingPickStats) AddMatchMaking(parameters, *setup_.matchMakingPickStats);
  AddPointsEventParameters(parameters, setup_);
  TrackEvent(user_.Context(), result.attackerWon ? "pvp.victory" : "pvp.lost",
             std::move(parameters));
}

// ---- In a campaign ----

void TrackCampaignStart(const PlayerCampaignNode& node) {
  const std::string& id = node.Template().id;
  // A campaign node is opponent and place in one, so its id fills both parameters.
  TrackBattleStart(node.Group().User(), "pve.start", {{"pv_defender_id", id}, {"pv_node", id}});
}

void TrackCampaignEnd(const TileWorld& world, const PlayerCampaignNode& node) {
  ModelContext& context = world.Host().Context();
  const BattleDirector& director = *world.BattleDirector();
  AnalyticsParameters battle = {{"pv_node", node.Template().id}, {"ig_item_group", "battle"}};
  for (const config::Resource& stolen : director.StolenResources().List()) {
    if (stolen.amount == 0) continue;
    // Copies the base for each resource. The battle's figures join it after this loop, so the
    // collecting events stay without them.
    AnalyticsParameters collected = battle;
    collected["ig_item_currency_type"] = Name(stolen.type);
    collected["ig_item_quantity"] = to_string(stolen.amount);
    TrackEvent(context, "ig.collect", std::move(collected));
  }

  battle.insert({{"pv_battle_duration", AnalyticsFloat(director.TimeSinceStart())},
                 {"pv_damage", to_string(director.DestructionDone())},
                 {"pv_defender_hq_level", to_string(world.DefensiveOwner()->CastleLevel())}});
  AddSquadPowers(battle, director);
  // The map is passed without a move because a retreat may need it again.
  TrackEvent(context, director.attackerWon ? "pve.victory" : "pve.lost", battle);
  // Comes on top of the victory or loss above, so a battle that the player left sends two events.
  if (director.UserRetreated()) TrackEvent(context, "pve.retreat", battle);
}

// ---- Parts ----

void AddPointsEventParameters(AnalyticsParameters& parameters, const AuditedWorldSetup& setup) {
  // Raids count towards a points event whatever their battle type; other battles must be of the
  // event's own type. Without a visible event the parameter is left out.
  if (!setup.IsRaid() && setup.battleType != config::BattleType::BTPointEvent) return;
  const auto* event = setup.Host().Context().PointsEvents().GetCurrentVisiblePointsEvent();
  if (event) parameters["pv_contest_id"] = event->id;
}

std::string GetDefenderTroopsStringFromPlayerTO(const model::PlayerTO* player) {
  // Views into the player's records, which is enough because the text is put together before this
  // returns.
  std::vector<std::string_view> guards;
  if (player && player->troopLevels) {
    for (const model::TroopLevelTO& troop : player->troopLevels->levels) {
      // Troops with a building id of 0 or less guard nothing and are skipped. With troops a, b and
      // c in buildings 3, 0 and 7 the result is "[a, c]"; a null player or one without troop
      // levels gives "[]".
      if (troop.assignedBuildingId > 0) guards.push_back(troop.troopId);
    }
  }
  return fmt::format("[{}]", fmt::join(guards, ", "));
}

}  // namespace vorn
