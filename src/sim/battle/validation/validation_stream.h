// The validator behind a pipe: ValidatorRequests in, a ValidatorResponse out for each, in the same
// order. A request that can't be validated gets one without a result, and a line that says why. One
// that names what the config lacks has a result, and a line, too.
#pragma once

#include <cstddef>
#include <iosfwd>

namespace vorn {

class BattleValidator;

struct ValidationStreams {
  std::istream& requests;
  std::ostream& responses;
  std::ostream& complaints;
};

inline constexpr size_t kMaxValidatorRequestBytes = 16 << 20;

enum class Served {
  All,
  RequestsBrokeOff,  // in the middle of one, or they could not be read
  ResponsesNotWritten,
};

// Each message is preceded by its length as a varint. `threads` battles run at once, and each
// response is flushed as soon as those before it are. Goes on to the end of the requests. These may
// also be a single one without a length, which is answered likewise.
Served ServeValidations(BattleValidator& validator, const ValidationStreams& streams,
                        unsigned threads);

}  // namespace vorn
