#include "screens/home/quests/dispatch_mission_dialog.h"

#include <utility>
#include <vector>

#include "config/access/config.h"
#include "config/environment/environment_values.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "model/progress/user_quests.h"
#include "records/config/requirement.h"
#include "records/config/ui.h"
#include "screens/home/quests/quest_item.h"
#include "screens/home/quests/quest_toast.h"
#include "screens/player/sign_in/vorn_social.h"
#include "screens/shop/store_direction.h"
#include "session/session.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {
namespace {

// What a script points at is forgotten when the player's context changes, as it does when dialogs
// close. So it waits until that is over. A dialog that opens meanwhile may lead the player to
// another place, which the script isn't made for.
FrameRoutine PointTheWay(const config::QuestTemplate& quest) {
  Session& session = Session::Instance();
  const TileWorld* place = PrimaryWorld();
  if (auto* toShop = session.Get<StoreDirection>()) toShop->End();
  RootUI::Instance().CloseAllDialogs();
  while (RootUI::Instance().HasDialog() || !session.Context().IsContextValid()) {
    co_await NextFrame();
  }
  if (PrimaryWorld() == place) session.Actions().Run(quest.showActions);
}

}  // namespace

void ShowQuest(const config::QuestTemplate& quest) {
  Session::Instance().Start(PointTheWay(quest));
}

DispatchMissionDialog* DispatchMissionDialog::Show() {
  return RootUI::LoadShowDialog<DispatchMissionDialog>(&config::UIConfig::dispatchMissionDialog);
}

void DispatchMissionDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("quests", quests_);
  settings.Require("allDone", allDone_);
  settings.Add("achievementsButton", achievementsButton_);
  settings.Action("ShowAchievements", this, &DispatchMissionDialog::ShowAchievements);
}

void DispatchMissionDialog::OnEnabled() {
  BaseDialog::OnEnabled();
  if (achievementsButton_) {
    achievementsButton_->SetActive(Resolve(Config::Features().gameServicesLoginAndroid, false));
  }
  Refresh();
}

void DispatchMissionDialog::Refresh() {
  if (!Session::HasProfile()) return;
  const UserQuests& quests = User().Quests();
  std::vector<const config::QuestTemplate*> listed = quests.GetSuggestedQuests();
  const bool isAnyOpen = !listed.empty();
  for (const auto* quest : quests.FindAllVisibleQuests()) {
    if (quests.IsQuestCompleted(quest->id)) listed.push_back(quest);
  }
  allDone_->SetActive(!isAnyOpen && !listed.empty());
  quests_->Populate(std::move(listed), [this](QuestItem& row, const config::QuestTemplate* quest) {
    row.onShowMeClicked = ShowQuest;
    row.onClaimClicked = [this](const auto& claimed) { CompleteQuest(claimed); };
    row.Setup(*quest);
  });
}

void DispatchMissionDialog::CompleteQuest(const config::QuestTemplate& quest) {
  const auto status = User().Quests().GetQuestStatus(&quest);
  if (status && status->CanComplete()) {
    status->Complete();
    RemoveQuestToast(quest);
  }
  Refresh();
}

void DispatchMissionDialog::ShowAchievements() {
  Service<VornSocial>().ShowAchievementsUI();
}

REGISTER_COMPONENT(DispatchMissionDialog);

}  // namespace vorn
