// Tells the player at home that a quest has progressed, unless the HUD's button shows that one.
#pragma once

#include "records/forward.h"

namespace vorn {

void ShowQuestToast(const config::QuestTemplate& quest);
void RemoveQuestToast(const config::QuestTemplate& quest);  // it is claimed

}  // namespace vorn
