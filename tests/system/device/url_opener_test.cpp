#include "system/device/url_opener.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "system/device/noting_opener.h"

namespace vorn {
namespace {

TEST(UrlOpener, AnAddressIsOneArgumentAndNeverAnOptionOrAPath) {
  CapturedLog log;
  NotingOpener noting;
  for (const char* url : {"", "--manual", "-x:y", "/bin/sh", "a/b:c", "page.html"}) {
    EXPECT_FALSE(noting.opener.Open(url)) << url;
  }
  const std::string url = "mailto:help@example.com?body=a b; $(echo c) 'd\" *";
  EXPECT_TRUE(noting.opener.Open(url));
  EXPECT_EQ(noting.Opened(), url + "\n");
}

TEST(UrlOpener, SaysWhenItsProgramIsMissingOrFails) {
  CapturedLog log;
  const std::vector<std::string> address = {"https://example.com"};
  UrlOpener missing("/no/opener");
  EXPECT_FALSE(missing.Open(address.front()));
  EXPECT_EQ(missing.Update(), address);
  EXPECT_EQ(missing.Update(), std::vector<std::string>());
  EXPECT_EQ(log.Lines().size(), 1u);
  UrlOpener failing("false");
  failing.Open(address.front());
  std::vector<std::string> failed;
  while (failing.IsBusy()) failed = failing.Update();
  EXPECT_EQ(failed, address);
  EXPECT_EQ(log.Lines().size(), 2u);
}

}  // namespace
}  // namespace vorn
