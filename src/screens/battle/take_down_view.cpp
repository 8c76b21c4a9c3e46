/*
 * Pauses the primary world and empties its view, each as far as it exists, then frees cached
 * resources.
 */
#include "screens/battle/take_down_view.h"

#include "content/loading/resource_loader.h"
#include "session/session.h"
#include "sim/world/tile_world.h"
#include "view/cameras/iso_camera.h"
#include "view/world/world_view.h"

namespace vorn {

FrameRoutine TakeDownWorldView() {
  if (TileWorld* world = PrimaryWorld()) world->SetPaused(true);
  if (IsoCamera* camera = IsoCamera::Current()) camera->RemoveSpecialCamerasImmediately();
  WorldView* view = WorldView::Current();
  if (view) {
    view->RevertTickRate();
    view->DestroyBackground();
    view->Clear();
  }
  // The cache is cleaned a frame later, when the objects destroyed above have had time to let go
  // of their resources.
  co_await NextFrame();
  Service<ResourceLoader>().CleanCache();
}

}  // namespace vorn
