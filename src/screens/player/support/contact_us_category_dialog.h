// The page of a help category, with a button for writing to the support about it.
#pragma once

#include <string>

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;

class ContactUsCategoryDialog : public BaseDialog {
 public:
  // The first that the category has: a web address, a story of the news, or a page. Else a mail to
  // the support.
  static void Show(const config::FaqCategory& category);

  void Declare(Settings& settings) override;

 private:
  static bool ShowPage(const config::FaqCategory& category);
  void HandleContactClicked();

  Handle<Label> bodyLbl_;
  std::string categoryId_;
};

}  // namespace vorn
