/*
 * Runs a unit's techniques by swapping its navigation for as long as one lasts. StartTechnique
 * marks the cast as begun and either casts an ability first or queues at once; a later tick takes
 * the queue, and DoStartTechnique puts the technique's own navigation in place, setting the
 * earlier one and the auto-cast flag aside. Further ticks run down the cooldowns, follow a moving
 * target, and call EndTechnique when the navigation is complete, which puts back what was set
 * aside. Removal ends a running technique the same way.
 */
#include "sim/combat/entity_technique.h"

#include <fmt/format.h>

#include <algorithm>

#include "config/entities/combiners.h"
#include "config/entities/forms.h"
#include "config/entities/techniques.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "records/config/game.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/movement/techniques/technique_navigation.h"
#include "sim/movement/units/entity_form_change.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

constexpr int32_t kInvalidTechniqueError = 20;

// It stands in for the place at which a technique is aimed.
bool IsDummyTarget(const TileEntity& entity) {
  return HasTag(&entity.Template(), "techTarget");
}

auto WithId(std::string_view techniqueId) {
  return [techniqueId](const EntitySubTechnique& sub) {
    // An empty id matches nothing, even a technique whose own id is empty.
    return !techniqueId.empty() && sub.GetTechnique().id == techniqueId;
  };
}

}  // namespace

void EntityTechnique::SetParent(TileEntity& parent) {
  EntityComponent::SetParent(parent);
  if (const auto* troop = parent.TemplateAsTroop()) AddTroopTechniques(*troop);
  if (const auto* combiner = parent.TemplateAsCombiner()) AddCombinerTechniques(*combiner);
  // Points into the list, so it is taken after the last one was added: growth could move the
  // elements.
  current_ = subTechniques_.empty() ? nullptr : &subTechniques_.front();
}

void EntityTechnique::AddTroopTechniques(const config::TroopTemplate& troop) {
  for (const config::TechniqueTemplate* technique : GetTechniques(&troop)) {
    // Uses that were set before the unit was attached carry over to each of its techniques; those
    // of a combiner start at 0.
    if (technique) AddSubTechnique(*technique, initialTimesTechniqueDone_);
  }
}

void EntityTechnique::AddCombinerTechniques(const config::CombinerLevelTemplate& combiner) {
  const config::CombinerStarLevelTemplate* starLevel = GetStarLevelTemplate(&combiner);
  if (!starLevel) return;
  for (size_t index = 0; index < starLevel->techniques().size(); ++index) {
    if (const config::TechniqueTemplate* technique = starLevel->techniques()[index]) {
      AddSubTechnique(*technique, 0);
    } else {
      // The index tells which entry is empty; the others are still added.
      Logger::ErrorCh(LogChannels::TileWorld, kInvalidTechniqueError,
                      fmt::format("Technique for {} ({} index {}) is not valid.", Entity().Id(),
                                  combiner.id, index));
    }
  }
}

void EntityTechnique::AddSubTechnique(const config::TechniqueTemplate& technique,
                                      int32_t timesDone) {
  // The first with an id wins; a second one changes neither the list nor the count of uses.
  if (FindSubTechnique(technique.id)) return;
  subTechniques_.emplace_back(technique).numTimesTechniqueDone = timesDone;
}

void EntityTechnique::OnRemoved() {
  EndTechnique();
}

// ---- Its techniques ----

const EntitySubTechnique* EntityTechnique::FindSubTechnique(std::string_view techniqueId) const {
  return Find(subTechniques_, WithId(techniqueId));
}

bool EntityTechnique::SetCurrentTechnique(std::string_view techniqueId) {
  EntitySubTechnique* chosen = Find(subTechniques_, WithId(techniqueId));
  if (chosen) current_ = chosen;
  return chosen != nullptr;
}

const config::TechniqueTemplate* EntityTechnique::GetTechniqueTemplate() const {
  return current_ ? &current_->GetTechnique() : nullptr;
}

bool EntityTechnique::CanAutoCastAsDefensiveOutpost() const {
  return current_ && !current_->GetTechnique().disableAutoCastOnDefenceOutpost &&
         World().Tunables().Battle_DefendersStartWithTechnique;
}

int32_t EntityTechnique::NumTimesTechniqueDone() const {
  return current_ ? current_->numTimesTechniqueDone : initialTimesTechniqueDone_;
}

// Before there is a current technique, the number is kept for AddTroopTechniques to hand out.
// Negative ones become 0.
void EntityTechnique::SetNumTimesTechniqueDone(int32_t uses) {
  (current_ ? current_->numTimesTechniqueDone : initialTimesTechniqueDone_) = std::max(uses, 0);
}

std::vector<std::string_view> EntityTechnique::GetSubtechniqueIds() const {
  std::vector<std::string_view> ids;
  for (const EntitySubTechnique& sub : subTechniques_) ids.push_back(sub.GetTechnique().id);
  return ids;
}

bool EntityTechnique::CanDoTechnique(int32_t manaAvailable, std::string_view techniqueId) const {
  // The cast counts as in progress from StartTechnique on, so a second one is refused during the
  // pre-cast and in the queue, when the technique itself does not run yet.
  if (!current_ || castInProgress_ || TechniqueIsInProgress()) return false;
  const EntitySubTechnique* sub = FindSubTechnique(techniqueId);
  // An unknown or empty id asks about the current technique, unlike in HasUsesRemaining, which
  // says no.
  return (sub ? sub : current_)->CanDoTechnique(manaAvailable);
}

bool EntityTechnique::HasUsesRemaining(std::string_view techniqueId) const {
  const EntitySubTechnique* sub = FindSubTechnique(techniqueId);
  return sub && sub->HasUsesRemaining();
}

int32_t EntityTechnique::GetManaCost(std::string_view techniqueId) const {
  if (const EntitySubTechnique* sub = FindSubTechnique(techniqueId)) return sub->GetTechniqueCost();
  if (!techniqueId.empty()) {
    Logger::Info(fmt::format("subtechniquesById doesn't contain {} in {}", techniqueId,
                             fmt::join(GetSubtechniqueIds(), ",")));
  }
  return 0;
}

float EntityTechnique::GetCooldownPercent(std::string_view techniqueId) const {
  const EntitySubTechnique* sub = FindSubTechnique(techniqueId);
  return sub ? sub->GetCooldownPercent() : 0;
}

// ---- Starting ----

void EntityTechnique::StartTechnique(float x, float y) {
  if (!current_) return;
  // Neither uses, mana nor cooldown are checked from here on; that is for CanDoTechnique, to be
  // asked beforehand.
  castInProgress_ = true;
  chosenPoint_ = {x, y};
  SetTicking(true);
  if (Entity().TemplateAsCombiner()) StartCombinerCooldowns();
  if (!TryPreCast()) QueueTechnique();
}

// Using one technique sends all of them to rest, at least for as long as a mode lasts.
void EntityTechnique::StartCombinerCooldowns() {
  const config::TechniqueTemplate& technique = current_->GetTechnique();
  current_->TrySetCooldown(technique.cooldownSeconds);

  float restForAll = World().Data().Globals().globalCombinerTechniqueCooldownSeconds;
  if (const auto* mode = veskel::As<config::TechniqueMode>(&technique)) {
    restForAll = std::max(mode->modeTime, restForAll);
  }
  // Does not shorten the one just set: with 30 s of its own, 5 s for all and a mode of 12 s, the
  // used technique rests for 30 s and the others for at least 12 s.
  for (EntitySubTechnique& sub : subTechniques_) sub.TrySetCooldown(restForAll);
}

bool EntityTechnique::TryPreCast() {
  const config::TechniqueTemplate& technique = current_->GetTechnique();
  const config::AbilityTemplate* ability = technique.abilityToPreCast();
  if (!ability || !Navigation()) return false;
  const bool changedSides = &Entity().AssumedOwner() != &Owner();
  // When the assumed owner is not the actual one, the ability must be usable on defense; otherwise
  // the technique starts without a pre-cast.
  if (changedSides && !CanUseTechniqueOnDefense(ability)) return false;

  TileEntity* target =
      Navigation()->FindTargetForAbility(ability, {.focusPosition = ToVector3(chosenPoint_)});
  if (!target) return false;
  CastData& castData = CastData::Create(Entity(), target, target->CenterPosition());
  SetUpCastModifiers(castData.modifier, &technique, techniqueLevel_);
  // Passed for both callbacks, so the technique is queued whichever of them is called.
  const auto queue = [this] { QueueTechnique(); };
  Abilities().CastCustomAbility(*ability, castData, queue, queue);
  return true;
}

void EntityTechnique::QueueTechnique() {
  techniqueIsQueued_ = true;
  // Needed again, since Tick may have turned itself off during the pre-cast if no cooldown was
  // running.
  SetTicking(true);
}

void EntityTechnique::Tick(float deltaTime) {
  for (EntitySubTechnique& sub : subTechniques_) sub.UpdateCooldown(deltaTime);
  if (techniqueNavigation_) FollowMovingTarget();

  if (techniqueIsQueued_) {
    // A technique that starts now is checked for its end in the next tick at the earliest.
    DoStartTechnique();
  } else if (techniqueNavigation_ && techniqueNavigation_->IsComplete()) {
    EndTechnique();
  }
  SetTicking(HasAnythingToTick());
}

bool EntityTechnique::HasAnythingToTick() const {
  return techniqueIsQueued_ || TechniqueIsInProgress() ||
         Find(subTechniques_, [](const EntitySubTechnique& sub) { return sub.CooldownLeft() > 0; });
}

void EntityTechnique::DoStartTechnique() {
  techniqueIsQueued_ = false;
  startingPosition_ = CenterPosition();
  TechniqueNavigation* navigation =
      TechniqueNavigation::Create(Entity(), current_->GetTechnique(), techniqueLevel_);
  if (!navigation) {
    // Nothing was started: the unit is free again unless an earlier technique still runs. No use
    // is counted, though cooldowns already set go on.
    castInProgress_ = TechniqueIsInProgress();
    return;
  }

  Abilities().ResetState();
  if (techniqueNavigation_) {
    techniqueNavigation_->EndTechnique();  // cut short; what it put aside stays aside
  } else {
    // Saved only when no technique runs; otherwise the running one's navigation and the false set
    // below would be brought back at the end.
    prevNavigation_ = Navigation();
    couldAutoCast_ = Abilities().canAutoCast;
  }
  techniqueNavigation_ = &Entity().AddComponent(*navigation);
  navigation->StartTechnique(ToVector3(chosenPoint_));

  ChangeForm(true);
  current_->LogTechniqueUse();
  Abilities().canAutoCast = false;
  World().EntityStartedTechnique(Entity());
  previousTechniqueTarget_ = GetTechniqueTarget();
  TurnToFaceTarget();
  onStartTechnique.Raise();
}

// ---- While it runs ----

std::optional<Vector3> EntityTechnique::GetTechniqueTarget() const {
  return techniqueNavigation_ ? techniqueNavigation_->GetTechniqueTarget() : std::nullopt;
}

void EntityTechnique::TurnToFaceTarget() {
  if (current_->GetTechnique().turnToFaceTarget) Position().FaceToTarget();
}

void EntityTechnique::FollowMovingTarget() {
  const std::optional<Vector3> target = GetTechniqueTarget();
  if (!target) return;
  const bool moved = !previousTechniqueTarget_ || !NearlyEqual(*target, *previousTechniqueTarget_);
  // A unit on the move is not turned, but the new place is remembered, so it does not turn for it
  // later either.
  if (moved && !techniqueNavigation_->Travelling()) TurnToFaceTarget();
  previousTechniqueTarget_ = target;
}

void EntityTechnique::ApplySpeedEffect(const config::SpeedEffect* effect) {
  // Both get it, so that the navigation set aside has the right speed when it returns.
  if (prevNavigation_) prevNavigation_->ApplySpeedEffect(effect);
  if (techniqueNavigation_) techniqueNavigation_->ApplySpeedEffect(effect);
}

void EntityTechnique::RemoveSpeedEffect(const config::SpeedEffect* effect) {
  if (prevNavigation_) prevNavigation_->RemoveSpeedEffect(effect);
  if (techniqueNavigation_) techniqueNavigation_->RemoveSpeedEffect(effect);
}

void EntityTechnique::ChangeForm(bool toAlternate) {
  const config::TechniqueTemplate* technique = GetTechniqueTemplate();
  if (!technique || !technique->changeForm() || !Entity().FormChange()) return;
  const config::TransformedFormType main = config::TransformedFormType::Main;
  const config::TransformedFormType alternate = GetTransformedForm(technique);
  Entity().FormChange()->ChangeForm(technique->changeForm(), toAlternate ? main : alternate,
                                    toAlternate ? alternate : main, /*forTechnique=*/true,
                                    /*forEntrance=*/false);
}

// ---- Ending ----

void EntityTechnique::EndTechnique() {
  // A second call does nothing, as when the unit is removed after its technique has ended.
  if (!techniqueNavigation_) return;
  // Comes first, as it still reads the target of the technique's navigation.
  RestoreNavigation();
  techniqueNavigation_->EndTechnique();

  // Cleared before the form change and the events, so that listeners find no technique running.
  castInProgress_ = false;
  techniqueNavigation_ = nullptr;
  prevNavigation_ = nullptr;
  ChangeForm(false);
  Abilities().canAutoCast = couldAutoCast_;
  Abilities().ResetState();

  onEndTechnique.Raise();
  World().EntityEndedTechnique(Entity());
}

void EntityTechnique::RestoreNavigation() {
  if (!prevNavigation_) {
    Entity().RemoveComponent(*techniqueNavigation_);
    return;
  }
  Entity().AddComponent(*prevNavigation_);
  prevNavigation_->ResetNavigation();
  if (current_->GetTechnique().keepTargetAfterTechnique) {
    // Set after the reset, so that the reset cannot undo it.
    prevNavigation_->SetTargetEntity(TargetToKeep(), /*soft=*/false, /*highPriority=*/true);
  }
}

// The technique's target or, for a dummy, a real enemy close to that.
TileEntity* EntityTechnique::TargetToKeep() const {
  TileEntity* target = techniqueNavigation_->TargetEntity();
  // Only a troop with the tag is replaced; other targets, and null, are kept as they are.
  if (!target || !target->TemplateAsTroop() || !IsDummyTarget(*target)) return target;

  Tiles().ForEachEntityInSpiralSearch(target->CenterPosition(), [&](TileEntity& entity) {
    const bool isRealEnemy = &entity.Owner() != &Owner() && !IsDummyTarget(entity) &&
                             entity.Template().hp > 0 && !entity.IsWall();
    if (isRealEnemy) target = &entity;
    // Stops at the first match of the spiral. If none is found, the dummy itself is returned.
    return !isRealEnemy;
  });
  return target;
}

}  // namespace vorn
