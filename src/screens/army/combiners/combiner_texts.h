// What the combiners' screens say in figures.
#pragma once

#include <cstdint>
#include <string>

#include "records/forward.h"

namespace vorn {

class Combiner;

namespace CombinerTexts {

std::string GetPower(const Combiner& combiner);  // "Power 310"
// Of what a new combiner deals.
int32_t GetDamagePercent(const config::CombinerLevelTemplate& level);
std::string InPercent(int32_t number);                                          // "110%"
std::string GetDuration(const config::CombinerActivationTemplate& activation);  // "2h"

}  // namespace CombinerTexts
}  // namespace vorn
