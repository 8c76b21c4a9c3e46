#include "sim/battle/validation/validation_stream.h"

#include <fmt/core.h>

#include <algorithm>
#include <condition_variable>
#include <istream>
#include <map>
#include <mutex>
#include <optional>
#include <ostream>
#include <thread>
#include <vector>

#include "records/net/validator.h"
#include "records/record.h"
#include "sim/battle/validation/battle_validator.h"

namespace vorn {
namespace {

// For each thread, how many requests may be read beyond the oldest that isn't answered yet.
constexpr size_t kLookAhead = 8;

constexpr std::string_view kTooLarge = "The request is too large.";

struct Request {
  size_t number = 0;  // from 0
  std::string bytes = {};
  std::string_view defect = {};  // why there are no bytes to go by
};

struct Answer {
  std::string bytes;
  std::string complaint;  // empty: it has a result
};

// ---- Framing ----

// Up to so many; the memory grows with what really comes.
std::string ReadUpTo(std::istream& in, size_t count) {
  constexpr size_t kChunk = 64 << 10;
  std::string bytes;
  while (in && bytes.size() < count) {
    const size_t had = bytes.size();
    bytes.resize(std::min(count, had + kChunk));
    in.read(&bytes[had], static_cast<std::streamsize>(bytes.size() - had));
    bytes.resize(had + static_cast<size_t>(in.gcount()));
  }
  return bytes;
}

// None for one that is cut off or has more than five bytes.
std::optional<uint64_t> ReadLength(std::istream& in) {
  uint64_t length = 0;
  for (int shift = 0; shift < 35; shift += 7) {
    const int byte = in.get();
    if (!in) break;
    length |= static_cast<uint64_t>(byte & 0x7F) << shift;
    if (byte < 0x80) return length;
  }
  return {};
}

// False when there is no telling where the next one begins.
bool ReadDelimited(std::istream& in, Request& request) {
  const std::optional<uint64_t> length = ReadLength(in);
  if (!length) return false;
  if (*length > kMaxValidatorRequestBytes) {
    request.defect = kTooLarge;
    const auto toSkip = static_cast<std::streamsize>(*length);
    return in.ignore(toSkip).gcount() == toSkip;
  }
  request.bytes = ReadUpTo(in, *length);
  return request.bytes.size() == *length;
}

// ---- One request ----

validator::RespValidateBattle Validate(BattleValidator& validator, const Request& request) {
  const auto refuse = [](std::string_view why) {
    return ValidatorException(ValidatorStatus::BadRequest, std::string(why));
  };
  if (!request.defect.empty()) throw refuse(request.defect);
  bool truncated = false;
  const auto envelope = veskel::FromBytes<validator::ValidatorRequest>(request.bytes, &truncated);
  if (truncated) throw refuse("The request is cut off.");
  if (!envelope.validateBattle) throw refuse("The request holds no battle to validate.");
  return validator.Validate(*envelope.validateBattle);
}

// A reason may quote the request, which must not get to write lines of its own.
std::string OnOneLine(std::string text) {
  std::replace_if(
      text.begin(), text.end(), [](unsigned char c) { return c < ' '; }, ' ');
  return text;
}

Answer Respond(BattleValidator& validator, const Request& request) {
  validator::ValidatorResponse response;
  std::string complaint;
  try {
    response.validateBattle = Validate(validator, request);
  } catch (const std::exception& failure) {
    response.validateBattle.Ensure().hostname = validator.Hostname();
    complaint = fmt::format("request {}: {}\n", request.number + 1, OnOneLine(failure.what()));
  }
  return {veskel::ToBytes(response), std::move(complaint)};
}

bool Write(const ValidationStreams& streams, const Answer& answer) {
  if (!answer.complaint.empty()) streams.complaints << answer.complaint << std::flush;
  return !(streams.responses << answer.bytes << std::flush).fail();
}

// ---- Many ----

// Each thread reads a request, answers it, and writes whichever answers are due by then. So an
// answer never waits for the next request to come.
class Server {
 public:
  Server(BattleValidator& validator, const ValidationStreams& streams, size_t lookAhead)
      : validator_(validator), streams_(streams), lookAhead_(lookAhead) {}

  void Work() {
    while (const std::optional<Request> request = ReadNext()) {
      Deliver(request->number, Respond(validator_, *request));
    }
  }

  // Once all threads have ended.
  bool Succeeded() const { return !inputBroken_ && !outputBroken_; }

 private:
  std::optional<Request> ReadNext() {
    const std::lock_guard lock(reading_);
    std::istream& in = streams_.requests;
    if (inputBroken_ || !WaitForRoom(read_)) return {};
    if (in.peek() == std::istream::traits_type::eof()) {
      inputBroken_ = in.bad();
      return {};
    }
    Request request{read_++};
    inputBroken_ = !ReadDelimited(in, request);
    if (inputBroken_) request.defect = "The stream breaks off in it, or its length is damaged.";
    return request;
  }

  // False when nobody takes answers any more.
  bool WaitForRoom(size_t number) {
    std::unique_lock lock(writing_);
    answered_.wait(lock, [&] { return number < written_ + lookAhead_; });
    return !outputBroken_;
  }

  void Deliver(size_t number, Answer answer) {
    const std::lock_guard lock(writing_);
    waiting_.emplace(number, std::move(answer));
    while (const auto due = waiting_.extract(written_)) {
      WriteLength(streams_.responses, due.mapped().bytes.size());
      if (!Write(streams_, due.mapped())) outputBroken_ = true;
      ++written_;
    }
    answered_.notify_one();
  }

  BattleValidator& validator_;
  const ValidationStreams& streams_;
  const size_t lookAhead_;

  std::mutex reading_;  // guards the next two; taken before `writing_`
  size_t read_ = 0;
  bool inputBroken_ = false;

  std::mutex writing_;  // guards what follows
  std::condition_variable answered_;
  std::map<size_t, Answer> waiting_;  // for those before them
  size_t written_ = 0;
  bool outputBroken_ = false;
};

}  // namespace

void WriteLength(std::ostream& out, size_t length) {
  for (; length >= 0x80; length >>= 7) out.put(static_cast<char>(length | 0x80));
  out.put(static_cast<char>(length));
}

bool ServeValidations(BattleValidator& validator, const ValidationStreams& streams,
                      unsigned threads) {
  Server server(validator, streams, std::max(threads, 1u) * kLookAhead);
  {
    std::vector<std::jthread> others;
    for (unsigned i = 1; i < threads; ++i) others.emplace_back([&] { server.Work(); });
    server.Work();
  }
  return server.Succeeded();
}

// A request opens with its type, field 1 with the value 1. Read as a length and a message, these
// two bytes would give a field 0, which no message has.
bool HoldsBareRequest(std::istream& requests) {
  const bool bare = ReadUpTo(requests, 2) == "\x08\x01";
  requests.clear();
  requests.seekg(0);
  return bare;
}

bool ServeBareRequest(BattleValidator& validator, const ValidationStreams& streams) {
  Request request{.bytes = ReadUpTo(streams.requests, kMaxValidatorRequestBytes + 1)};
  if (request.bytes.size() > kMaxValidatorRequestBytes) request.defect = kTooLarge;
  return Write(streams, Respond(validator, request));
}

}  // namespace vorn
