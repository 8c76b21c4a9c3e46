// What the player is told when a purchase with real money doesn't simply go through.
#pragma once

#include <functional>
#include <string>

namespace vorn::PurchaseMessages {

void ShowBanned();
void ShowNotSupported();
void ShowWithdrawn();  // the server sells it no more
void ShowDeferred();
void ShowDelayed();        // it is paid, but can't be granted yet
void ShowPaidElsewhere();  // by another account on this device
void ShowFailed(const std::string& error);
void ShowValidationFailed();  // its button restarts the application
void ShowEmptyReceipt(std::function<void()> refresh);

}  // namespace vorn::PurchaseMessages
