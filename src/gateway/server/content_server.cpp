#include "gateway/server/content_server.h"

#include <fmt/format.h>
#include <httplib.h>

#include <algorithm>
#include <cerrno>
#include <system_error>
#include <utility>

#include "gateway/server/published_configs.h"
#include "gateway/server/server_log.h"
#include "system/network/certificate.h"

namespace vorn {
namespace {

constexpr char kLoopback[] = "127.0.0.1";
constexpr char kPlainBytes[] = "application/octet-stream";  // which are sent without an encoding
constexpr std::chrono::seconds kMaxSilence(3);              // while a request is awaited
constexpr size_t kThreads = 64;
constexpr size_t kMaxRequested = 10'000;  // nobody takes them outside of tests
constexpr size_t kPiece = 16 << 10;       // [bytes]
constexpr int kMaxWaits = 60;             // until a client takes more, each of five seconds

uint16_t Bind(httplib::Server& server, uint16_t port) {
  // Left to itself it would share the port with whoever has it.
  server.set_socket_options([](int socket) {
    const int on = 1;
    ::setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  });
  const int bound = port == 0                              ? server.bind_to_any_port(kLoopback)
                    : server.bind_to_port(kLoopback, port) ? port
                                                           : -1;
  if (bound < 0) {
    throw std::system_error(errno, std::generic_category(),
                            fmt::format("can't listen on port {}", port));
  }
  return static_cast<uint16_t>(bound);
}

void WaitAMoment() {
  std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

// The file's place in the folder, by a path that a client has asked for; none if there is no such
// file. What counts is where the path ends, with all its dots and links followed.
std::optional<std::string> FindIn(const Folder& folder, const std::string& path) {
  namespace fs = std::filesystem;
  if (path.find('\0') != std::string::npos) return std::nullopt;
  std::error_code error;
  const fs::path root = fs::canonical(folder.PathOf(""), error);
  if (error) return std::nullopt;
  const fs::path file = fs::canonical(root / fs::path(path).relative_path(), error);
  if (error || !fs::is_regular_file(file, error)) return std::nullopt;
  const fs::path inside = file.lexically_relative(root);
  return *inside.begin() == ".." ? std::nullopt : std::optional(inside.string());
}

}  // namespace

ContentServer::ContentServer(const Certificate& certificate, uint16_t port,
                             std::filesystem::path folder, std::filesystem::path served,
                             const PublishedConfigs& configs)
    : folder_(std::move(folder)),
      served_(std::move(served)),
      configs_(configs),
      server_(std::make_unique<httplib::SSLServer>(
          [&](SSL_CTX& context) { return certificate.Equip(context); })) {
  server_->set_tcp_nodelay(true);
  server_->set_keep_alive_max_count(1);  // or an idle client would hold up the end
  // So that silent clients don't hold up the others for long.
  server_->set_read_timeout(kMaxSilence);
  server_->new_task_queue = [] { return new httplib::ThreadPool(kThreads); };
  // Before any route, so that no body of a request is ever read.
  server_->set_pre_routing_handler([this](const httplib::Request& request, auto& response) {
    if (request.method == "GET" || request.method == "HEAD") {
      Answer(request.path, response);
    } else {
      response.status = 405;
    }
    return httplib::Server::HandlerResponse::Handled;
  });
  port_ = Bind(*server_, port);
  thread_ = std::thread([this] { server_->listen_after_bind(); });
  while (!server_->is_running()) WaitAMoment();  // only then can it be stopped
}

ContentServer::~ContentServer() {
  stopping_ = true;
  server_->stop();
  thread_.join();
}

std::string ContentServer::Url() const {
  return fmt::format("https://localhost:{}", port_);
}

std::vector<std::string> ContentServer::TakeRequested() {
  const std::lock_guard lock(requestedMutex_);
  return std::exchange(requested_, {});
}

void ContentServer::Answer(const std::string& path, httplib::Response& response) {
  if (const std::lock_guard lock(requestedMutex_); requested_.size() < kMaxRequested) {
    requested_.push_back(path);
  }
  const std::optional<DownloadFault> fault = faults.Take(path);
  std::optional<std::string> bytes = configs_.FindFile(path);
  if (!bytes) bytes = ReadFile(path);

  if (fault == DownloadFault::ServerError) {
    response.status = 500;
  } else if (fault == DownloadFault::NotFound || !bytes) {
    response.status = 404;
  } else if (fault == DownloadFault::Cut || fault == DownloadFault::Stall) {
    SendHalf(std::move(*bytes), fault == DownloadFault::Stall, response);
  } else {
    if (fault == DownloadFault::Damaged && !bytes->empty()) (*bytes)[bytes->size() / 2] ^= 0x55;
    Send(std::move(*bytes), response);
  }
}

std::optional<std::string> ContentServer::ReadFile(const std::string& path) {
  const std::optional<std::string> name = FindIn(folder_, path);
  if (!name) {
    const std::optional<std::string> earlier = FindIn(served_, path);
    return earlier ? served_.Read(*earlier) : std::nullopt;
  }
  std::optional<std::string> bytes = folder_.Read(*name);
  try {
    if (bytes && !served_.Has(*name)) served_.Write(*name, *bytes);
  } catch (const std::system_error& error) {  // he gets it all the same
    Logger::WarnCh(kServerLog, "Can't keep", *name, error);
  }
  return bytes;
}

// In pieces, for the library gives up a line that takes none of its bytes for some seconds. A slow
// one, with much on its way, may take more only after minutes.
void ContentServer::Send(std::string bytes, httplib::Response& response) {
  if (bytes.empty()) return response.set_content("", kPlainBytes);  // a provider must give some
  const size_t size = bytes.size();
  response.set_content_provider(
      size, kPlainBytes,
      [this, bytes = std::move(bytes)](size_t offset, size_t length, httplib::DataSink& sink) {
        const bool isSent = sink.write(bytes.data() + offset, std::min(length, kPiece));
        for (int i = 0; i < kMaxWaits && !stopping_ && !sink.is_writable(); ++i) continue;
        return isSent;
      });
}

void ContentServer::SendHalf(std::string bytes, bool thenStall, httplib::Response& response) {
  const size_t size = bytes.size();
  auto send = [this, thenStall, bytes = std::move(bytes)](size_t offset, size_t length,
                                                          httplib::DataSink& sink) {
    sink.write(bytes.data() + offset, length / 2);
    while (thenStall && !stopping_ && sink.is_writable()) WaitAMoment();
    return false;
  };
  response.set_content_provider(size, kPlainBytes, std::move(send));
}

}  // namespace vorn
