// The content endpoint, over HTTPS on 127.0.0.1: the published config databases, and the files of
// one folder, such as bundles and pictures, under their paths in it. What it has served stays to be
// had when a later version's folder lacks it, for whoever still plays the former version.
#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "gateway/server/faults.h"
#include "system/files/folder.h"

namespace httplib {
class Server;
struct Response;
}  // namespace httplib

namespace vorn {

class Certificate;
class PublishedConfigs;

class ContentServer {
 public:
  // Port 0 is any free one; a port that is taken throws. `served` is where it keeps what it has
  // served. `configs` outlives it.
  ContentServer(const Certificate& certificate, uint16_t port, std::filesystem::path folder,
                std::filesystem::path served, const PublishedConfigs& configs);
  ~ContentServer();

  uint16_t Port() const { return port_; }
  std::string Url() const;  // without a slash at its end

  // ---- For tests ----
  Faults<DownloadFault> faults;
  std::vector<std::string> TakeRequested();  // the paths asked for since the last call

 private:
  void Answer(const std::string& path, httplib::Response& response);
  std::optional<std::string> ReadFile(const std::string& path);
  void Send(std::string bytes, httplib::Response& response);
  void SendHalf(std::string bytes, bool thenStall, httplib::Response& response);

  const Folder folder_;
  Folder served_;
  const PublishedConfigs& configs_;
  std::mutex requestedMutex_;
  std::vector<std::string> requested_;
  std::atomic<bool> stopping_ = false;
  std::unique_ptr<httplib::Server> server_;
  uint16_t port_ = 0;
  std::thread thread_;
};

}  // namespace vorn
