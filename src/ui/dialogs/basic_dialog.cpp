/*
 * Builds a message box from a template and a set of texts and buttons. Show picks the template by
 * type and fills in the texts, while the buttons are only collected; the first frame deals them
 * out to the template's button places. A click then goes through Answer, which runs the action and
 * usually closes the box. A followed body is asked for anew in each frame and can close the box as
 * well.
 */
#include "ui/dialogs/basic_dialog.h"

#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/logging/logger.h"
#include "foundation/text/lang.h"
#include "records/config/ui.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/dialog_symbol.h"

namespace vorn {
namespace {

// What says that the connection is lost must come whatever the server's config lacks.
const ObjectTemplate* FindLook(std::string_view type) {
  return Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(
      [type](const GameData& data) -> const config::MavelAsset* {
        const config::DialogTemplate* record = data.GetDialogById(type);
        return record ? record->prefab() : nullptr;
      });
}

}  // namespace

BasicDialog* BasicDialog::Show(std::string message, Buttons buttons) {
  return Show(DialogData{.body = std::move(message), .buttons = std::move(buttons)});
}

BasicDialog* BasicDialog::Show(DialogData data) {
  const ObjectTemplate* look = FindLook(data.type);
  if (!look) look = FindLook(DialogType::Default);
  // The template's root is checked before anything is opened, since the new dialog is used below
  // without a null test.
  if (!look || !look->Root().Get<BasicDialog>()) {
    Logger::WarnCh(LogChannels::UI,
                   "Failed to find dialog for type=" + data.type + " title=" + data.title);
    return nullptr;
  }

  Logger::InfoCh(LogChannels::UI, "Show basic dialog:", data.body);
  auto* dialog = RootUI::AddDialogPrefab<BasicDialog>(look);
  dialog->Fill(std::move(data));
  return dialog;
}

BasicDialog* BasicDialog::Explain(std::string title, std::string headline, std::string body) {
  return Show(DialogData{.body = std::move(body),
                         .title = std::move(title),
                         .headline = std::move(headline),
                         .type = DialogType::OneButton});
}

void BasicDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Add("head", head_);
  settings.Add("body", body_);
  settings.Add("headline", headline_);
  settings.Add("buttons", buttons_);
  settings.Add("closeOnClick", closeOnClick_);
}

void BasicDialog::Fill(DialogData data) {
  if (head_) head_->SetActive(!data.title.empty());
  SetBody(std::move(data.body));
  if (DialogSymbol* frame = Frame()) frame->SetTitle(std::move(data.title));
  if (data.headline.empty()) data.headline = Lang::Tran("dialog-areyousure", "ARE YOU SURE?");
  if (headline_) headline_->SetText(std::move(data.headline));
  for (auto& [text, onClick] : data.buttons) AddButton(std::move(text), std::move(onClick));
}

void BasicDialog::AddButton(std::string text, std::function<void()> onClick) {
  buttonDatas_.push_back({std::move(text), std::move(onClick)});
}

void BasicDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  // Done here and not in Fill, so that a caller can still add buttons to what Show returned.
  // "Continue" comes only if nobody did.
  if (buttonDatas_.empty()) AddButton(Lang::Tran("Continue"), {});
  // Goes over the template's places, not the buttons: with three places and two buttons, places 0
  // and 1 are filled and place 2 is hidden.
  for (size_t i = 0; i < buttons_.size(); ++i) {
    ButtonSymbol& button = *buttons_[i];
    button.Object().SetActive(i < buttonDatas_.size());
    if (i >= buttonDatas_.size()) continue;
    button.SetText(buttonDatas_[i].text);
    button.AddOnClick(
        *this, [this, &button, action = buttonDatas_[i].onClick] { Answer(button, action); });
  }
}

void BasicDialog::OnFrame() {
  BaseDialog::OnFrame();
  // A closed dialog can live on while it fades out; its text is no longer asked for then.
  if (!followed_ || IsClosed()) return;
  std::optional<std::string> body = followed_();
  // No value closes the box, while an empty string only hides the body.
  if (!body) return Close();
  SetBody(std::move(*body));
}

void BasicDialog::SetBody(std::string body) {
  if (!body_) return;
  body_->Object().SetActive(!body.empty());
  body_->SetText(std::move(body));
}

void BasicDialog::Answer(ButtonSymbol& button, const std::function<void()>& action) {
  // Disabled before the action runs, and not enabled again here, even where closeOnClick_ keeps
  // the box open.
  if (!keptOpen_) button.DisableUsingPressedState();
  if (action) action();
  // keptOpen_ is read again, so an action may call KeepOpen and the box stays. If the action has
  // closed the box itself, this Close does nothing.
  if (closeOnClick_ && !keptOpen_) Close();
}

void BasicDialog::CloseFromEscKey() {
  // Only the key is held back: a Close from code, or from a followed body that ends, still works
  // on a box that is kept open.
  if (!keptOpen_) Close();
}

REGISTER_COMPONENT(BasicDialog);

}  // namespace vorn
