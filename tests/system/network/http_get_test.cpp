#include "system/network/http_get.h"

#include <gtest/gtest.h>

#include "system/network/http_server.h"

namespace vorn {
namespace {

std::string Redirect(const std::string& to) {
  return HttpAnswer("302 Found", "", "Location: " + to + "\r\n");
}

TEST(HttpGet, GivesTheBodyAlsoAfterARedirect) {
  const std::string body("any\0bytes", 9);
  const HttpServer server({{"/new", HttpAnswer("200 OK", body)}, {"/old", Redirect("/new")}});
  EXPECT_EQ(HttpGet(server.Url("/new"), {.maxBytes = 9}), body);
  EXPECT_EQ(HttpGet(server.Url("/old")), body);
}

TEST(HttpGet, FailsForAllButAWholeAnswerOverHttpWithinItsLimits) {
  const std::string whole = HttpAnswer("200 OK", "0123456789");
  const HttpServer server({{"/missing", HttpAnswer("404 Not Found", "no")},
                           {"/large", HttpAnswer("200 OK", "0123456789!")},
                           {"/cut", whole.substr(0, whole.size() - 1)},
                           {"/loop", Redirect("/loop")},
                           {"/to-file", Redirect("file:///dev/null")},
                           {"/to-ftp", Redirect("ftp://127.0.0.1:1/x")}});
  const std::pair<std::string, std::string> cases[] = {
      {server.Url("/missing"), "404"},
      {server.Url("/large"), "Larger than 10"},
      {server.Url("/cut"), "partial"},
      {server.Url("/loop"), "redirects"},
      {server.Url("/silent"), "Timeout"},
      {server.Url("/to-file"), "Unsupported protocol"},
      {server.Url("/to-ftp"), "Unsupported protocol"},
      {"file:///dev/null", "Unsupported protocol"},
  };
  for (const auto& [url, reason] : cases) {
    const std::chrono::milliseconds timeout(reason == "Timeout" ? 50 : 30'000);
    try {
      HttpGet(url, {.timeout = timeout, .maxBytes = 10});
      ADD_FAILURE() << url;
    } catch (const HttpError& error) {
      EXPECT_NE(std::string(error.what()).find(reason), std::string::npos) << error.what();
    }
  }
}

}  // namespace
}  // namespace vorn
