/*
 * Fills the frame's labels and passes its clicks on to whatever handler is set at that moment. A
 * template may leave out the title, the description or the back button; calls for a missing part
 * do nothing.
 */
#include "ui/dialogs/dialog_symbol.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"

namespace vorn {

void DialogSymbol::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("title", title_);
  settings.Add("desc", desc_);
  settings.Add("back", back_);
  settings.Action("OnCloseClicked", this, &DialogSymbol::OnCloseClicked);
  settings.Action("OnBackClicked", this, &DialogSymbol::OnBackClicked);
}

void DialogSymbol::SetTitle(std::string text) {
  if (title_) title_->SetText(std::move(text));
}

void DialogSymbol::SetDesc(std::string text) {
  if (!desc_) return;
  desc_->Object().SetActive(!text.empty());
  desc_->SetText(std::move(text));
}

void DialogSymbol::SetBackButtonVisible(bool visible) {
  SceneObjectUtils::SetActiveIfExists(back_, visible);
}

void DialogSymbol::Run(std::function<void()> handler) {
  // With no handler set, the click has no effect.
  if (handler) handler();
}

REGISTER_COMPONENT(DialogSymbol);

}  // namespace vorn
