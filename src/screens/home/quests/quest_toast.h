// Tells the player at home that a quest has progressed, unless the HUD's button shows that one.
#pragma once

#include "records/forward.h"

namespace vorn {

void ShowQuestToast(const config::QuestTemplate& quest);
// It is claimed, or the button shows it now.
void RemoveQuestToast(const config::QuestTemplate& quest);

}  // namespace vorn
