#include "screens/home/canvas_hud.h"

#include <utility>

#include "content/sound/sound.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/widget.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/profile/faction_sounds.h"
#include "model/shop/shop_badges.h"
#include "platform/application.h"
#include "platform/attribution/attribution.h"
#include "platform/social/deep_linking.h"
#include "records/config/ui.h"
#include "screens/account/name_player_dialog.h"
#include "screens/account/profile_conflict_dialog.h"
#include "screens/context/canvas_context_menu.h"
#include "screens/home/canvas_troop_hud.h"
#include "screens/settings/hub_dialog.h"
#include "screens/shop/shop_dialog.h"
#include "session/session.h"
#include "sim/home/edit_mode.h"
#include "sim/home/editor/world_editor.h"
#include "sim/home/home_base.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/root_ui.h"
#include "ui/symbols/rooster_symbol.h"
#include "ui/visibility/hide_on_dialog.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

constexpr char kAwayFromHomePreset[] = "Not_HomeCanvas";

WorldEditor* HomeEditor() {
  return Session::HasProfile() ? FindWorldEditor(User()) : nullptr;
}

void ShowGroup(SceneObject* group, bool shown) {
  constexpr float kFadeInSeconds = 0.2f;
  if (!group || group->IsActive() == shown) return;
  group->SetActive(shown);
  if (Widget* widget = group->Get<Widget>(); widget && shown) {
    widget->SetAlpha(0);
    TweenTo(*widget, &Widget::Alpha, &Widget::SetAlpha, 1, kFadeInSeconds);
  }
}

void AskWhetherToQuit() {
  BasicDialog::Show(Lang::Tran("quit-prompt", "Do you really want to quit now?"),
                    {{Lang::Tran("quit-confirm", "Yes"), [] { Service<Application>().quit(); }},
                     {Lang::Tran("quit-cancel", "No, don't quit!"), {}}});
}

}  // namespace

CanvasHud* CanvasHud::Load() {
  auto* hud = Open<CanvasHud>(&config::UIConfig::canvasHud);
  if (hud) hud->SetVisible(false, /*animated=*/false);
  return hud;
}

CanvasHud* CanvasHud::Find() {
  const WorldView* view = WorldView::Current();
  return view ? dynamic_cast<CanvasHud*>(view->hud.Get()) : nullptr;
}

void CanvasHud::Declare(Settings& settings) {
  BaseHudUi::Declare(settings);
  settings.Require("canvasUI", canvasUI_);
  settings.Add("editModeUI", editModeUI_);
  settings.Require("troopModeUI", troopModeUI_);
  settings.Require("troopTapHandler", troopTapHandler_);
  settings.Require("contextMenu", contextMenu_);
  settings.Add("hiddenByContextMenu", hiddenByContextMenu_);
  settings.Add("shopRooster", shopRooster_);
  settings.Action("OpenHub", this, &CanvasHud::OpenHub);
  settings.Action("ShopClicked", this, &CanvasHud::ShopClicked);
  settings.Action("StartEditModeClicked", this, &CanvasHud::StartEditModeClicked);
}

// ---- Its life ----

void CanvasHud::OnCreated() {
  BaseHudUi::OnCreated();
  Object().Add<HideOnDialog>().customHandler = [this](bool opened) { HandleOnDialogOpen(opened); };
  Listen(troopTapHandler_->selectionChanged, [this] {
    CloseContext();
    UpdateUIModeView();
  });
  Listen(contextMenu_->openStateChanged,
         [this](bool opened) { SceneObjectUtils::SetAllActive(!opened, hiddenByContextMenu_); });
  if (WorldEditor* editor = HomeEditor()) {
    Listen(editor->Mode().changed, [this](bool) {
      UpdateUIModeView();
      RefreshRoosters();
    });
  }
  UpdateUIModeView();
}

void CanvasHud::OnEnabled() {
  showedCanvasUI_ = escapeIsOurs_ = false;
  if (!Session::HasProfile()) return;
  Service<Sound>().RemovePreset(kAwayFromHomePreset);
  Service<Sound>().SwitchMusic(Music::Canvas);
  StartAmbiance(Online().Context());
  RefreshRoosters();
  User().PowerCores().RefreshPowerCoresTimeLimited();
}

void CanvasHud::OnFirstFrame() {
  if (!Session::HasProfile()) return;
  Service<Attribution>().UpdateAttributionIfAvailable();
  Service<DeepLinking>().Check(
      [] { BasicDialog::Show(Lang::Tran("promo-code-fail-title", "Code not valid")); });
  NamePlayerDialog::QueueIfNameless();
  if (ProfileConflictDialog::ShouldShowConflicts()) ProfileConflictDialog::Show();
}

void CanvasHud::OnDisabled() {
  if (!Session::HasProfile()) return;
  Service<Sound>().AddPreset(kAwayFromHomePreset);
  StopAmbiance(Online().Context());
}

// An Escape that ends an edit or closes a dialog must not go on to ask about quitting.
void CanvasHud::OnFrame() {
  troopTapHandler_->readsTaps = !ContextIsOpen();
  const Input& input = Service<Input>();
  if (input.KeyDown("Escape")) escapeIsOurs_ = showedCanvasUI_;
  if (input.KeyUp("Escape") && std::exchange(escapeIsOurs_, false)) HandleEscKey();
}

void CanvasHud::OnLateFrame() {
  showedCanvasUI_ = canvasUI_->IsActive();
  if (!Session::Find()) return;
  SessionCallbackQueues& queues = Session::Instance().Queues();
  if (queues.PopNonBattleQueue() || queues.PopCanvasQueue()) SetVisibility(1);
}

// ---- What it shows ----

bool CanvasHud::OkToEnable() const {
  return !RootUI::Find() || !RootUI::Find()->HasDialog();
}

bool CanvasHud::ContextIsOpen() const {
  return contextMenu_->Opened() || contextMenu_->IsSubContextOpen();
}

void CanvasHud::CloseContext() {
  if (!ContextIsOpen()) return;
  if (Online().Context().IsFeatureEnabled(ClientFeatureType::CloseContextMenuInstantly)) {
    contextMenu_->CloseInstantly();
  } else {
    contextMenu_->Close();
  }
}

void CanvasHud::HandleOnDialogOpen(bool opened) {
  if (opened && Session::Find()) CloseContext();
  Object().SetActive(!opened && Find() == this && WorldView::Current()->Visible());
}

void CanvasHud::UpdateUIModeView() {
  const WorldEditor* editor = HomeEditor();
  const bool inspecting = troopTapHandler_->IsTroopSelected();
  const bool editing = editor && editor->Mode().Active();
  ShowGroup(troopModeUI_, inspecting);
  ShowGroup(editModeUI_, editing && !inspecting);
  ShowGroup(canvasUI_, !editing && !inspecting);
}

void CanvasHud::RefreshRoosters() {
  if (shopRooster_) shopRooster_->Refresh(ShopConfigUtils::GetShopRoosterCount(User()));
}

// ---- What the player does ----

void CanvasHud::HandleEscKey() {
  if (!Session::Find() || !OkToEnable() || Online().ports.travellingOrTransitioning()) return;
  if (ContextIsOpen()) return contextMenu_->Close();
  AskWhetherToQuit();
}

void CanvasHud::OpenHub() {
  HubDialog::Show();
}

void CanvasHud::ShopClicked() {
  ShopDialog::Show();
}

void CanvasHud::StartEditModeClicked() {
  if (WorldEditor* editor = HomeEditor()) editor->StartEditMode();
}

REGISTER_COMPONENT(CanvasHud);

}  // namespace vorn
