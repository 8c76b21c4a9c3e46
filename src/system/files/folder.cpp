/*
 * Reads and replaces whole files below one root folder. Every name goes through PathOf, which
 * refuses absolute paths and ".." before the file system is touched. Both kinds of write end in
 * Replace, which fills a temporary file beside the target and renames it over the old one.
 * SetAside moves an unusable file to a numbered name, so that a later write doesn't destroy it.
 */
#include "system/files/folder.h"

#include <fcntl.h>
#include <sys/stat.h>

#include <algorithm>
#include <cstdlib>
#include <system_error>

#include "system/files/file_descriptor.h"

namespace vorn {
namespace {

// Reports errno, so nothing that could change it may come between the failed call and this one.
[[noreturn]] void Fail(const std::filesystem::path& path) {
  throw std::system_error(errno, std::generic_category(), path.string());
}

void WriteAll(int file, std::string_view bytes, const std::filesystem::path& path) {
  while (!bytes.empty()) {
    const ssize_t written = ::write(file, bytes.data(), bytes.size());
    if (written >= 0) {
      // A write may take fewer bytes than it was offered; the next round goes on with the rest.
      // One that a signal interrupts is tried again.
      bytes.remove_prefix(static_cast<size_t>(written));
    } else if (errno != EINTR) {
      Fail(path);
    }
  }
}

}  // namespace

std::filesystem::path Folder::PathOf(std::string_view name) const {
  const std::filesystem::path relative(name);
  // Compares whole parts of the path: "a/../b" is refused, "a..b" is not. An empty name passes and
  // gives the folder itself.
  if (relative.is_absolute() || std::find(relative.begin(), relative.end(), "..") != relative.end())
    throw std::system_error(std::make_error_code(std::errc::invalid_argument), relative.string());
  return path_ / relative;
}

std::optional<std::string> Folder::Read(std::string_view name) const {
  const std::filesystem::path path = PathOf(name);
  const FileDescriptor file(::open(path.c_str(), O_RDONLY | O_CLOEXEC));
  if (!file) {
    // ENOTDIR means that a folder in the name is really a file, so the file asked for can't exist
    // either.
    if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
    Fail(path);
  }
  struct stat status {};
  if (::fstat(file.Get(), &status) != 0) Fail(path);

  std::string bytes(static_cast<size_t>(status.st_size), '\0');
  size_t length = 0;
  while (length < bytes.size()) {
    const ssize_t count = ::read(file.Get(), bytes.data() + length, bytes.size() - length);
    // The file has become shorter since its size was taken. The resize below then cuts off the
    // unused zeros.
    if (count == 0) break;
    if (count > 0) {
      length += static_cast<size_t>(count);
    } else if (errno != EINTR) {
      Fail(path);
    }
  }
  bytes.resize(length);
  return bytes;
}

std::string Folder::ReadRequired(std::string_view name) const {
  if (auto bytes = Read(name)) return std::move(*bytes);
  throw std::system_error(std::make_error_code(std::errc::no_such_file_or_directory), PathOf(name));
}

bool Folder::Has(std::string_view name) const {
  return std::filesystem::is_regular_file(PathOf(name));
}

std::vector<std::string> Folder::Names() const {
  std::vector<std::string> names;
  // A folder that was never made counts as empty; the iterator would throw.
  if (!std::filesystem::exists(path_)) return names;
  for (const auto& entry : std::filesystem::directory_iterator(path_)) {
    if (entry.is_regular_file()) names.push_back(entry.path().filename().string());
  }
  std::sort(names.begin(), names.end());
  return names;
}

void Folder::Write(std::string_view name, std::string_view bytes) {
  Replace(name, bytes, /*durably=*/false);
}

void Folder::WriteDurably(std::string_view name, std::string_view bytes) {
  Replace(name, bytes, /*durably=*/true);
}

void Folder::Replace(std::string_view name, std::string_view bytes, bool durably) {
  const std::filesystem::path path = PathOf(name);
  std::filesystem::create_directories(path.parent_path());

  // A name of its own for each write, so that two writers of one file don't mix their bytes.
  std::string temporary = path.string() + ".XXXXXX";
  // Replaces the X's in place, so `temporary` holds the real name from here on. Being in the
  // target's folder keeps the rename within one file system.
  FileDescriptor file(::mkostemp(temporary.data(), O_CLOEXEC));
  if (!file) Fail(path);
  try {
    WriteAll(file.Get(), bytes, path);
    // Must come before the rename, or a power cut could leave the final name on a file whose bytes
    // never reached the disk.
    if (durably && ::fdatasync(file.Get()) != 0) Fail(path);
    // Release comes first, so that the destructor doesn't close the same number again, even when
    // this close fails.
    if (::close(file.Release()) != 0) Fail(path);  // a share tells only here that it is full
    std::filesystem::rename(temporary, path);
  } catch (...) {
    ::unlink(temporary.c_str());
    throw;
  }
}

void Folder::Delete(std::string_view name) {
  std::filesystem::remove(PathOf(name));
}

void Folder::SetAside(std::string_view name) {
  try {
    // Only tests whether the system lets us read the file; the bytes are dropped. A missing file
    // passes, and the rename below then fails quietly.
    Read(name);
  } catch (const std::system_error&) {
    return;
  }
  std::string aside;
  // Takes the first free number: with ".unreadable-1" present, the file becomes ".unreadable-2".
  for (int number = 1; Has(aside = std::string(name) + ".unreadable-" + std::to_string(number));) {
    ++number;
  }
  std::error_code ignored;  // where nothing can be renamed, nothing is written over it either
  std::filesystem::rename(PathOf(name), PathOf(aside), ignored);
}

}  // namespace vorn
