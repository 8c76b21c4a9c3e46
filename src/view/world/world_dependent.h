// The base of components that work on the world that is shown.
#pragma once

#include "engine/scene/component.h"

namespace vorn {

class TileWorld;
class WorldView;

class WorldDependent : public Component {
 protected:
  WorldView* View() const;    // null until there is one
  static TileWorld* World();  // the primary one; may be null

 private:
  mutable Handle<WorldView> view_;
};

}  // namespace vorn
