/*
 * Finds the social network's service and starts it once the player has consented, then has
 * DeepLinking take the links.
 */
#include "platform/social/social_sdk.h"

#include <utility>

#include "platform/social/deep_linking.h"
#include "platform/social/stand_in_social_sdk.h"
#include "session/client.h"

namespace vorn {

SocialSdk* SocialSdk::Find() {
  return IfLocal<StandInSocialSdk>();
}

SocialSdk* SocialSdk::FindReady() {
  SocialSdk* sdk = Find();
  return sdk && sdk->IsInitialised() ? sdk : nullptr;
}

void SocialSdk::EnsureInit() {
  SocialSdk* sdk = Find();
  if (!sdk || !Client::Instance().settings.gdprDialogCompleted.Get()) return;
  // After the check for consent, so that a call without it doesn't use up the one start.
  if (std::exchange(sdk->initBegun_, true)) return;
  sdk->Init([sdk] {
    sdk->ActivateApp();
    Service<DeepLinking>().TakeLinks();
  });
}

}  // namespace vorn
