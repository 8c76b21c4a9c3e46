// The folder among the player's files in which the graphics driver keeps what it has compiled.
#pragma once

#include <filesystem>
#include <string>

namespace vorn {

class Folder;
struct Machine;

std::filesystem::path ShaderCacheFolder(const Folder& persistentData);

// Empties it at the first call under each version of the application, and gives whether this was
// that call. A failure is only logged.
bool CleanShaderCacheAfterUpdate(Machine& machine, const std::string& appVersion);

}  // namespace vorn
