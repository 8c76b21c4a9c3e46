/*
 * Prepares a campaign level for battle: whose base it is, who sits in which seat, which troops and
 * combiner come along, and what can be looted. The constructor does all of this in a fixed order,
 * since later steps read what earlier ones left in the shared setup, above all the layout, the
 * squad and the combiner. Once the world exists, AttachWorldComponents follows the battle's stages
 * to pay for the node and to save it. The free functions at the end match a level's troop rules to
 * a faction and to the troops at hand.
 */
#include "sim/battle/setups/attacks/campaign_world_setup.h"

#include <utility>

#include "config/entities/combiners.h"
#include "config/entities/levels.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/context/home_world.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "model/progress/user_campaign.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/resource_distribution.h"
#include "sim/battle/setups/attacks/campaign_world_session.h"
#include "sim/battle/setups/results/battle_result.h"
#include "sim/battle/setups/setup_queries.h"
#include "sim/host/battle_host.h"
#include "sim/host/world_host.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

constexpr int32_t kTutorialTroopCode = 93;

// The buildings alone, without their work and their stock.
config::VillageLayout MakeLayoutFromUserVillage(const UserProfile* user) {
  if (!user || !user->World()) return {};
  config::VillageLayout layout = user->World()->WriteLayout();
  // Entities without a building must go before the next line, which gives a fresh building state
  // to whatever is left and so would turn them into buildings.
  std::erase_if(layout.entities, [](const config::LayoutEntity& to) { return !to.building; });
  for (config::LayoutEntity& to : layout.entities) to.building = config::BuildingState();
  return layout;
}

// Swaps the combiner for its rival only if both factions are known and differ. Otherwise the given
// one comes back unchanged, even when it is null.
const config::CombinerLevelTemplate* CombinerForFaction(
    const GameData& data, const config::CombinerLevelTemplate* combiner,
    const config::FactionConfig* faction) {
  const config::FactionConfig* own = GetCombinerFaction(combiner);
  return own && faction && own != faction ? GetRivalLevelTemplate(data, combiner) : combiner;
}

// Takes the front of the level's list, so the list must not be empty; GetAvailableTroopsFromList
// checks HasTroopList before it calls this. The result can still be null, when the config has no
// first level for the line or for its rival.
const config::TroopTemplate* FindBeginner(const GameData& data, const config::CampaignLevel& level,
                                          const config::FactionConfig* faction) {
  const std::string& lineId = level.troopList_id.front();
  Logger::InfoCh(LogChannels::Troops, kTutorialTroopCode,
                 "We have no troops available to battle - weird");
  Logger::InfoCh(LogChannels::Troops, kTutorialTroopCode,
                 "Attempting to find troop for upgrade path:", lineId);
  const config::TroopUpgradePath* line = level.troopList().front();
  const config::TroopTemplate* troop = GetTroopLevel(data, line, 1);
  if (troop && faction && GetTroopFaction(troop) != faction) {
    Logger::ErrorCh(LogChannels::Troops, kTutorialTroopCode, "Swap faction of tutorial troop");
    troop = GetTroopLevel(data, line->rivalUpgradePath(), 1);
  }
  if (!troop) {
    Logger::InfoCh(LogChannels::Troops, kTutorialTroopCode,
                   "Unable to find troop for upgrade path:", lineId);
  }
  return troop;
}

}  // namespace

CampaignWorldSetup::CampaignWorldSetup(WorldHost& host, const config::CampaignLevel& level,
                                       PlayerCampaignNode* node, bool alreadyPaid,
                                       const commands::PlayerToAttackTO* restored)
    : BattleWorldSetup(host), level_(level), node_(node), alreadyPaid_(alreadyPaid) {
  // A level that the user defends takes his home base even if it also brings a layout of its own.
  if (level.userIsDefender) {
    layout = MakeLayoutFromUserVillage(User());
  } else if (level.layout) {
    layout = *level.layout;
  }
  triggers = level.triggers;
  SeatPlayers();
  // The interrupted battle comes first: if it yields troops, ChooseSquad is skipped, and a
  // combiner from it is kept by ChooseCombiner unless the level prescribes one.
  if (restored) SetUpTroops(*restored);
  if (User() && GetTroops().empty()) ChooseSquad(*User());
  ChooseCombiner();
  if (User() && !HasForcedTroops(&level)) User()->Squads().UpdateBattleSetups();
  // Comes after the layout is settled, because the loot is distributed over it.
  DistributeLoot();
}

void CampaignWorldSetup::SeatPlayers() {
  if (User()) players[level_.userIsDefender ? DEFENDER_IDX : ATTACKER_IDX].SetProfile(*User());
  WorldPlayerInfo& opponent = players[level_.userIsDefender ? ATTACKER_IDX : DEFENDER_IDX];
  opponent.clide = level_.id;
  // The level's name wins over the node's and doubles as its own fallback text. With neither, the
  // opponent's name isn't set here, and for a defender an empty name makes the session skip the
  // battle's loading task.
  if (!level_.name.empty()) {
    opponent.name = Lang::Tran(level_.name, level_.name);
  } else if (node_ && !node_->Template().name.empty()) {
    opponent.name = Lang::Tran(node_->Template().name);
  }
}

void CampaignWorldSetup::ChooseSquad(UserProfile& user) {
  PlayerSquads& squads = user.Squads();
  const config::FactionConfig* faction = GetUserFaction(user.Context());
  std::vector<const config::TroopTemplate*> chosen;
  // The level's list applies only without forced troops and with an active shuttle. The choice is
  // saved to the active squad before PopulateToBattleSetup reads the squads, so it also replaces
  // what the user had there.
  if (HasTroopList(&level_) && !HasForcedTroops(&level_) && squads.GetActiveShuttle()) {
    chosen = GetAvailableTroopsFromList(Data(), user.Troops().GetTroopsAvailableForBattle(), level_,
                                        faction);
    squads.SaveSquadToIndex(squads.GetActiveSquadIndex(), chosen);
  }
  PopulateToBattleSetup(squads, *this);
  if (!shuttle) return;
  // With forced troops `chosen` is still empty, so the loop below adds nobody to them.
  if (HasForcedTroops(&level_)) shuttle->ForceTroops(GetForcedTroops(level_, faction));
  // Whoever has nobody to send is lent a beginner, whom his own squads don't take in.
  for (const config::TroopTemplate* troop : chosen) {
    if (!shuttle->Find(troop)) shuttle->AddTroop(*troop, &user);
  }
}

void CampaignWorldSetup::ChooseCombiner() {
  // A combiner from the level overrides one already set, in the form that suits the user's
  // faction. The user's own is the last resort.
  if (const config::CombinerLevelTemplate* given = level_.combinerAvailable()) {
    combiner = CombinerForFaction(Data(), given, GetUserFaction(Host().Context()));
  } else if (!combiner && User()) {
    PopulateToBattleSetup(User()->Combiners(), *this);
  }
}

void CampaignWorldSetup::DistributeLoot() {
  StoredResources loot;
  loot.Add(level_.loot);
  // What earlier attacks took is gone: of 1000 of a resource with 300 raided, 700 are left to
  // distribute. Without a node the full loot is there.
  if (node_) loot.Spend(node_->raided);
  raidable = CreateDistributedRaidable(Data(), layout, loot, true);
}

WorldSession& CampaignWorldSetup::MakeSession(TileWorld& world) const {
  return world.New<CampaignWorldSession>(*this);
}

void CampaignWorldSetup::AttachWorldComponents(TileWorld& world) {
  BattleWorldSetup::AttachWorldComponents(world);
  if (!node_) return;
  // The handler captures this setup and the world by pointer and reference, so both must outlive
  // the subscription held in onStageChanged_.
  onStageChanged_ =
      world.BattleDirector()->stageChanged.Subscribe([this, &world](BattleDirectorStage stage) {
        // Payment is due when the battle starts, not when the setup is made. The exchange sets the
        // flag in the same step that tests it, so a repeated Started can't pay twice, and a setup
        // built with alreadyPaid never pays.
        if (stage == BattleDirectorStage::Finished) {
          Host().Battle().SaveCampaign(world, *node_);
        } else if (stage == BattleDirectorStage::Started && !std::exchange(alreadyPaid_, true)) {
          Host().Battle().PayForCampaign(*node_);
        }
      });
}

const config::CampaignNode* CampaignWorldSetup::GetCampaignNode() const {
  return node_ ? &node_->Template() : nullptr;
}

const config::FactionConfig* CampaignWorldSetup::GetWorldFaction() const {
  // When the user defends, the base is his, so the world takes his faction.
  return level_.userIsDefender ? GetUserFaction(Host().Context()) : WorldSetup::GetWorldFaction();
}

bool CampaignWorldSetup::CanGiveXP() const {
  return !HasForcedTroops(&level_);
}

void CampaignWorldSetup::AddXpAndReturnTimes(model::BattleResultTO& result,
                                             TileWorld& world) const {
  if (!CanGiveXP()) return;
  AddXpAndReturnTimesToBattleResult(result, world);
  // The multiplier comes last because it works on the experience that the line before has put into
  // the result.
  if (node_) MultiplyExperience(result, node_->Template().troopXpMultiplier);
}

std::string CampaignWorldSetup::GetLoadingString() const {
  return Lang::Tran("loading-world-campaign", "Arriving at target");
}

bool CampaignWorldSetup::ShouldViewRegisterModels() const {
  return level_.preRegisterViews;
}

RequiredAssets CampaignWorldSetup::GetRequiredAssets() const {
  RequiredAssets assets = BattleWorldSetup::GetRequiredAssets();
  // The assets hold pointers into the level's triggers, so the level must outlive them.
  for (const config::WorldTrigger& trigger : level_.triggers) assets.triggers.push_back(&trigger);
  for (const config::TroopUpgradePath* line : level_.troopList()) {
    if (line) assets.troopLines.push_back(line);
  }
  if (level_.combinerAvailable()) AddCombinersOfOutposts(assets);
  return assets;
}

void CampaignWorldSetup::AddCombinersOfOutposts(RequiredAssets& assets) const {
  for (const config::LayoutEntity& to : layout.entities) {
    if (!to.building) continue;
    for (const auto* ability : GetAbilities(Data().GetBuildingById(to.entityId))) {
      const auto* spawned = ability ? ability->spawnCombiner() : nullptr;
      // The faction swap is the same as in ChooseCombiner, but it goes by the world's faction,
      // since these combiners belong to the base. Abilities that spawn none add nothing.
      if (const auto* shown = CombinerForFaction(Data(), spawned, GetWorldFaction())) {
        assets.combiners.push_back(shown);
      }
    }
  }
}

// The first entry for the faction wins. The span points into the level, so it must not outlive it.
std::span<const config::ForcedTroopTemplate> GetForcedTroops(const config::CampaignLevel& level,
                                                             const config::FactionConfig* faction) {
  for (const config::ForcedTroopTemplateForFaction& entry : level.forcedTroopsForFactions) {
    if (faction && entry.faction_id == faction->id) return entry.forcedTroops;
  }
  return {};
}

// `available` is a copy, so a beginner can join it without touching the caller's list. He then
// passes the same matching as the others: one from the rival line still fits, because a troop
// counts for its own line and for that line's rival. With lines A and B and troops of B's rival
// and of an unrelated C, the result is the one troop for B. The order is that of the level's list.
std::vector<const config::TroopTemplate*> GetAvailableTroopsFromList(
    const GameData& data, std::vector<const config::TroopTemplate*> available,
    const config::CampaignLevel& level, const config::FactionConfig* faction) {
  std::vector<const config::TroopTemplate*> chosen;
  if (!HasTroopList(&level)) return chosen;
  if (available.empty()) {
    if (const auto* beginner = FindBeginner(data, level, faction)) available.push_back(beginner);
  }
  for (const config::TroopUpgradePath* line : level.troopList()) {
    if (!line) continue;
    const auto* found = Find(available, [line](const config::TroopTemplate* troop) {
      const config::TroopUpgradePath* own = troop->troopUpgradePath();
      return own && (own == line || own == line->rivalUpgradePath());
    });
    if (found) chosen.push_back(*found);
  }
  return chosen;
}

}  // namespace vorn
