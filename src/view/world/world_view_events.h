// The scene's service through which the layers above hear of the world view, and add to it what
// only they know: Service<WorldViewEvents>().
#pragma once

#include "foundation/collections/event.h"
#include "records/forward.h"

namespace vorn {

class SceneObject;
class TileEntity;
class WorldView;

struct WorldViewEvents {
  // An entity is being bound to this object, whose view components are there but not yet bound.
  // For overlays. With pooled projectiles it comes only when an instance is made.
  Event<TileEntity&, SceneObject&> entityPopulated;
  // The world asks for the battle's HUD. Whoever opens it makes it the view's `hud`.
  Event<WorldView&, const config::SetHudAction&> battleHudWanted;

  Event<WorldView&> populated;  // all its entities have their views; it is about to be ready
  // It is about to let go of its world, which may end right after: drop what points into that.
  Event<WorldView&> leavingWorld;
};

}  // namespace vorn
