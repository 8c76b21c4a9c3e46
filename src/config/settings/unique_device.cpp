/*
 * Gives the device an identifier of its own, made of random numbers when Id finds none stored, and
 * read from the preferences afterwards.
 */
#include "config/settings/unique_device.h"

#include <fmt/format.h>

#include <random>

#include "config/settings/device_settings.h"

namespace vorn {

UniqueDevice::UniqueDevice(Preferences& preferences, DeviceSettings& settings)
    : pelno(settings.environmentPrefs, "ident.PELNO"), prefs_(preferences) {}

std::string UniqueDevice::Id() {
  constexpr std::string_view kKey = "UniqueDeviceId";
  std::string id = prefs_.Get(kKey, "");
  if (!id.empty()) return id;
  std::random_device chance;
  id = fmt::format("{:08x}{:08x}{:08x}{:08x}", chance(), chance(), chance(), chance());
  prefs_.Set(kKey, id);
  // Saved at once, because the next run would make a different id if this one were lost.
  prefs_.Save();
  return id;
}

}  // namespace vorn
