/*
 * Keeps a flyer moving by chaining runs. Each plan starts from the present position and facing,
 * and its waypoints go to the air navigation, which drives along them. A new plan is made when
 * that path is used up, or as soon as a new target replaces one that can't be targeted any more.
 * SetParent has to come first, since it creates the air navigation on which ticks and the
 * projected position rely.
 */
#include "sim/movement/units/entity_flyer_navigation.h"

#include "config/entities/troops.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {
namespace {

// More than 60 degrees apart.
bool NeedsTurn(Vector3 heading, Vector3 wanted) {
  return CosOfAngle(heading, wanted) <= 0.5f;
}

// Bends the run from its last two points towards the aim, one tile sideways with each point.
void AddTurn(StrafeRun& run, Vector3 aim) {
  // An aim close beside the flyer may lie inside its turning circle and never come within the
  // angle. The limit ends the turn then.
  constexpr int kMostTurnPoints = 11;

  Vector3 previous = run[0];
  Vector3 current = run[1];
  // The sign picks the shorter way round. Heading along +x with the aim towards +y, the cross
  // product is positive, the axis is -1 and the sideways step goes to +y. An aim straight behind
  // gives 0 and a turn towards -y.
  const Vector3 axis{0, 0, Cross(current - previous, aim - previous).z > 0 ? -1.0f : 1.0f};
  for (int i = 0; i < kMostTurnPoints && NeedsTurn(current - previous, aim - previous); ++i) {
    const Vector3 heading = current - previous;
    previous = current;
    // A quarter of the last leg is carried on. After the first leg of 3 that is 0.75 ahead and 1
    // sideways: a leg of 1.25, turned by about 53 degrees. Later legs settle at about 1.03 and
    // turn by about 75 degrees.
    current = (current + heading * 0.25f) + Normalized(Cross(heading, axis));
    run.push_back(current);
  }
}

void AddApproach(StrafeRun& run, Vector3 aim) {
  const Vector3 from = run.back();
  const Vector3 direction = Normalized(aim - from);
  const float length = std::min(Magnitude(aim - from), kLongestLeg);
  // For an aim 8 tiles away, and a longest leg of at least that, the points lie at 1, 4 and 7,
  // then comes the aim. The cap bounds their number for a distant aim, which still ends the run.
  for (float along = 1; along < length; along += 3) run.push_back(from + direction * along);
  run.push_back(aim);
}

}  // namespace

StrafeRun PlanStrafeRun(Vector3 center, Vector3 facing, Vector3 aim) {
  StrafeRun run;
  // AddTurn reads its first heading from two points, so both must be there before it.
  run.push_back(center + facing * 0.5f);
  run.push_back(run.back() + facing * 3);
  AddTurn(run, aim);
  AddApproach(run, aim);
  return run;
}

void EntityFlyerNavigation::SetParent(TileEntity& parent) {
  EntityNavigation::SetParent(parent);
  Position().SetFlyingOverride(true);
  airNavigation_.emplace(parent).SetData(GetSpeed(&parent.Template()),
                                         GetFlightHeight(parent.TemplateAsTroop()));
  FindAndSetTargetNav(nullptr, false);
  Position().FaceToTarget();
}

void EntityFlyerNavigation::Tick(float deltaTime) {
  if (!HasTargetableTarget()) {
    FindAndSetTargetNav(nullptr, false);
    // A new target cuts the present run short. Without one, the flyer finishes its path first.
    if (HasTargetableTarget()) CalcStrafeRun();
  }
  ApplyNavigation(deltaTime);
}

void EntityFlyerNavigation::ApplyNavigation(float deltaTime) {
  if (airNavigation_->HasReachedEndOfPath()) CalcStrafeRun();
  airNavigation_->Drive(deltaTime);
}

Vector3 EntityFlyerNavigation::ChooseAimPoint() const {
  const TileEntity* target = TargetEntity();
  if (!target) return CenterPosition() - Position().Facing();  // so it circles

  Vector3 aim = target->CenterPosition();
  if (const float radius = GetPhysicalRadius(&target->Template()); radius > 0) {
    TileRandom& random = World().Random("EntityFlyerNavigation::CalcStrafeRun");
    // With a radius of 2 the aim shifts by up to 1 tile along each axis, so repeated runs don't
    // all cross the same point.
    aim.x += random.Range(-0.5f * radius, 0.5f * radius);
    aim.y += random.Range(-0.5f * radius, 0.5f * radius);
  }
  return aim;
}

void EntityFlyerNavigation::CalcStrafeRun() {
  const Vector3 aim = ChooseAimPoint();
  const StrafeRun run = PlanStrafeRun(CenterPosition(), Position().Facing(), aim);
  airNavigation_->ClearPath();
  airNavigation_->SetTargetPosition(run.front());
  for (size_t i = 1; i < run.size(); ++i) airNavigation_->AppendTargetPosition(run[i]);
}

void EntityFlyerNavigation::OnPreferenceOverrideChanged() {
  if (!HasOverridePreferences()) return;
  World().Trace(Entity(), "OnPreferenceOverrideChanged");
  // The next tick then finds no target, searches again and plans a new run.
  SetTargetEntity(nullptr);
}

Vector3 EntityFlyerNavigation::GetProjectedViewPosInternal(float deltaTime) const {
  return airNavigation_->GetProjectedViewPositionAtHeight(deltaTime);
}

Quaternion EntityFlyerNavigation::GetProjectedViewOrientationInternal(float deltaTime) const {
  return banking_.Lean(Entity(), EntityNavigation::GetProjectedViewOrientationInternal(deltaTime));
}

}  // namespace vorn
