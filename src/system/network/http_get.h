// Fetches one document over HTTP or HTTPS and waits for it. Any thread may, and the address may
// come from a stranger: no other protocol is spoken, also not after a redirect.
#pragma once

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <utility>

namespace vorn {

struct JobControl;

// For what a player waits for. Several downloads may share a slow line; a server that goes on more
// slowly than this only drips. [bytes/s]
inline constexpr int32_t kLowestUsefulSpeed = 2 << 10;

struct HttpLimits {
  std::chrono::milliseconds timeout = std::chrono::seconds(30);  // for all of it
  size_t maxBytes = 64 << 20;                                    // of the body, unpacked
  std::chrono::seconds maxSilence{30};  // for connecting, and below the lowest speed after that
  int32_t minSpeed = 1;                 // [bytes/s]
  bool trustsSystemToo = false;         // for a public server, beside the roots of a trust store
};

class HttpError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// There is no whole answer.
class HttpBrokenOff : public HttpError {
 public:
  HttpBrokenOff(const std::string& reason, bool passesSoon, std::string begun)
      : HttpError(reason), mayPassSoon(passesSoon), received(std::move(begun)) {}

  const bool mayPassSoon;  // it is the line, or the server is in trouble
  std::string received;    // of the body, for the next call's `begun`
};

// The body of a successful answer. Anything else throws HttpError. A server's certificate must be
// issued for its name and lead to a root in `trustStore`, a PEM file; empty: the system's roots.
// `job` hears the progress, and a cancelled one ends the transfer within a second. A server that
// can do so goes on after `begun`; whether the two parts fit is for the caller to find out.
std::string HttpGet(const std::string& url, const HttpLimits& limits = {},
                    const std::string& trustStore = {}, JobControl* job = nullptr,
                    std::string begun = {});

}  // namespace vorn
