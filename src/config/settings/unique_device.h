// By what the servers and the advertisers know this device.
#pragma once

#include <string>

#include "config/settings/setting.h"

namespace vorn {

class DeviceSettings;

class UniqueDevice {
 public:
  UniqueDevice(Preferences& preferences, DeviceSettings& settings);

  // Made by chance when it is first asked for, so that it says nothing about the machine.
  std::string Id();
  std::string GetAdvertisingId() { return Id(); }

  // The token of the maker's identity service, one for each server. A secret.
  StoredSetting<std::string> pelno;

 private:
  ScopedPrefs prefs_;
};

}  // namespace vorn
