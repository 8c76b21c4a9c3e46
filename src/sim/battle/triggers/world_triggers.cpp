/*
 * Holds a world's triggers, each an action with the events that set it off, and the variables that
 * scripts keep. SetWorld adds one trigger for each scripted one of the setup. The Trigger methods
 * report what happened, and RunMatching calls the actions whose events fit. For a scripted trigger
 * that leads to TryTrigger, which checks the requirements and gives the actions to the battle
 * host. Requirements are evaluated with this object as their world, so a variable set by one
 * trigger can open or close another.
 */
#include "sim/battle/triggers/world_triggers.h"

#include <algorithm>

#include "config/operations/config_values.h"
#include "model/context/analytics.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "records/config/action.h"
#include "records/config/meta.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/host/battle_host.h"
#include "sim/host/world_host.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/world_entities.h"
#include "sim/world/world_entity_owners.h"

namespace vorn {
namespace {

// The world's running commentary, on the channel of those who write scripts.
template <class... Parts>
void LogForScripts(const TileWorld& world, const Parts&... parts) {
  if (world.Settings().trace) Logger::LogCh(LogChannels::Actions, parts...);
}

float Apply(const config::WorldVariableAction& action, float old) {
  switch (action.mode) {
    case config::WorldVariableMode::Add:
      return old + action.value;
    case config::WorldVariableMode::Set:
      return action.value;
    case config::WorldVariableMode::Max:
      // Max can raise a variable but not lower it: from 3, a value of 5 gives 5 and a value of 2
      // leaves 3.
      return std::max(old, action.value);
  }
  return old;
}

}  // namespace

void WorldTriggers::SetWorld(TileWorld& world) {
  // Must come first, since AddTrigger creates its triggers through World().
  TileWorldComponent::SetWorld(world);
  const std::vector<config::WorldTrigger>& scripted = world.Setup().triggers;
  for (size_t i = 0; i < scripted.size(); ++i) {
    // The action keeps the index and looks the trigger up again when it fires, so the setup's list
    // must keep its order and length while the world runs.
    AddTrigger([this, i](const config::WorldEvent&) { TryTrigger(i); }, scripted[i].events);
  }
}

void WorldTriggers::Tick(float deltaTime) {
  // The start waits for the curtain, however many ticks that takes.
  if (!initTriggered_ && World().Host().Battle().IsCurtainFadedOut()) AnnounceStart();
  // Tried again each tick until there are owners to subscribe to. From then on the list is not
  // empty, which prevents a second subscription and double kill events.
  if (onKilled_.empty()) ListenForKills();
  timeLeftForTickTrigger_ -= deltaTime;
  if (timeLeftForTickTrigger_ <= 0) {
    RunAll<config::WorldTickEvent>();
    // Starts a full interval again instead of carrying over what was overshot, so one very long
    // tick still raises a single event.
    timeLeftForTickTrigger_ = TICK_TRIGGER_INTERVAL;
  }
}

void WorldTriggers::OnPromotedToPrimaryWorld() {
  World().Host().Context().ports.shownWorld = this;
}

void WorldTriggers::OnDemotedFromPrimaryWorld() {
  const RequirementWorld*& shown = World().Host().Context().ports.shownWorld;
  // Another world may have been promoted before this one is demoted; its entry must not be wiped.
  if (shown == this) shown = nullptr;
}

// A level that opens with a dialogue begins when that is over.
void WorldTriggers::AnnounceStart() {
  // Set before the dialogue starts, or the next Tick would announce the start again while it is
  // still running.
  initTriggered_ = true;
  const auto announce = [this] { TriggerGameEvent(config::WorldGameEventType::Init); };
  const config::CampaignNode* node = World().Setup().GetCampaignNode();
  // RunDialogDirect takes `announce` along to call later. Only when it returns false, or there is
  // no dialogue, is the start announced right here; otherwise it would be announced twice.
  const bool isTalking = node && node->startDialog &&
                         World().Host().Battle().RunDialogDirect(*node->startDialog, announce);
  if (!isTalking) announce();
}

void WorldTriggers::ListenForKills() {
  for (EntityOwner* owner : World().Owners().AllOwners()) {
    onKilled_.push_back(owner->ownedEntityKilled.Subscribe([this](const TileEntity& entity) {
      TriggerEntityEvent(config::EntityEventType::Killed, entity);
    }));
  }
}

// ---- Triggers ----

WorldTriggers::TriggerId WorldTriggers::AddTrigger(
    Action action, std::span<const veskel::Box<config::WorldEvent>> events) {
  const TriggerId id{triggersAdded_++};
  // The trigger gets its own copy of the event list, so the caller's span need not last beyond
  // this call.
  triggers_.push_back(
      &World().New<Trigger>(Trigger{id, std::move(action), {events.begin(), events.end()}}));
  return id;
}

void WorldTriggers::RemoveTrigger(TriggerId id) {
  // Only the pointer leaves the list; the trigger object is not destroyed here. RunMatching can
  // therefore go on using its reference when an action removes its own trigger.
  std::erase_if(triggers_, [id](const Trigger* trigger) { return trigger->id == id; });
}

// Each trigger fires for the first of its events that matches. What it does may change the list.
template <class Kind, class Matches>
void WorldTriggers::RunMatching(Matches matches) {
  // `count` is taken once, so if one of three triggers adds a fourth, this event does not reach
  // it. The current size is read again each round because an action may also shorten the list.
  // Indices are used because growth could invalidate iterators.
  for (size_t i = 0, count = triggers_.size(); i < std::min(count, triggers_.size()); ++i) {
    const Trigger& trigger = *triggers_[i];
    for (const auto& event : trigger.events) {
      const Kind* ofKind = veskel::As<Kind>(event.get());
      if (!ofKind || !matches(*ofKind)) continue;
      trigger.action(*ofKind);
      break;
    }
  }
}

template <class Kind>
void WorldTriggers::RunAll() {
  RunMatching<Kind>([](const Kind&) { return true; });
}

// Nothing here marks a trigger as spent: it runs again at each matching event while its
// requirements hold. A script that wants it once can set a variable and require that to be unset.
void WorldTriggers::TryTrigger(size_t index) {
  const WorldSetup& setup = World().Setup();
  const config::WorldTrigger& trigger = setup.triggers[index];
  if (!RequirementsHold(trigger)) return;

  World().Trace("WorldTrigger triggered:", trigger.name);
  WorldHost& host = World().Host();
  // Sent only once the requirements hold, so events that came to nothing are not counted. The
  // progress is the trigger's position in the setup, from 0.
  TrackEvent(host.Context(), "tutorialgroup.action",
             {{"ig_item_group", "lvl_" + (setup.Defender() ? setup.Defender()->clide : "")},
              {"ig_item", trigger.name},
              {"ig_progress", std::to_string(index)}});
  host.Battle().RunActions(host, &World(), trigger.actions);
}

bool WorldTriggers::RequirementsHold(const config::WorldTrigger& trigger) const {
  const auto holdFor = [&](PlayerProfile& profile) {
    const RequirementContext context{.profile = profile, .world = this};
    // Both the single requirement and the list must hold; the list is not evaluated if the first
    // fails.
    return Requirements::Eval(trigger.requirement(), context) &&
           Requirements::Eval(trigger.requirementList(), context);
  };
  ModelContext& model = World().Host().Context();
  if (model.user) return holdFor(*model.user);
  // Without a user, requirements still need a profile to ask, so a fresh one stands in for this
  // call only.
  PlayerProfile nobody(model);
  return holdFor(nobody);
}

// ---- What happens ----

void WorldTriggers::TriggerGameEvent(config::WorldGameEventType type) {
  LogForScripts(World(), "TriggerGameEvent:", type);
  RunMatching<config::WorldGameEvent>([&](const auto& event) { return event.type == type; });
}

void WorldTriggers::TriggerDeployEvent(bool isSpell, std::string_view id, bool inModel) {
  LogForScripts(World(), "TriggerDeployEvent isSpell:", isSpell, "id:", id);
  // Raised for every deployment reported, whether or not a trigger matches, and before the scripts
  // react to it.
  entityDeployed.Raise(id);
  RunMatching<config::WorldDeployEvent>([&](const auto& event) {
    // An empty deployId matches any id. An event with worldBound true, isSpell at DontCare and no
    // id thus fires for all deployments reported with `inModel` true, and for none of the others.
    return event.worldBound == inModel && MatchesBooleanOrDontCare(isSpell, event.isSpell) &&
           (event.deployId.empty() || event.deployId == id);
  });
}

void WorldTriggers::TriggerSelectedEvent(const EntitySelectable* selectable) {
  if (selectable) TriggerEntityEvent(config::EntityEventType::Selected, selectable->Entity());
}

void WorldTriggers::TriggerDefensiveSpawnedEvent(const TileEntity* entity) {
  if (entity) TriggerEntityEvent(config::EntityEventType::SpawnedFromOutpost, *entity);
}

void WorldTriggers::TriggerEntityEvent(config::EntityEventType type, const TileEntity& entity) {
  RunMatching<config::WorldEntityEvent>([&](const auto& event) {
    return event.type == type && entity.Matches(event.selector.get());
  });
}

void WorldTriggers::TriggerBackFromBattleEvent(bool won) {
  RunMatching<config::WorldBackFromBattleEvent>(
      [&](const auto& event) { return event.won == won; });
}

void WorldTriggers::TriggerBuildingCompleteEvent() {
  RunAll<config::WorldBuildingCompleteEvent>();
}

void WorldTriggers::OnContextEvaluated() {
  RunAll<config::EvaluateContextEvent>();
}

// ---- Variables, and what else requirements ask ----

float WorldTriggers::GetVariable(std::string_view key) const {
  const auto found = variables_.find(key);
  // A variable that was never set reads as 0, and asking for it does not create it.
  return found == variables_.end() ? 0 : found->second;
}

void WorldTriggers::WorldVariableAction(const config::WorldVariableAction& action) {
  // Creates a missing variable as 0, so Add with 2 makes it 2, while Max with -1 leaves it 0.
  float& variable = variables_[action.key];
  // Apply reads the variable before the exchange overwrites it: adding 2 to 3 stores 5 and leaves
  // 3 in `old` for the log.
  const float old = std::exchange(variable, Apply(action, variable));
  LogForScripts(World(), "Variable", action.key, ":", old, "->", variable);
}

std::optional<int32_t> WorldTriggers::AttackerMana() const {
  const WorldAttackerState* attacker = World().AttackerState();
  // Empty means that there is no attacker state, which a requirement can tell apart from an
  // attacker with 0 mana.
  if (!attacker) return {};
  return attacker->Mana();
}

std::optional<int32_t> WorldTriggers::TroopCount(bool ofAttacker) const {
  const EntityOwner* owner = ofAttacker ? World().OffensiveOwner() : World().DefensiveOwner();
  if (!owner) return {};
  return owner->TroopCount();
}

int32_t WorldTriggers::CountBuildings(const config::BuildingSelector& selector) const {
  return World().Entities().CountBuildings(&selector);
}

}  // namespace vorn
