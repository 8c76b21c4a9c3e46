// What the small values that many config records share mean.
#pragma once

#include "foundation/math/vector3.h"
#include "records/box.h"
#include "records/config/enums.h"
#include "records/config/values.h"

namespace vorn {

// For IntRange and FloatRange: one from 0 to 0 counts as none.
template <class Range>
bool HasRange(const veskel::Box<Range>& range) {
  return range && (range->min != 0 || range->max != 0);
}

// As a condition on a state.
inline bool MatchesBooleanOrDontCare(bool value, config::BooleanOrDontCare requirement) {
  switch (requirement) {
    case config::BooleanOrDontCare::DontCare:
      return true;
    case config::BooleanOrDontCare::True:
      return value;
    case config::BooleanOrDontCare::False:
      return !value;
  }
  return false;
}

// As an instruction to change a state.
inline bool NewValueIfWeCare(bool currentValue, config::BooleanOrDontCare newValue) {
  return newValue == config::BooleanOrDontCare::DontCare
             ? currentValue
             : newValue == config::BooleanOrDontCare::True;
}

inline Vector3 ToMavelVector(const config::Vector3f& vector) {
  return {vector.x, vector.y, vector.z};
}

}  // namespace vorn
