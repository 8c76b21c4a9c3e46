/*
 * Gathers what the stats of one level are worked out from, and makes the stats themselves. The
 * constructor lets the effects on an entity write their changes into `effects`, which the steps of
 * GenerateStats then read. NumberStat and TextStat make a stat, and Modified marks one that
 * effects have changed.
 */
#include "ui/stats/stat_source.h"

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "model/context/model_context.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/world/entity/tile_entity.h"

namespace vorn {

StatSource::StatSource(const ModelContext& model, const config::EntityTemplate& shown,
                       const EntityStatSettings& wanted)
    : context(model), level(shown), settings(wanted), effects{.entityTemplate = &shown} {
  if (!settings.entity) return;
  // Effects that the entity's template has as its own passives are skipped, so `effects` gets only
  // the others.
  const EffectList own = GetPassiveEffects(&settings.entity->Template());
  for (const EntityEffect* effect : settings.entity->Effects().List()) {
    if (!Contains(own, effect->EffectTemplate())) effect->ApplyToEntityStatSetting(effects);
  }
}

config::EntityStat StatSource::NumberStat(std::string_view name, float value,
                                          float maxValue) const {
  config::EntityStat stat;
  stat.name = name;
  stat.value = value;
  stat.maxValue = maxValue;
  // The lower end belongs to a range and the upper does not: with 1 to 3 and 3 to 5, a value of 3
  // takes the second word. The number stays in `value` for bars and comparisons.
  const auto* word = Find(context.Data().UIConfig().statRangeNames, [&](const auto& entry) {
    return entry.statName == name && entry.valueRange && entry.valueRange->min <= value &&
           value < entry.valueRange->max;
  });
  if (word) stat.textValue = word->statValueText;
  return stat;
}

config::EntityStat TextStat(std::string_view name, std::string text) {
  config::EntityStat stat;
  stat.name = name;
  stat.value = -1;  // says that the text is no key
  stat.textValue = std::move(text);
  return stat;
}

// Only the sign of `change` counts, and `value` is left alone, so the caller has to include the
// change beforehand.
config::EntityStat Modified(config::EntityStat stat, float change) {
  using Kind = config::EffectModificationType;
  if (change == 0) return stat;
  stat.modifiedByEffect = true;
  stat.effectModification = change > 0 ? Kind::Increased : Kind::Decreased;
  return stat;
}

}  // namespace vorn
