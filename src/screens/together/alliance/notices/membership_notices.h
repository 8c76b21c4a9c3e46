// Tells the player in a dialog what becomes of his own membership: that an alliance has taken him
// in or turned him down, given him another role or thrown him out.
#pragma once

#include <string>

namespace vorn {

class Alliance;
class Session;

void ConnectMembershipNotices(Session& session);

// ---- For what he does himself, once he is at home and free ----

// It has taken his application, and may have answered by then.
void TellOfRequest(const Alliance& alliance);
// He has founded the one that he is in.
void TellOfFounding();
// Leaves his alliance; a king names his successor.
void LeaveAndTell(const std::string& successorKing = {});

}  // namespace vorn
