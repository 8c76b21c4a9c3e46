/*
 * Works out what the device can afford from its hardware, the matching config profile and the
 * feature settings, and sets up the engine by it. GetAndApplyProfile runs the steps, whose order
 * matters: the detail fields need the profile, the engine needs the detail fields, and the texture
 * scale needs the screen height that the profile's cap may have changed. `profile_` points to a
 * record and is no copy, so it is valid just as long as the config that holds the record.
 */
#include "content/device/vorn_device.h"

#include <fmt/format.h>

#include <thread>
#include <utility>

#include "config/access/config.h"
#include "config/features/game_features.h"
#include "content/device/device_matching.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/lights/lighting.h"
#include "engine/drawing/screen.h"
#include "engine/scene/scene.h"
#include "engine/widgets/sprites/greying.h"
#include "engine/widgets/ui_root.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "records/record.h"
#include "system/device/device_info.h"
#include "system/memory/system_memory.h"

namespace vorn {
namespace {

using config::BooleanOrDontCare;

constexpr int32_t kFullQuality = 2;
constexpr float kMinTabletScreenWidthInches = 4.5f;

// A forced value wins in both directions: True gives High even on a device that would be Low by
// itself, and False gives Low on a strong one.
ELODLevel ParseLevelSetting(bool highByItself, BooleanOrDontCare forced) {
  const bool high =
      forced == BooleanOrDontCare::DontCare ? highByItself : forced == BooleanOrDontCare::True;
  return high ? ELODLevel::High : ELODLevel::Low;
}

}  // namespace

// The addition becomes part of the model's name. A pattern such as "*software graphics" can
// therefore pick a profile for such machines, while a pattern with the exact model name no longer
// fits them.
DeviceHardware DeviceHardware::OfThisMachine() {
  const std::string model = DeviceModel();
  const Gpu* gpu = Service<Drawing>().Device();
  return {
      (model.empty() ? "unknown" : model) + (gpu && gpu->IsSoftware() ? ", software graphics" : ""),
      SystemMemory::TotalMemory()};
}

void VornDevice::PreloadInit() {
  // Without profiles in the shared config the baked one is used, so that there is something to
  // match before a config has come.
  const bool hasProfiles = !Config::Shared().deviceProfiles.empty();
  GetAndApplyProfile(hasProfiles ? Config::Shared() : Config::SharedBaked(),
                     DeviceHardware::OfThisMachine());
}

void VornDevice::UpdateUsingConfig() {
  GetAndApplyProfile(Config::Shared(), DeviceHardware::OfThisMachine());
}

void VornDevice::GetAndApplyProfile(const GameData& data, const DeviceHardware& hardware) {
  model_ = hardware.model;
  profile_ = &GetMatchingProfile(data, model_, hardware.memoryMb);
  ChooseDetail(data, hardware);
  ChooseSafeRegion(data, hardware);
  SetUpEngine();

  const UiRoot* root = Scene::Current().Find<UiRoot>();
  const int32_t height = Service<Screen>().Height(), rootHeight = root ? root->ActiveHeight() : 0;
  // Whole-number form of "higher than one and a half times the root". With a root of 720, a height
  // of 1080 is not dense (2160 against 2160), 1081 is.
  const bool isDense = root && 2 * height > 3 * rootHeight;
  textureOverScale = isDense && !isLowMemory && !isLowPerformance ? 2 : 1;
  Logger::Info(fmt::format(
      "Device profile: {}\n Device Model: {}\n IsLowMemory: {}\n IsLowPerformance: {}\n "
      "GeneralLOD: {}\n IsUltra: {}\n Shadows: {}\n Blur: {}\n Screen.height: {}\n "
      "RootUI.Instance.Height: {}\n QVUICameraWidget.TextureOverScale={}",
      profile_->id, model_, isLowMemory, isLowPerformance, Name(generalLOD), isUltraLOD,
      !profile_->disableShadows, IsBlurSupported(), height, rootHeight, textureOverScale));
}

void VornDevice::ChooseDetail(const GameData& data, const DeviceHardware& hardware) {
  // Set before the levels below, since generalLOD is derived from it.
  isLowPerformance = profile_->useLowQualityAssets;
  // Compares the true values even if one type is signed and the other is not.
  isLowMemory = std::cmp_less(hardware.memoryMb, data.Globals().lowMemoryThresholdMb);
  isUltraLOD = profile_->useUltraLOD;
  const bool usesLevels = data.featureFlags && data.featureFlags->useQualitySettingLevels;
  // With the flag off the profile's own level is ignored and full quality holds.
  qualityLevel = usesLevels ? profile_->graphicsQualityLevel : kFullQuality;

  const GameFeatures& tunables = GameFeatures::Instance();
  generalLOD = ParseLevelSetting(!isLowPerformance, tunables.Display_HighGeneralLOD);
  // Lighting and water are Low unless the setting forces them High; the profile has no say in
  // them.
  lightingLOD = ParseLevelSetting(false, tunables.Display_HighLightingLOD);
  waterLOD = ParseLevelSetting(false, tunables.Display_HighWaterLOD);
  shadowsLOD = ParseLevelSetting(!profile_->disableShadows, tunables.Display_HighShadowsLOD);
}

void VornDevice::ChooseSafeRegion(const GameData& data, const DeviceHardware& hardware) {
  // Cleared first, so that a region from an earlier config doesn't stay when the feature is off.
  safeRegion = nullptr;
  if (!Config::IsFeatureEnabled(ClientFeatureType::UISafeRegions)) return;
  safeRegion = Find(data.deviceSafeRegions, [&](const config::DeviceSafeRegionsTemplate& region) {
    return MatchesDeviceExpression(hardware.model, region.safeRegions);
  });
}

void VornDevice::SetUpEngine() {
  Screen& screen = Service<Screen>();
  // Kept to tell whether the cap has really shrunk the picture, which is the case worth logging.
  const Vector2 before = screen.Size();
  screen.SetHeightCap(profile_->resolutionCap);
  if (screen.Size().y < before.y) {
    Logger::Info(fmt::format("Scaling down by {} from {}x{} to {}x{}", screen.Coarseness(),
                             before.x, before.y, screen.Width(), screen.Height()));
  }
  Service<Drawing>().SetFine(qualityLevel >= kFullQuality);
  Service<Drawing>().halvesFineAtlases = isLowPerformance;
  Service<Lighting>().shadows = shadowsLOD == ELODLevel::High;
  Service<Greying>().losesColours = GameFeatures::Instance().UI_GreyScaleAllowed;
  Scene::Current().targetFrameRate = GameFeatures::Instance().Display_TargetFPS;
}

const config::DeviceProfileTemplate& VornDevice::DeviceProfile() {
  // Afterwards the pointer is set in every case, because GetMatchingProfile falls back on a record
  // of defaults.
  if (!profile_) PreloadInit();
  return *profile_;
}

// Judges the device by the given config without applying anything: `profile_` and the detail
// fields stay as they are.
bool VornDevice::IsUnsupported(const GameData& data) {
  const DeviceHardware device = DeviceHardware::OfThisMachine();
  const bool unsupported = GetMatchingProfile(data, device.model, device.memoryMb).unsupported;
  Logger::Info("Device Model:", device.model, unsupported ? "is not supported" : "is supported");
  return unsupported;
}

// False as long as no profile has been chosen.
bool VornDevice::IsBlurSupported() const {
  return profile_ && !profile_->disableBlur;
}

void VornDevice::UpdateDeviceDetails() {
  const std::optional<Vector2> inches = Service<Screen>().inches;
  // A screen of unknown size counts as a phone. The width alone decides, and exactly 4.5 inches is
  // a tablet.
  isTablet = inches && inches->x >= kMinTabletScreenWidthInches;
  Logger::InfoCh(LogChannels::UI,
                 inches ? fmt::format("Estimated physical screen size: {:.1f}x{:.1f}inches.",
                                      inches->x, inches->y)
                        : "Can not determine screen DPI, assuming phone.");
  PrintSysInfo();
}

void VornDevice::PrintSysInfo() {
  const Screen& screen = Service<Screen>();
  // Pixels across divided by inches across: 1080 pixels on 2.7 inches are 400. It is 0 when the
  // size in inches is unknown.
  const float dpi = screen.inches ? screen.Size().x / screen.inches->x : 0;
  Logger::InfoCh(LogChannels::UI, fmt::format("Screen size: {}x{} DPI: {:.0f}", screen.Width(),
                                              screen.Height(), dpi));
  Logger::InfoCh(LogChannels::UI, "Is Tablet:", isTablet);
  const DeviceHardware hardware = DeviceHardware::OfThisMachine();
  Logger::Info("SystemInfo.systemMemorySize =", hardware.memoryMb);
  Logger::Info("SystemInfo.deviceModel =", hardware.model);
  Logger::Info("SystemInfo.processorCount =", std::thread::hardware_concurrency());
  if (const Gpu* gpu = Service<Drawing>().Device()) {
    const Gpu::Facts facts = gpu->Describe();
    Logger::Info("SystemInfo.graphicsDeviceVersion =", facts.version);
    Logger::Info("SystemInfo.graphicsShaderLevel =", facts.shaderLanguage);
    Logger::Info("Max texture size =", facts.maxTextureSize);
  }
  // Asks through DeviceProfile(), which chooses and applies a profile if there is none yet, so
  // this log may be what sets up the engine.
  Logger::Info("Current device profile:", veskel::ToJson(DeviceProfile()));
}

}  // namespace vorn
