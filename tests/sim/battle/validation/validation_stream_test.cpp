/*
 * Feeds ServeValidations from string streams and checks its answers, its complaints and the value
 * it returns. Bare makes the bytes of one request, Framed puts their length before them, and IdsOf
 * takes the answers apart again into battle ids, so that a whole run can be compared with one
 * list. A request that can't be played still has its place in that list, as "-". The fixture's
 * output streams keep their text from one Serve to the next, so a test that reads the answers of a
 * later run empties `out` first.
 */
#include "sim/battle/validation/validation_stream.h"

#include <google/protobuf/io/coded_stream.h>
#include <gtest/gtest.h>

#include <atomic>
#include <functional>
#include <sstream>
#include <thread>

#include "foundation/logging/captured_log.h"
#include "sim/battle/validation/battle_validator.h"
#include "sim/support/small_battle.h"

namespace vorn {
namespace {

namespace io = google::protobuf::io;

using Ids = std::vector<std::string>;

// A battle that takes `ticks`, unless it is won first.
std::string Bare(const std::string& battleId, uint32_t ticks = 1) {
  validator::ValidatorRequest request{validator::ValidatorReqRepType::ValidateBattle,
                                      SmallRequest()};
  model::BattleResultTO& result = *request.validateBattle->battleResult;
  result.battleId = battleId;
  // The end is counted from tick 40: the default of 1 gives an end at tick 41, and 3000 gives one
  // at tick 3040.
  result.replay->inputs.push_back(EndAt(40 + ticks));
  return veskel::ToBytes(request);
}

// A varint holds seven bits of the number in a byte, so 64 bits need at most ten bytes. Lengths up
// to 127 take one byte; 300 takes two.
std::string Framed(const std::string& bytes) {
  uint8_t length[10];
  uint8_t* end = io::CodedOutputStream::WriteVarint64ToArray(bytes.size(), length);
  return std::string(length, end) + bytes;
}

// "-" for a response without a result.
std::string IdOf(const std::string& bytes) {
  // The response must hold a validateBattle even when the request was refused, as it is read here
  // without a check.
  const auto response = veskel::FromBytes<validator::ValidatorResponse>(bytes);
  const auto& result = response.validateBattle->battleResult;
  return result ? result->battleId : "-";
}

Ids IdsOf(const std::string& stream) {
  io::CodedInputStream in(reinterpret_cast<const uint8_t*>(stream.data()),
                          static_cast<int>(stream.size()));
  Ids ids;
  std::string bytes;
  // Stops at the end of the stream, but also at a damaged length or a message that is cut short.
  // Such an answer is missing from the list, so comparing the whole list reveals it.
  for (int length; in.ReadVarintSizeAsInt(&length) && in.ReadString(&bytes, length);) {
    ids.push_back(IdOf(bytes));
  }
  return ids;
}

// The order of the members matters: the validator is built from `data`, and the log is there
// before both.
class ValidationStream : public testing::Test {
 protected:
  Served Serve(const std::string& requests, unsigned threads) {
    std::istringstream in(requests);
    return ServeValidations(validator, {in, out, complaints}, threads);
  }

  CapturedLog log;
  const GameData data{SmallConfig()};
  BattleValidator validator{data};
  std::ostringstream out, complaints;
};

TEST_F(ValidationStream, AnswersInOrderThoughLaterBattlesEndSooner) {
  std::string requests;
  Ids expected;
  for (int i = 0; i < 50; ++i) {
    expected.push_back(std::to_string(i));
    // Battles 0 and 45 are long and the rest short. With four threads, others can finish while
    // number 0 is still being played, and their answers have to wait for it.
    requests += Framed(Bare(expected.back(), i % 45 == 0 ? 3000 : 1));
  }
  EXPECT_EQ(Serve(requests, 4), Served::All);
  EXPECT_EQ(IdsOf(out.str()), expected);
  EXPECT_EQ(complaints.str(), "");
}

TEST_F(ValidationStream, SaysWhatIsWrongWithARequestAndGoesOn) {
  using Envelope = validator::ValidatorRequest;
  // Starts from a good request, changes one thing in it and encodes it again, so that the
  // complaint can only come from that change.
  const auto spoilt = [](const std::function<void(Envelope&)>& spoil) {
    auto request = veskel::FromBytes<Envelope>(Bare("x"));
    spoil(request);
    return veskel::ToBytes(request);
  };
  // The bytes of a request and a part of the complaint expected for it. Control characters in a
  // name from the request come out as one space apiece, so a line break in it can't split a
  // complaint into two lines.
  const std::pair<std::string, std::string> cases[] = {
      {"", ": Its type is 0"},
      {spoilt([](Envelope& r) { r.type = validator::ValidatorReqRepType{7}; }), ": Its type is 7"},
      {spoilt([](Envelope& r) { r.validateBattle = nullptr; }), ": The request holds no battle"},
      {"\x0c",
       ": This is no ValidatorRequest, or it is damaged or cut off: decoding fails at byte 1 of 1"},
      {std::string("\xa2\x06\x02\x08\x01"), "at byte 4 of 5, in validateBattle.battleResult "},
      {spoilt(
           [](Envelope& r) { r.validateBattle->battleResult->attackerFaction = "a\nb\x1b\u009b"; }),
       " (battle \"x\"): The config has no faction \"a b  \"."},
      {spoilt([](Envelope& r) { r.validateBattle->config.Ensure().requirements.resize(10'000); }),
       ": The ValidatorRequest would take more than 100000 bytes of memory"},
      {std::string(kMaxValidatorRequestBytes + 1, 'x'), ": The request is too large."},
  };
  std::string requests;
  for (const auto& [bytes, why] : cases) requests += Framed(bytes);
  // A good request follows the bad ones and must still be answered.
  std::istringstream in(requests + Framed(Bare("b")));
  // The limit is lowered to 100000 bytes so that the request with 10000 requirements goes beyond
  // it.
  BattleValidator frugal(data, {.limits = {.maxDecodedBytes = 100'000}});
  EXPECT_EQ(ServeValidations(frugal, {in, out, complaints}, 2), Served::All);

  Ids expected(std::size(cases), "-");
  expected.push_back("b");
  EXPECT_EQ(IdsOf(out.str()), expected);
  std::istringstream lines(complaints.str());
  std::string line;
  // Complaints come one to a line in the order of the requests, and their numbers start at 1.
  for (size_t i = 0; i < std::size(cases); ++i) {
    std::getline(lines, line);
    EXPECT_TRUE(line.starts_with("request " + std::to_string(i + 1))) << line;
    EXPECT_NE(line.find(cases[i].second), std::string::npos) << line;
  }
}

// None of these differences stops the battle: the answer still carries its result, and what may
// have changed the outcome is gathered in a single complaint.
TEST_F(ValidationStream, TellsWhyABattleMayHaveEndedOtherwise) {
  auto request = veskel::FromBytes<validator::ValidatorRequest>(Bare("x"));
  request.validateBattle->villageLayout->entities.front().entityId = "castel-1";
  request.validateBattle->battleResult->replay->troops.front().troopConfigId = "t.mal";
  request.validateBattle->battleResult->replay->configVersion = 7;
  request.validateBattle->battleResult->replay->boostsUsed = {"rain"};
  // The request brings its own config, which knows the boost "rain". That leaves the missing
  // castle level as the thing to say about the boost.
  request.validateBattle->config = SmallConfig("boosts { id: 'rain' boostLevels {} }");
  EXPECT_EQ(Serve(Framed(veskel::ToBytes(request)), 1), Served::All);
  EXPECT_EQ(IdsOf(out.str()), Ids{"x"});
  EXPECT_EQ(
      complaints.str(),
      "request 1 (battle \"x\"): The config lacks castel-1, t.mal. It was fought by version 7 "
      "of the battle config, not by 1: it may have ended otherwise. It lacks replay.roostLevel, "
      "the attacker's castle level, by which his boost is stronger.\n");
}

TEST_F(ValidationStream, TellsWhenAStreamBreaksOff) {
  const std::string whole = Framed(Bare("a"));
  // The stream ends right after the first byte, ends within the request, or goes on with a length
  // that has more bytes than a 32-bit number can fill. In the three cases the request before the
  // break is answered as usual and the break gets one answer without a result.
  for (const std::string& rest :
       {whole.substr(0, 1), whole.substr(0, 20), std::string(6, '\xff') + whole}) {
    out.str("");
    EXPECT_EQ(Serve(whole + rest, 2), Served::RequestsBrokeOff);
    EXPECT_EQ(IdsOf(out.str()), (Ids{"a", "-"}));
  }
  // From here on writing to `out` fails. The request itself is whole, so the return value must
  // blame the responses.
  out.setstate(std::ios::badbit);
  EXPECT_EQ(Serve(whole, 1), Served::ResponsesNotWritten);
}

TEST_F(ValidationStream, AnswersAPeerWhoWaitsForEachAnswer) {
  // Sends three requests, each only once the one before was answered and flushed.
  struct Peer : std::streambuf {
    // Called whenever the reader has used up what it was given. It holds the next request back
    // until there are as many flushes as requests sent, for 5000 waits of 2 ms at most. If the
    // answer doesn't come, the stream ends and the count of sent requests falls short, instead of
    // the test hanging.
    int underflow() override {
      for (int waited = 0; flushed < sent && waited < 5000; ++waited) {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
      }
      if (flushed < sent || sent == 3) return traits_type::eof();
      ++sent;
      setg(request.data(), request.data(), request.data() + request.size());
      return traits_type::to_int_type(request[0]);
    }
    // There is no buffer for writing, so the bytes of an answer end up here and are dropped.
    // Returning the byte reports success.
    int overflow(int byte) override { return byte; }
    int sync() override { return ++flushed, 0; }

    std::string request = Framed(Bare("a"));
    int sent = 0;
    // Atomic because the flush may come from another thread than the one that waits in underflow.
    std::atomic<int> flushed = 0;
  } peer;
  std::istream from(&peer);
  std::ostream to(&peer);
  EXPECT_EQ(ServeValidations(validator, {from, to, complaints}, 4), Served::All);
  EXPECT_EQ(peer.sent, 3);
}

// Without a length before the request, the answer has none either, so IdOf reads the output
// directly. Two bare requests in a row would decode as one merged message, as protobuf does with
// joined messages; they must be refused rather than played as a mixture.
TEST_F(ValidationStream, ASingleRequestNeedsNoLength) {
  EXPECT_EQ(Serve(Bare("a"), 2), Served::All);
  EXPECT_EQ(IdOf(out.str()), "a");
  out.str("");
  EXPECT_EQ(Serve(Bare("a") + Bare("b"), 2), Served::All);
  EXPECT_EQ(IdOf(out.str()), "-");
  EXPECT_EQ(complaints.str(),
            "request 1: Several requests in a row need their lengths before them.\n");
}

}  // namespace
}  // namespace vorn
