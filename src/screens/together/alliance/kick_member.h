// A tap on a member of an alliance: a visit, and for whoever may do so, throwing him out.
#pragma once

namespace vorn {

class AllianceMember;

void AskToVisitOrKick(AllianceMember& member);

}  // namespace vorn
