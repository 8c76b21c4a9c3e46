/*
 * Ties a running battle to analytics, saving and the screens around it. Once the initial entities
 * exist, AttackSession subscribes to the inputs and to the fall of the castle, and reports each
 * deployment with the parameters that the subclass's DescribeBattle supplies. AuditedWorldSession
 * also listens to the director's stages and calls the virtual Save when the battle finishes; the
 * raid and PvP sessions decide which save that is. An override of InitialEntitiesPopulated has to
 * call the base, or deployments go unreported.
 */
#include "sim/battle/setups/attacks/attack_sessions.h"

#include "config/game_data.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "model/rewards/user_records.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/input_processor.h"
#include "sim/battle/setups/attacks/battle_view_tasks.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/battle/setups/setup_queries.h"
#include "sim/host/battle_host.h"
#include "sim/host/world_host.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

using InputType = model::PlayerInputTO::Type;

// Both views point to text owned elsewhere, the id to that of the input, so an item must not
// outlive the input it was made from.
struct DeployedItem {
  std::string_view group;
  std::string_view id;  // empty: the input deploys nothing
};

// The type and its payload must both be there. A DeployTroop input without `deployTroop` falls
// through to the empty item, and TrackDeployment then sends nothing.
DeployedItem GetDeployedItem(const model::PlayerInputTO& input) {
  if (input.type == InputType::DeployTroop && input.deployTroop) {
    return {"troop", input.deployTroop->troopId};
  }
  if (input.type == InputType::DeployBoost && input.deployBoost) {
    return {"boost", input.deployBoost->boostId};
  }
  if (input.type == InputType::UnitTechnique && input.unitTechnique) {
    // A unit's technique is reported under the id of its troop, while a combiner's goes by its
    // level template.
    return {"technique", input.unitTechnique->troopId};
  }
  if (input.type == InputType::DeployCombiner && input.deployCombiner) {
    return {"combiner", input.deployCombiner->combinerId};
  }
  if (input.type == InputType::CombinerTechnique && input.combinerTechnique) {
    return {"combinerTechnique", input.combinerTechnique->combinerLevelTemplateId};
  }
  return {};
}

// Empty when the user has given the troop none.
std::string NameOfPowerCore(const WorldSetup& setup, std::string_view troopId) {
  const config::TroopTemplate* troop = setup.Data().GetTroopById(troopId);
  // Also empty without a user, or for an id that the config doesn't know.
  if (!setup.User() || !troop) return {};
  const auto core = setup.User()->PowerCores().FindPowerCoreAssignedTroop(troop);
  return core && core->Template() ? core->Template()->name : std::string();
}

}  // namespace

// ---- Every attack ----

void AttackSession::InitialEntitiesPopulated() {
  onInput_ = World().InputProcessor().onPreProcess.Subscribe(
      [this](const model::PlayerInputTO& input) { TrackDeployment(input); });
  // Set once and not cleared again, so each deployment after the fall of the castle carries the
  // flag.
  onCastleDestroyed_ =
      World().BattleDirector()->onCastleDestroyed.Subscribe([this] { castleDestroyed_ = true; });
}

TickRoutine AttackSession::OnBeforeWorldViewLoaded() {
  Presenter().RemoveChatSideBar();
  return BeforeBattleViewLoadedTask(World(), TypedSetup().battleIntro);
}

TickRoutine AttackSession::OnAfterWorldViewLoaded() {
  return AfterBattleViewLoadedTask(World(), TypedSetup().battleIntro);
}

void AttackSession::TrackDeployment(const model::PlayerInputTO& input) const {
  const DeployedItem item = GetDeployedItem(input);
  // Inputs that deploy nothing end here, before any parameters are gathered.
  if (item.id.empty()) return;
  AnalyticsParameters parameters = DescribeBattle();
  parameters["ig_item"] = item.id;
  parameters["ig_item_group"] = item.group;
  parameters["pv_hq_destroy"] = AnalyticsFlag(castleDestroyed_);
  parameters["ig_currency_type_spend"] = "Mana";
  parameters["ig_currency_quantity_spend"] = "0";
  // A UnitTechnique input names a troop too, but only a deployment reports the power core.
  if (input.type == InputType::DeployTroop) {
    parameters["power_cores_consumed"] = NameOfPowerCore(TypedSetup(), item.id);
  }
  TrackEvent(World().Host().Context(), "pvp.deploy", parameters);
}

// ---- The plain battle ----

TickRoutine BattleWorldSession::OnAfterWorldViewLoaded() {
  // The sound is left out while the director replays old inputs.
  if (!World().BattleDirector()->isRestoring) PlaySquadDependentSoundEvent(World(), "battle_start");
  return AttackSession::OnAfterWorldViewLoaded();
}

AnalyticsParameters BattleWorldSession::DescribeBattle() const {
  const config::CampaignNode* node = TypedSetup().GetCampaignNode();
  // Here `pv_node` is the campaign node, or "NA" outside a campaign; the PvP session puts a number
  // under the same key.
  return {{"pv_node", node ? node->id : "NA"}};
}

// ---- Battles that the server follows ----

AuditedWorldSession::AuditedWorldSession(const AuditedWorldSetup& setup)
    : AttackSession(setup), audited_(setup) {}

void AuditedWorldSession::InitialEntitiesPopulated() {
  AttackSession::InitialEntitiesPopulated();
  BattleDirector& director = *World().BattleDirector();
  // Read at the start and captured by value, so that the loss of the castle during the battle
  // can't change the level that is saved.
  const int32_t castleLevel = World().DefensiveOwner()->CastleLevel();
  onStageChanged_ = director.stageChanged.Subscribe([this, castleLevel](BattleDirectorStage stage) {
    Logger::InfoCh(LogChannels::UI, "stage change", Name(stage));
    // Runs inside the director's notification, so the world that Save gets is still the one that
    // has just finished.
    if (stage == BattleDirectorStage::Finished) Save(castleLevel);
  });
  onRetreat_ = director.onRetreat.Subscribe([this] { TrackRetreat(); });
}

AnalyticsParameters AuditedWorldSession::DescribeBattle() const {
  const config::BattleZoneTemplate* zone = TypedSetup().battleZone;
  return {{"transaction_id", audited_.battleId}, {"pv_battlezone", zone ? zone->id : "NA"}};
}

void AuditedWorldSession::TrackRetreat() const {
  UserProfile* user = TypedSetup().User();
  AnalyticsParameters parameters = DescribeBattle();
  parameters["ig_item_group"] = "battle";
  // Without a user both powers are reported as 0.
  parameters["pv_max_squad_power"] = std::to_string(user ? user->Troops().GetMaxSquadPower() : 0);
  parameters["pv_selected_squad_power"] =
      std::to_string(user ? user->Squads().GetCurrentSquadPower() : 0);
  TrackEvent(World().Host().Context(), "pvp.retreat", parameters);
}

void RaidWorldSession::Save(int32_t castleLevel) {
  World().Host().Battle().SaveRaid(World(), castleLevel);
}

// ---- Against a player ----

PVPBattleWorldSession::PVPBattleWorldSession(const PVPWorldSetup& setup)
    : AuditedWorldSession(setup),
      pvp_(setup),
      initialBattleStreak_(setup.User() ? setup.User()->Records().battleStreak : 0) {}

TickRoutine PVPBattleWorldSession::OnWorldViewArrival() {
  // A restored battle opens with the resume dialog in place of the usual arrival.
  return pvp_.isRestoredBattle ? ResumeDialogSequence(World()) : WorldSession::OnWorldViewArrival();
}

void PVPBattleWorldSession::OnEndOfSession() {
  const bool inAlliance = pvp_.User() && pvp_.User()->InAlliance();
  // The first match wins. A war battle that also has `advancePvpBattleStage` goes to the battle
  // select screen while that feature is on; with the feature off, the raid screen is tried next.
  // If neither fits, the base class ends the session.
  if (pvp_.advancePvpBattleStage &&
      World().IsFeatureEnabled(ClientFeatureType::BattleMenuAfterBattle)) {
    Presenter().GoToBattleSelectScreen(false);
  } else if (!pvp_.contestNodeId.empty() && inAlliance &&
             World().IsFeatureEnabled(ClientFeatureType::RaidMenuAfterBattle)) {
    Presenter().GoToRaidScreen();
  } else {
    WorldSession::OnEndOfSession();
  }
}

AnalyticsParameters PVPBattleWorldSession::DescribeBattle() const {
  AnalyticsParameters parameters = AuditedWorldSession::DescribeBattle();
  // The streak was read when the session was made, so a change to the user's records during the
  // battle doesn't alter it. A streak of 4 is sent as "4" in every event of this battle.
  parameters["pv_node"] = std::to_string(initialBattleStreak_);
  return parameters;
}

void PVPBattleWorldSession::Save(int32_t castleLevel) {
  World().Host().Battle().SaveBattle(World(), castleLevel);
}

}  // namespace vorn
