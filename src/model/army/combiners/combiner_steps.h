// What the steps with a combiner do to the user: each is paid for and then taken. Those that finish
// one cost what the time left is worth, nothing once it is due, and give that price.
#pragma once

#include <optional>

#include "foundation/time/date_time.h"
#include "records/config/values.h"
#include "records/forward.h"

namespace vorn {

class Combiner;
class UserProfile;

namespace CombinerSteps {

// Whether each could begin now. Otherwise it costs nothing, and nothing happens.
bool CanUnlock(const Combiner& combiner);
bool CanLevelUp(const Combiner& combiner);
bool CanRankUp(const Combiner& combiner);
bool CanActivate(const Combiner* combiner);  // false for null

void StartUnlock(UserProfile& user, const Combiner& combiner, DateTime now);
config::Resource FinishUnlock(UserProfile& user, const Combiner& combiner, DateTime now);

void StartLevelUp(UserProfile& user, const Combiner& combiner, DateTime now);
config::Resource FinishLevelUp(UserProfile& user, const Combiner& combiner, DateTime now);
void StartRankUp(UserProfile& user, const Combiner& combiner, DateTime now);
config::Resource FinishRankUp(UserProfile& user, const Combiner& combiner, DateTime now);

// Gives what was paid; nothing when the offer has no price. `combiner` may be null.
std::optional<config::Resource> Activate(UserProfile& user,
                                         const config::CombinerActivationTemplate& activation,
                                         const Combiner* combiner, DateTime now);

}  // namespace CombinerSteps

}  // namespace vorn
