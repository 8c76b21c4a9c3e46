/*
 * Keeps one shader folder per application version and clears out the others when the version
 * changes. A preference remembers the version of the last cleaning, and comparing it with the
 * running one decides whether there is work.
 */
#include "app/login/shader_cache.h"

#include "foundation/logging/logger.h"
#include "system/machine.h"

namespace vorn {
namespace {

constexpr std::string_view kCleanedForKey = "AppVersionPref";

constexpr char kFolder[] = "shaders";

void DeleteCachedShaders(const std::filesystem::path& folder, const std::string& exceptVersion) {
  // Iterating over a missing folder would throw, and before the first shaders are stored that is a
  // normal state.
  if (!std::filesystem::exists(folder)) return;
  uintmax_t deleted = 0;
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    if (entry.path().filename() == exceptVersion) continue;
    // remove_all counts folders too: a version's folder with three files adds 4.
    deleted += std::filesystem::remove_all(entry);
  }
  Logger::InfoCh(LogChannels::Loading, deleted, "shaders cache files have been deleted in",
                 folder.string());
}

}  // namespace

std::filesystem::path ShaderCacheFolder(const Folder& persistentData,
                                        const std::string& appVersion) {
  return persistentData.PathOf(kFolder) / appVersion;
}

bool CleanShaderCacheAfterUpdate(Machine& machine, const std::string& appVersion) {
  const std::string stored = machine.preferences.GetString(kCleanedForKey);
  Logger::InfoCh(LogChannels::Loading, "AppConfig.AppVersion", appVersion,
                 "Stored AppConfig.AppVersion", stored);
  // Any difference counts, so going back to an older version cleans as well.
  if (stored == appVersion) return false;
  try {
    DeleteCachedShaders(machine.persistentData.PathOf(kFolder), appVersion);
  } catch (const std::filesystem::filesystem_error& error) {
    Logger::WarnCh(LogChannels::Loading, "Exception trying to clear shadercache", error.what());
  }
  // Stored even after a failure, so what could not be deleted stays until the next change of
  // version.
  machine.preferences.SetString(kCleanedForKey, appVersion);
  Logger::InfoCh(LogChannels::Loading, "AppConfig.AppVersion updated", appVersion);
  return true;
}

}  // namespace vorn
