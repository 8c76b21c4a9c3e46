// The base of components that work on the world that is shown. During a travel the view may still
// show the last world, or none yet, while World() is the next one already.
#pragma once

#include "engine/scene/component.h"

namespace vorn {

class TileWorld;
class WorldView;

class WorldDependent : public Component {
 protected:
  WorldView* View() const;    // null until there is one
  static TileWorld* World();  // the primary one, which isn't always View()->World(); may be null

 private:
  mutable Handle<WorldView> view_;
};

}  // namespace vorn
