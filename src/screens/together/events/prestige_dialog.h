// Tells the user that he has climbed an event's milestones to the top, and begins anew.
#pragma once

namespace vorn {

// For when he is at home: once for each round that he hasn't been told of.
void CheckForPrestigeAndShow();

}  // namespace vorn
