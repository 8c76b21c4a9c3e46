// Two lights for the connection to the game's server, and a mark for when there is none. Testers
// who want to log out do so in the console's menu.

#include <chrono>
#include <cmath>

#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/widget.h"
#include "foundation/time/device_clock.h"
#include "net/client/vorn_network.h"
#include "session/session.h"

namespace vorn {

class NetworkHud : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("tx", tx_);
    settings.Require("rx", rx_);
    settings.Require("offline", offline_);
    settings.Require("lightColor", lightColor_);
    settings.Require("shutdownColor", shutdownColor_);
    settings.Add("whenTroubled", whenTroubled_);
  }

 private:
  static constexpr float kDim = 0.3f;

  void OnFirstFrame() override { OnFrame(); }

  void OnFrame() override {
    if (!Session::Find()) return Object().Destroy();
    const VornNetwork& network = Online().Network();
    const ConnectionInfo info = network.Info();
    offline_->SetActive(info.state == NetworkState::NotConnected);
    if (whenTroubled_) whenTroubled_->SetActive(info.state != NetworkState::Connected);
    if (info.state == NetworkState::Connected) {
      Light(lightColor_, Afterglow(info.lastSendTime), Afterglow(info.lastReceiveTime));
    } else if (info.state == NetworkState::Connecting) {
      Light(lightColor_, Pulse(), Pulse());
    } else if (network.Status() == VornNetworkStatus::Shutdown) {
      Light(shutdownColor_, 1, 1);
    } else {
      Light(lightColor_, kDim, kDim);
    }
  }

  static float Afterglow(DateTime traffic) {
    return traffic > DeviceClock::Now() - std::chrono::milliseconds(100) ? 1 : kDim;
  }
  // Up and down in two thirds of a second.
  static float Pulse() {
    return static_cast<float>(1 - std::abs(1 - std::fmod(3 * SceneClock().Time(), 2)));
  }

  void Light(Color color, float sending, float receiving) const {
    tx_->SetColor(color);
    rx_->SetColor(color);
    tx_->SetAlpha(sending);
    rx_->SetAlpha(receiving);
  }

  Handle<Widget> tx_, rx_;
  Handle<SceneObject> offline_;
  Handle<SceneObject> whenTroubled_;  // gone while all is well
  Color lightColor_, shutdownColor_;
};
REGISTER_COMPONENT(NetworkHud);

}  // namespace vorn
