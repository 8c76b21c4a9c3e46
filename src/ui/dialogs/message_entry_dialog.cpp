/*
 * Asks the player for a line of text. Show and ShareReplay differ only in their template; Ask puts
 * the question into it. From then on each frame sets the submit button by MaySubmit, Submit lets
 * the caller's predicate decide, and Close hands the dialog to the finished callback, whether the
 * player submitted or gave up.
 */
#include "ui/dialogs/message_entry_dialog.h"

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/text_input.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/utf8.h"
#include "records/config/ui.h"
#include "system/text/char_utils.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/populate_util.h"

namespace vorn {

MessageEntryDialog* MessageEntryDialog::Show(Question question) {
  return Ask(RootUI::LoadShowDialog<MessageEntryDialog>(&config::UIConfig::messageEntryDialog),
             std::move(question));
}

MessageEntryDialog* MessageEntryDialog::ShareReplay(Question question) {
  return Ask(RootUI::LoadShowDialog<MessageEntryDialog>(&config::UIConfig::shareReplayDialog),
             std::move(question));
}

MessageEntryDialog* MessageEntryDialog::Ask(MessageEntryDialog* dialog, Question question) {
  // The question is dropped here, so its finished callback never runs when the dialog could not be
  // loaded.
  if (!dialog) return nullptr;
  dialog->finished_ = std::move(question.finished);
  if (DialogSymbol* frame = dialog->Frame()) frame->SetTitle(std::move(question.title));
  PopulateUtil::Activate(dialog->desc_, std::move(question.desc));
  if (!question.standsOut && dialog->plainSubmit_) {
    dialog->submit_->Object().SetActive(false);
    // From here submit_ means the plain button, so the text set below and the clickable state set
    // in each frame reach the one that is shown.
    dialog->submit_ = dialog->plainSubmit_;
    dialog->submit_->Object().SetActive(true);
  }
  if (!question.callToAction.empty()) dialog->submit_->SetText(std::move(question.callToAction));
  return dialog;
}

void MessageEntryDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("question", desc_);
  settings.Require("input", input_);
  settings.Require("hint", hint_);
  settings.Require("submit", submit_);
  settings.Add("plainSubmit", plainSubmit_);
  settings.Require("limitColor", limitColor_);
  settings.Action("Submit", this, &MessageEntryDialog::Submit);
}

void MessageEntryDialog::OnCreated() {
  input_->SetValidator(ValidateBasicInput);
  Listen(input_->changed, [this] { TextChange(); });
}

void MessageEntryDialog::SetHint(std::string text) {
  hint_->SetText(std::move(text));
}

void MessageEntryDialog::TellLimits() {
  tellsLimits_ = true;
  desc_->Object().SetActive(true);  // so that nothing moves when there is something to tell
}

// The caller sets the limits and the first text once it is shown.
void MessageEntryDialog::OnFrame() {
  BaseDialog::OnFrame();
  submit_->SetClickable(MaySubmit());
}

bool MessageEntryDialog::MaySubmit() const {
  const std::string& text = input_->Text();
  // Spaces alone are refused even with a predicate. An empty text goes on to the next test and
  // passes if minLength is 0.
  if (!text.empty() && text.find_first_not_of(' ') == text.npos) return false;
  // A predicate replaces the minimum length, but is itself asked only in Submit. Lengths are in
  // UTF-16 units, so a character outside the basic plane, such as most emoji, counts as two.
  return submitPredicate || std::cmp_greater_equal(Utf16Length(text), minLength);
}

void MessageEntryDialog::Submit() {
  // Checked again, as the button's state is only as fresh as the last frame.
  if (IsClosed() || !MaySubmit()) return;
  // If the predicate refuses, the dialog stays open and the player can try again.
  submitted_ = !submitPredicate || submitPredicate(input_->Text());
  if (submitted_) Close();
}

void MessageEntryDialog::Close() {
  // Called before the dialog closes, while its text can still be read. It is taken out first, so a
  // callback that calls Close does not run twice.
  if (const auto finished = std::exchange(finished_, {})) finished(*this);
  BaseDialog::Close();
}

void MessageEntryDialog::TextChange() {
  if (!tellsLimits_) return;
  const auto length = static_cast<int32_t>(Utf16Length(input_->Text()));
  const bool full = length >= input_->Limit();
  // With a minimum of 3 and a limit of 10, lengths 3 to 9 clear the text, 2 names the minimum and
  // 10 the limit.
  if (!full && length >= minLength) return desc_->SetText({});

  desc_->SetColor(limitColor_);
  desc_->SetText(
      Lang::Tran(full ? "message-entry-max-text" : "message-entry-min-text",
                 {{"character-limit", std::to_string(full ? input_->Limit() : minLength)}}));
}

REGISTER_COMPONENT(MessageEntryDialog);

}  // namespace vorn
