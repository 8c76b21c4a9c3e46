/*
 * Ties one core's record to the config and works out what the core's level means. The constructor
 * looks up the kind, the carrier's requirement and the highest level, and leaves pointers to the
 * current and the next level. Experience goes through GetCostsToAddXP, which only calculates, and
 * AddXP, which writes the result to the record and looks the two levels up again. Multipliers and
 * passive effects are read from the current level, the effects through a cache that is rebuilt
 * when the level has changed. Expiry rests on a time in the record and on a client feature.
 */
#include "model/army/power_cores/power_core.h"

#include <algorithm>
#include <cmath>

#include "config/features/client_feature_flags.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "model/army/troops/return_times.h"
#include "model/context/model_context.h"
#include "model/profile/player_profile.h"
#include "model/requirements/requirements.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "records/config/requirement.h"

namespace vorn {
namespace {

using config::PowerCoreLevel;

// The first of the core's requirements that is of this kind.
template <class Kind>
const Kind* FindRequirement(const config::PowerCoreTemplate& core) {
  for (const config::RequirementTemplate* requirement : core.requirements()) {
    if (const Kind* found = veskel::As<Kind>(requirement)) return found;
  }
  return nullptr;
}

model::PowerCoreLevelTO MakeRecord(std::string_view templateId, int32_t level) {
  model::PowerCoreLevelTO record;
  record.powerCoreTemplateId = templateId;
  record.powerCoreLevel = level;
  return record;
}

// How much of a level so much experience is.
float GetShare(int64_t xp, const PowerCoreLevel& level) {
  // A level that asks for no experience counts as a whole one, which also keeps the division below
  // from a zero divisor.
  if (level.xpRequired <= 0) return 1;
  return static_cast<float>(std::max<int64_t>(xp, 0)) / static_cast<float>(level.xpRequired);
}

void AddCosts(std::vector<config::Resource>& costs, const PowerCoreLevel& level, float share) {
  for (const config::Resource& cost : level.costs) {
    // Rounded down for each resource and each level separately: a cost of 15 at a share of 0.5
    // adds 7.
    const int32_t amount = TruncateToInt(std::floor(static_cast<float>(cost.amount) * share));
    if (config::Resource* known =
            Find(costs, [&](const config::Resource& other) { return other.type == cost.type; })) {
      known->amount += amount;
    } else {
      config::Resource& added = costs.emplace_back();
      added.type = cost.type;
      added.amount = amount;
    }
  }
}

template <class Range>
void Scale(Range& range, float factor) {
  range.min *= factor;
  range.max *= factor;
}

}  // namespace

// The lookups read levelTO_, since `record` has been moved from by then. This relies on levelTO_
// being declared ahead of template_ and troopUpgradePath_ in the class.
PowerCore::PowerCore(const GameData& data, model::PowerCoreLevelTO record)
    : data_(data),
      levelTO_(std::move(record)),
      template_(data.GetPowerCoreById(levelTO_.powerCoreTemplateId)),
      troopUpgradePath_(data.GetTroopUpgradePathById(levelTO_.assignedTroopUpgradePathId)) {
  // A kind that the config lacks leaves both levels null and maxLevel_ at -1, so the multipliers
  // stay at 1 and no experience can be added.
  if (!template_) return;
  isTroop_ = FindRequirement<config::IsTroopRequirement>(*template_);
  // A requirement for troops wins; one for buildings is looked for only without it, so at most one
  // of the two is set.
  if (!isTroop_) isBuilding_ = FindRequirement<config::IsBuildingRequirement>(*template_);
  for (const PowerCoreLevel& level : template_->upgradeLevels) {
    maxLevel_ = std::max(maxLevel_, level.level);
  }
  // Has to follow the loop, because it compares the level with maxLevel_.
  ResolveLevel();
}

PowerCore::PowerCore(const GameData& data, std::string_view templateId, int32_t level)
    : PowerCore(data, MakeRecord(templateId, level)) {}

PowerCore::~PowerCore() = default;

const config::PowerCoreCategoryTypesTemplate* PowerCore::PowerCoreCategoryType() const {
  return template_ ? template_->powerCoreCategoryType() : nullptr;
}

// ---- Its level ----

const PowerCoreLevel* PowerCore::FindLevel(int32_t level) const {
  // Needs template_. The callers get here only with a kind that the config knows.
  return Find(template_->upgradeLevels,
              [=](const PowerCoreLevel& record) { return record.level == level; });
}

// The next level is null at the highest one, and also where the config has a gap right after the
// current level.
void PowerCore::ResolveLevel() {
  currentLevel_ = FindLevel(levelTO_.powerCoreLevel);
  upgradeLevel_ =
      levelTO_.powerCoreLevel < maxLevel_ ? FindLevel(levelTO_.powerCoreLevel + 1) : nullptr;
}

// Goes through the levels once, so they must stand in ascending order. Example: a core at level 1
// with 20 experience gets 130, level 2 requires 100 and level 3 requires 200. Level 2 takes 80 and
// costs 0.8 of its price. The other 50 cost 0.25 of level 3's price, and the result is level 2
// with 50 experience.
PowerCore::XPGain PowerCore::GetCostsToAddXP(int32_t xp) const {
  XPGain gain;
  if (!upgradeLevel_) return gain;
  int64_t left = std::max(xp, 0);
  int32_t current = levelTO_.currentXp;
  int32_t target = upgradeLevel_->level;
  for (const PowerCoreLevel& level : template_->upgradeLevels) {
    if (level.level != target) continue;
    // Negative if the record already holds more than the level requires; subtracting it from
    // `left` then hands the surplus on to the next level.
    const int64_t needed = int64_t{level.xpRequired} - std::max(current, 0);
    if (left < needed) {
      AddCosts(gain.costs, level, GetShare(left, level));
      gain.newXP = static_cast<int32_t>(current + left);
      gain.newLevel = target - 1;
      return gain;
    }
    AddCosts(gain.costs, level, current > 0 ? GetShare(needed, level) : 1);
    gain.newLevel = target;
    left -= needed;
    // On an exact hit the new level starts at 0 experience. Going on would add costs with an
    // amount of 0 for the level after it.
    if (left == 0) break;
    // What exceeds the last level is lost.
    current = 0;
    ++target;
  }
  return gain;
}

void PowerCore::AddXP(int32_t xp) {
  const XPGain gain = GetCostsToAddXP(xp);
  // Level 0 means that there was no next level, so the record stays as it is and nobody is
  // notified.
  if (gain.newLevel < 1) return;
  levelTO_.powerCoreLevel = gain.newLevel;
  levelTO_.currentXp = gain.newXP;
  // Comes before the event, so that listeners already find the new current and next level.
  ResolveLevel();
  changed.Raise();
}

// ---- What it does to its carrier ----

float PowerCore::PowerMultiplier() const {
  return currentLevel_ ? currentLevel_->powerLevelMultiplier : 1;
}

float PowerCore::AbilityDamageMultiplier() const {
  return currentLevel_ ? currentLevel_->abilityDamageMultiplier : 1;
}

float PowerCore::AbilityDurationMultiplier() const {
  return currentLevel_ ? currentLevel_->abilityDurationMultiplier : 1;
}

EffectList PowerCore::PassiveEffects() const {
  // Both pointers start as null, so a core without a current level returns the empty list and
  // never reaches MakePassiveEffects, which dereferences that level.
  if (effectsLevel_ != currentLevel_) MakePassiveEffects();
  return passiveEffects_;
}

void PowerCore::MakePassiveEffects() const {
  effectsLevel_ = currentLevel_;
  passiveEffects_.clear();
  // A level without effects has those of the nearest one below, at its own strength.
  const PowerCoreLevel* source = nullptr;
  // Levels without a record are passed over. Example: level 4 has no effects and level 2 has some,
  // so those of level 2 are scaled with the multipliers of level 4. If no level has any, the
  // search ends at level 0 and the list stays empty.
  for (int32_t level = currentLevel_->level; level >= 0; --level) {
    source = FindLevel(level);
    if (source && !source->additionalPassiveEffects().empty()) break;
  }
  if (!source) return;
  for (const config::EffectTemplate* effect : source->additionalPassiveEffects()) {
    if (!effect) continue;
    config::EffectTemplate& copy = *effectCopies_.emplace_back(*effect);
    if (copy.tickingEffect && copy.tickingEffect->damage) {
      Scale(*copy.tickingEffect->damage, currentLevel_->additionalPassiveEffectDamageMultiplier);
    }
    if (copy.effectTime) {
      Scale(*copy.effectTime, currentLevel_->additionalPassiveEffectDurationMultiplier);
    }
    passiveEffects_.push_back(&copy);
  }
}

bool PowerCore::HasVisualChanges() const {
  if (!template_) return false;
  return template_->LOD0TroopMaterial() || template_->LOD1TroopMaterial() ||
         Find(template_->attachments, [](const config::AttachmentSocketTemplate& socket) {
           return socket.attachment() != nullptr;
         });
}

// ---- Its carrier ----

bool PowerCore::IsEligible(const RequirementContext& context) const {
  return template_ && !HasLimitedTimeExpired(context.profile.Context()) &&
         Requirements::Eval(template_->requirements(), context);
}

bool PowerCore::IsAssignedToTroopOnCooldown(const PlayerTroops& troops) const {
  return troopUpgradePath_ && !CanTroopBeUsed(troops, troopUpgradePath_);
}

void PowerCore::AssignBuilding(int32_t buildingId) {
  levelTO_.assignedBuildingId = buildingId;
  changed.Raise();
}

void PowerCore::AssignTroop(std::string_view troopUpgradePathId) {
  // Id and upgrade path change together before the event, so that a listener doesn't meet the new
  // id with the old path.
  levelTO_.assignedTroopUpgradePathId = troopUpgradePathId;
  troopUpgradePath_ = data_.GetTroopUpgradePathById(troopUpgradePathId);
  changed.Raise();
}

// ---- Its end ----

bool PowerCore::CanTimeExpire(const ModelContext& context) const {
  return template_ && template_->expiryTimeInSecs != 0 &&
         context.IsFeatureEnabled(ClientFeatureType::PowerCoresTimeLimited);
}

bool PowerCore::IsExpiryTimeSet(const ModelContext& context) const {
  return levelTO_.expirationTime != 0 &&
         context.IsFeatureEnabled(ClientFeatureType::PowerCoresTimeLimited);
}

bool PowerCore::HasLimitedTimeExpired(const ModelContext& context) const {
  // At the very millisecond of its expiration time a core still counts as running.
  return IsExpiryTimeSet(context) && levelTO_.expirationTime < DateTimeToUnixMs(context.Now());
}

void PowerCore::StartExpiryTime(const ModelContext& context) {
  // A time that is already set is kept, so repeated calls don't prolong a core's life.
  if (levelTO_.expirationTime != 0 || !CanTimeExpire(context)) return;
  // Widened before the multiplication: 30 days are 2,592,000 seconds, and their 2,592,000,000
  // milliseconds don't fit into 32 bits.
  levelTO_.expirationTime =
      DateTimeToUnixMs(context.Now()) + int64_t{template_->expiryTimeInSecs} * 1000;
}

}  // namespace vorn
