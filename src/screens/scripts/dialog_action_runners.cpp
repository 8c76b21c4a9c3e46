/*
 * Runs the script actions that concern dialogs and other objects on the screen. Opening a dialog
 * is registered as blocking: its runner gets the sequence and has to see to it that Next is
 * called, or the script stands still. The others get the action alone. Objects added under an id
 * are remembered in uiObjectsById_, where the removing action looks them up.
 */
#include "screens/scripts/dialog_action_runners.h"

#include <algorithm>

#include "config/access/config.h"
#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "model/context/model_context.h"
#include "records/config/action.h"
#include "screens/player/account/name_player_dialog.h"
#include "screens/player/avatars/avatar_dialog.h"
#include "screens/shared/slides/tutorial_slide_dialog.h"
#include "screens/together/news/news_feed.h"
#include "session/session.h"
#include "ui/dialogs/root_ui.h"

namespace vorn {
namespace {

// Tries the sources in turn: the action's own asset, then its tutorial slide, which wins if both
// open, and the two dialogs made in code if nothing has opened so far. Null if none did, or if the
// dialog depends on in-app purchases and these are disabled.
QVBaseDialog* OpenDialog(const config::OpenDialogAction& action) {
  using enum config::DialogChoice;
  const ModelContext& model = Online().Context();
  if (action.dialog == IAPDependant && model.device.resolve(model.Data().Features().disableIAPs)) {
    return nullptr;
  }
  auto* opened = RootUI::AddDialogPrefab<QVBaseDialog>(
      Service<ResourceLoader>().Load<ObjectTemplate>(action.dialogAsset()));
  if (action.tutorialSlide()) {
    if (auto* slide = TutorialSlideDialog::ShowDialog(*action.tutorialSlide())) opened = slide;
  }
  if (!opened && action.dialog == NameVillage) opened = NamePlayerDialog::Show();
  if (!opened && action.dialog == PersonalFlag) opened = AvatarDialog::Show();
  return opened;
}

void RunOpenDialog(const config::OpenDialogAction& action, const SequencePtr& sequence) {
  QVBaseDialog* dialog = OpenDialog(action);
  // With nothing left to wait for, the script has to go on at once, or it would be held for good.
  if (!dialog || dialog->IsClosed()) return sequence->Next();  // it may close as it wakes
  dialog->closed.Add(Session::Instance(), [sequence] { sequence->Next(); });
}

void RunCloseDialog(const config::CloseDialogAction& action) {
  RootUI& ui = RootUI::Instance();
  if (action.allDialogs) return ui.CloseAllDialogs();
  QVBaseDialog* dialog = ui.GetCurrentDialog();
  if (!dialog) return;
  // The script names a component's class, and one such component on the current dialog's object is
  // enough. If another dialog is current, nothing closes.
  const auto isNamed = [&](const auto& part) { return part->ClassName() == action.dialog; };
  if (std::ranges::any_of(dialog->Object().Components(), isNamed)) dialog->Close();
}

void RunShowNewsFeedStory(const config::ShowNewsFeedStoryAction& action) {
  const newsconfig::NewsFeedStory* story = FindStory(Config::NewsConfig(), action.storyId);
  if (story) Session::Instance().Start(NewsFeed::ShowAlertTask(*story));
}

void Remove(SceneObject* object) {
  if (!object) return;
  // What handles its own closing is asked to close; anything else is destroyed at once.
  if (auto* handler = object->Get<IUIActionHandler>()) return handler->Close();
  object->Destroy();
}

}  // namespace

DialogActionRunners::DialogActionRunners(Session& session) {
  BaseActionsRunner& actions = session.Actions();
  actions.RegisterBlocking<config::OpenDialogAction>(RunOpenDialog);
  actions.Register<config::CloseDialogAction>(RunCloseDialog);
  actions.Register<config::ShowNewsFeedStoryAction>(RunShowNewsFeedStory);
  actions.Register<config::AddUiPrefabAction>([this](const auto& action) { AddUiPrefab(action); });
  actions.Register<config::RemoveUiPrefabAction>(
      [this](const auto& action) { RemoveUiPrefab(action); });
}

void DialogActionRunners::AddUiPrefab(const config::AddUiPrefabAction& action) {
  const auto* prefab = Service<ResourceLoader>().Load<ObjectTemplate>(action.prefab());
  if (!prefab) return;
  RootUI& ui = RootUI::Instance();
  SceneObject& added = prefab->Root().Get<QVBaseDialog>() ? ui.AddDialog(*prefab) : ui.Add(*prefab);
  // Without an id it isn't remembered, and no removing action reaches it.
  if (!action.id.empty()) uiObjectsById_[action.id] = &added;
}

void DialogActionRunners::RemoveUiPrefab(const config::RemoveUiPrefabAction& action) {
  if (!action.key.empty()) {
    const auto found = uiObjectsById_.find(action.key);
    return Remove(found == uiObjectsById_.end() ? nullptr : found->second.Get());
  }
  // Without a key, all that is remembered goes. The map is emptied first, so that nothing that
  // happens during the removal finds an old entry.
  for (const auto& [id, object] : std::exchange(uiObjectsById_, {})) Remove(object);
}

}  // namespace vorn
