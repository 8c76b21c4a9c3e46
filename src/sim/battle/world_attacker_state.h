// What the attacker of a battle has at hand and what he has used: his mana, his squad, his one
// boost and his one combiner, for which all his troops leave the field until it falls.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "foundation/math/vector2.h"
#include "model/army/squads/troop_shuttle.h"
#include "sim/battle/mana_aware_world_component.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class TickRoutine;
struct OwnedBoost;

class WorldAttackerState : public TileWorldComponent,
                           public ManaAwareWorldComponent,
                           public ManaAwareEntity {
 public:
  void SetWorld(TileWorld& world) override;

  // ---- In a recording ----
  void PopulateFromSetupTo(const model::BattleReplayTO& replay);  // takes its squad
  void PopulateToSetupTo(model::BattleReplayTO& replay) const;    // all but inputs and survivors

  // ---- Mana, from 0 to MaxMana ----
  int32_t Mana() const override { return mana_; }
  int32_t MaxMana() const override { return maxMana_; }
  int64_t ManaEarned() const { return manaEarned_; }  // also the first, and what didn't fit
  // Nothing from a giver whose mana is blocked. `manaAdded` tells what was offered.
  void AddMana(int32_t manaEarned, TileEntity* giver);
  void SpendMana(int32_t mana);  // all of it, or nothing when there is too little
  bool HasEnoughManaForTechnique(const TileEntity* troop, std::string_view techniqueId) const;
  Event<int32_t> manaRemoved;
  Event<> manaGivenChanged;

  void GiveOffMana(TileEntity& giver, int32_t mana) override;
  void RegisterManaAware(ManaAwareEntity& component) override;
  void UnregisterManaAware(ManaAwareEntity& component) override;
  bool CanAbsorbMana(const TileEntity&, int32_t) const override { return true; }
  void AbsorbMana(TileEntity& giver, int32_t totalManaAmount,
                  std::span<ManaAwareEntity* const> shares) override;

  // ---- The squad: each troop comes once, and none while the combiner is about ----
  // That of the recording, or else the setup's as it was when first asked for. Null for none.
  const TroopShuttle* Shuttle() const;
  // Both null for a troop that is not in the squad.
  const config::TroopTemplate* GetDeployableTroop(std::string_view troopId) const;
  const config::ShuttleTemplate* GetShuttleTemplateForTroop(std::string_view troopId) const;
  bool HasSpentTroop(const config::TroopTemplate* troop) const;
  bool CanSpendTroop(const config::TroopTemplate* troop) const;
  bool SpendTroop(const config::TroopTemplate& troop);

  // ---- The boost ----
  std::span<const OwnedBoost> GetAvailableBoosts() const;
  const config::BattleBoost* GetBoostUsed() const { return boostUsed_; }
  bool CanSpendBoost() const { return boostUsed_ == nullptr; }
  bool SpendBoost(const config::BattleBoost& boost);
  Event<const config::BattleBoost&> boostCasted;

  // ---- The combiner ----
  const config::CombinerLevelTemplate* Combiner() const;  // the one that he brought; may be null
  bool HasSpentCombiner() const { return combinerSpent_; }
  bool CanSpendCombiner() const { return !combinerSpent_; }
  bool SpendCombiner();
  // The troops leave, then this entity joins the world.
  void QueueCombinerTroop(TileEntity& combiner);
  bool CombinerActive() const { return combinerActive_; }      // until the troops are back
  bool CombinerSpawning() const { return combinerSpawning_; }  // they left, it isn't there yet
  TileEntity* ActiveCombinerTroop() const;                     // null unless it lives
  bool HasAnybodyOnField() const;  // troops, or the combiner, also one on its way
  bool IsReturningToBattle(const config::TroopTemplate& troop) const;
  bool AreTroopsComingBack() const { return !troopsRemoved_.empty() && !ActiveCombinerTroop(); }
  // The factor on the battle's clock, which may wait while the combiner forms.
  float GetBattleTimeModifier() const;

  // In the order in which they are raised.
  Event<TileEntity&> troopRemovedForCombiner;
  Event<TileEntity&> combinerTroopPreDeployed;
  Event<TileEntity&> troopReturnedAfterCombiner;
  Event<TileEntity&> combinerTroopKilled;

 private:
  // What a troop that left for the combiner comes back with.
  struct TroopStateStore {
    const config::TroopTemplate* troop;
    Vector2 position;
    Vector2 facing;
    float health;
    int32_t techniqueLevel = 1;
    int32_t timesTechniqueDone = 0;
  };

  void CalcStartingMana();
  TickRoutine DeployCombiner(TileEntity* combiner);
  TickRoutine ReturnTroops();
  void WithdrawTroops();
  void WithdrawTroop(TileEntity& troop);
  void ReturnTroop(const TroopStateStore& stored);

  int32_t mana_ = 0;
  int32_t maxMana_ = 0;
  int64_t manaEarned_ = 0;
  std::vector<ManaAwareEntity*> manaAwareEntities_;

  mutable std::optional<TroopShuttle> shuttle_;
  std::vector<const config::TroopTemplate*> troopsSpent_;
  const config::BattleBoost* boostUsed_ = nullptr;

  bool combinerSpent_ = false;
  bool combinerActive_ = false;
  bool combinerSpawning_ = false;
  TileEntity* combinerTroop_ = nullptr;
  Subscription onCombinerKilled_;
  std::vector<TroopStateStore> troopsRemoved_;
};

}  // namespace vorn
