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
  EXPECT_FALSE(UrlOpener("/no/opener").Open("https://example.com"));
  EXPECT_EQ(log.Lines().size(), 1u);
  NotingOpener failing(3);
  failing.opener.Open("https://example.com");
  failing.Opened();
  EXPECT_EQ(log.Lines().size(), 2u);
}

}  // namespace
}  // namespace vorn
