/*
 * Gives a bundle from the cache if its CRC is right, else downloads, checks, unpacks and stores
 * it, in that order.
 */
#include "content/bundles/bundle_fetch.h"

#include <fmt/format.h>

#include <algorithm>

#include "content/bundles/zip.h"
#include "foundation/logging/logger.h"
#include "system/network/http_get.h"

namespace vorn {
namespace {

// Even a line of 8 KiB/s brings a bundle in time.
HttpLimits LimitsFor(int64_t size) {
  constexpr int64_t kSlowestBytesPerSecond = 8 << 10;
  if (size <= 0 || size > BundleFiles::kMaxCacheSize) size = BundleFiles::kMaxCacheSize;
  // A bundle of 8 MiB gets 60 + 1024 seconds. An unknown size is given the limit of the whole
  // cache, for the time as well as for the bytes.
  return {.timeout = std::chrono::seconds(60 + size / kSlowestBytesPerSecond),
          .maxBytes = static_cast<size_t>(size),
          .maxSilence = BundleFetch::kMaxSilence,
          .minSpeed = kLowestUsefulSpeed};
}

}  // namespace

std::unique_ptr<BundleArchive> BundleFetch::operator()(JobControl& job) {
  if (const auto cached = files.Read(url, version)) {
    if (Crc32(*cached) == crc) return std::make_unique<BundleArchive>(*cached);
    Logger::WarnCh(LogChannels::Asset, "The cached bundle is damaged:", url);
    files.Delete(url, version);
  }

  const std::string bytes = HttpGet(url, LimitsFor(size), trustStore, &job, begun);
  if (const uint32_t found = Crc32(bytes); found != crc) {
    throw std::runtime_error(fmt::format("CRC mismatch: expected {}, got {}", crc, found));
  }
  // Unpacking comes before writing: if it throws, nothing has reached the cache.
  auto archive = std::make_unique<BundleArchive>(bytes);
  files.Write(url, version, bytes);
  return archive;
}

}  // namespace vorn
