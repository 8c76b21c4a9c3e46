// The scene's service that decides how much the device can afford, from the config's profile for it
// and a few tunables, and sets the engine up accordingly. Until a profile is applied, its flags are
// those of a good device.
#pragma once

#include <cstdint>
#include <string>

#include "content/device/level_of_detail.h"
#include "records/forward.h"

namespace vorn {

class GameData;

// What the profile is chosen by.
struct DeviceHardware {
  // A machine whose processor has to draw has "software graphics" after its model.
  static DeviceHardware OfThisMachine();

  std::string model;
  int32_t memoryMb = 0;
};

class VornDevice {
 public:
  // Both once the drawing has started. At start-up: by the game config if it has profiles, or else
  // by its packaged copy. After the login: by the game config.
  void PreloadInit();
  void UpdateUsingConfig();
  void GetAndApplyProfile(const GameData& data, const DeviceHardware& hardware);

  const config::DeviceProfileTemplate& DeviceProfile();  // the first call may do PreloadInit
  static bool IsUnsupported(const GameData& data);       // by what that config says of this device
  bool IsBlurSupported() const;

  bool isLowPerformance = false;  // it gets the plainer assets
  bool isLowMemory = false;
  bool isUltraLOD = false;
  int32_t qualityLevel = 0;  // below 2 edges and shadows are coarse
  ELODLevel generalLOD = ELODLevel::High;
  ELODLevel lightingLOD = ELODLevel::Low;
  ELODLevel waterLOD = ELODLevel::Low;
  ELODLevel shadowsLOD = ELODLevel::Low;  // Low: none
  float textureOverScale = 1;             // [texels a unit] of cameras that draw into widgets
  const config::DeviceSafeRegionsTemplate* safeRegion = nullptr;  // of a screen with a notch

  // ---- The screen ----
  bool isTablet = false;
  void UpdateDeviceDetails();  // finds that out, and prints them
  void PrintSysInfo();

 private:
  void ChooseDetail(const GameData& data, const DeviceHardware& hardware);
  void ChooseSafeRegion(const GameData& data, const DeviceHardware& hardware);
  void SetUpEngine();

  const config::DeviceProfileTemplate* profile_ = nullptr;
  std::string model_;
};

}  // namespace vorn
