#include "platform/social/deep_linking.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "net/client/vorn_network.h"
#include "platform/social/stand_in_social_sdk.h"
#include "session/support/session_scene.h"

namespace vorn {
namespace {

TEST(DeepLinking, ReadsTheParametersOfALink) {
  using Parameters = DeepLinking::Parameters;
  // Escapes such as %20 stay as they are, and what stands before the question mark becomes a name
  // without a value. Only the first equals sign after a name divides, so "a=b=c?d" gives "b=c?d".
  // A name that comes twice spoils the whole link, even if promoCode itself is fine.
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

TEST(DeepLinking, TakesOnlyWhatThePlayerCouldTypeForACode) {
  SessionScene scene;
  scene.client.settings.gdprDialogCompleted.Set(true);
  SocialSdk::EnsureInit();
  scene.RunFrames(2);
  // Too long, a control character, a byte beyond ASCII, and last a good one: only that may be
  // stored.
  for (const std::string& code :
       {std::string(1000, 'X'), std::string("X\1"), std::string("\xFF"), std::string("OSTVALE")}) {
    Service<StandInSocialSdk>().appLink = "ostvale://open?promoCode=" + code;
    Service<DeepLinking>().TakeLinks();
    scene.RunFrames(3);
  }
  EXPECT_EQ(scene.client.settings.environmentPrefs.Get("UnansweredPromoCodes", ""), "OSTVALE");
}

TEST(DeepLinking, SendsACodeAgainUntilTheServerHasAnswered) {
  SessionScene scene;
  scene.client.settings.gdprDialogCompleted.Set(true);
  SocialSdk::EnsureInit();
  scene.RunFrames(2);
  Service<StandInSocialSdk>().appLink = "ostvale://open?promoCode=OSTVALE";
  Service<DeepLinking>().Check({});
  scene.RunFrames(3);  // in mocked play there is no answer

  const CommandQueue& queue = Online().Network().Queue();
  ASSERT_EQ(queue.Count(), 0u);
  // The queue is empty although no answer came, so the code has to be queued anew.
  Service<DeepLinking>().Check({});
  ASSERT_EQ(queue.Count(), 1u);
  EXPECT_EQ(queue.Commands().back()->Req().redeemPromoCode->code, "OSTVALE");

  // A fresh object shares no members with the service, yet it must send the code too.
  DeepLinking ofNextProgram;  // after a kill
  ofNextProgram.Check({});
  ASSERT_EQ(queue.Count(), 2u);
  EXPECT_EQ(queue.Commands().back()->Req().redeemPromoCode->code, "OSTVALE");
}

TEST(DeepLinking, ALinkThatIsToldAtHomeIsRedeemedThere) {
  SessionScene scene;
  Service<DeepLinking>().Check({});  // before the social network is ready
  Service<StandInSocialSdk>().appLink = "ostvale://open?promoCode=OSTVALE";
  scene.client.settings.gdprDialogCompleted.Set(true);
  SocialSdk::EnsureInit();
  const auto isRedeemed = [] {
    return std::ranges::any_of(Online().Network().Queue().Commands(), [](const auto& command) {
      // Commands of other sorts carry no such request, hence the test before the access.
      const auto& request = command->Req().redeemPromoCode;
      return request && request->code == "OSTVALE";
    });
  };
  // Stops at the first frame that brings the command and gives up after ten.
  for (int frames = 0; !isRedeemed() && frames < 10; ++frames) scene.RunFrames();
  EXPECT_TRUE(isRedeemed());
}

}  // namespace
}  // namespace vorn
