// A remote log endpoint that can go away and come back on the same port.
#pragma once

#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>

#include <chrono>
#include <memory>
#include <string>
#include <thread>

#include "system/network/listener.h"
#include "system/remote_log/log_fields.h"
#include "system/threads/waiting_queue.h"

namespace vorn {

class LogServer {
 public:
  LogServer() { Start(); }
  ~LogServer() { Stop(); }

  void Start() {
    listener_ = std::make_unique<Listener>(port_);
    port_ = listener_->Port();
    stop_ = FileDescriptor(::eventfd(0, 0));
    thread_ = std::thread([this] { Run(); });
  }

  void Stop() {
    if (!thread_.joinable()) return;
    ::eventfd_write(stop_.Get(), 1);
    thread_.join();
    listener_.reset();
  }

  uint16_t Port() const { return port_; }

  // The next record, in the order of arrival; null when none comes.
  LogFields Next() {
    const auto line = lines_.PopWithin(std::chrono::seconds(20));
    return line ? LogFields::parse(*line) : LogFields();
  }

 private:
  bool IsReady(int socket) const {
    pollfd watched[] = {{socket, POLLIN, 0}, {stop_.Get(), POLLIN, 0}};
    ::poll(watched, 2, -1);
    return watched[1].revents == 0;
  }

  void Run() {
    while (IsReady(listener_->Get())) {
      const FileDescriptor client = listener_->Accept();
      std::string text;
      char buffer[4096];
      while (IsReady(client.Get())) {
        const ssize_t count = ::recv(client.Get(), buffer, sizeof buffer, 0);
        if (count <= 0) break;
        text.append(buffer, static_cast<size_t>(count));
        for (size_t end; (end = text.find('\n')) != std::string::npos; text.erase(0, end + 1)) {
          lines_.Push(text.substr(0, end));
        }
      }
    }
  }

  std::unique_ptr<Listener> listener_;
  uint16_t port_ = 0;
  FileDescriptor stop_;
  std::thread thread_;
  WaitingQueue<std::string> lines_;
};

}  // namespace vorn
