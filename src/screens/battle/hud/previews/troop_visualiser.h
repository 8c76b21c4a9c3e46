// Marks the place to which a unit has been deployed, until it has arrived there, or where it could
// land. It is the root of a pooled model, and serves one unit after another.
#pragma once

#include "engine/scene/component.h"
#include "foundation/math/vector2.h"
#include "records/forward.h"

namespace vorn {

class TileEntity;
class TileWorld;

class TroopVisualiser : public Component {
 public:
  // Between two ticks, for a troop or a combiner that is sent to `point` [tiles]. Null on a slow
  // device, or if the config names no template.
  static TroopVisualiser* ShowEntrance(TileWorld& world, const config::EntityTemplate& unit,
                                       Vector2 point);
  void Dismiss();  // the unit isn't sent after all

  void Declare(Settings& settings) override;

 protected:
  // Its object already stands at the point.
  virtual void Regenerate(TileWorld&, const config::EntityTemplate&, Vector2) {}
  // Who overrides one of these calls it too.
  virtual void RemoveSelf();
  void OnFrame() override;

 private:
  float minSeconds_ = 0;  // for which it shows, however short the way

  double shownAt_ = 0;  // [s] on the scene's clock
  TileWorld* world_ = nullptr;
  const config::EntityTemplate* entityTemplate_ = nullptr;
  const TileEntity* unit_ = nullptr;  // once it is in the world
  Subscription onLeavingWorld_;
};

}  // namespace vorn
