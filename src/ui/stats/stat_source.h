// What the stats of one level are worked out from. For this folder only.
#pragma once

#include <string>
#include <string_view>

#include "sim/combat/effects/entity_effect.h"
#include "ui/stats/entity_stats.h"

namespace vorn {

struct StatSource {
  StatSource(const ModelContext& model, const config::EntityTemplate& shown,
             const EntityStatSettings& wanted);

  // With the word that the config has for such a value, if it has one.
  config::EntityStat NumberStat(std::string_view name, float value, float maxValue = 0) const;

  // Of the level's passive effects, the first that has this component; null for none.
  template <class Component>
  const Component* FirstPassive(veskel::Box<Component> config::EffectTemplate::*component) const {
    for (const config::EffectTemplate* effect : GetPassiveEffects(&level)) {
      if (effect && effect->*component) return (effect->*component).get();
    }
    return nullptr;
  }

  const ModelContext& context;
  const config::EntityTemplate& level;
  const EntityStatSettings& settings;
  EffectStats effects;  // those on the entity, without its own passive ones
};

config::EntityStat TextStat(std::string_view name, std::string text);
// As raised or lowered by an effect, by the sign of the change.
config::EntityStat Modified(config::EntityStat stat, float change);

}  // namespace vorn
