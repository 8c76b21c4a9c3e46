// Help: the config's categories, of which each leads to a page, to the web or to the support.
#pragma once

#include <vector>

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ModelContext;
class QVPooledUITable;

class ContactUsDialog : public BaseDialog {
 public:
  static void Show();  // without categories the player writes to the support at once

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;

  Handle<QVPooledUITable> table_;
};

// Those whose requirement holds, in their order.
std::vector<const config::FaqCategory*> GetHelpCategories(ModelContext& context);

}  // namespace vorn
