/*
 * Builds a dialog from a slide's record, which names the dialog's prefab, its texts and the prefab
 * of its panels. ShowDialog adds the dialog to the root UI and then has Setup fill it, with one
 * TutorialSlidePanel for each item. TutorialSlideActivator lets a template open a slide by its id
 * alone.
 */
#include "screens/shared/slides/tutorial_slide_dialog.h"

#include <string>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "model/profile/faction_sounds.h"
#include "records/config/ui.h"
#include "screens/shared/slides/tutorial_slide_panel.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

TutorialSlideDialog* TutorialSlideDialog::ShowDialog(const config::TutorialSlide& slide) {
  auto* dialog = RootUI::AddDialogPrefab<TutorialSlideDialog>(
      Service<ResourceLoader>().Load<ObjectTemplate>(slide.dialogPrefab()));
  // If no dialog could be added, the caller gets null and nothing is filled.
  if (dialog) dialog->Setup(slide);
  return dialog;
}

void TutorialSlideDialog::ShowDialog(std::string_view slideId) {
  if (const auto* slide = Data().GetTutorialSlideById(slideId)) ShowDialog(*slide);
}

void TutorialSlideDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("button", button_);
  settings.Require("panels", panels_);
}

void TutorialSlideDialog::OnEnabled() {
  BaseDialog::OnEnabled();
  // Tied to enabling and not to Setup, so it sounds again if the dialog is disabled and comes
  // back.
  PostSoundEvent(Online().Context(), "communication_incoming", /*voice=*/true);
}

void TutorialSlideDialog::Setup(const config::TutorialSlide& slide) {
  Frame()->SetTitle(Lang::Tran(slide.title));
  button_->SetText(Lang::Tran(slide.cta));
  Handle<const ObjectTemplate> panel =
      Service<ResourceLoader>().Load<ObjectTemplate>(slide.panelPrefab());
  // Without a panel template the dialog still has its title and button, and the table isn't
  // populated.
  if (!panel) return;
  // The handle is captured by value, so the function doesn't depend on this method's locals if the
  // table keeps it.
  panels_->Populate(slide.items, [panel](CellSlot& slot, const config::TutorialSlideItem& item) {
    slot.Take<TutorialSlidePanel>(*panel).Setup(item);
  });
}

REGISTER_COMPONENT(TutorialSlideDialog);

// A button that explains: on any object with a control, onClick="OpenSlide".
class TutorialSlideActivator : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("slideId", slideId_);
    // Templates refer to the method by this string, so renaming it breaks their onClick.
    settings.Action("OpenSlide", this, &TutorialSlideActivator::OpenSlide);
  }

 private:
  void OpenSlide() { TutorialSlideDialog::ShowDialog(slideId_); }

  std::string slideId_;
};
REGISTER_COMPONENT(TutorialSlideActivator);

}  // namespace vorn
