#include "platform/social/deep_linking.h"

#include <gtest/gtest.h>

namespace vorn {
namespace {

TEST(DeepLinking, ReadsTheParametersOfALink) {
  using Parameters = DeepLinking::Parameters;
  const std::pair<std::string_view, std::optional<Parameters>> cases[] = {
      {"", Parameters()},
      {"a://b?promoCode=X%20Y&flag",
       Parameters{{"a://b", ""}, {"promoCode", "X%20Y"}, {"flag", ""}}},
      {"?&=a=b=c?d&e=", Parameters{{"a", "b=c?d"}, {"e", ""}}},
      {"?promoCode=X&n=1&n=2", std::nullopt}};
  for (const auto& [url, expected] : cases) {
    EXPECT_EQ(DeepLinking::ParseQueryString(url), expected) << url;
  }
}

}  // namespace
}  // namespace vorn
