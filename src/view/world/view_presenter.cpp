/*
 * Answers a world's session from what is there at the moment of the call: the current world view,
 * the root interface, the device profile and the bundle loader. It keeps no copy of these, and
 * where the view or the interface is missing it falls back to a plain answer or does nothing.
 */
#include "view/world/view_presenter.h"

#include "content/bundles/get_bundles_visitor.h"
#include "content/device/vorn_device.h"
#include "content/loading/resource_loader.h"
#include "content/sound/sound.h"
#include "records/config/ui.h"
#include "session/session.h"
#include "sim/home/home_base.h"
#include "sim/world/entity/entity_owner.h"
#include "ui/dialogs/root_ui.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// Both parameters are taken by value, so they live in the routine's own frame until the wait is
// over.
FrameRoutine CallWhenEnded(RoutineHandle routine, std::function<void()> done) {
  co_await routine;
  done();
}

}  // namespace

void ConnectWorldClock(WorldHost& host) {
  host.appTime = [] { return static_cast<float>(SceneClock().Time()); };
  host.frameTime = [] { return SceneClock().DeltaTime(); };
}

void ConnectWorldView(WorldHost& host) {
  host.headless = false;
  ConnectWorldClock(host);
}

void ViewPresenter::StartRoutine(TickRoutine routine) {
  WorldView* view = WorldView::Current();
  // Without a view that has a world the routine is dropped, and the caller isn't told.
  if (view && view->World()) routines_.Start(view->RunWhileShown(std::move(routine)));
}

void ViewPresenter::StopMusic() {
  Service<Sound>().StopMusic();
}

bool ViewPresenter::HasDialog() const {
  return RootUI::Find() && RootUI::Find()->HasDialog();
}

bool ViewPresenter::ShuttleShouldDepart() const {
  // With no view there is nothing to hold the shuttle back.
  return !WorldView::Current() || WorldView::Current()->shuttleShouldDepart;
}

int32_t ViewPresenter::MaxCanvasTroops() const {
  return Service<VornDevice>().DeviceProfile().maxCanvasTroops;
}

void ViewPresenter::LoadCanvasTroop(const config::TroopTemplate& troop,
                                    const config::PowerCoreTemplate* core,
                                    std::function<void()> done) {
  const TileWorld* home = FindHomeTileWorld(User());
  // Here `done` runs before this call returns, otherwise only after the load, so a caller must be
  // ready for both.
  if (!home) return done();
  GetBundlesVisitor visitor(home->Settings().env, home->DefensiveOwner()->Faction(),
                            GetBundlesVisitor::Context::Canvas);
  visitor.Visit(troop);
  visitor.Visit(core);
  routines_.Start(CallWhenEnded(
      Service<ResourceLoader>().LoadBundlesAsync(visitor.GetAssetBundleNames()), std::move(done)));
}

}  // namespace vorn
