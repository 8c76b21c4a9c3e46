// What is seen on and around one troop apart from its model: its arrival, hits, damage, the marks
// of a defender and of a technique that is ready, and its going. What stays on it ends with this.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "content/pools/pooled_handle.h"
#include "engine/scene/scene_object.h"

namespace vorn {

class TileEntity;
class TroopViewComponent;
struct AttackData;

class TroopEffects {
 public:
  TroopEffects(TroopViewComponent& view, TileEntity& entity);
  ~TroopEffects();
  TroopEffects(const TroopEffects&) = delete;
  TroopEffects& operator=(const TroopEffects&) = delete;

  void UpdateReadyMark(Vector3 position);
  void MoveTrackingOverlay();
  void ShowDeath();

 private:
  void AddDefenderMark();
  void ShowArrival();
  void ShowDamage();
  void ShowHit(const AttackData& attack);
  bool IsTechniqueReady() const;
  void RemoveMarks();

  TroopViewComponent& view_;
  TileEntity& entity_;
  std::vector<Subscription> subscriptions_;

  PooledHandle trackingOverlay_;  // of the arrival, later of the going
  Handle<SceneObject> tracked_;
  Handle<SceneObject> defenderMark_, readyMark_;
  std::map<Handle<SceneObject>, Handle<SceneObject>> damageEffects_;  // by their nodes
  std::optional<double> lastHitTime_;                                 // [s] of game time
};

}  // namespace vorn
