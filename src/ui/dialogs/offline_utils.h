// What the player is told when something can't be done without a connection, or when the server
// fails.
#pragma once

namespace vorn {

class BasicDialog;

// Each gives null if there is no template for the dialog.
namespace OfflineUtils {
BasicDialog* ShowOfflineDialog();
BasicDialog* ShowNothingPaid();          // the server has declined, and says nothing of why
BasicDialog* ShowDonationOfflineFail();  // for an alliance's projects, which have no screen yet
}  // namespace OfflineUtils

}  // namespace vorn
