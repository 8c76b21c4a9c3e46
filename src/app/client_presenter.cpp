#include "app/client_presenter.h"

#include "screens/home/canvas_hud.h"
#include "screens/home/visit_hud.h"
#include "screens/replay/replay_hud.h"
#include "screens/settings/settings_dialog.h"

namespace vorn {

void ClientPresenter::LoadHomeHud() {
  CanvasHud::Load();
}

bool ClientPresenter::SetHomeHudVisible(bool visible) {
  CanvasHud* hud = CanvasHud::Find();
  if (hud) hud->SetVisible(visible, /*animated=*/true);
  return hud != nullptr;
}

void ClientPresenter::ShowLanguageTabIfChanged() {
  SettingsDialog::ShowLanguageTabIfChanged();
}

void ClientPresenter::ShowReplayHud(TileWorld&) {
  ReplayHud::Show();
}

void ClientPresenter::ShowVisitHud(TileWorld&) {
  VisitHud::Show();
}

}  // namespace vorn
