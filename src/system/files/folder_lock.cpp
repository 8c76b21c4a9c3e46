/*
 * Takes an exclusive lock on a file named `lock` in the folder, trying again every 100 ms until
 * the patience runs out. The lock lives as long as the returned descriptor, so the caller must
 * keep it while it uses the folder.
 */
#include "system/files/folder_lock.h"

#include <fcntl.h>
#include <sys/file.h>

#include <cerrno>
#include <stdexcept>
#include <system_error>
#include <thread>

namespace vorn {

FileDescriptor LockFolder(const std::filesystem::path& folder, const std::string& otherwise,
                          std::chrono::seconds patience) {
  constexpr std::chrono::milliseconds kPause(100);
  const auto deadline = std::chrono::steady_clock::now() + patience;
  // True only if the folder was made just now; one that existed keeps its permissions.
  if (std::filesystem::create_directories(folder)) {
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
  }
  // Without O_CLOEXEC a program started from here would inherit the descriptor and could hold the
  // lock after this one has ended.
  FileDescriptor lock(::open((folder / "lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600));
  if (!lock) {
    throw std::system_error(errno, std::generic_category(), "can't write to " + folder.string());
  }
  while (::flock(lock.Get(), LOCK_EX | LOCK_NB) != 0) {
    if (errno != EWOULDBLOCK) break;  // this file system has no locks
    if (std::chrono::steady_clock::now() > deadline) {
      throw std::runtime_error(otherwise + " " + folder.string());
    }
    std::this_thread::sleep_for(kPause);
  }
  return lock;
}

}  // namespace vorn
