/*
 * Builds the setups for looking at a base without fighting. The Create functions check their input
 * first and return null when there is nothing to show; then they make the setup and fill its
 * player entries. Snapshot profiles are handed to the setup to keep, while the user's own profile
 * is only referred to. Later the setup makes the world's factory, session and components, and the
 * session reads the exit override from the setup itself.
 */
#include "sim/battle/setups/visits/visit_world_setup.h"

#include <utility>

#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "model/context/home_world.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "records/config/game.h"
#include "sim/battle/setups/visits/visit_world_session.h"
#include "sim/battle/validation/validation_limits.h"
#include "sim/home/life/drone_controller.h"
#include "sim/home/life/strollers.h"
#include "sim/host/world_host.h"
#include "sim/world/factories/entity_factories.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

constexpr float kCameraRaisedOverRaidBase = 30;

std::string VisitLoadingString() {
  return Lang::Tran("loading-world-visit", "Preparing for observation");
}

}  // namespace

// ---- To a player ----

VisitWorldSetup::VisitWorldSetup(WorldHost& host, config::VillageLayout ofLayout,
                                 std::unique_ptr<PlayerProfile> visited, int64_t snapshotTimestamp)
    : WorldSetup(host, std::move(ofLayout)), snapshotTimestamp_(snapshotTimestamp) {
  // The player entry only points to the profile, so the setup has to own it. Null leaves the
  // defender without one, for the caller to fill in.
  if (visited) players[DEFENDER_IDX].SetProfile(Keep(std::move(visited)));
}

std::unique_ptr<VisitWorldSetup> VisitWorldSetup::Create(WorldHost& host,
                                                         const model::PlayerTO* player,
                                                         int64_t snapshotTimestamp) {
  // The layout is tested before it is read further down, and CanBePlayed needs a player that
  // exists.
  if (!player || !player->villageLayout || !CanBePlayed(*player)) return nullptr;
  auto visited = std::make_unique<PlayerProfile>(host.Context());
  visited->PopulateFromTO(*player, /*snapshot=*/true);
  // The layout is copied, so the server's record need not outlive this call.
  return std::make_unique<VisitWorldSetup>(host, *player->villageLayout, std::move(visited),
                                           snapshotTimestamp);
}

std::unique_ptr<VisitWorldSetup> VisitWorldSetup::CreateForOwnBase(WorldHost& host,
                                                                   UserProfile& user) {
  // No profile is passed for keeping, because the user's belongs to someone else. A user without a
  // home world gets an empty layout.
  auto setup = std::make_unique<VisitWorldSetup>(
      host, user.World() ? user.World()->WriteLayout() : config::VillageLayout(), nullptr);
  setup->players[DEFENDER_IDX].SetProfile(user);
  setup->showVisitedPlayerProfileDialog = false;
  return setup;
}

BattleRules VisitWorldSetup::GetRules() const {
  BattleRules rules{.canHaveUpgradingState = canHaveUpgradingState,
                    .snapshotTimestamp = snapshotTimestamp_};
  // IsWarVisit is false without a user, so User() can be followed here. Outside a war visit the
  // league stays unset.
  const Alliance* alliance = IsWarVisit() ? User()->GetAlliance() : nullptr;
  if (alliance) rules.league = alliance->info.GetLeagueLevelConfig(Data());
  return rules;
}

EntityFactory& VisitWorldSetup::MakeFactory(TileWorld& world) const {
  return world.New<VisitEntityFactory>();
}

WorldSession& VisitWorldSetup::MakeSession(TileWorld& world) const {
  // The session holds a reference to this member, so that an exit set later still takes effect.
  // The setup must therefore outlive the session.
  return world.New<VisitWorldSession>(exitOverride, 0.0f);
}

void VisitWorldSetup::AttachWorldComponents(TileWorld& world) {
  world.Add<VisitModeTroopController>();
  world.Add<DroneController>();
}

std::string VisitWorldSetup::GetLoadingString() const {
  return VisitLoadingString();
}

bool VisitWorldSetup::IsWarVisit() const {
  const UserProfile* user = Host().Context().user;
  if (!user) return false;
  // Without a rival to attack this is no war visit. The rival is compared with the defender by
  // name, so the defender's entry has to be filled in before anyone asks.
  const auto* rival = user->Contests().War().GetPlayerNodeToAttack(/*checkStrikes=*/true);
  return rival && rival->playerName == Defender()->name;
}

// ---- To a raid base ----

std::unique_ptr<VisitRaidWorldSetup> VisitRaidWorldSetup::Create(WorldHost& host, UserProfile& user,
                                                                 RaidTarget target) {
  // Looked up while `target` still holds its base; the move into the setup below empties it.
  const config::CampaignLevel* level = GetRaidLevel(host.Context().Data(), target.base.get());
  if (!level || !level->layout) return nullptr;
  auto setup = std::make_unique<VisitRaidWorldSetup>(
      host, *level->layout, std::vector<WorldPlayerInfo>(), std::move(target));

  model::PlayerTO likeness = user.PopulateToTO();
  // The likeness is a separate record, so changing its faction leaves the user's profile alone.
  // Without an opposite faction it keeps the user's. The change must come before the snapshot is
  // populated from it.
  const config::FactionConfig* faction = GetOppositeFaction(host.Context());
  if (faction) likeness.profile.Ensure().faction = faction->id;
  // Keep takes ownership and hands back a reference, which stays good for as long as the setup
  // lives.
  PlayerProfile& defender = setup->Keep(std::make_unique<PlayerProfile>(host.Context()));
  defender.PopulateFromTO(likeness, /*snapshot=*/true);

  // The defender is a frozen snapshot, while the attacker is the user's live profile.
  setup->players[DEFENDER_IDX].SetProfile(defender);
  setup->players[ATTACKER_IDX].SetProfile(user);
  setup->matchMakingPickStats.Ensure();
  setup->showVisitedPlayerProfileDialog = false;
  return setup;
}

EntityFactory& VisitRaidWorldSetup::MakeFactory(TileWorld& world) const {
  return world.New<VisitRaidEntityFactory>();
}

WorldSession& VisitRaidWorldSetup::MakeSession(TileWorld& world) const {
  return world.New<VisitWorldSession>(exitOverride, kCameraRaisedOverRaidBase);
}

void VisitRaidWorldSetup::AttachWorldComponents(TileWorld& world) {
  // Calls BattleWorldSetup directly and so passes over what RaidWorldSetup would attach.
  BattleWorldSetup::AttachWorldComponents(world);
}

const config::FactionConfig* VisitRaidWorldSetup::GetWorldFaction() const {
  // The same source as the likeness's faction in Create, so the world and its defender agree. The
  // result can be null.
  return GetOppositeFaction(Host().Context());
}

std::string VisitRaidWorldSetup::GetLoadingString() const {
  return VisitLoadingString();
}

}  // namespace vorn
