// A worker's share of loading a bundle: from the cache or the network, checked and unpacked.
#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <string>

#include "content/bundles/bundle_archive.h"
#include "content/bundles/bundle_files.h"

namespace vorn {

struct JobControl;

struct BundleFetch {
  // So long a line may bring nothing.
  static constexpr std::chrono::seconds kMaxSilence{15};

  // Throws for whatever fails. Only a bundle whose CRC is right and that unpacks gets into the
  // cache; one that has gone bad there is downloaded anew. HttpBrokenOff has what was received.
  std::unique_ptr<BundleArchive> operator()(JobControl& job);

  BundleFiles files;
  std::string url;
  int32_t version = 0;
  uint32_t crc = 0;
  int64_t size = 0;  // [bytes] no more is taken; 0 if it is unknown
  std::string trustStore;
  std::string begun;  // the file's first bytes, from a download that was broken off
};

}  // namespace vorn
