/*
 * Opens the combiner lab when the home base's actions ask.
 */
#include "app/client_home_actions.h"

#include "screens/army/combiners/combiner_lab_dialog.h"

namespace vorn {

void ClientHomeActions::ShowCombinerLabDialog() {
  CombinerLabDialog::Show();
}

}  // namespace vorn
