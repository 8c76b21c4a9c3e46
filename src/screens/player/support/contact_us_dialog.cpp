/*
 * Lists the help categories whose requirements the player meets, and opens the one that he clicks.
 * Show goes straight to a mail if there are no categories or no dialog for them. Otherwise the
 * dialog fills its table on the first frame, and each row keeps a pointer to its category for the
 * click.
 */
#include "screens/player/support/contact_us_dialog.h"

#include <algorithm>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "model/requirements/requirements.h"
#include "records/config/ui.h"
#include "screens/player/support/contact_us_category_dialog.h"
#include "screens/player/support/contact_us_command.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/session.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

// One category in the list.
class ContactUsItem : public Component {
 public:
  void Populate(const config::FaqCategory* category) {
    // Only the pointer is kept, so the config's category has to outlive the row.
    category_ = category;
    titleLbl_->SetKey(category->title);
    descLbl_->SetKey(category->desc);
    LoadPortraitInto(image_, PortraitOf(category->image()));
  }

  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("titleLbl", titleLbl_);
    settings.Require("descLbl", descLbl_);
    settings.Add("image", image_);
    settings.Action("HandleOnClick", this, &ContactUsItem::HandleOnClick);
  }

 private:
  void HandleOnClick() {
    // Null until Populate has run, so a click on an unfilled row does nothing.
    if (category_) ContactUsCategoryDialog::Show(*category_);
  }

  Handle<Label> titleLbl_, descLbl_;
  Handle<UIScalingSprite> image_;
  const config::FaqCategory* category_ = nullptr;
};
REGISTER_COMPONENT(ContactUsItem);

std::vector<const config::FaqCategory*> GetHelpCategories(ModelContext& context) {
  std::vector<const config::FaqCategory*> open;
  for (const config::FaqCategory& category : context.Data().faqCategories) {
    if (Requirements::Eval(category.requirement(), context)) open.push_back(&category);
  }
  // Categories of equal order keep their sequence from the config: orders 2, 1, 2 become 1 and
  // then the two 2s as they stood.
  std::ranges::stable_sort(open, {}, &config::FaqCategory::order);
  return open;
}

void ContactUsDialog::Show() {
  if (Data().faqCategories.empty() || !Data().UIConfig().faqCategoriesDialog()) {
    return ContactUsCommand::StartSendTask();
  }
  RootUI::LoadShowDialog<ContactUsDialog>(&config::UIConfig::faqCategoriesDialog);
}

void ContactUsDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("table", table_);
}

void ContactUsDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  // The requirements are checked at this moment; a category that opens up later isn't added while
  // the dialog stands.
  table_->Populate(GetHelpCategories(Online().Context()), &ContactUsItem::Populate);
}

REGISTER_COMPONENT(ContactUsDialog);

}  // namespace vorn
