// The player applies to an alliance. To an open one he belongs soon after; others answer him.
#pragma once

namespace vorn {

class Alliance;

// Checks and asks first, and closes all dialogs when he means it. The alliance is the registry's.
void AskToJoinAlliance(Alliance& alliance);

}  // namespace vorn
