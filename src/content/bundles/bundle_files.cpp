/*
 * Stores finished bundles as files whose names come from address and version, so that a lookup
 * needs no index. The ending tells finished files from unfinished ones, and the time of last
 * writing serves as the time of last use. Reads renew that time, and writes delete by it, oldest
 * first, until the new file fits.
 */
#include "content/bundles/bundle_files.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <set>
#include <system_error>
#include <vector>

#include "foundation/logging/logger.h"
#include "system/digest/md5.h"

namespace vorn {
namespace {

constexpr std::string_view kFinished = ".zip";

std::string FileOf(std::string_view url, int32_t version) {
  return fmt::format("{}-{}{}", Md5Hex(url), version, kFinished);
}

}  // namespace

bool BundleFiles::Has(std::string_view url, int32_t version) const {
  std::error_code unreadable;
  // With an error code the check doesn't throw: a failure gives false and so counts as missing.
  return std::filesystem::is_regular_file(folder_.PathOf(FileOf(url, version)), unreadable);
}

std::optional<std::string> BundleFiles::Read(std::string_view url, int32_t version) const {
  const std::string file = FileOf(url, version);
  std::error_code ignored;  // the time only tells which to delete first
  // Marks the file as just used, which puts it last in the order in which MakeRoomFor deletes. For
  // a missing file this only sets the error code.
  std::filesystem::last_write_time(folder_.PathOf(file),
                                   std::filesystem::file_time_type::clock::now(), ignored);
  try {
    return folder_.Read(file);
  } catch (const std::system_error& error) {
    Logger::WarnCh(LogChannels::Asset, "Failed to read a cached bundle:", error);
    return std::nullopt;
  }
}

void BundleFiles::Write(std::string_view url, int32_t version, std::string_view bytes) {
  MakeRoomFor(std::ssize(bytes));
  folder_.Write(FileOf(url, version), bytes);
}

void BundleFiles::MakeRoomFor(int64_t bytes) {
  struct File {
    std::string name;
    std::filesystem::file_time_type used;
    int64_t size;
  };
  std::vector<File> files;
  // The new file counts from the start, so the limit holds after it is written.
  int64_t total = bytes;
  for (const std::string& name : folder_.Names()) {
    std::error_code gone;  // by another worker's hand
    const auto used = std::filesystem::last_write_time(folder_.PathOf(name), gone);
    const auto size = static_cast<int64_t>(std::filesystem::file_size(folder_.PathOf(name), gone));
    // Files without the ending are neither counted nor deleted here, since another worker may
    // still be writing them.
    if (gone || !name.ends_with(kFinished)) continue;
    files.push_back({name, used, size});
    total += size;
  }
  std::ranges::sort(files, {}, &File::used);
  for (const File& file : files) {
    // With a limit of 100, 30 new bytes and old files of 50 and 40, the total is 120. Deleting the
    // older one leaves 70, and the other stays.
    if (total <= maxBytes_) return;
    folder_.Delete(file.name);
    total -= file.size;
  }
}

int64_t BundleFiles::UsedBytes() const {
  int64_t total = 0;
  for (const std::string& name : folder_.Names()) {
    std::error_code gone;
    const auto size = static_cast<int64_t>(std::filesystem::file_size(folder_.PathOf(name), gone));
    // Unlike MakeRoomFor this counts unfinished files too.
    if (!gone) total += size;
  }
  return total;
}

template <class Match>
bool BundleFiles::DeleteAll(Match matches) {
  try {
    // The first failure ends the loop, so files after it stay even if they match.
    for (const std::string& name : folder_.Names()) {
      if (matches(name)) folder_.Delete(name);
    }
    return true;
  } catch (const std::system_error& error) {
    Logger::WarnCh(LogChannels::Asset, "Failed to delete cached bundles:", error);
    return false;
  }
}

void BundleFiles::Delete(std::string_view url, int32_t version) {
  DeleteAll([file = FileOf(url, version)](const std::string& name) { return name == file; });
}

bool BundleFiles::Clear() {
  return DeleteAll([](const std::string& name) { return name.ends_with(kFinished); });
}

void BundleFiles::DeleteAllBut(std::span<const Key> kept) {
  std::set<std::string> files;
  // Names are compared, not addresses: a file of the same address but another version is deleted.
  for (const Key& key : kept) files.insert(FileOf(key.url, key.version));
  DeleteAll([&files](const std::string& name) {
    return name.ends_with(kFinished) && !files.contains(name);
  });
}

void BundleFiles::DeleteUnfinished() {
  DeleteAll([](const std::string& name) { return !name.ends_with(kFinished); });
}

}  // namespace vorn
