/*
 * Makes a folder with a random name in the system's temporary place, locks it for as long as the
 * object lives, and deletes it at the end. The first one made in a process also removes those that
 * ended programs left behind, told by name, age and a lock that nobody holds. The lock is thus
 * what keeps a folder in use from being swept away by another process.
 */
#include "system/files/temporary_folder.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <sys/file.h>

#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <string>
#include <string_view>
#include <system_error>

namespace vorn {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view kPrefix = "ostvale.tmp.", kPlaces = "XXXXXX";

// Nobody else's: a player may keep a gallery or a checkout there, too.
bool IsOurs(const std::string& name) {
  // The prefix has 12 characters and the random part 6, so only names of 18 can match.
  return name.starts_with(kPrefix) && name.size() == kPrefix.size() + kPlaces.size();
}

// Locks the folder itself, without waiting. The descriptor is empty if the folder can't be opened
// or is locked already.
FileDescriptor Lock(const fs::path& folder) {
  FileDescriptor lock(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
  return lock && ::flock(lock.Get(), LOCK_EX | LOCK_NB) == 0 ? std::move(lock) : FileDescriptor();
}

void DeleteAbandoned() {
  constexpr std::chrono::minutes kUntilLocked(1);  // a new one isn't yet
  const auto now = fs::file_time_type::clock::now();
  std::error_code gone;  // others tidy up, too
  for (const fs::directory_entry& entry : fs::directory_iterator(fs::temp_directory_path(), gone)) {
    if (!IsOurs(entry.path().filename())) continue;
    const auto lastUse = entry.last_write_time(gone);
    // Between mkdtemp and the lock a new folder looks abandoned; its age protects it in that gap.
    if (gone || now - lastUse < kUntilLocked) continue;
    // The lock is held until the deletion is done.
    if (const FileDescriptor lock = Lock(entry.path())) fs::remove_all(entry.path(), gone);
  }
}

std::string Make() {
  static std::once_flag isTidy;
  std::call_once(isTidy, DeleteAbandoned);
  std::string path = fs::temp_directory_path() / fmt::format("{}{}", kPrefix, kPlaces);
  // Writes the random letters into `path` itself, which is then the real name.
  if (!::mkdtemp(path.data())) throw std::system_error(errno, std::generic_category(), path);
  return path;
}

}  // namespace

// The base is built before the member, so the folder exists when it is locked. The empty name
// stands for the folder itself.
TemporaryFolder::TemporaryFolder() : Folder(Make()), lock_(Lock(PathOf(""))) {}

TemporaryFolder::~TemporaryFolder() {
  std::error_code busy;  // a program that was started may still write there
  // The overload with an error code, because an exception from a destructor would end the program.
  fs::remove_all(PathOf(""), busy);
}

}  // namespace vorn
