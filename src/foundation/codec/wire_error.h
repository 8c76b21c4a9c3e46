// What the codec throws when bytes can't be decoded: damaged or hostile data, never a missing
// field. Callers that read stored or downloaded data catch it and fall back.
#pragma once

#include <stdexcept>

namespace veskel {

class WireError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

}  // namespace veskel
