#include "screens/home/quests/quest_toast.h"

#include <string>
#include <vector>

#include "config/game_data.h"
#include "engine/assets/assets.h"
#include "engine/scene/scene.h"
#include "engine/templates/object_template.h"
#include "model/progress/user_quests.h"
#include "records/config/requirement.h"
#include "records/config/ui.h"
#include "screens/home/player_hud.h"
#include "screens/home/quests/quest_item.h"
#include "screens/home/quests/top_quest_button.h"
#include "screens/shared/toasts/toast.h"
#include "screens/shared/toasts/toast_stacker.h"
#include "session/session.h"

namespace vorn {

namespace {

std::vector<Toast*> FindToastsOf(const config::QuestTemplate& quest, const PlayerHud& hud) {
  return hud.NotificationsToaster().GetActiveOrQueuedToasts([&quest](const Toast& toast) {
    const auto* item = toast.Object().Get<QuestItem>();
    return item && item->Quest() && item->Quest()->id == quest.id;
  });
}

}  // namespace

void ShowQuestToast(const config::QuestTemplate& quest) {
  PlayerHud* hud = PlayerHud::Find();
  if (!hud || User().Quests().IsQuestCompleted(quest.id) || TopQuestButton::Shows(quest)) return;
  const auto present = FindToastsOf(quest, *hud);
  Toast& toast = present.empty()
                     ? hud->NotificationsToaster().ScheduleToast(
                           Service<Assets>().Load<ObjectTemplate>("ui/home/quests/toast"),
                           Data().UIConfig().questNotificationDelay)
                     : *present.front();
  toast.Object().Get<QuestItem>()->Setup(quest);
}

void RemoveQuestToast(const config::QuestTemplate& quest) {
  const PlayerHud* hud = PlayerHud::Find();
  if (!hud) return;
  for (Toast* toast : FindToastsOf(quest, *hud)) toast->Remove();
}

}  // namespace vorn
