// Shows its object only while a client feature was enabled for the player when it was made:
//
//   <ClientFeatureFlagEnabler clientFeatureId="PowerCores"/>
#include "config/access/config.h"
#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"

namespace vorn {

class ClientFeatureFlagEnabler : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("clientFeatureId", clientFeatureId_);
  }

 private:
  // By the record alone, whatever a developer has forced.
  void OnCreated() override {
    const auto* feature = Config::Shared().GetClientFeatureById(clientFeatureId_);
    Object().SetActive(feature && Config::Instance().clientFeatures.IsEnabled(*feature));
  }

  std::string clientFeatureId_;
};
REGISTER_COMPONENT(ClientFeatureFlagEnabler);

}  // namespace vorn
