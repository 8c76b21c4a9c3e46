/*
 * Turns entity records into text for the player. The functions that take a QueryEnv pick a text
 * key from the record, adapt it to a faction if one is given, and have env.texts translate it.
 * Those without one return the bare keys as views into the records, which must outlive them.
 */
#include "config/entities/names.h"

#include "config/entities/entity_common.h"
#include "config/entities/faction_ids.h"
#include "config/entities/levels.h"
#include "config/entities/query_env.h"
#include "config/entities/troops.h"
#include "config/operations/entity_levels.h"
#include "foundation/text/letter_case.h"
#include "records/config/entity.h"
#include "records/config/game.h"

namespace vorn {
namespace {

std::string Translate(const QueryEnv& env, std::string_view key,
                      const config::FactionConfig* faction) {
  // Without a faction the choice of wording is left to the texts, which then put the player's
  // faction first.
  if (!faction) return env.texts->Tran(key, {}, {}, true);
  std::string ofFaction(key);
  // Every faction other than Lumarch takes the Vorthane suffix. For Lumarch the key "tank" becomes
  // "tank_L".
  ofFaction += faction->id == Constants::FACTION_LUMARCH_ID ? Constants::FACTION_LUMARCH_SUFFIX
                                                            : Constants::FACTION_VORTHANE_SUFFIX;
  // If the faction has no wording of its own the plain key is used. The false keeps the player's
  // faction from being preferred, as the caller asked for a particular one.
  return env.texts->Tran(env.texts->HasTran(ofFaction) ? ofFaction : key, {}, {}, false);
}

}  // namespace

std::string GetName(const QueryEnv& env, const config::EntityTemplate* entity,
                    const config::FactionConfig* faction) {
  const std::string_view key = GetName(entity);
  return key.empty() ? std::string(GetId(entity)) : Translate(env, key, faction);
}

std::string GetDesc(const QueryEnv& env, const config::EntityTemplate* entity,
                    std::string_view selectedVariant, const config::FactionConfig* faction) {
  if (!entity) return {};
  const config::EntityVariantTemplate* variant = GetVariant(entity, selectedVariant);
  // A variant's name is put in lower case before the description key is built from it; the
  // entity's name is used as it stands.
  const std::string key = variant ? ToLower(variant->name) : std::string(GetName(entity));
  return Translate(env, Lang::GetDescId(key), faction);
}

std::string GetLevelString(const QueryEnv& env, int32_t level) {
  const std::string number = std::to_string(level);
  // The number is both the replacement and the fallback, so level 5 still reads "5" where the text
  // is missing.
  return env.texts->Tran("level-n", {{"Level", number}}, number, true);
}

std::string GenerateTranslatedBackstory(const QueryEnv& env, const config::TroopTemplate* troop) {
  const EntityTexts& texts = *env.texts;
  const config::TroopIdentityTemplate* identity = GetTroopIdentity(troop);
  if (!identity || !texts.HasTran(identity->backstoryParagraph)) {
    return texts.Tran("backstory-fallback", {}, "Backstory Missing", true);
  }
  const std::string story = texts.Tran(identity->backstoryParagraph, {}, {}, true);
  // Hidden levels count here, so the closing line also shows when the next level is one the player
  // can't see yet.
  if (!GetNextLevel(env.data, troop)) return story;
  const std::string closing =
      troop->level > 0
          ? texts.Tran("backstory-levelupformore", {}, "...\n\nLevel up to learn more!", true)
          : texts.Tran("backstory-locked", {}, "Unlock to learn more!", true);
  return story + "\n\n" + closing;
}

std::string_view GetDescription(const config::TroopUpgradePath* upgradePath) {
  const auto* identity = upgradePath ? upgradePath->troopIdentity() : nullptr;
  return identity ? std::string_view(identity->description) : std::string_view();
}

std::string_view GetDescriptionLong(const config::TroopTemplate* troop) {
  const config::TroopIdentityTemplate* identity = GetTroopIdentity(troop);
  return identity ? std::string_view(identity->descriptionLong) : std::string_view();
}

}  // namespace vorn
