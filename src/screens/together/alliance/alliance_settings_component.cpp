/*
 * Holds a working copy of an alliance's charter and lets the user change it piece by piece. The
 * copy is filled on creation from the user's alliance, or left blank but for a flag drawn by
 * chance, and the labels, the emblem and the type tab are set from it on the first frame. Accepted
 * answers from the text and flag dialogs are written into the copy and shown through
 * UpdateDisplay, which also raises dataUpdated for the dialog around the form.
 */
#include "screens/together/alliance/alliance_settings_component.h"

#include <algorithm>
#include <array>
#include <utility>

#include "config/game_data.h"
#include "config/operations/flags.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/text_input.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/split.h"
#include "foundation/text/utf8.h"
#include "model/alliance/alliance.h"
#include "model/profile/user_profile.h"
#include "records/config/meta.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "screens/together/alliance/flag_creator_dialog.h"
#include "session/session.h"
#include "system/text/char_utils.h"
#include "ui/dialogs/message_entry_dialog.h"
#include "ui/tabs/qv_tabbed_ui.h"

namespace vorn {
namespace {

// A tab's position is the index here, so this order must match that of the tabs in the template:
// tab 1 means ByRequest. It need not match the enum's own values.
constexpr std::array kTypeOfTab = {AllianceType::Open, AllianceType::ByRequest,
                                   AllianceType::Closed};

AllianceCharter CharterOf(const Alliance& alliance) {
  AllianceCharter charter{.name = alliance.Name(),
                          .motd = alliance.info.motd,
                          .motto = alliance.info.motto,
                          .type = alliance.info.type};
  // Without a flag the charter's emblem_id stays empty, which OnCreated takes as the sign to draw
  // one.
  if (alliance.info.flag) charter.flag = *alliance.info.flag;
  return charter;
}

config::AllianceFlag DrawFlag() {
  const config::EmblemLayer* emblem = Scene::Current().chance.PickOne(Data().emblems);
  const config::FlagColour* colour = Scene::Current().chance.PickOne(Data().flagColours);
  return MakeAllianceFlag(emblem, colour);
}

// The name label is optional in the template, hence the null check. An empty text gives way to a
// hint at 0.75 alpha, and a real one sets full alpha again, since the same label may have shown
// the hint before.
void ShowTextOrHint(Label* label, const std::string& text, std::string_view hintKey) {
  constexpr float kHintAlpha = 0.75f;
  if (!label) return;
  label->SetText(text.empty() ? Lang::Tran(hintKey) : text);
  label->SetAlpha(text.empty() ? kHintAlpha : 1);
}

}  // namespace

void AllianceSettingsComponent::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("openCloseTab", openCloseTab_);
  settings.Add("nameLabel", nameLabel_);
  settings.Require("mottoLbl", mottoLbl_);
  settings.Require("motdLbl", motdLbl_);
  settings.Require("emblemSymbol", emblemSymbol_);
  settings.Action("HandleChangeNameClicked", this,
                  &AllianceSettingsComponent::HandleChangeNameClicked);
  settings.Action("HandleChangeMottoClicked", this,
                  &AllianceSettingsComponent::HandleChangeMottoClicked);
  settings.Action("HandleChangeMotDClicked", this,
                  &AllianceSettingsComponent::HandleChangeMotDClicked);
  settings.Action("HandleChangeEmblemClicked", this,
                  &AllianceSettingsComponent::HandleChangeEmblemClicked);
}

void AllianceSettingsComponent::OnCreated() {
  const Alliance* own = User().GetAlliance();
  // Done before the first frame, because the settings dialog copies the charter in its own
  // OnFirstFrame.
  if (own) charter_ = CharterOf(*own);
  if (charter_.flag.emblem_id.empty()) charter_.flag = DrawFlag();
}

void AllianceSettingsComponent::OnFirstFrame() {
  const auto tab = std::ranges::find(kTypeOfTab, charter_.type) - kTypeOfTab.begin();
  openCloseTab_->SetActiveTab(static_cast<int32_t>(tab));
  // Listening starts after the tab is set, so the starting position isn't taken for a choice of
  // the user's.
  Listen(openCloseTab_->tabChanged, [this](int32_t index) { ChooseType(index); });
  UpdateDisplay();
}

// The length is counted in UTF-16 units after trimming: with a minimum of 4, a name of two letters
// and two blanks counts as 2 and fails.
bool AllianceSettingsComponent::CanCreateAlliance() const {
  return Utf16Length(Trim(charter_.name)) >= Data().Globals().minAllianceName;
}

void AllianceSettingsComponent::UpdateDisplay() {
  ShowTextOrHint(nameLabel_, charter_.name, "dialog-create-alliance-name");
  ShowTextOrHint(mottoLbl_, charter_.motto, "alliance-motto-empty");
  ShowTextOrHint(motdLbl_, charter_.motd, "alliance-motd-empty");
  emblemSymbol_->Setup(&charter_.flag);
  // The founding dialog refreshes its button on this event, so a change of the name has to end
  // here.
  dataUpdated.Raise();
}

void AllianceSettingsComponent::ChooseType(int32_t tabIndex) {
  // An index outside the table leaves the type as it was. Nothing is redrawn, as neither the
  // labels nor the name check depend on the type.
  if (tabIndex >= 0 && tabIndex < std::ssize(kTypeOfTab)) charter_.type = kTypeOfTab[tabIndex];
}

// ---- Editing ----

MessageEntryDialog* AllianceSettingsComponent::Edit(std::string AllianceCharter::*text,
                                                    const Question& question) {
  // Runs when the entry dialog has finished, by which time the form may be gone, hence the handle.
  // The member pointer says which text of the charter is replaced, so name, motto and motd share
  // this path.
  const auto take = [form = Handle(this), text,
                     leastLength = question.minLength](const MessageEntryDialog& entry) {
    if (!form || !entry.Submitted()) return;
    const std::string_view entered = Trim(entry.Input().Text());
    if (Utf16Length(entered) < leastLength) return;  // blanks at its end had made it long enough
    form->charter_.*text = entered;
    form->UpdateDisplay();
  };
  auto* dialog = MessageEntryDialog::Show(
      {.title = question.title, .desc = {}, .callToAction = {}, .finished = take});
  if (!dialog) return nullptr;
  dialog->SetHint(question.hint);
  dialog->minLength = static_cast<int32_t>(question.minLength);
  dialog->TellLimits();
  dialog->Input().SetLimit(static_cast<int32_t>(question.maxLength));
  dialog->Input().SetText(charter_.*text);
  return dialog;
}

void AllianceSettingsComponent::HandleChangeNameClicked() {
  constexpr uint32_t kLeastName = 4;
  auto* dialog =
      Edit(&AllianceCharter::name,
           {.title = Lang::Tran("name-your-alliance-title"),
            .hint = Lang::Tran("alliance-name-hint",
                               {{"min", std::to_string(kLeastName)},
                                {"max", std::to_string(Data().Globals().maxAllianceName)}},
                               "[min] to [max] characters"),
            .minLength = kLeastName,
            .maxLength = Data().Globals().maxAllianceName});
  // Set on the dialog that Edit returns, as it applies to the name alone; the motto and motd
  // dialogs are given no validator here.
  if (dialog) dialog->Input().SetValidator(ValidateNameInput);
}

// A minimum of 0 lets an empty answer through, which clears the motto and brings its hint back.
void AllianceSettingsComponent::HandleChangeMottoClicked() {
  Edit(&AllianceCharter::motto, {.title = Lang::Tran("alliance-motto"),
                                 .hint = Lang::Tran("alliance-motto-empty"),
                                 .minLength = 0,
                                 .maxLength = Data().Globals().maxAllianceComment});
}

void AllianceSettingsComponent::HandleChangeMotDClicked() {
  Edit(&AllianceCharter::motd, {.title = Lang::Tran("alliance-motd"),
                                .hint = Lang::Tran("alliance-motd-empty"),
                                .minLength = 0,
                                .maxLength = Data().Globals().maxAllianceComment});
}

void AllianceSettingsComponent::HandleChangeEmblemClicked() {
  // The creator calls this on confirming, so leaving it in another way keeps the charter's flag.
  FlagCreatorDialog::Show(charter_.flag, [form = Handle(this)](const config::AllianceFlag& flag) {
    if (!form) return;
    form->charter_.flag = flag;
    form->UpdateDisplay();
  });
}

REGISTER_COMPONENT(AllianceSettingsComponent);

}  // namespace vorn
