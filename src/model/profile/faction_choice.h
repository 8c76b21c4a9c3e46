// The user picks a faction, and later keeps it or swaps it for its rival. With a new faction he
// gets the troops that it begins with, in the place of all that he had.
#pragma once

#include "records/forward.h"

namespace vorn {

class UserProfile;

void SelectFaction(UserProfile& user, const config::FactionConfig& faction);
void ConfirmFaction(UserProfile& user, bool swap);

}  // namespace vorn
