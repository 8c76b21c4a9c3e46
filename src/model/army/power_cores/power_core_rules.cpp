/*
 * Answers questions about cores that need more than the core itself: the user, the carrier or the
 * config. Slots come from the carrier's upgrade path and count only while the feature is available
 * to the user. The figures of a troop start from its own values and are then changed by the core
 * that the user's troop carries, effect by effect in the core's order. Without a user or a core
 * they stay the troop's own. Nothing is stored here; lists are sorted in place.
 */
#include "model/army/power_cores/power_core_rules.h"

#include <algorithm>
#include <tuple>

#include "config/entities/same_record.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "model/context/home_world.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "records/config/requirement.h"

namespace vorn {
namespace {

using Slots = std::span<const config::PowerCoreSlotTemplate>;

// The tag of modifiers that change the damage of techniques, and no other.
constexpr std::string_view TECH_TAG = "tech";

// The slots belong to the upgrade path and not to the single level. The result is a view of the
// path's own list, and it is empty for other entities and for those without a path.
Slots GetSlots(const config::EntityTemplate* entity) {
  if (const auto* building = veskel::As<config::BuildingTemplate>(entity)) {
    if (const auto* path = building->buildingUpgradePath()) return path->powerCoreSlots;
  } else if (const auto* troop = veskel::As<config::TroopTemplate>(entity)) {
    if (const auto* path = troop->troopUpgradePath()) return path->powerCoreSlots;
  }
  return {};
}

// That which the user's troop carries; null for none.
std::shared_ptr<PowerCore> FindCoreOf(const ModelContext& context,
                                      const config::TroopTemplate& troop) {
  return context.user ? context.user->PowerCores().FindPowerCoreAssignedTroop(&troop) : nullptr;
}

// Calls `apply` with each effect of that core.
template <class Apply>
void ForEachCoreEffect(const ModelContext& context, const config::TroopTemplate& troop,
                       Apply apply) {
  // This pointer keeps the core alive during the loop, and with it the effects, which the core
  // owns.
  const auto core = FindCoreOf(context, troop);
  if (!core) return;
  for (const config::EffectTemplate* effect : core->PassiveEffects()) apply(*effect);
}

// Modifiers limited to certain targets are left out, because no target is known here. A healer
// ignores those for damage only, others ignore those for healing only, and a modifier with neither
// limit counts for both.
bool ChangesDamage(const config::DamageModifierEffect& modifier, bool ofTechnique, bool byHealer) {
  return Contains(modifier.damageTypes, TECH_TAG) == ofTechnique && modifier.targetTypes.empty() &&
         modifier.direction != (byHealer ? config::DamageModifierDirection::DamageOnly
                                         : config::DamageModifierDirection::HealOnly);
}

}  // namespace

// ---- Who can carry one ----

bool PowerCoresEnabled(const ModelContext& context) {
  return context.user && context.user->World() &&
         context.user->World()->HasBuildingOfType(config::BuildingType::Armoury) &&
         context.IsFeatureEnabled(ClientFeatureType::PowerCores);
}

bool HasPowerCoreSlots(const ModelContext& context, const config::EntityTemplate* entity) {
  return !GetSlots(entity).empty() && PowerCoresEnabled(context);
}

bool HasPowerCoreSlotsUnlocked(const ModelContext& context, const config::EntityTemplate* entity) {
  // The check for slots has to come first: without slots the unlock level is -1, which a level of
  // 0 or more would pass.
  return HasPowerCoreSlots(context, entity) && PowerCoreSlotsUnlockAt(entity) <= entity->level;
}

// The lowest unlock level counts: with slots at 5 and 3 the result is 3, so one open slot is
// enough for HasPowerCoreSlotsUnlocked.
int32_t PowerCoreSlotsUnlockAt(const config::EntityTemplate* entity) {
  const Slots slots = GetSlots(entity);
  // An empty list has no smallest element to dereference.
  if (slots.empty()) return -1;
  return std::ranges::min_element(slots, {}, &config::PowerCoreSlotTemplate::unlocksAtLevel)
      ->unlocksAtLevel;
}

// ---- The figures of a troop ----

float DamageMultiplier(const ModelContext& context, const config::TroopTemplate& troop,
                       const config::TechniqueTemplate* technique) {
  // The order of the steps matters. With a base of 1.5, an ability multiplier of 2, an additive
  // effect of 0.5 and then a factor of 2, the result is (1.5 * 2 + 0.5) * 2 = 7. For a technique
  // the ability multiplier is left out, and only modifiers with the technique tag apply.
  float multiplier = troop.damageMultiplier;
  const auto core = FindCoreOf(context, troop);
  if (core && !technique) multiplier *= core->AbilityDamageMultiplier();
  const bool isHealer = IsHealer(&troop);
  ForEachCoreEffect(context, troop, [&](const config::EffectTemplate& effect) {
    const auto& modifier = effect.dmgProductionModifier;
    if (!modifier || !ChangesDamage(*modifier, technique != nullptr, isHealer)) return;
    multiplier = modifier->additive ? multiplier + modifier->value : multiplier * modifier->value;
  });
  return multiplier;
}

float HealthWithCore(const ModelContext& context, const config::TroopTemplate& troop) {
  auto health = static_cast<float>(troop.hp);
  ForEachCoreEffect(context, troop, [&](const config::EffectTemplate& effect) {
    const auto& bonus = effect.bonusHealth;
    // A bonus that isn't additive is a fraction on top, unlike the damage modifiers, whose value
    // is the factor itself: 1000 health with 0.2 becomes 1200. Later effects build on that sum.
    if (bonus) health += bonus->additive ? bonus->value : health * bonus->value;
  });
  return health;
}

float SpeedWithCore(const ModelContext& context, const config::TroopTemplate& troop) {
  float speed = GetSpeed(&troop);
  ForEachCoreEffect(context, troop, [&](const config::EffectTemplate& effect) {
    const auto& change = effect.speedEffect;  // 0 leaves the walk as it is
    if (change && change->walkSpeedMulti != 0) speed *= change->walkSpeedMulti;
  });
  return speed;
}

// ---- Lists and names ----

void SortCoresByLevel(const ModelContext& context, PowerCoreList& cores) {
  struct Entry {
    std::shared_ptr<PowerCore> core;
    bool canExpire;
  };
  // The higher maximum level goes first, then the higher current level, then the smaller template
  // id and the smaller core id. The swapped sides in the tuples make the level descend while the
  // ids ascend.
  const auto isBefore = [](const Entry& a, const Entry& b) {
    if (a.core->MaxLevel() != b.core->MaxLevel()) return a.core->MaxLevel() > b.core->MaxLevel();
    // Between two cores that can expire only the tier decides, so equal tiers are a tie whatever
    // the levels. This can form a circle among cores of one maximum level: expiring X of tier 2
    // and level 1 precedes expiring Y of tier 1 and level 5, Y precedes a lasting core of level 3,
    // and that one precedes X.
    if (a.canExpire && b.canExpire) {
      return a.core->Template()->powerCoreTier > b.core->Template()->powerCoreTier;
    }
    const model::PowerCoreLevelTO& recordA = a.core->LevelTO();
    const model::PowerCoreLevelTO& recordB = b.core->LevelTO();
    return std::tie(recordB.powerCoreLevel, recordA.powerCoreTemplateId, recordA.powerCoreId) <
           std::tie(recordA.powerCoreLevel, recordB.powerCoreTemplateId, recordB.powerCoreId);
  };
  // Cores that expire among others that don't make this no order that std::sort could work with.
  std::vector<Entry> sorted;
  sorted.reserve(cores.size());
  for (std::shared_ptr<PowerCore>& core : cores) {
    // Asked once for each core, and before the pointer is moved into the entry.
    const bool canExpire = core->CanTimeExpire(context);
    Entry entry{std::move(core), canExpire};
    InsertSorted(sorted, std::move(entry), isBefore);
  }
  // The moves above left null pointers in `cores`. There are as many entries as places, so each
  // place is filled again.
  std::ranges::transform(sorted, cores.begin(), [](Entry& entry) { return std::move(entry.core); });
}

bool AcceptsRequirement(const config::PowerCoreCategoryTemplate& category,
                        const config::RequirementTemplate* requirement) {
  return requirement && Find(category.requirements(), [&](const auto* accepted) {
           return SameRecord(accepted, requirement);
         });
}

// Ownership is looked up by id, since a PowerCore can also be made from just a kind and a level.
bool IsPowerCoreAvailable(const ModelContext& context, const PowerCore& core) {
  return core.Template() && !core.Template()->locked && context.user &&
         context.user->PowerCores().FindPowerCoreFromId(core.Id());
}

const config::MavelAsset* GetClassIcon(const GameData& data, const PowerCore& core) {
  static const config::PowerCoreCategoryConfig kNone;
  const auto& categories = data.powerCoreCategoryConfig ? *data.powerCoreCategoryConfig : kNone;
  if (const auto* requirement = core.IsTroopRequirement()) {
    const auto& classes = requirement->troopClass();
    // The first troop class gives the icon. Without one, a core bound to certain troops gets the
    // bot-specific icon, and one without such a bond the universal icon.
    if (!classes.empty() && classes.front()) return classes.front()->icon();
    return requirement->troopIdentity().empty() ? categories.universalIcon()
                                                : categories.botSpecificIcon();
  }
  if (const auto* requirement = core.IsBuildingRequirement()) {
    // A category that accepts the requirement goes before the icon of the building's own upgrade
    // path; the universal icon is the last resort.
    for (const config::PowerCoreCategoryTemplate& category : categories.buildingCategories) {
      if (AcceptsRequirement(category, requirement)) return category.icon();
    }
    const auto& paths = requirement->buildingUpgradePath();
    const bool isForLine = !paths.empty() && paths.front();
    return isForLine ? paths.front()->icon() : categories.universalIcon();
  }
  return nullptr;
}

std::string GetAnalyticsString(const PowerCore& core) {
  const std::string level = std::to_string(core.LevelTO().powerCoreLevel);
  // Both separators stay when the kind is unknown, so the level keeps its position: "|3|" against
  // "name|3|2".
  if (!core.Template()) return "|" + level + "|";
  return core.Template()->name + "|" + level + "|" + std::to_string(core.Template()->powerCoreTier);
}

std::string GetAnalyticsStringWithTroopUpgradePath(const PowerCore& core) {
  return core.AssignedTroopUpgradePathId() + ":" + GetAnalyticsString(core);
}

}  // namespace vorn
