// Makes presentations, and opens the dialogs that show them:
//
//   ViewFactory::Show<BattleSetupTroopSelector>(
//       ViewFactory::Create<BattleSetupTroopSelectorPresentation>(question));
#pragma once

#include <concepts>
#include <memory>

#include "ui/dialogs/base_dialog.h"
#include "ui/presentations/base_presentation.h"

namespace vorn::ViewFactory {

template <std::derived_from<BasePresentation> Presentation, class... Args>
std::shared_ptr<Presentation> Create(Args&&... args) {
  auto presentation = std::make_shared<Presentation>(std::forward<Args>(args)...);
  presentation->Initialise();
  return presentation;
}

// Null if its feature is off or its template is missing.
const ObjectTemplate* LoadDialogOf(const BasePresentation& presentation);
// The dialog keeps the presentation, is closed by its DoClose, and disposes of it at its end.
void Tie(BaseDialog& view, std::shared_ptr<BasePresentation> presentation);

// Calls the view's Setup(presentation). Null if no such view was opened.
template <std::derived_from<BaseDialog> View, class Presentation>
View* Show(const std::shared_ptr<Presentation>& presentation) {
  View* view = RootUI::AddDialogPrefab<View>(LoadDialogOf(*presentation));
  if (!view) return nullptr;
  Tie(*view, presentation);
  view->Setup(presentation);
  return view;
}

}  // namespace vorn::ViewFactory
