// The order in which people expect ids: "step-2" before "step-10", without regard to case.
#pragma once

#include <compare>
#include <string_view>

namespace vorn {

// Leading zeros of a number make no difference.
std::weak_ordering NaturalSortCompare(std::string_view a, std::string_view b);

}  // namespace vorn
