/*
 * Builds a world from its setup and moves it on tick by tick. The constructor appends the
 * components in a fixed order, fills the world with the layout's entities, and only then tells the
 * components that they are there. Tick runs the components in that same order under one float
 * mode, since a battle repeats only if its draws and roundings do. Around this it keeps the state
 * that components share: the clock, the pauses, the technique in progress and the share of damage
 * that a lost defence does to the castle.
 */
#include "sim/world/tile_world.h"

#include <fmt/core.h>

#include <algorithm>
#include <cfenv>
#include <cfloat>
#include <stdexcept>

#include "config/game_data.h"
#include "config/operations/entity_levels.h"
#include "config/operations/resources.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "model/context/model_context.h"
#include "records/record.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/deployability_map.h"
#include "sim/battle/inputs/input_processor.h"
#include "sim/battle/inputs/world_inputs.h"
#include "sim/battle/setups/results/building_health.h"
#include "sim/battle/setups/world_session.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/triggers/world_triggers.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/battle/world_display_bridge.h"
#include "sim/combat/abilities/ability_caster.h"
#include "sim/combat/effects/effects_factory.h"
#include "sim/host/world_host.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/engine_version.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/space/entity_decollider.h"
#include "sim/world/space/line_of_sight_tracker.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/tile_task.h"
#include "sim/world/world_determinism.h"
#include "sim/world/world_entities.h"
#include "sim/world/world_entity_owners.h"
#include "system/digest/md5.h"

namespace vorn {
namespace {

static_assert(FLT_EVAL_METHOD == 0, "a battle needs one rounding for each float operation");

// Checked while setup_ is being initialised, because the initialisers after it already read from
// the setup.
std::unique_ptr<WorldSetup> Required(std::unique_ptr<WorldSetup> setup) {
  if (!setup) throw std::invalid_argument("TileWorld requires WorldSetup.");
  return setup;
}

// Adds up what all buildings of one kind hold of one resource. Mines with 100 and 250 and a
// storage with 900 give 350 for Mine; a building without that resource adds nothing.
int64_t SumOfRaidable(const model::RaidableTO& raidable,
                      model::RaidableBuildingTO::RaidableBuildingType kind,
                      config::ResourceType type) {
  int64_t sum = 0;
  for (const model::RaidableBuildingTO& building : raidable.buildings) {
    if (building.type != kind) continue;
    const config::Resource* held =
        Find(building.resource, [&](const config::Resource& some) { return some.type == type; });
    if (held) sum += held->amount;
  }
  return sum;
}

}  // namespace

// The time in which the world is built or ticks. Floats round the standard way in it, whatever a
// driver or a library has made of the thread's settings.
class TileWorld::EngineScope {
 public:
  // Saves the thread's floating-point modes before it sets the default ones. Scopes must not be
  // nested: the inner one would clear withinEngine_ while the outer still runs.
  explicit EngineScope(TileWorld& world) : world_(world) {
    fegetmode(&outside_);
    fesetmode(FE_DFL_MODE);
    world_.withinEngine_ = true;
  }
  // Runs on an exception as well, so the caller gets its own modes back in any case.
  ~EngineScope() {
    world_.withinEngine_ = false;
    fesetmode(&outside_);
  }

 private:
  TileWorld& world_;
  femode_t outside_;
};

TileWorld::TileWorld(std::unique_ptr<WorldSetup> setup)
    : setup_(Required(std::move(setup))),
      host_(setup_->Host()),
      rules_(setup_->GetRules()),
      settings_(host_, rules_.castleLevel),
      deadline_(host_.deadline) {
  arena_.SetLimit(host_.maxBytesOwned);
  if (settings_.trace) {
    Logger::InfoCh(LogChannels::TileWorld, "Creating new tileworld",
                   fmt::format("{:X}", reinterpret_cast<uintptr_t>(this)));
  }
  const EngineScope scope(*this);
  // Sets the clock before the first component is made, so that components can read the time while
  // they are being set up.
  UpdatePreTickInfo(0);
  AddFixedComponents();
  RecordHeaderInLog();
  setup_->AttachWorldComponents(*this);
  // Comes after the setup's own components, and so ticks after whatever those calls have appended.
  triggers_ = &Add<WorldTriggers>();

  // The entities need the components in place, and the raidable resources need the entities. The
  // log entry follows both, so that its counts cover the whole starting base.
  factory_->PopulateFromLayoutTO(setup_->layout);
  if (setup_->raidable) factory_->ApplyRaidableResources(*setup_->raidable);
  RecordRaidablesInLog();
  // By index: a component that is added meanwhile is told as well.
  for (size_t i = 0; i < components_.size(); ++i) components_[i]->InitialEntitiesPopulated();
  // Waits until the components have had their say about the starting entities, since it counts the
  // defences that can be targeted.
  CalculateNumberOfBuildingsThatContributeToStrongholdDamage();
  ApplyBuildingHealth(*this);
}

TileWorld::~TileWorld() {
  End();
}

// It may be on the screen: a home base is replaced by the server's, a restart ends a battle.
void TileWorld::End() {
  // A second call does nothing, so the destructor may follow an explicit End().
  if (std::exchange(ended_, true)) return;
  // Listeners hear of it while the world is still promoted and its components have not yet stepped
  // down.
  ending.Raise();
  if (promoted_) OnDemotedFromPrimaryWorld();
  if (host_.primary == this) host_.primary = nullptr;
}

// In the order in which they tick.
void TileWorld::AddFixedComponents() {
  // The session and the determinism component come first because TraceDraws() reads both. Moving a
  // line here changes the order of ticks, and with it the order of random draws on which a
  // repeated battle depends.
  session_ = &setup_->MakeSession(*this);
  Append(*session_);
  determinism_ = &Add<WorldDeterminism>();
  TraceDraws();
  factory_ = &setup_->MakeFactory(*this);
  Append(*factory_);
  tiles_ = &Add<TileMap>();
  inputs_ = &Add<WorldInputs>();
  abilitiesCaster_ = &Add<AbilityCaster>();
  effectsCaster_ = &Add<EffectsFactory>();
  entities_ = &Add<WorldEntities>();
  // The owners' entities come with it, and they ask for the owners.
  owners_ = &New<WorldEntityOwners>();
  Append(*owners_);
  decollider_ = &Add<TileWorldEntityDecollider>();
  inputProcessor_ = &Add<vorn::InputProcessor>();
  displayBridge_ = &Add<WorldDisplayBridge>();
  deployMap_ = &Add<DeployabilityMap>();
  taskRunner_ = &Add<WorldTasksRunner>();
  if (!setup_->IsPeaceful()) lineOfSightTracker_ = &Add<WorldLineOfSightTracker>();
}

void TileWorld::Append(TileWorldComponent& component) {
  // Listed before SetWorld() is called, so a component that SetWorld() itself appends ends up
  // behind this one in the tick order.
  components_.push_back(&component);
  component.SetWorld(*this);
}

void TileWorld::TraceDraws() {
  const bool wanted =
      settings_.headless || IsFeatureEnabled(ClientFeatureType::RecordBattleSessionStackTraces);
  if (!wanted || !session_->RecordDeterminismLogs()) return;
  random_.SetDrawObserver([this] {
    // Draws made outside the building or ticking of the world, or while the determinism component
    // is paused, leave no record.
    if (withinEngine_ && !determinism_->Paused()) session_->Log().RecordStack(drawSite_);
  });
}

void TileWorld::RecordHeaderInLog() {
  if (!session_->RecordDeterminismLogs()) return;
  session_->RecordLog("V{} E{} C{}", settings_.appVersion, Constants::BATTLE_ENGINE_VERSION,
                      Data().WorldConfig().battleConfigVersion);
  // The digest stands for the whole layout, so logs of two different bases can be told apart
  // without the layouts themselves.
  session_->RecordLog("L{}", Md5Hex(veskel::ToBytes(setup_->layout)));
}

void TileWorld::RecordRaidablesInLog() {
  if (!session_->RecordDeterminismLogs()) return;
  session_->RecordLog("TE{} U{} W{}", entities_->All().size(), factory_->GetLastUniqueIndex(),
                      factory_->GetLastWeakIndex());
  if (!rules_.canHaveUpgradingState) session_->RecordLog("noupgrades");
  if (!setup_->raidable) return;

  using Kind = model::RaidableBuildingTO::RaidableBuildingType;
  for (const config::ResourceTemplate& resource : Data().resourceTemplates) {
    const int64_t inMines = SumOfRaidable(*setup_->raidable, Kind::Mine, resource.type);
    const int64_t inStores = SumOfRaidable(*setup_->raidable, Kind::Storage, resource.type);
    // Resources with nothing to raid get no line. With 300 in mines and none in stores, the line
    // ends in M300 S0.
    if (inMines > 0 || inStores > 0) {
      session_->RecordLog("R{} M{} S{}", GetShortCode(resource), inMines, inStores);
    }
  }
}

void TileWorld::Tick(float deltaTime) {
  // A paused world stands still altogether: neither its tick number nor its clock moves.
  if (paused_ || pausedForDialog_) return;
  const EngineScope scope(*this);
  tickDeltaTime_ = deltaTime;
  UpdatePreTickInfo(deltaTime);
  // The count is taken once, so a component added during a tick has its first Tick() in the next
  // one. The loops that announce entities or a promotion do reach such latecomers.
  for (size_t i = 0, count = components_.size(); i < count; ++i) components_[i]->Tick(deltaTime);
  // Raised last, so that all components see the same number within a tick and the first clock
  // reading has no time elapsed.
  ++tickNumber_;
}

void TileWorld::UpdatePreTickInfo(float deltaTime) {
  if (setup_->startingServerTimeStamp > 0) {
    // A float moves in steps of two minutes at today's dates. Recorded battles were played so.
    const float elapsedMs = static_cast<float>(tickNumber_) * deltaTime * 1000;
    // Near 1.7e12 ms neighbouring floats are 131072 ms apart, so the sum stays at the start value
    // until more than 65536 ms have passed, then jumps by a whole step. A wider type would change
    // the times that components see.
    const float ms = static_cast<float>(setup_->startingServerTimeStamp) + elapsedMs;
    serverTimeAtTick_ = UnixMsToDateTime(TruncateToLong(ms));
  } else {
    serverTimeAtTick_ = Now();
  }
  appTimeAtTick_ = host_.appTime();
}

DateTime TileWorld::Now() const {
  return host_.Context().Now();
}

bool TileWorld::AwaitsAttack() const {
  // False without a battle director. The attacker is looked up last, once the world is known not
  // to be peaceful.
  return battleDirector_ && battleDirector_->Stage() == BattleDirectorStage::NotStarted &&
         !setup_->IsPeaceful() && OffensiveOwner()->TroopCount() == 0;
}

void TileWorld::SetPaused(bool paused) {
  // Raised when this flag changes, with the joint state of both flags. Pausing and then opening a
  // dialog gives true twice, and closing the dialog gives true again, because the world is still
  // paused.
  if (std::exchange(paused_, paused) != paused) pauseChanged.Raise(paused_ || pausedForDialog_);
}

void TileWorld::SetPausedForDialog(bool paused) {
  if (std::exchange(pausedForDialog_, paused) != paused) {
    pauseChanged.Raise(paused_ || pausedForDialog_);
  }
}

void TileWorld::OnPromotedToPrimaryWorld() {
  promoted_ = true;
  // By index, as a component may add another one, which is then told too.
  for (size_t i = 0; i < components_.size(); ++i) components_[i]->OnPromotedToPrimaryWorld();
}

void TileWorld::OnDemotedFromPrimaryWorld() {
  promoted_ = false;
  // In reverse, so that later components step down before the earlier ones they may rely on.
  for (size_t i = components_.size(); i-- > 0;) components_[i]->OnDemotedFromPrimaryWorld();
}

EntityOwner* TileWorld::DefensiveOwner() const {
  return owners_->GetOwner(WorldSetup::DEFENDER_IDX);
}

EntityOwner* TileWorld::OffensiveOwner() const {
  return owners_->GetOwner(WorldSetup::ATTACKER_IDX);
}

// Gives the first match in the order of the entity list, or null when the attacker has no such
// unit.
TileEntity* TileWorld::GetOffensiveUnitById(std::string_view templateId) const {
  const EntityOwner* attacker = OffensiveOwner();
  for (TileEntity* entity : entities_->All()) {
    if (&entity->Owner() == attacker && entity->IsUnit() &&
        GetId(&entity->Template()) == templateId) {
      return entity;
    }
  }
  return nullptr;
}

float TileWorld::GetBattleTimeModifier() const {
  return attackerState_ ? attackerState_->GetBattleTimeModifier() : 1;
}

bool TileWorld::MayDeployTechnique() const {
  // Either setting is enough to refuse a second technique while one is in progress; with both off
  // there is no limit here.
  return !techniqueEntity_ ||
         !(Tunables().Technique_OneAtATime || Tunables().Technique_TickRateEnabled);
}

void TileWorld::EntityStartedTechnique(TileEntity& entity) {
  // Only one technique is kept track of. A second one leaves the first in place, and its own end
  // is later ignored by EntityEndedTechnique().
  if (techniqueEntity_) {
    Logger::Warn(entity, "attempted to start technique but", *techniqueEntity_,
                 "was already in progress");
    return;
  }
  techniqueEntity_ = &entity;
  // Only the attacker's technique slows the others. At a rate of 0.2 all other entities tick at
  // 0.2 and the caster at 1.
  if (Tunables().Technique_TickRateEnabled && &entity.Owner() == OffensiveOwner()) {
    SetTickRateForAllEntitiesExcept(Tunables().Technique_TickRate, &entity);
  }
}

void TileWorld::EntityEndedTechnique(const TileEntity& entity) {
  if (&entity != techniqueEntity_) return;
  techniqueEntity_ = nullptr;
  ResetTickRateForAllEntities();
}

void TileWorld::SetTickRateForAllEntitiesExcept(float tickRate, const TileEntity* entity) {
  // With a null entity nobody is spared.
  for (TileEntity* other : entities_->All()) other->tickRate = other == entity ? 1 : tickRate;
  entityTickRate_ = tickRate;
}

void TileWorld::CalculateNumberOfBuildingsThatContributeToStrongholdDamage() {
  const TileEntity* castle = entities_->FindCastle();
  const auto count = std::ranges::count_if(entities_->All(), [&](const TileEntity* entity) {
    // The castle is left out because it is the one that takes this damage.
    return entity != castle && &entity->Owner() == DefensiveOwner() && entity->IsDefence() &&
           entity->Targetable();
  });
  // A ratio of 0.3 over 6 defences makes 0.05 for each one destroyed.
  const float total = rules_.hasStrongholdDamage ? Data().WorldConfig().strongholdDamageRatio : 0;
  // Without any it is infinite: a defence that comes later takes all that can be taken.
  ratioDamageToStronghold_ = total / static_cast<float>(count);
}

void TileWorld::DoDamageToStrongholdForDestroyedBuilding() {
  TileEntity* castle = entities_->FindCastle();
  // This test also turns away the NaN that 0 / 0 leaves when the rules allow no such damage and
  // there are no defences.
  if (ratioDamageToStronghold_ > 0 && castle && !castle->IsRemoved()) {
    castle->Status().DoRatioDamage(ratioDamageToStronghold_,
                                   Data().WorldConfig().strongholdDamageMinThreshold);
  }
}

void TileWorld::NotifyBuildingsOfLastAttack(const model::BattleReplayTO& replay) {
  entities_->ForEachTargetableBuilding([&](EntityBuilding& building) {
    // The hidden parts of a wall have no record of their own, and its health is theirs.
    if (building.placementParent) return true;
    const std::string id = std::to_string(building.Entity().Id());
    const auto* survivor = Find(replay.survivingBuildings,
                                [&](const auto& record) { return record.buildingId == id; });
    // The record holds a fraction of full health, not a number up to 100. A building missing from
    // the survivors counts as destroyed, with 0 left.
    const float left = survivor ? survivor->healthPercentage : 0;
    if (left >= 1) return true;
    EntityStatus& status = building.Status();
    // A quarter left of 800 gives 200. The floor of 0.1 keeps even a destroyed building above zero
    // health when its repair starts.
    status.SetHealth(std::max(0.1f, left * status.MaxHealth()));
    status.StartTask(status.Repair());
    return true;
  });
}

}  // namespace vorn
