#include "sim/movement/units/robot_nav.h"

#include <algorithm>
#include <tuple>

#include "config/entities/forms.h"
#include "config/entities/troops.h"
#include "records/config/combat.h"
#include "sim/combat/abilities/attack_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/entity_technique.h"
#include "sim/movement/journeys/entity_canvas_change_form.h"
#include "sim/movement/paths/path_shaping.h"
#include "sim/movement/techniques/entity_warrior_navigation.h"
#include "sim/movement/units/robot_obstacles.h"
#include "sim/movement/units/robot_targeting.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

constexpr float kLongAgo = 100000;  // [s]
constexpr CollisionsIgnored kThroughOwnBase{.walls = true, .buildings = true};

// Where a robot has to walk to get there: it never reaches the height of a flyer.
Vector3 GroundBelow(const TileEntity& entity) {
  return ToVector3(ToVector2(entity.CenterPosition()));
}

}  // namespace

void RobotNav::SetParent(TileEntity& parent) {
  EntityNavigation::SetParent(parent);
  AnnounceWhenAttackedByTroop();
  if (World().Tunables().Battle_DefendersMelee) {
    Position().decolliderIgnores.buildings = true;
    if (&Owner() == World().DefensiveOwner()) {
      isDefender_ = true;
      Position().decolliderIgnores.walls = true;
    }
  }
  // This outlasts its removal: it also plans anew while an entrance or a technique drives the
  // robot, and recorded battles rely on that.
  onBotsCollide_ = Position().botsCollide.Subscribe([this] { OnBotsCollide(); });
  onStartCast_ = Abilities().onStartCast.Subscribe(
      [this](const config::AbilityTemplate&, CastData&) { attackerToStrike_ = nullptr; });
}

void RobotNav::Tick(float deltaTime) {
  if (battleOver_) return;
  timeUntilAttackerCheck_ -= deltaTime;
  timeSinceLastNearByDestroy_ += deltaTime;

  const AbilityState* casting = Abilities().GetActiveState();
  if (casting && casting->Moving()) {
    SetTravelling(false);  // its ability takes it along
  } else if (Status().Busy()) {
    Wait(deltaTime);
  } else {
    Travel(deltaTime);
  }
}

// ---- Targets ----

FoundTarget RobotNav::FindTarget(const config::AbilityTemplate* preferAbility) {
  if (isDefender_ && Entity().TemplateAsTroop()) return FindDefenderTarget(*this, preferAbility);
  return EntityNavigation::FindTarget(preferAbility);
}

void RobotNav::FindAndSetTargetNav(const config::AbilityTemplate* preferAbility, bool force) {
  const FoundTarget found = FindTarget(preferAbility);
  if (force || found.entity != TargetEntity()) {
    SetFoundTarget(found);
    SetRoute();
  }
  FaceFirstWaypoint();
}

TileEntity* RobotNav::FindTargetForAbility(const config::AbilityTemplate* ability,
                                           const TargetSearch& search) {
  return ability ? FindRobotTarget(*this, *ability, search) : nullptr;
}

TileEntity* RobotNav::PredictTargetForUi() {
  FindTargetAndSetPath();
  return TargetEntity();
}

// ---- Travelling ----

void RobotNav::Travel(float deltaTime) {
  if (isDefender_ && !Entity().TemplateAsCombiner()) KeepUpDefence();
  if (HasTargetableTarget() && !route_.Empty()) {
    FollowRoute(deltaTime);
    return;
  }
  FindTargetAndSetPath();
  SetTravelling(false);
}

// A defender opens with its technique, and gives up a route that no longer leads to its opponent.
void RobotNav::KeepUpDefence() {
  constexpr float kLeashSq = 4;  // [tiles²]

  EntityTechnique* technique = Entity().Technique();
  if (!hasDoneTechnique_ && technique && !technique->CastInProgress() &&
      technique->CanAutoCastAsDefensiveOutpost()) {
    hasDoneTechnique_ = true;
    technique->StartTechnique(CenterPosition().x, CenterPosition().y);
  }
  if (TargetEntity() && !route_.Empty() &&
      SqrMagnitude(Waypoints().back() - GroundBelow(*TargetEntity())) > kLeashSq) {
    SetTargetEntity(nullptr);
  }
}

void RobotNav::FollowRoute(float deltaTime) {
  constexpr float kPaceInCrowd = 0.75f;

  if (TargetingAbility() && !Abilities().CanCastToTarget(TargetEntity(), TargetingAbility())) {
    SetTargetEntity(nullptr);
    Abilities().ResetState();
    SetTravelling(false);
    return;
  }
  if (ReachedTargetPosition()) HeadForNextWaypoint();
  velocity = StepTowardsTargetPosition(deltaTime);

  const WayAhead way =
      isDefender_ ? WayAhead::Clear : CheckObstacleTowardsTravel(*this, Waypoints());
  if (way == WayAhead::Barred) {
    Halt();
    return;
  }
  if (way == WayAhead::Crowded) velocity = velocity * kPaceInCrowd;
  Step();
  SetTravelling(true);
}

void RobotNav::HeadForNextWaypoint() {
  targetPosition = route_.TakeNext(World());
  Position().FacePosition(targetPosition);
  if (isDefender_ && route_.Empty()) route_.Append(GroundBelow(*TargetEntity()));
}

void RobotNav::Step() {
  if (isDefender_) {
    Position().TranslateWithCollisions(velocity, kThroughOwnBase);
  } else if (Entity().navCollide) {
    Position().TranslateWithCollisions(velocity, {.troops = true});
  } else {
    Position().Translate(velocity);
  }
}

void RobotNav::Halt() {
  SetTravelling(false);
  timeSinceLastNearByDestroy_ = kLongAgo;
  route_.Clear(World());
}

void RobotNav::HandleGravity(float deltaTime) {
  constexpr float kFallRate = 15;  // [tiles/s]

  Vector3 center = CenterPosition();
  if (!(center.z > Position().FlightHeight())) return;
  center.z = std::max(center.z - kFallRate * deltaTime, Position().FlightHeight());
  Position().SetCenterPosition(center);
}

// ---- While it casts ----

void RobotNav::Wait(float deltaTime) {
  ReconsiderHarmlessTarget();
  if (isDefender_) {
    if (TargetEntity()) StayWithOpponent(deltaTime);
  } else if (TargetEntity() && TargetEntity()->IsWall() &&
             CheckObstacleTowardsTravel(*this, Waypoints()) == WayAhead::Barred) {
    Halt();
  }
  SetTravelling(false);
}

// A wall is worth breaking only while something stands behind it and no gap has opened nearby.
void RobotNav::ReconsiderHarmlessTarget() {
  constexpr float kRecently = 3;  // [s]

  if (!TargetEntity() || Status().BusyFor(&Abilities()) || TargetEntity()->Status().threat > 0) {
    return;
  }
  const AbilityState* casting = Abilities().GetActiveState();
  const bool windingUp = casting && casting->IsPreCasting();
  if (targetBehindWall_ && !windingUp && !targetBehindWall_->Targetable()) {
    targetBehindWall_ = nullptr;
    ResetNavigation();
  } else if (timeSinceLastNearByDestroy_ <= kRecently) {
    World().Trace(Entity(), "Something nearby destroyed, I'll reset.");
    ResetNavigation();
  }
}

void RobotNav::StayWithOpponent(float deltaTime) {
  const TileEntity& opponent = *TargetEntity();
  if (IsTechniqueInProgress(&opponent) &&
      !Abilities().CanCastToTarget(&opponent, TargetingAbility())) {
    SetTargetEntity(nullptr);
    Abilities().ResetState();
  } else if (MayReposition()) {
    KeepAtReachOf(opponent, deltaTime);
  }
}

// No faster than it walks. It gives way neither beyond the edge of the map nor into a building,
// where its opponent couldn't follow.
void RobotNav::KeepAtReachOf(const TileEntity& opponent, float deltaTime) {
  const float reach = Abilities().GetMaxRange(Abilities().GetActiveState()->Ability().range.get()) +
                      GetRadiusOfEntityAndTarget();
  const Vector3 away = CenterPosition() - opponent.CenterPosition();
  const float tooNearBy = reach - Magnitude(away);
  const float pace = std::max(0.0f, WalkSpeed() * deltaTime);
  Vector3 step = Normalized(away) * std::clamp(tooNearBy, -pace, pace);
  step.z = 0;  // below a flyer it would sink into the ground
  const Vector2 place = ToVector2(CenterPosition() + step);
  const TileContainer* tile = Tiles().Get(ToVector3(place));
  const bool canFollow = ClampToMap(place, Tiles()) == place && !(tile && tile->GetBuilding());
  if (tooNearBy > 0 && !canFollow) return;
  Position().TranslateWithCollisions(step, kThroughOwnBase);
}

bool RobotNav::MayReposition() const {
  const AbilityState* casting = Abilities().GetActiveState();
  if (!casting || !casting->Ability().range || Abilities().IsStateRangedDefensiveAbility(casting) ||
      !World().IsFeatureEnabled(ClientFeatureType::TryReposition)) {
    return false;
  }
  const bool opponentCharges =
      IsTechniqueInProgress(TargetEntity()) &&
      dynamic_cast<const EntityWarriorNavigation*>(TargetEntity()->Navigation());
  return !(opponentCharges &&
           World().IsFeatureEnabled(ClientFeatureType::DisableWarriorNavChaseMode));
}

// ---- Planning ----

void RobotNav::FindTargetAndSetPath() {
  targetBehindWall_ = nullptr;
  if (!HasTargetableTarget()) SetFoundTarget(FindTarget(nullptr));
  if (TargetEntity()) {
    targetPosition = TargetEntity()->CenterPosition();
    SetRoute();
    Position().FaceToTarget();
  }
  FaceFirstWaypoint();
}

void RobotNav::FaceFirstWaypoint() {
  if (route_.Empty()) return;
  targetPosition = Waypoints().front();
  Position().FacePosition(targetPosition);
}

// Also while another navigation drives the robot: see SetParent.
void RobotNav::SetRoute() {
  const TileEntity* target = TargetEntity();
  if (!target) return;

  // One that must see its target first looks for a way right up to it. That search may come across
  // a better target, and then another one leads into range of that.
  const bool needsSight = !TargetingAbility() || TargetingAbility()->requiresLineOfSight;
  PathPoints found = FindBasicPath(target->CenterPosition(), /*firstPass=*/needsSight);
  if (needsSight && TargetEntity() != target) {
    target = TargetEntity();
    found = FindBasicPath(target->CenterPosition(), /*firstPass=*/false);
  }

  // A unit right in front of it rules out a short cut. Before its first step the probe lies within
  // its own body, which counts as well; recorded battles rely on that.
  const auto path = CutShort(found, Entity(), target,
                             {.includeBuildings = true,
                              .includeOtherBots = true,
                              .outerPosition = ProbeTowards(Entity(), velocity)});
  if (!path.empty() && TryDriveToFarTarget(*target, path.back())) return;
  if (path.size() > 1) {
    TakeUpPath(path);
  } else {
    HeadStraightFor(*target);
  }
}

PathPoints RobotNav::FindBasicPath(Vector3 goal, bool firstPass) {
  route_.Clear(World());
  return paths_.Find(Entity(), goal, {firstPass, isDefender_, WallsAreCheaper()});
}

bool RobotNav::TryDriveToFarTarget(const TileEntity& target, Vector2 destination) {
  const float far = World().Tunables().Battle_TransformIfTargetFurtherThan;
  const bool drives = Navigation() == this && !Entity().IsEntering();
  if (!(far > 0) || !drives || Position().IsInRange(target, far) ||
      !HasExtension(GetTroopClass(Entity().TemplateAsTroop()), "transformOnRoute") ||
      !HasCanvasVehicleFormToChangeTo(Entity().TemplateAsTroop())) {
    return false;
  }
  auto* journeys = Entity().FindComponent<EntityCanvasChangeForm>();
  if (journeys) journeys->StartJourney(destination.x, destination.y);
  return journeys != nullptr;
}

void RobotNav::TakeUpPath(std::span<const Vector2> path) {
  RestoreWallCost();
  for (const Vector2 point : path.subspan(1)) route_.Append(ToVector3(point));
  const Vector2 goal = ToVector2(TargetEntity()->CenterPosition());
  if (ClampToMap(goal, Tiles()) != goal) route_.Append(ToVector3(goal));  // on from the edge
  route_.MarkTiles(World());

  if (TileEntity* wall = isDefender_ ? nullptr : FindWallOnPath(path, Tiles())) {
    targetBehindWall_ = TargetEntity();
    SetTargetEntity(wall);
  }
}

void RobotNav::HeadStraightFor(const TileEntity& target) {
  Vector3 goal = GroundBelow(target);
  if (World().IsFeatureEnabled(ClientFeatureType::StopBotsFromGettingStuckOnWalls)) {
    // Only until the two touch.
    goal = goal + ClampMagnitude(GroundBelow(Entity()) - goal, GetRadiusOfEntityAndTarget());
  }
  route_.Append(goal);
}

// ---- Reactions ----

// In a crowd this comes twice for each neighbour, and nobody moves in between. A plan that changed
// nothing that planning reads would only be made again and again, so the other calls are skipped.
void RobotNav::OnBotsCollide() {
  const auto whatPlanningReads = [this] {
    return std::tuple(TargetEntity(), WallsAreCheaper(), paths_.Retargets());
  };
  const auto before = whatPlanningReads();
  const bool hadTarget = HasTargetableTarget();
  FindTargetAndSetPath();
  if (hadTarget && whatPlanningReads() == before && route_.ClearsWithoutTrace()) {
    Position().SkipFurtherCollisionEvents();
  }
}

void RobotNav::OnReceivedAttack(AttackData& attack) {
  TileEntity* attacker = attack.attacker;
  if (!attacker || !World().IsFeatureEnabled(ClientFeatureType::TroopsReactToAttacks)) return;
  if (!attacker->TemplateAsBuilding()) attacker = attacker->parentEntity;  // of a projectile
  if (attacker && attacker->TemplateAsBuilding()) HandleAttackedByBuilding(*attacker);
}

// A giant who turned on each attacker before he has reached the last would swing between two.
void RobotNav::HandleAttackedByBuilding(TileEntity& attacker) {
  if (&attacker == TargetEntity() || !(timeUntilAttackerCheck_ < 0)) return;
  if (&attacker.Owner() == &Entity().AssumedOwner()) return;  // hacked: it can't hit back
  if (Entity().TemplateAsCombiner() && attackerToStrike_ && attackerToStrike_->Targetable()) return;
  const GameFeatures& tunables = World().Tunables();
  timeUntilAttackerCheck_ = tunables.Battle_TimeBetweenAttackerChecks;

  const TileContainer* tile = Tiles().Get(CenterPosition());
  if (tile && tile->IsSeenBy(attacker, tunables.Battle_LineOfSightRangeForAttackerChecks)) {
    SetTargetEntity(&attacker);
    attackerToStrike_ = &attacker;
    SetRoute();
  }
}

void RobotNav::OnPreferenceOverrideChanged() {
  if (!HasOverridePreferences()) return;
  World().Trace(Entity(), "OnPreferenceOverrideChanged");
  ResetNavigation();
}

void RobotNav::ResetNavigation() {
  SetTargetEntity(nullptr);
  Halt();
  Abilities().CancelCurrent();
}

void RobotNav::NearbyObstacleDestroyed(TileEntity& /*entity*/, float /*distance*/) {
  timeSinceLastNearByDestroy_ = 0;
}

void RobotNav::CelebrateEndOfBattle() {
  velocity = {};
  battleOver_ = true;
}

}  // namespace vorn
