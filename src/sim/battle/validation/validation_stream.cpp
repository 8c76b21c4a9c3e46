#include "sim/battle/validation/validation_stream.h"

#include <fmt/format.h>

#include <algorithm>
#include <condition_variable>
#include <istream>
#include <map>
#include <mutex>
#include <optional>
#include <ostream>
#include <thread>
#include <vector>

#include "foundation/codec/proto_input.h"
#include "foundation/text/utf8.h"
#include "records/bounded_read.h"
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
  bool bare = false;             // without a length
};

struct Answer {
  std::string bytes;
  std::string complaint;  // a line, or empty
  bool bare = false;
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

// A request opens with its type: the byte 8 for field 1, and a small number. Read as a length and a
// message, these two would give a field 0, which no message has.
constexpr char kTypeField = 8;
constexpr uint32_t kBattleField = 100;

bool BeginsBareRequest(uint64_t length, std::istream& rest) {
  return length == kTypeField && rest.peek() >= 0 && rest.peek() < 8;
}

void ReadBare(std::istream& rest, Request& request) {
  request.bare = true;
  request.bytes = kTypeField + ReadUpTo(rest, kMaxValidatorRequestBytes);
  if (request.bytes.size() > kMaxValidatorRequestBytes) request.defect = kTooLarge;
}

// False when there is no telling where the next one begins.
bool ReadRequest(std::istream& in, Request& request) {
  const std::optional<uint64_t> length = ReadLength(in);
  if (!length) return false;
  if (request.number == 0 && BeginsBareRequest(*length, in)) {
    ReadBare(in, request);
    return !in.bad();
  }
  if (*length > kMaxValidatorRequestBytes) {
    request.defect = kTooLarge;
    const auto toSkip = static_cast<std::streamsize>(*length);
    return in.ignore(toSkip).gcount() == toSkip;
  }
  request.bytes = ReadUpTo(in, *length);
  return request.bytes.size() == *length;
}

// ---- One request ----

// As protoc writes them one behind the other: they read as one, with the last one's battle.
bool AreSeveral(std::string_view bareRequests) {
  veskel::ProtoInput input(bareRequests);
  int battles = 0;
  while (const uint32_t field = input.ReadFieldHeader()) {
    if (field == kBattleField) ++battles;
    input.Skip();
  }
  return battles > 1;
}

validator::ReqValidateBattle Decode(const Request& request, const ValidationLimits& limits) {
  const auto refuse = [](std::string_view why) {
    return ValidatorException(ValidatorStatus::BadRequest, std::string(why));
  };
  if (!request.defect.empty()) throw refuse(request.defect);
  validator::ValidatorRequest envelope;
  veskel::ReadWithin(envelope, request.bytes, limits.maxDecodedBytes);
  if (request.bare && AreSeveral(request.bytes)) {
    throw refuse("Several requests in a row need their lengths before them.");
  }
  if (envelope.type != validator::ValidatorReqRepType::ValidateBattle) {
    throw refuse(fmt::format("Its type is {}, and only 1 (ValidateBattle) is known.",
                             static_cast<uint32_t>(envelope.type)));
  }
  if (!envelope.validateBattle) throw refuse("The request holds no battle to validate.");
  return std::move(*envelope.validateBattle);
}

// What quotes a request must not let it write lines of its own.
std::string AsLine(const std::string& complaint) {
  return WithoutControlCharacters(complaint) + '\n';
}

// Encoding takes memory, too, and so it can fail like the rest.
Answer Respond(BattleValidator& validator, const Request& request) {
  std::string name = fmt::format("request {}", request.number + 1);
  validator::ValidatorResponse response;
  try {
    const validator::ReqValidateBattle battle = Decode(request, validator.Limits());
    if (battle.battleResult && !battle.battleResult->battleId.empty()) {
      name += fmt::format(" (battle \"{:.80}\")", battle.battleResult->battleId);
    }
    std::vector<std::string> doubts;
    response.validateBattle = validator.Validate(battle, &doubts);
    if (doubts.empty()) return {veskel::ToBytes(response), {}, request.bare};
    const std::string remark = fmt::format("{}: {}", name, fmt::join(doubts, " "));
    return {veskel::ToBytes(response), AsLine(remark), request.bare};
  } catch (const std::exception& failure) {
    response.validateBattle = validator::RespValidateBattle{.hostname = validator.Hostname()};
    return {veskel::ToBytes(response), AsLine(name + ": " + failure.what()), request.bare};
  }
}

void WriteLength(std::ostream& out, size_t length) {
  for (; length >= 0x80; length >>= 7) out.put(static_cast<char>(length | 0x80));
  out.put(static_cast<char>(length));
}

bool Write(const ValidationStreams& streams, const Answer& answer) {
  if (!answer.complaint.empty()) streams.complaints << answer.complaint << std::flush;
  if (!answer.bare) WriteLength(streams.responses, answer.bytes.size());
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
  Served Outcome() const {
    if (outputBroken_) return Served::ResponsesNotWritten;
    return inputBroken_ ? Served::RequestsBrokeOff : Served::All;
  }

 private:
  std::optional<Request> ReadNext() {
    const std::lock_guard lock(reading_);
    std::istream& in = streams_.requests;
    if (inputBroken_ || wasBare_ || !WaitForRoom(read_)) return {};
    if (in.peek() == std::istream::traits_type::eof()) {
      inputBroken_ = in.bad();
      return {};
    }
    Request request{read_++};
    inputBroken_ = !ReadRequest(in, request);
    wasBare_ = request.bare;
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
      if (!Write(streams_, due.mapped())) outputBroken_ = true;
      ++written_;
    }
    answered_.notify_one();
  }

  BattleValidator& validator_;
  const ValidationStreams& streams_;
  const size_t lookAhead_;

  std::mutex reading_;  // guards the next three; taken before `writing_`
  size_t read_ = 0;
  bool inputBroken_ = false;
  bool wasBare_ = false;

  std::mutex writing_;  // guards what follows
  std::condition_variable answered_;
  std::map<size_t, Answer> waiting_;  // for those before them
  size_t written_ = 0;
  bool outputBroken_ = false;
};

}  // namespace

Served ServeValidations(BattleValidator& validator, const ValidationStreams& streams,
                        unsigned threads) {
  Server server(validator, streams, std::max(threads, 1u) * kLookAhead);
  {
    std::vector<std::jthread> others;
    for (unsigned i = 1; i < threads; ++i) others.emplace_back([&] { server.Work(); });
    server.Work();
  }
  return server.Outcome();
}

}  // namespace vorn
