#include "content/loading/online_loads.h"

#include "content/loading/resource_loader.h"
#include "engine/scene/scene.h"
#include "net/online_state.h"
#include "records/config/values.h"

namespace vorn {

Subscription ConnectLoads(OnlineState& online) {
  online.ports.loadAsset = [](const config::MavelAsset& asset) {
    return Service<ResourceLoader>().LoadAsyncTask(asset.id, {});
  };
  online.ports.loadAutoDownloadBundles = [](ResourceLoader::OnError onError) {
    Service<ResourceLoader>().LoadAutoDownloadBundles({}, std::move(onError));
  };
  return online.Context().events.bundleWanted.Subscribe(
      [](const std::string& name) { Service<ResourceLoader>().LoadBundleAsync(name); });
}

}  // namespace vorn
