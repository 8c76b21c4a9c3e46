// Works out which effects a world needs pools for, and how large: it follows the config's records
// from what the world holds to all that this can cast, spawn or suffer. Null records are skipped.
#pragma once

#include <cstdint>
#include <unordered_set>
#include <utility>
#include <vector>

#include "records/forward.h"

namespace vorn {

class EntityTechnique;
class GameData;

// In the order of finding.
using PoolSizeByAsset = std::vector<std::pair<const config::MavelAsset*, int32_t>>;

class PooledAssetFinder {
 public:
  // `side`: the faction of those whose effects are looked for, if any. Whom they spawn of the other
  // one comes as his rival.
  PooledAssetFinder(const GameData& data, bool isLowPerformance,
                    const config::FactionConfig* side = nullptr)
      : data_(data), isLowPerformance_(isLowPerformance), side_(side) {}

  // Of all searches so far; each asset has the largest size that anything asks for.
  const PoolSizeByAsset& Sizes() const { return sizes_; }

  // ---- For a battle ----
  void FindNestedEntityPooledAssets(const config::EntityTemplate* entity);
  void FindNestedPooledAssets(const config::AbilityTemplate* ability);
  void FindNestedPooledAssets(const config::TechniqueTemplate* technique);
  void FindNestedPooledAssets(const config::FeedbackGroup* group);
  void FindNestedPooledAssets(const config::EffectTemplate* effect);
  void FindNestedPooledAssets(const EntityTechnique* technique);
  void FindNestedPooledAssets(const config::BattleBoost* boost);

  // ---- For the home base. Of a troop or a combiner: its arrival and its looks, not its weapons
  // ----
  void FindNestedCanvasPooledAssets(const config::TroopTemplate* troop);
  void FindNestedCanvasPooledAssets(const config::CombinerLevelTemplate* combiner);
  void FindNestedCanvasPooledAssets(const config::BuildingCharge* charge);
  void FindNestedCanvasPooledAssets(const config::PowerCoreTemplate* core);

 private:
  void UpdatePools(const config::MavelAsset* asset, const config::AssetPoolConfig* pool);
  void UpdateDeathPool(const config::MavelAsset* asset);
  bool IsNew(const void* record) { return record && processed_.insert(record).second; }

  template <class List>
  void WalkAll(const List& records);
  void Walk(const config::AbilityTemplate* ability) { FindNestedPooledAssets(ability); }
  void Walk(const config::TechniqueTemplate* technique) { FindNestedPooledAssets(technique); }
  void Walk(const config::EntityTemplate* entity) { FindNestedEntityPooledAssets(entity); }
  void Walk(const config::ProjectileTemplate* projectile);
  void Walk(const config::EffectTemplate* effect) { FindNestedPooledAssets(effect); }
  void Walk(const config::FormChangeTemplate* change);
  void Walk(const config::EntityCombatAbilitiesTemplate* combat);
  void Walk(const config::VFXSetTemplate* set);
  void Walk(const config::CastModifier& modifier);
  void Walk(const config::TroopView* view);
  void WalkParts(const config::EffectTemplate& effect);
  void WalkSpawned(const std::vector<const config::TroopTemplate*>& troops);
  const config::CombinerLevelTemplate* AsSpawned(const config::CombinerLevelTemplate* level) const;

  const GameData& data_;
  const bool isLowPerformance_;
  const config::FactionConfig* const side_;
  PoolSizeByAsset sizes_;
  std::unordered_set<const void*> processed_;  // records may refer to one another in a circle
};

}  // namespace vorn
