// Shows and sounds the effects that lie on one entity, for as long as this lives: flames while it
// burns, stars while it is stunned, a flash where a shield takes a hit.
#pragma once

#include <vector>

#include "content/pools/pooled_handle.h"
#include "records/forward.h"

namespace vorn {

class EntityEffect;
class TileEntity;

class EffectOverlays {
 public:
  EffectOverlays(TileEntity& entity, SceneObject& model);
  ~EffectOverlays();
  EffectOverlays(const EffectOverlays&) = delete;
  EffectOverlays& operator=(const EffectOverlays&) = delete;

 private:
  struct Shown {
    const EntityEffect* effect;
    PooledHandle overlay;   // of the effects of one template, one has it
    PooledHandle reactive;  // the first that it has set off
  };

  void HandleEffectAdded(const EntityEffect& effect);
  void HandleEffectRemoved(const EntityEffect& effect);
  void HandleEffectAttack(const EntityEffect& effect);
  void HandlePowerCoreChanged();
  void ShowReaction(const EntityEffect& effect);

  Shown* FindShown(const EntityEffect& effect);
  Shown* FindOfTemplate(const config::EffectTemplate* effectTemplate);
  template <class Record>
  void AddTriggerableEffect(const EntityEffect& effect, const Record& record);
  void AddReaction(const EntityEffect& effect, const config::MavelAsset* asset, SceneObject& node);
  SceneObject& GetTransformForVFX(const config::ReactiveVFXLocation* location) const;

  TileEntity& entity_;
  SceneObject& model_;
  std::vector<Shown> shown_;  // all that have a template, the oldest first
  std::vector<Subscription> subscriptions_;
};

}  // namespace vorn
