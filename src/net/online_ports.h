// What the client and its commands ask of the layers above them. As it stands it serves a headless
// program: nothing is shown, nobody is signed in anywhere, and no config can be downloaded.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "records/forward.h"
#include "system/routines/frame_routine.h"

namespace vorn {

class ConfigHandleBase;
class EntityBuilding;
class PlayerCampaignNode;

// The loading curtain stays down for as long as this lives.
class CurtainLock {
 public:
  virtual ~CurtainLock() = default;
};

// Where the player is signed in; empty where he isn't.
struct SocialIdentity {
  std::string googlePlayId;
  std::string googleIdToken;  // the proof of it: never for a log
  std::string gameCenterId;
  std::string facebookId;
};

enum class NetworkReachability : uint8_t {
  NotReachable,
  ReachableViaCarrierDataNetwork,
  ReachableViaLocalAreaNetwork,
};
std::string_view Name(NetworkReachability reachability);

struct OnlinePorts {
  OnlinePorts();

  // ---- The screen ----
  std::function<bool()> atBattle = [] { return false; };
  std::function<bool()> travellingOrTransitioning = [] { return false; };
  std::function<std::unique_ptr<CurtainLock>()> showQuickLoadCurtain = [] { return nullptr; };
  // At once when the loading curtain isn't shown.
  std::function<void(std::function<void()>)> whenCurtainReleased = [](const auto& callback) {
    callback();
  };
  std::function<void(EntityBuilding&)> showUpgradedBuilding = [](EntityBuilding&) {};
  // Takes the player into the battle, which he has agreed to pay for.
  std::function<void(PlayerCampaignNode&)> startCampaign = [](PlayerCampaignNode&) {};

  // ---- Content ----
  // Ends when the asset is there, or has failed to come.
  std::function<FrameRoutine(const config::MavelAsset&)> loadAsset =
      [](const config::MavelAsset&) -> FrameRoutine { co_return; };
  // In the background, what will be wanted later. `onError` hears of each failure.
  std::function<void(std::function<void(const std::string&)> onError)> loadAutoDownloadBundles =
      [](const auto&) {};
  // Downloads that version of a database and puts it to use; `done` is told whether it did.
  std::function<void(ConfigHandleBase& handle, const std::string& version,
                     const std::string& baseUrl, std::function<void(bool)> done)>
      requestCMSUpdate;
  std::function<bool()> isStreamingAssetsAllowed = [] { return false; };

  // ---- The platform ----
  std::function<SocialIdentity()> socialIdentity = [] { return SocialIdentity(); };
  std::function<NetworkReachability()> reachability = [] {
    return NetworkReachability::ReachableViaLocalAreaNetwork;
  };
};

}  // namespace vorn
