/*
 * Carries out a script's action on a world. RunWorldAction tries the kinds it knows one after
 * another, and the first cast that succeeds picks the Run overload. That passes the wish on to
 * whichever part of the world deals with it, such as the display bridge, the triggers, an owner or
 * the battle director. Some of these may be null; an action that lacks the one it needs is
 * dropped, yet still counts as handled. Delays run either as a task of an owner or through the
 * battle host.
 */
#include "sim/battle/triggers/world_action_runners.h"

#include <vector>

#include "config/entities/factions.h"
#include "config/operations/config_values.h"
#include "foundation/math/rounding.h"
#include "model/context/model_context.h"
#include "records/config/action.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/world_inputs.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/triggers/world_triggers.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/battle/world_display_bridge.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/host/battle_host.h"
#include "sim/host/world_host.h"
#include "sim/movement/units/entity_entrance.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/space/landing.h"
#include "sim/world/tile_task.h"
#include "sim/world/world_entity_owners.h"

namespace vorn {
namespace {

// The side that a script speaks to: the user's, and without him the attacker's. May be null.
EntityOwner* PlayerSide(const TileWorld& world) {
  EntityOwner* user = world.Owners().UserOwner();
  return user ? user : world.OffensiveOwner();
}

// ---- The screen ----

void Run(const config::SetHudAction& action, TileWorld& world) {
  world.DisplayBridge().hud.Set(action);
}

void Run(const config::PanCameraAction& action, TileWorld& world) {
  world.DisplayBridge().panning.Set(action);
}

void Run(const config::ZoomCameraAction& action, TileWorld& world) {
  world.DisplayBridge().cameraZooming.Set(action);
}

void Run(const config::LockCameraAction& action, TileWorld& world) {
  world.DisplayBridge().cameraLocking.Set(action);
}

void Run(const config::ShakeCameraAction& action, TileWorld& world) {
  // Keeps the division below from a zero or negative time. The second value raised is intensity
  // per unit of time: an intensity of 3 over a time of 2 gives 1.5.
  if (action.time <= 0) return;
  world.DisplayBridge().cameraShaken.Raise(action.intensity, action.intensity / action.time);
}

// ---- The world ----

void Run(const config::WorldPauseAction& action, TileWorld& world) {
  world.SetPaused(action.pause);
}

void Run(const config::WorldVariableAction& action, TileWorld& world) {
  world.Triggers().WorldVariableAction(action);
}

// The action is taken by value so that the coroutine's frame holds a copy: it goes on after Run
// has returned, when the caller's reference may be gone.
TickRoutine RunLater(TileWorld* world, config::WorldWaitAction wait) {
  co_yield wait.seconds;
  world->Host().Battle().RunActions(world->Host(), world, wait.actions);
}

void Run(const config::WorldWaitAction& action, TileWorld& world) {
  // An unbound wait is handed to the battle host without this world. A bound one needs an owner to
  // carry its task, so it is dropped when PlayerSide finds none; its actions later run with this
  // world.
  if (!action.worldBound) {
    world.Host().Battle().RunActionsAfter(world.Host(), action.seconds, action.actions);
  } else if (const EntityOwner* owner = PlayerSide(world)) {
    owner->StartTask(RunLater(&world, action));
  }
}

void Run(const config::WorldAbilityAction& action, TileWorld& world) {
  EntityOwner* owner = PlayerSide(world);
  if (action.caster == config::AbilityTargets::Enemy) {
    // The enemy is whoever stands opposite PlayerSide: the attacker if the user defends, the
    // defender if he attacks. With neither user nor attacker, `owner` is null here and the
    // defender is taken, if there is one.
    owner = owner == world.DefensiveOwner() ? world.OffensiveOwner() : world.DefensiveOwner();
  }
  if (!owner) return;
  TileEntity& caster = owner->Entity();
  // The owner's own entity casts, not one of his troops. All abilities of the action share this
  // one cast and its position.
  CastData& cast = CastData::Create(caster, &caster, {action.x, action.y, 0});
  for (const config::AbilityTemplate* ability : action.abilities()) {
    if (ability) caster.Abilities().CastCustomAbilityImmediately(*ability, cast);
  }
}

void AddTroop(const config::TroopTemplate& troop, EntityOwner& owner, Vector2 target) {
  const TileWorld& world = owner.World();
  // The troop is created at the landing position worked out for the target, not at the target
  // itself. Its entrance, if it has one, is then given the target.
  const Vector3 landing = CalculateLandingPositionForShuttle(target.x, target.y, world).position;
  EntityFactory& factory = world.Factory();
  const TileEntity& entity =
      factory.Add(troop, owner, factory.GenerateId(), {landing.x, landing.y, 0});
  if (entity.Entrance()) entity.Entrance()->StartEntrance(target.x, target.y);
}

// The frame keeps the target and the two pointers during the wait, but not what they point to: the
// template and the owner must outlive the delay.
TickRoutine AddTroopLater(float seconds, const config::TroopTemplate* troop, EntityOwner* owner,
                          Vector2 target) {
  co_yield seconds;
  AddTroop(*troop, *owner, target);
}

void Run(const config::WorldDeployTroopAction& action, TileWorld& world) {
  EntityOwner* owner = action.attacking ? world.OffensiveOwner() : world.DefensiveOwner();
  if (!owner || !action.troop()) return;
  const auto* troop = TroopForFaction(world.Data(), action.troop(), owner->Faction());
  // Raised before the delay is looked at, so listeners hear of the model at once even when the
  // troop itself comes later.
  world.DisplayBridge().modelWanted.Raise(*troop);
  if (action.delay > 0) {
    owner->StartTask(AddTroopLater(action.delay, troop, owner, {action.x, action.y}));
  } else {
    AddTroop(*troop, *owner, {action.x, action.y});
  }
}

// ---- What the attacker has and may do ----

void Run(const config::SetDeployZone& action, TileWorld& world) {
  world.Inputs().SetDeployRect(&action);
}

void Run(const config::ManaAction& action, TileWorld& world) {
  WorldAttackerState* attacker = world.AttackerState();
  if (!attacker) return;
  // AddMana takes a difference, so setting a value means adding what is missing. With 30 mana, a
  // value of 50 adds 20 and a value of 10 adds -20; with `add` set, the value goes in as it
  // stands.
  const double replaced = action.add ? 0 : attacker->Mana();
  attacker->AddMana(TruncateToInt(action.value - replaced), nullptr);
}

// Has no effect on the battle. It stays among the kinds of RunWorldAction so that the action is
// still reported as handled.
void Run(const config::UseBoostAction&, TileWorld& world) {
  if (!world.AttackerState()) return;
  Logger::ErrorCh(LogChannels::Actions, 27, "Using boost action no longer supported");
}

void Run(const config::SetTroopSelectionAction& action, TileWorld& world) {
  BattleDirector* director = world.BattleDirector();
  if (!director) return;
  // A reset wins over any list in the same action and is passed on as an empty list. Without a
  // reset, an empty list leaves the selection as it was.
  if (action.resetClassList == config::BooleanOrDontCare::True) return director->SetClassList({});
  if (action.validClassList().empty()) return;
  std::vector<std::string> ids;
  for (const config::TroopClass* troopClass : action.validClassList()) {
    if (troopClass) ids.push_back(troopClass->id);
  }
  director->SetClassList(std::move(ids));
}

// ---- The battle ----

void Run(const config::WorldBattleParamsAction& action, TileWorld& world) {
  const auto follow = [](bool& flag, auto wish) { flag = NewValueIfWeCare(flag, wish); };
  if (BattleDirector* director = world.BattleDirector()) {
    follow(director->loseIfNoTroops, action.loseIfNoTroopsLeft);
    follow(director->winFromCastleDestroy, action.winFromCastleDestroy);
  } else if (action.loseIfNoTroopsLeft != config::BooleanOrDontCare::DontCare) {
    // The return refuses the whole action, so showResultScreen stays unchanged too. An action that
    // leaves loseIfNoTroopsLeft at DontCare gets past this even without a director.
    return Logger::WarnCh(LogChannels::Actions, "Couldn't find director to run action",
                          action.Type().name);
  }
  follow(world.Setup().showResultScreen, action.showResultScreen);
}

void Run(const config::StartBattleAction&, TileWorld& world) {
  if (BattleDirector* director = world.BattleDirector()) director->DebugStart();
}

void Run(const config::EndBattleAction& action, TileWorld& world) {
  BattleDirector* director = world.BattleDirector();
  // A finished battle keeps its result; a late action must not rewrite attackerWon.
  if (!director || director->Stage() == BattleDirectorStage::Finished) return;
  // Written before OnEndedInput, so that the winner is already settled when the director is told
  // of the end.
  director->attackerWon = NewValueIfWeCare(director->attackerWon, action.attackerWon);
  director->OnEndedInput();
}

// The result tells whether the kind matched, not whether anything ran: a matching action without a
// world gives true. Run is looked up from here, so a new overload must be declared above this
// template.
template <class Kind>
bool RunIfOfKind(const config::BaseAction& action, TileWorld* world) {
  const Kind* ofKind = veskel::As<Kind>(&action);
  if (ofKind && world) Run(*ofKind, *world);
  return ofKind != nullptr;
}

// The fold stops at the first kind that matches, so at most one Run is called.
template <class... Kinds>
bool RunOneOf(const config::BaseAction& action, TileWorld* world) {
  return (RunIfOfKind<Kinds>(action, world) || ...);
}

}  // namespace

bool RunWorldAction(const config::BaseAction& action, WorldHost& host, TileWorld* world) {
  using namespace config;
  // Handled apart from the others because it needs the host but no world, so it also works when
  // `world` is null.
  if (const auto* claim = veskel::As<ClaimTutorialGiftAction>(&action)) {
    if (host.Context().user && claim->gift()) host.Battle().ClaimTutorialGift(*claim->gift());
    return true;
  }
  return RunOneOf<SetHudAction, PanCameraAction, ZoomCameraAction, LockCameraAction,
                  ShakeCameraAction, WorldPauseAction, WorldVariableAction, WorldWaitAction,
                  WorldAbilityAction, WorldDeployTroopAction, SetDeployZone, ManaAction,
                  UseBoostAction, SetTroopSelectionAction, WorldBattleParamsAction,
                  StartBattleAction, EndBattleAction>(action, world);
}

}  // namespace vorn
