#include "screens/home/quests/top_quest_button.h"

#include <algorithm>
#include <string>
#include <utility>

#include "engine/templates/settings.h"
#include "model/profile/player_info.h"
#include "model/progress/user_quests.h"
#include "records/config/requirement.h"
#include "screens/home/quests/dispatch_mission_dialog.h"
#include "screens/home/quests/quest_item.h"
#include "screens/home/quests/quest_toast.h"
#include "session/session.h"
#include "ui/symbols/rooster_symbol.h"

namespace vorn {
namespace {

// What the player has seen last; the session keeps it while the HUD comes and goes.
struct LastShownQuest {
  std::string id;
};

std::string& LastShownId() {
  Session& session = Session::Instance();
  auto* last = session.Get<LastShownQuest>();
  return (last ? *last : session.Keep<LastShownQuest>()).id;
}

// The last one stays until it is claimed. Else one that is still to be done is preferred.
const config::QuestTemplate& Choose(const std::vector<const config::QuestTemplate*>& suggested) {
  const auto fits = [](const config::QuestTemplate* quest) {
    const auto status = User().Quests().GetQuestStatus(quest);
    return quest->id == LastShownId() || !status || !status->CanComplete();
  };
  const auto found = std::ranges::find_if(suggested, fits);
  return found == suggested.end() ? *suggested.front() : **found;
}

}  // namespace

void TopQuestButton::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("questItem", questItem_);
  settings.Add("questRooster", questRooster_);
  settings.Action("Clicked", this, &TopQuestButton::Clicked);
}

bool TopQuestButton::Shows(const config::QuestTemplate& quest) {
  return LastShownId() == quest.id;
}

void TopQuestButton::OnCreated() {
  if (!Session::HasProfile()) return;
  Listen(User().Quests().changed, [this] { Refresh(); });
  Listen(User().Info().switchesChanged, [this] { Refresh(); });
  Refresh();
}

void TopQuestButton::Refresh() {
  if (!Session::HasProfile()) return;
  const auto suggested = User().Quests().GetSuggestedQuests();
  Object().SetActive(!suggested.empty());
  if (suggested.empty()) return;
  const config::QuestTemplate& quest = Choose(suggested);
  if (std::exchange(LastShownId(), quest.id) != quest.id) RemoveQuestToast(quest);
  questItem_->Setup(quest);
  if (questRooster_) questRooster_->Refresh(User().Quests().GetNumberOfClaimableQuests());
}

void TopQuestButton::Clicked() {
  LastShownId().clear();
  RootUI::Instance().CloseAllDialogs();
  DispatchMissionDialog::Show();
}

REGISTER_COMPONENT(TopQuestButton);

}  // namespace vorn
