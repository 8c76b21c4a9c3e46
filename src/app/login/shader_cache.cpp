#include "app/login/shader_cache.h"

#include "foundation/logging/logger.h"
#include "system/machine.h"

namespace vorn {
namespace {

constexpr std::string_view kCleanedForKey = "AppVersionPref";

// The folders stay, since the driver goes on writing into them.
void DeleteCachedShaders(const std::filesystem::path& folder) {
  if (!std::filesystem::exists(folder)) return;
  int deleted = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (entry.is_regular_file()) deleted += std::filesystem::remove(entry.path());
  }
  Logger::InfoCh(LogChannels::Loading, deleted, "shaders cache files have been deleted in",
                 folder.string());
}

}  // namespace

std::filesystem::path ShaderCacheFolder(const Folder& persistentData) {
  return persistentData.PathOf("shaders");
}

bool CleanShaderCacheAfterUpdate(Machine& machine, const std::string& appVersion) {
  const std::string stored = machine.preferences.GetString(kCleanedForKey);
  Logger::InfoCh(LogChannels::Loading, "AppConfig.AppVersion", appVersion,
                 "Stored AppConfig.AppVersion", stored);
  if (stored == appVersion) return false;
  try {
    DeleteCachedShaders(ShaderCacheFolder(machine.persistentData));
  } catch (const std::filesystem::filesystem_error& error) {
    Logger::WarnCh(LogChannels::Loading, "Exception trying to clear shadercache", error.what());
  }
  machine.preferences.SetString(kCleanedForKey, appVersion);
  Logger::InfoCh(LogChannels::Loading, "AppConfig.AppVersion updated", appVersion);
  return true;
}

}  // namespace vorn
