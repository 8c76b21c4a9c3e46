/*
 * Decides when a battle starts, how long it lasts, when it ends and who has won. Events from the
 * two owners and the input processor feed its counters, while Tick moves the clock and looks for a
 * reason to finish. It doesn't finish on the spot: it adds an end input to the world's provider,
 * and OnEndedInput then changes the stage and pauses the world. Each change of stage goes through
 * SetStage, which updates the player's context, fires the world triggers and informs listeners.
 * SetWorld must come first, since it subscribes to the owners.
 */
#include "sim/battle/battle_director.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "config/entities/building_tags.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/events/points_event_config.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "sim/battle/inputs/input_processor.h"
#include "sim/battle/inputs/input_provider.h"
#include "sim/battle/setups/world_session.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/triggers/world_triggers.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/host/battle_host.h"
#include "sim/host/world_host.h"
#include "sim/movement/entity_navigation.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

constexpr int32_t kFirstLoggedSecond = 10;
constexpr int32_t kSecondsBetweenTimeLines = 5;

float ToSeconds(TimeSpan span) {
  return static_cast<float>(std::chrono::duration<double>(span).count());
}

// A replay of the battle just fought brings them: by now the troops have its experience.
void RememberTroopLevels(WorldSetup& setup, const UserProfile& user) {
  // Levels that are already there stay as they are, so those brought by a replay win over the
  // user's present ones.
  if (!setup.preBattleTroopLevels.empty()) return;
  for (const config::TroopTemplate* troop : setup.GetOffensiveTroops()) {
    if (!troop) {
      Logger::Warn("Replay did not contain troop in shuttle.");
    } else if (const OwnedTroop owned =
                   user.Troops().GetTroopLevelByTroopId(troop->id, true, true)) {
      model::TroopLevelTO& level = setup.preBattleTroopLevels.emplace_back();
      level.troopId = owned->troopId;
      level.xp = owned->xp;
    }
  }
}

// Makes each entity busy with its own status as the locker. Nothing in the director takes that
// lock away again.
void StopAllFighting(const TileWorld& world) {
  world.Entities().ForEachEntity(
      [](TileEntity& entity) {
        entity.Status().AddBusyLocker(entity.Status());
        return true;
      },
      false);
}

void TriggerCelebrate(const TileWorld& world) {
  world.Entities().ForEachEntity(
      [&](TileEntity& entity) {
        if (!entity.TemplateAsTroop() || &entity.Owner() != world.OffensiveOwner()) return true;
        if (entity.Navigation()) entity.Navigation()->CelebrateEndOfBattle();
        entity.onAnimationEvent.Raise("Victory");
        entity.onAnimationEvent.Raise("Celebrate");
        return true;
      },
      false);
}

}  // namespace

// The base class has to get the world first, because Listen asks World() for the owners. A
// positive timeGiven_ set beforehand is kept; otherwise the world config supplies the seconds.
void BattleDirector::SetWorld(TileWorld& world) {
  TileWorldComponent::SetWorld(world);
  if (timeGiven_ <= 0) {
    timeGiven_ = static_cast<float>(world.Data().WorldConfig().battleSecondsGiven);
  }
  Listen();

  const WorldPlayerInfo* user = world.Setup().UserPlayer();
  if (user && user->profile && user->profile->World()) {
    selectedSquadPower = user->profile->Squads().GetCurrentSquadPower();
    maxSquadPower = user->profile->Troops().GetMaxSquadPower();
  }
}

void BattleDirector::Listen() {
  EntityOwner* const defender = World().DefensiveOwner();
  EntityOwner* const attacker = World().OffensiveOwner();
  if (!defender || !attacker) throw std::invalid_argument("A battle needs two players");

  const auto listen = [this](auto& event, auto handler) {
    // The subscriptions are held until OnEndedInput clears them, so what happens to entities after
    // the end no longer changes the counters.
    subscriptions_.push_back(event.Subscribe(std::move(handler)));
  };
  listen(defender->ownedEntityAdded, [this](TileEntity& entity) { DefensiveEntityAdded(entity); });
  listen(attacker->ownedEntityAdded, [this](TileEntity& entity) { OffensiveEntityAdded(entity); });
  listen(defender->ownedEntityRemoved,
         [this](TileEntity& entity) { DefensiveEntityRemoved(entity); });
  listen(attacker->resourceGained,
         [this](config::ResourceType type, int32_t amount) { stolenResources_.Add(type, amount); });
  // Looking around starts nothing.
  listen(World().InputProcessor().onPreProcess, [this](const model::PlayerInputTO& input) {
    if (input.type != model::PlayerInputTO::Type::Camera) DebugStart();
  });
}

// ---- The stage ----

void BattleDirector::DebugStart() {
  // Acts only on the first input that counts; later ones find the stage already changed.
  if (stage_ == BattleDirectorStage::NotStarted) SetStage(BattleDirectorStage::Started);
}

// Just notes the wish and asks for the end. onRetreat is raised when the end input is processed.
void BattleDirector::Retreat() {
  World().Trace("Retreat");
  userRetreated_ = true;
  AddEndInput();
}

void BattleDirector::SendEndInput() {
  World().Trace("Ended");
  AddEndInput();
}

void BattleDirector::AddEndInput() {
  if (InputProvider* provider = World().InputProvider()) provider->AddBattleEnded();
}

void BattleDirector::OnEndedInput() {
  // A repeated end input for a battle that is finished and still paused has nothing to do. If the
  // world was unpaused, the steps below run again and pause it.
  if (World().Paused() && stage_ == BattleDirectorStage::Finished) return;
  if (userRetreated_ && !ended_) onRetreat.Raise();
  SetStage(BattleDirectorStage::Finished);
  World().SetPaused(true);
  subscriptions_.clear();
  // Set after SetStage, which still has to raise stageChanged for the first finish. On a later
  // pass it holds back both that event and onRetreat.
  ended_ = true;
}

void BattleDirector::SetStage(BattleDirectorStage targetStage) {
  const bool finishes = targetStage == BattleDirectorStage::Finished;
  World().Trace("Battle stage", stage_, "->", targetStage);
  WorldSession& session = World().WorldSession();
  if (session.RecordDeterminismLogs() && World().WithinEngine()) {
    session.RecordLog("BDS:{}->{}", Name(stage_), Name(targetStage));
    if (finishes) session.Log().LogStackTraces();
  }

  // Assigned before the context, the triggers and the listeners are told, so that each of them
  // already reads the new stage from the director.
  stage_ = targetStage;
  // There is a context only while this world is the primary one. A stage reached before that is
  // picked up in OnPromotedToPrimaryWorld.
  if (context_) {
    context_->inBattleStage = targetStage;
    if (World().Setup().User()) World().Host().Battle().InvalidateContext();
  }
  if (finishes) {
    OnFinished();
  } else {
    OnStarted();
  }
  if (!ended_) stageChanged.Raise(targetStage);
}

void BattleDirector::OnStarted() {
  WorldSetup& setup = World().Setup();
  // Done as the battle starts, before fighting can change the troops' experience.
  if (setup.User()) RememberTroopLevels(setup, *setup.User());
  World().Triggers().TriggerGameEvent(config::WorldGameEventType::BattleInProgress);
}

void BattleDirector::OnFinished() {
  // Kept for the event points, which depend on the event that ran at this moment and not on the
  // one running when somebody asks.
  serverTimeFinished_ = World().Now();
  const WorldSetup& setup = World().Setup();
  if (setup.User() && !setup.IsReplay()) World().Host().Battle().SetReturningFromBattleMap();
  World().Triggers().TriggerGameEvent(config::WorldGameEventType::BattleFinished);
}

// ---- The clock ----

void BattleDirector::Tick(float deltaTime) {
  if (stage_ == BattleDirectorStage::NotStarted) {
    TickNotStarted();
  } else if (stage_ == BattleDirectorStage::Started) {
    TickStarted(deltaTime);
  } else {
    TickEnded();
  }
}

void BattleDirector::TickNotStarted() {
  // The battle's own clock stands still before the start, so here only the hard limit can end it.
  if (HasHardTimeLimit() && TimeUntilHardLimit() <= TimeSpan::zero()) {
    World().Trace("Ran out of time in pre-battle mode");
    AddEndInput();
  }
}

// Ends the battle for one of two reasons: its time is up, or the grounds for finishing have lasted
// for Battle_EndDelay. With a delay of 2 s and ticks of 0.5 s, MayFinish has to hold for four
// ticks in a row.
void BattleDirector::TickStarted(float deltaTime) {
  AdvanceClock(deltaTime);
  if (attackerWon) stagedDestruction_.Tick(deltaTime);
  RecordTimeInLog();
  // While staged destruction still has entities, the wait neither grows nor resets. After that,
  // one tick without grounds to finish sets it back to 0.
  if (stagedDestruction_.Entities().empty()) {
    timeSincePotentialFinish_ = MayFinish() ? timeSincePotentialFinish_ + deltaTime : 0;
  }

  // Once the castle's staged destruction has begun, running out of time no longer ends the battle;
  // it ends through the delay instead.
  const bool timeIsUp =
      !stagedDestruction_.HasBegun() && ShouldCareAboutTime() && TimeRemaining() <= 0;
  if (timeIsUp || timeSincePotentialFinish_ >= World().Tunables().Battle_EndDelay) SendEndInput();
}

// Somebody has unpaused a finished battle.
void BattleDirector::TickEnded() {
  InputProvider* provider = World().InputProvider();
  if (!provider) return;
  const InputList inputs = provider->GetInputs(World().TickNumber());
  const auto isEnd = [](auto* input) { return input->type == model::PlayerInputTO::Type::Ended; };
  // Adds an end input only if this tick doesn't hold one already, which leads to OnEndedInput and
  // a new pause.
  if (!Find(inputs, isEnd)) SendEndInput();
}

// A nearby hard limit makes no difference: a validator knows of none.
void BattleDirector::AdvanceClock(float deltaTime) {
  const bool maySlow = World().IsFeatureEnabled(ClientFeatureType::BattleClockTickModifier);
  // The modifier slows or speeds only this clock. The wait before finishing counts the plain
  // deltaTime.
  timeSinceStart_ += (maySlow ? World().GetBattleTimeModifier() : 1) * deltaTime;
}

void BattleDirector::RecordTimeInLog() {
  const int32_t seconds = TruncateToInt(std::floor(timeSinceStart_));
  // Writes T10, T15, T20 and so on. At 14.9 s the floor is 14 and nothing is written; at 15.0 s it
  // writes T15.
  if (seconds < kFirstLoggedSecond || seconds % kSecondsBetweenTimeLines != 0) return;
  // Several ticks fall into the same second, and the exchange lets only the first of them write a
  // line.
  if (std::exchange(lastRecordedSeconds_, seconds) != seconds) {
    World().WorldSession().RecordLog("T{}", seconds);
  }
}

// Tells whether there are grounds to finish at this moment; TickStarted requires them to last. The
// first is a fallen castle with no building mana left, the second an attacker with no troops and
// none to come.
bool BattleDirector::MayFinish() const {
  if (World().DefensiveOwner()->BuildingsMana() <= 0 && winFromCastleDestroy && IsCastleDown()) {
    return true;
  }
  const int32_t attackers = World().OffensiveOwner()->TroopCount();
  if (attackers <= 0 && loseIfNoTroops && !IsAnybodyToCome()) return true;
  // When the user is the defender, an attacker without troops is enough, whatever loseIfNoTroops
  // says and whoever may still be coming.
  return attackers == 0 && World().Setup().Defender() == World().Setup().UserPlayer();
}

// Counts troops on their way back, and the combiner: an unspent one if the feature is on, a spent
// one as long as it is still spawning.
bool BattleDirector::IsAnybodyToCome() const {
  const WorldAttackerState* attacker = World().AttackerState();
  if (attacker && attacker->AreTroopsComingBack()) return true;
  if (!attacker || !attacker->Combiner()) return false;
  return attacker->HasSpentCombiner() ? attacker->CombinerSpawning()
                                      : World().IsFeatureEnabled(ClientFeatureType::Combiners);
}

// A castle that left the world before anybody had looked for it can't be found any more.
bool BattleDirector::IsCastleDown() const {
  const TileEntity* castle = World().Entities().FindCastle();
  return castle ? !castle->Status().Alive() : stagedDestruction_.HasBegun();
}

float BattleDirector::TimeRemaining() const {
  // Takes the nearer of the two limits. With 40 s of its own left, a hard limit 25 s away gives 25
  // and one 60 s away gives 40. Past either limit the result is 0, not negative.
  return std::max(0.0f,
                  IsHardLimitEngaged() ? ToSeconds(TimeUntilHardLimit()) : OwnTimeRemaining());
}

// Battles that show no result screen are not ended by the clock.
bool BattleDirector::ShouldCareAboutTime() const {
  return stage_ != BattleDirectorStage::NotStarted && World().Setup().showResultScreen;
}

TimeSpan BattleDirector::TimeUntilHardLimit() const {
  // Negative once the limit has passed. Without a hard limit the value means nothing, so callers
  // check HasHardTimeLimit first.
  return hardBattleFinishTime_ - World().Now();
}

bool BattleDirector::IsHardLimitEngaged() const {
  return HasHardTimeLimit() && ToSeconds(TimeUntilHardLimit()) < OwnTimeRemaining();
}

// ---- Destruction ----

void BattleDirector::DefensiveEntityAdded(const TileEntity& entity) {
  if (const auto* building = entity.TemplateAsBuilding()) destructionAvailable_ += building->mana;
}

void BattleDirector::DefensiveEntityRemoved(const TileEntity& entity) {
  const config::BuildingTemplate* building = entity.TemplateAsBuilding();
  if (!building) return;
  if (HasTag(building, BuildingTags::Castle)) {
    // Comes before the event, so that listeners to onCastleDestroyed already find attackerWon set.
    if (winFromCastleDestroy) WinByCastle(entity);
    onCastleDestroyed.Raise();
  }
  // Runs for the castle too, whose mana counts towards the destruction like that of other
  // buildings.
  if (building->mana > 0) destructionDone_ += building->mana;
  if (entity.Status().threat > 0) World().WorldSession().RecordLog("BD {}", building->id);
}

void BattleDirector::WinByCastle(const TileEntity& castle) {
  StopAllFighting(World());
  attackerWon = true;
  // Asked before Begin, so the troops celebrate for the first castle and not again for a further
  // one.
  if (!stagedDestruction_.HasBegun()) TriggerCelebrate(World());
  stagedDestruction_.Begin(castle);
}

int32_t BattleDirector::GetDestructionDonePercent() const {
  // Without any mana to destroy, the division below would be by zero.
  if (destructionAvailable_ == 0) return 0;
  // Truncated, not rounded: 2 of 3 gives 66, and 299 of 300 gives 99, so 100 isn't shown too
  // early.
  return TruncateToInt(static_cast<float>(destructionDone_) /
                       static_cast<float>(destructionAvailable_) * 100);
}

// ---- The attacker's troops ----

void BattleDirector::OffensiveEntityAdded(TileEntity& entity) {
  // Entities with a negative id are not remembered, so the pointers kept here belong to those with
  // an id of 0 or more.
  const bool lasts = entity.Id() >= 0;
  if (entity.TemplateAsCombiner() && lasts) deployedCombiner_ = &entity;
  if (!entity.TemplateAsTroop()) return;
  if (lasts) deployedTroops_.push_back(&entity);
  RecalculateHasDeployedAll();
  // Set anew with each troop that arrives: losing for lack of troops becomes possible once the
  // shuttle has nobody left to deploy, and not while someone still waits there.
  if (HasDeployedTroops()) loseIfNoTroops = allTroopsDeployed_;
}

void BattleDirector::RecalculateHasDeployedAll() {
  allTroopsDeployed_ = HasDeployedTroops() && !HasTroopsInShuttle();
}

bool BattleDirector::HasTroopsInShuttle() const {
  const WorldAttackerState* attacker = World().AttackerState();
  const TroopShuttle* shuttle = attacker ? attacker->Shuttle() : nullptr;
  // Without a shuttle nobody is waiting, so the first remembered troop already counts as everyone
  // deployed.
  if (!shuttle) return false;
  const auto troops = shuttle->Troops();
  // A seat counts as deployed if some remembered entity has the same template. Seats and entities
  // are not counted against each other.
  return std::any_of(troops.begin(), troops.end(), [this](const ShuttleTroop& seat) {
    return !Find(deployedTroops_,
                 [&](const TileEntity* entity) { return entity->TemplateAsTroop() == seat.troop; });
  });
}

TileEntity* BattleDirector::GetDeployedTroop(const config::TroopTemplate* troop) const {
  if (!troop) return nullptr;
  for (TileEntity* entity : deployedTroops_) {
    // Several entities may share one troop id. The first that the camera can follow is taken, and
    // null means that none can be.
    if (entity->TemplateAsTroop()->id == troop->id && entity->CanCameraFollow()) return entity;
  }
  return nullptr;
}

TileEntity* BattleDirector::GetDeployedCombiner(
    const config::CombinerLevelTemplate* combiner) const {
  // Both pointers are checked before the ids are compared, so a null argument or a combiner not
  // yet deployed gives null.
  const bool isThatOne =
      combiner && deployedCombiner_ && deployedCombiner_->TemplateAsCombiner()->id == combiner->id;
  return isThatOne && deployedCombiner_->CanCameraFollow() ? deployedCombiner_ : nullptr;
}

void BattleDirector::SetClassList(std::vector<std::string> classIds) {
  deployableClassIds_ = std::move(classIds);
  onDeployableClassIdsSet.Raise();
}

// ---- The outcome ----

bool BattleDirector::UserOnAttack() const {
  return IsUserAgainst(*World().Setup().Attacker(), *World().Setup().Defender());
}

bool BattleDirector::UserOnDefense() const {
  return IsUserAgainst(*World().Setup().Defender(), *World().Setup().Attacker());
}

bool BattleDirector::IsUserAgainst(const WorldPlayerInfo& player,
                                   const WorldPlayerInfo& opponent) const {
  const WorldSetup& setup = World().Setup();
  if (&player == setup.UserPlayer()) return true;
  const UserProfile* user = setup.User();
  // A user who isn't fighting himself sides with a player of his own clide, but only against
  // another clide. If both players share his, he is on neither side.
  return user && player.clide == user->clide && opponent.clide != user->clide;
}

EntityOwner* BattleDirector::GetWinnerEntityOwner() const {
  if (stage_ != BattleDirectorStage::Finished) return nullptr;
  // Whatever ended the battle, the defender wins unless attackerWon was set, so running out of
  // time or retreating counts for him.
  return attackerWon ? World().OffensiveOwner() : World().DefensiveOwner();
}

EntityOwner* BattleDirector::GetLoserEntityOwner() const {
  if (stage_ != BattleDirectorStage::Finished) return nullptr;
  return attackerWon ? World().DefensiveOwner() : World().OffensiveOwner();
}

bool BattleDirector::DidUserOrAllyWin() const {
  const EntityOwner* winner = GetWinnerEntityOwner();
  const UserProfile* user = World().Setup().User();
  if (!winner || !user) return false;
  if (winner->PlayerInfo().clide == user->clide) return true;
  // The order decides: the winner's clide is asked first, then the loser's, and the faction only
  // if the user shares a clide with neither. So a win against his own clide doesn't count, even if
  // the winner is of his faction.
  if (GetLoserEntityOwner()->PlayerInfo().clide == user->clide) return false;
  return winner->Faction() == user->Faction().Faction();
}

int32_t BattleDirector::GetEventPointsOrPotentialEventPoints(bool running) const {
  // Before the finish the result is what a win would bring, with no look at the outcome or at
  // running events. Those checks apply only afterwards.
  if (stage_ == BattleDirectorStage::Finished) {
    const PointsEventConfig& events = World().Host().Context().PointsEvents();
    if (!attackerWon && !events.IsRaidBattle()) return 0;  // in a raid a lost battle scores too
    if (running && !events.IsRunningForUser(events.GetRunningPointsEventAt(serverTimeFinished_))) {
      return 0;
    }
  }
  return World().Setup().GetEventPointsOnWin(World());
}

// ---- Where the player is ----

void BattleDirector::OnPromotedToPrimaryWorld() {
  if (!context_) {
    context_.emplace();
    // The context is made late, so it starts from the present stage and not from the beginning of
    // the battle.
    context_->inBattleStage = stage_;
    context_->draggingDeploy = config::BattleDraggingState::NotDragging;
    context_->raid = World().Setup().IsRaid();
  }
  World().Host().Battle().PushContext(*context_);
}

void BattleDirector::OnDemotedFromPrimaryWorld() {
  // Removed while it still exists, since the host is given the context itself. The reset then
  // makes the next promotion build a new one.
  if (context_) World().Host().Battle().RemoveContext(*context_);
  context_.reset();
}

bool BattleDirector::IsDraggingSpell() const {
  return context_ && context_->draggingDeploy != config::BattleDraggingState::NotDragging;
}

void BattleDirector::DraggingSpellChange(bool draggingSpell) {
  if (!context_) return;
  context_->draggingDeploy = draggingSpell ? config::BattleDraggingState::DraggingSpell
                                           : config::BattleDraggingState::NotDragging;
  // Pushes the same context again, so that the host gets to see the changed dragging state.
  World().Host().Battle().PushContext(*context_);
}

}  // namespace vorn
