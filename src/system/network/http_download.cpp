#include "system/network/http_download.h"

namespace vorn {

HttpDownload::HttpDownload(ThreadPool& pool, std::string url, const HttpLimits& limits,
                           std::string trustStore)
    : job_(pool, [url = std::move(url), limits, trustStore = std::move(trustStore)](
                     JobControl& control) { return HttpGet(url, limits, trustStore, &control); }) {}

bool HttpDownload::IsDone() {
  if (done_ || !job_.IsDone()) return done_;
  try {
    body_ = job_.Take();
  } catch (const std::exception& error) {
    error_ = error.what();
  }
  return done_ = true;
}

}  // namespace vorn
