// The downloaded bundles on disk, each named by a digest of its address and by a version. A value
// that workers take copies of: any number of threads may use the same folder.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "system/files/folder.h"

namespace vorn {

class BundleFiles {
 public:
  static constexpr std::string_view kFolder = "bundles";  // among the player's files
  static constexpr int64_t kMaxCacheSize = 512 << 20;     // [bytes]

  explicit BundleFiles(Folder folder, int64_t maxBytes = kMaxCacheSize)
      : folder_(std::move(folder)), maxBytes_(maxBytes) {}

  // What can't be read counts as missing.
  bool Has(std::string_view url, int32_t version) const;
  std::optional<std::string> Read(std::string_view url, int32_t version) const;

  // Makes room by deleting those that weren't used for longest. Throws std::system_error.
  void Write(std::string_view url, int32_t version, std::string_view bytes);

  int64_t UsedBytes() const;
  int64_t FreeBytes() const { return maxBytes_ - UsedBytes(); }

  struct Key {
    std::string url;
    int32_t version;
  };

  // These log what fails, and the second gives whether all is gone.
  void Delete(std::string_view url, int32_t version);
  bool Clear();
  void DeleteAllBut(std::span<const Key> kept);
  void DeleteUnfinished();  // what a program left that was killed while it wrote

 private:
  template <class Match>
  bool DeleteAll(Match matches);
  void MakeRoomFor(int64_t bytes);

  Folder folder_;
  int64_t maxBytes_;
};

}  // namespace vorn
