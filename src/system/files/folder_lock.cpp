#include "system/files/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>

#include <cerrno>
#include <chrono>
#include <stdexcept>
#include <system_error>
#include <thread>

namespace vorn {

FileDescriptor LockFolder(const std::filesystem::path& folder, const std::string& otherwise) {
  constexpr int kAttempts = 30;
  constexpr std::chrono::milliseconds kPause(100);
  if (std::filesystem::create_directories(folder)) {
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
  }
  FileDescriptor lock(::open((folder / "lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600));
  if (!lock) {
    throw std::system_error(errno, std::generic_category(), "can't write to " + folder.string());
  }
  for (int attempt = 1; ::flock(lock.Get(), LOCK_EX | LOCK_NB) != 0; ++attempt) {
    if (errno != EWOULDBLOCK) break;  // this file system has no locks
    if (attempt == kAttempts) throw std::runtime_error(otherwise + " " + folder.string());
    std::this_thread::sleep_for(kPause);
  }
  return lock;
}

}  // namespace vorn
