// Answers HTTP requests on 127.0.0.1 with prepared bytes, by their path. To others it says nothing.
#pragma once

#include <sys/socket.h>
#include <atomic>
#include <map>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "system/network/listener.h"

namespace vorn {

inline std::string HttpAnswer(const std::string& status, const std::string& body,
                              const std::string& headers = "") {
  return "HTTP/1.1 " + status + "\r\nConnection: close\r\n" + headers +
         "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

class HttpServer {
 public:
  explicit HttpServer(std::map<std::string, std::string> answers) : answers_(std::move(answers)) {}
  ~HttpServer() { ::shutdown(listener_.Get(), SHUT_RDWR); }

  std::string Url(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(listener_.Port()) + path;
  }
  int Requests() const { return requests_; }

 private:
  void Serve() {
    std::vector<FileDescriptor> unanswered;
    while (FileDescriptor client = listener_.Accept()) {
      std::string request;
      for (char c; !request.ends_with("\r\n\r\n") && ::read(client.Get(), &c, 1) == 1;)
        request += c;
      ++requests_;
      const size_t path = request.find(' ') + 1;
      const auto answer =
          answers_.find(request.substr(path, request.find_first_of(" ?", path) - path));
      if (answer == answers_.end()) {
        unanswered.push_back(std::move(client));
      } else {
        ::send(client.Get(), answer->second.data(), answer->second.size(), MSG_NOSIGNAL);
      }
    }
  }

  const std::map<std::string, std::string> answers_;
  Listener listener_;
  std::atomic<int> requests_ = 0;
  std::jthread thread_{[this] { Serve(); }};
};

}  // namespace vorn
