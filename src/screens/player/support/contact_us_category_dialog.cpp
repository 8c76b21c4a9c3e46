/*
 * Opens whatever a help category offers, trying a web address, a news story and a page of its own
 * in turn, and falls back to a mail to the support. The page's contact button starts that same
 * mail, with the category id that ShowPage left in it.
 */
#include "screens/player/support/contact_us_category_dialog.h"

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "records/config/ui.h"
#include "screens/player/support/contact_us_command.h"
#include "screens/together/news/news_feed.h"
#include "session/client.h"
#include "session/session.h"
#include "ui/curtain/transition.h"
#include "ui/dialogs/dialog_symbol.h"

namespace vorn {
namespace {

FrameRoutine LoadNewsTask(const newsconfig::NewsFeedStory& story) {
  // The lock lives until the routine ends, so the curtain covers the loading and is let go once
  // the alert has been started.
  const Transition::Lock curtain = Transition::Show(TransitionType::QuickLoad);
  co_await NewsFeed::Prepare();
  Session::Instance().Start(NewsFeed::ShowAlertTask(story));
}

}  // namespace

void ContactUsCategoryDialog::Show(const config::FaqCategory& category) {
  // A translated address wins over the plain one, so a language can have its own web page.
  const std::string url =
      Lang::HasTran(category.targetUrlId) ? Lang::Tran(category.targetUrlId) : category.targetUrl;
  if (!url.empty()) {
    Client::Instance().urlOpener.Open(url);
  } else if (const auto* story = FindStory(Config::NewsConfig(), category.newsFeedId)) {
    Session::Instance().Start(LoadNewsTask(*story));
  } else if (!ShowPage(category)) {
    ContactUsCommand::StartSendTask(category.id);
  }
}

// False means that no page was shown, which sends Show on to the mail.
bool ContactUsCategoryDialog::ShowPage(const config::FaqCategory& category) {
  const std::string body = Lang::HasTran(category.body) ? Lang::Tran(category.body, "") : "";
  // A translation that equals its own key counts as no text, so the player never gets a page with
  // a bare key on it.
  if (body.empty() || body == category.body || !Data().UIConfig().faqCategoryDialog()) return false;
  auto* page =
      RootUI::LoadShowDialog<ContactUsCategoryDialog>(&config::UIConfig::faqCategoryDialog);
  if (!page) return false;
  page->categoryId_ = category.id;
  page->bodyLbl_->SetText(body);
  if (DialogSymbol* frame = page->Frame()) frame->SetTitle(Lang::Tran(category.title));
  return true;
}

void ContactUsCategoryDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("bodyLbl", bodyLbl_);
  settings.Action("HandleContactClicked", this, &ContactUsCategoryDialog::HandleContactClicked);
}

void ContactUsCategoryDialog::HandleContactClicked() {
  ContactUsCommand::StartSendTask(categoryId_);
}

REGISTER_COMPONENT(ContactUsCategoryDialog);

}  // namespace vorn
