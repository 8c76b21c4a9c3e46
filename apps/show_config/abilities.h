// What abilities, techniques and effects do, in a few words.
#pragma once

#include <string>

#include "records/forward.h"

namespace vorn {

// "58-66 blade damage, range 0.8, every 0.8 s, then stunned".
std::string Describe(const config::AbilityTemplate& ability);

// "1400-2200", or one number when both are the same.
std::string DescribeRange(float min, float max);

}  // namespace vorn
