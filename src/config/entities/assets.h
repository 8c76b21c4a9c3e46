// How entities look and sound: models, portraits, effects, sounds and the bundles that hold them.
// Null or empty where the config names nothing.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "records/config/enums.h"
#include "records/forward.h"

namespace vorn {

class GameData;
struct QueryEnv;

// ---- Models ----

// The model in the world. That of a building or projectile depends on the faction; where the given
// one has none, the user's decides.
const config::MavelAsset* GetPrefab(const QueryEnv& env, const config::EntityTemplate* entity,
                                    const config::FactionConfig* faction = nullptr);

// The model for screens that show a troop close up. With `forceLowLod` it is the one in the world.
const config::MavelAsset* GetUiPrefabAsset(const QueryEnv& env, const config::TroopTemplate* troop,
                                           bool forceLowLod);

// For speakers. The id may be in upper or lower case.
const config::CharacterTemplate* GetCharacterTemplate(const QueryEnv& env,
                                                      std::string_view characterId);
std::string_view GetPrefabId(const config::CharacterTemplate& character, bool lowPerformance);

// ---- Views and effects ----

const config::TroopView* GetView(const config::EntityTemplate* entity);
const config::ScalingSprite* GetPortrait(const config::TroopTemplate* troop);
const config::VFXSetTemplate* GetMainVFXSet(const config::CombinerLevelTemplate* combiner);
std::span<const config::VFXSetForTransfromTypeTemplate> GetVFXSets(
    const config::TroopTemplate* troop);
const config::VFXSetTemplate* GetVFXSet(const config::TroopTemplate* troop,
                                        config::TransformedFormType form);

struct ScreenShake {
  float intensity = 0;
  float duration = 0;  // [s]

  explicit operator bool() const { return intensity > 0 && duration > 0; }
};
// Of an arrival. Only combiners shake the screen.
ScreenShake GetShakeValue(const GameData& data, const config::EntityTemplate* entity);

// ---- Sounds ----

// The names of the events that play when a troop or combiner is deployed. They are ids of
// identities, by which the two next functions find the sounds.
std::string_view GetTroopDeploySoundEvent(const config::TroopUpgradePath* upgradePath);
std::string_view GetDeploySoundEvent(const config::CombinerLevelTemplate* combiner);

const config::MavelAsset* GetTroopDepolySFXAsset(const QueryEnv& env,
                                                 std::string_view troopIdentityId);
const config::MavelAsset* GetCombinerDepolySFXAsset(const QueryEnv& env,
                                                    std::string_view combinerIdentityId);

// The entry of the player's language, else the English one.
const config::MavelAsset* GetSFXAsset(
    const QueryEnv& env, const std::vector<config::StringKeyMavelAssetValuePair>& byLanguage);

// ---- Bundles ----

std::string GetAssetBundleName(const config::TroopIdentityTemplate& identity);
std::string GetBundleName(const config::CombinerIdentity& identity);

// ---- Resources ----

// As the user's faction knows them. Event points have theirs in the live config.
const config::MavelAsset* GetResourceIcon(const QueryEnv& env, config::ResourceType type);
const config::ScalingSprite* GetResourcePortrait(const QueryEnv& env, config::ResourceType type);

}  // namespace vorn
