// The folders among the player's files in which the graphics driver keeps what it has compiled.
#pragma once

#include <filesystem>
#include <string>

namespace vorn {

class Folder;
struct Machine;

// Each version has its own.
std::filesystem::path ShaderCacheFolder(const Folder& persistentData,
                                        const std::string& appVersion);

// Deletes those of other versions at the first call under each, and gives whether this was that
// call. A failure is only logged.
bool CleanShaderCacheAfterUpdate(Machine& machine, const std::string& appVersion);

}  // namespace vorn
