/*
 * Brings up the parts that live as long as the program, each after those it is built from, and
 * publishes the instance before the scene exists. The subscriptions made at the end tie new texts
 * to the culture and each frame's input phase to the URL opener.
 */
#include "session/client.h"

#include "config/features/packaged_tunables.h"
#include "content/language/label_texts.h"
#include "system/files/packaged_resources.h"

namespace vorn {

// The edition joins version and config digest, so a changed packaged config counts as a new
// version even under the same number. Cached config is also dropped when the stored login counter
// is above zero.
Client::Client(std::filesystem::path dataPath, FrameClock::Now now)
    : machine(std::move(dataPath), PackagedResourcesPath(), std::move(now)),
      app(machine.packagedResources, machine.identity),
      appEdition(app.appVersion + " " + DigestPackagedConfigs(machine.packagedResources)),
      appVersionChanged(machine.preferences.GetString(DeviceSettings::kAppVersionKey) !=
                        appEdition),
      config({machine.persistentData, machine.packagedResources},
             /*dropsCached=*/appVersionChanged ||
                 machine.preferences.GetInt(DeviceSettings::kLoginUnderWayKey) > 0),
      settings(machine.preferences, app, config),
      process(machine, app, config, settings, tunables),
      translator(config, settings) {
  if (machine.identity.wasSetAside) {
    settings.hasLostIdentity.Set(true);
    settings.Save();
  }
  // The member is a reference to the shared GameFeatures, so this assignment fills the object that
  // other code reads too.
  tunables = PackagedTunables(machine.packagedResources);
  instance_ = this;
  scene_.emplace(machine.clock, machine.routines);
  onNewTexts_ = config.langHandle.configChanged.Subscribe([this] { settings.UpdateCulture(); });
  onFrame_ = scene_->phases.input.Subscribe([this] {
    // Update gives back the URLs that failed, so a failure is raised from a frame and not from the
    // call that asked for the URL.
    for (const std::string& url : urlOpener.Update()) urlNotOpened.Raise(url);
  });
  Service<LabelTexts>().Connect(translator, config.langHandle);
}

Client::~Client() {
  scene_.reset();  // its components may ask for the instance to the last
  instance_ = nullptr;
}

}  // namespace vorn
