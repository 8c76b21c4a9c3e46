// The validator behind a pipe: ValidatorRequests in, a ValidatorResponse out for each, in the same
// order. A request that can't be validated gets one without a result, and a line that says why.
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

// Each message is preceded by its length as a varint. `threads` battles run at once, and each
// response is flushed as soon as those before it are. Goes on to the end of the requests; false if
// that came in the middle of one, or if the responses could not be written.
bool ServeValidations(BattleValidator& validator, const ValidationStreams& streams,
                      unsigned threads);

// What precedes a message of so many bytes in either stream.
void WriteLength(std::ostream& out, size_t length);

// Whether the stream holds one request without a length before it. It must be seekable.
bool HoldsBareRequest(std::istream& requests);
// Answers that one, likewise without a length. False if the response could not be written.
bool ServeBareRequest(BattleValidator& validator, const ValidationStreams& streams);

}  // namespace vorn
