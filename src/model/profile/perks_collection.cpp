/*
 * Holds a list of distinct config perks and sums their values by modifier type. The sums are built
 * in one pass at the first question and dropped by Invalidate(). They are read through the virtual
 * Perks() and IsEligible(), so a subclass whose answers change must call Invalidate() itself.
 */
#include "model/profile/perks_collection.h"

#include <algorithm>

#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "foundation/math/rounding.h"

namespace vorn {

void PerksCollection::Add(const config::PerkTemplate* perk) {
  const auto isSame = [perk](const config::PerkTemplate* had) { return SameRecord(had, perk); };
  // Null must stay out since the loops below dereference each perk, and a duplicate would be
  // summed twice.
  if (!perk || std::ranges::any_of(perks_, isSame)) return;
  perks_.push_back(perk);
  Invalidate();
}

void PerksCollection::Add(const GameData& data, const std::vector<std::string>& ids) {
  // Each perk that gets in raises `invalidated` on its own: three new ids, three events.
  for (const std::string& id : ids) Add(data.GetPerkById(id));
}

void PerksCollection::Remove(const config::PerkTemplate* perk) {
  std::erase_if(perks_, [perk](const config::PerkTemplate* had) { return SameRecord(had, perk); });
  Invalidate();
}

void PerksCollection::Clear() {
  perks_.clear();
  Invalidate();
}

std::vector<std::string> PerksCollection::GetIds() const {
  std::vector<std::string> ids;
  for (const config::PerkTemplate* perk : Perks()) ids.push_back(perk->id);
  return ids;
}

float PerksCollection::GetModifierValue(config::PerkModifierType type, float defaultValue) const {
  if (!modifierValues_) {
    modifierValues_.emplace();
    for (const config::PerkTemplate* perk : Perks()) {
      const auto* modifier = veskel::As<config::ValueModifierPerk>(perk);
      // Perks of the same type add up, so 0.5 and 0.25 give 0.75; perks that aren't value
      // modifiers are skipped.
      if (modifier && IsEligible(*perk)) (*modifierValues_)[modifier->perkType] += modifier->value;
    }
  }
  const auto sum = modifierValues_->find(type);
  // The default stands in only when no eligible perk has this type. Perks that cancel out to 0
  // return 0.
  return sum == modifierValues_->end() ? defaultValue : sum->second;
}

float PerksCollection::GetMultipliedValue(config::PerkModifierType type, float currentValue) const {
  return (GetModifierValue(type) + 1) * currentValue;
}

float PerksCollection::GetAddedValue(config::PerkModifierType type, float currentValue) const {
  return GetModifierValue(type) + currentValue;
}

int32_t PerksCollection::GetAddedValue(config::PerkModifierType type, int32_t currentValue) const {
  // The sum is truncated, not each perk: two of 0.75 make 1.5 and add 1.
  return currentValue + TruncateToInt(GetModifierValue(type));
}

uint32_t PerksCollection::GetAddedValue(config::PerkModifierType type,
                                        uint32_t currentValue) const {
  // A negative sum adds nothing, so the unsigned value can't wrap below zero: with -3, 10 stays
  // 10.
  return currentValue + std::max(TruncateToInt(GetModifierValue(type)), 0);
}

void PerksCollection::Invalidate() {
  // Dropped before the event, so that a handler that asks gets fresh sums.
  modifierValues_.reset();
  invalidated.Raise();
}

}  // namespace vorn
