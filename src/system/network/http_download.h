// An HttpGet on a thread of the pool, which the main thread polls. It ends with its owner.
#pragma once

#include <string>

#include "system/network/http_get.h"
#include "system/threads/job.h"

namespace vorn {

class HttpDownload {
 public:
  HttpDownload(ThreadPool& pool, std::string url, const HttpLimits& limits = {},
               std::string trustStore = {});

  bool IsDone();
  float Progress() const { return job_.Progress(); }  // 0 to 1; 0 while the size is unknown

  // ---- When it is done ----
  const std::string& Error() const { return error_; }  // empty after a success
  std::string TakeBody() { return std::move(body_); }

 private:
  Job<std::string> job_;
  bool done_ = false;
  std::string error_;
  std::string body_;
};

}  // namespace vorn
