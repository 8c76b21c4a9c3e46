/*
 * Checks the byte layout of frames and the cutting of a stream into them, against bytes put
 * together here or encoded by Protocol Buffers, so that a mistake shared by writer and reader
 * still shows. A frame is a four-byte big-endian length and a body; the body is a second such
 * length, the header and then the payload. The writers give whole frames, while the readers take a
 * body alone, as FrameSplitter hands it out. A length that can't be right, a broken header or bad
 * gzip data has to end in a FrameError.
 */
#include "net/transport/frames.h"

#include <google/protobuf/io/coded_stream.h>
#include <google/protobuf/io/gzip_stream.h>
#include <google/protobuf/io/zero_copy_stream_impl_lite.h>
#include <gtest/gtest.h>
#include <netinet/in.h>

#include "records/support/text_records.h"
#include "system/compression/gzip.h"

namespace vorn {
namespace {

using network::ClientServerMessageHeader;
using network::ServerClientMessageHeader;

// 300 becomes 00 00 01 2C. The number is cut to 32 bits, so 0xFFFFFFFF can stand for the -1 that a
// signed reader sees.
std::string BigEndian(size_t number) {
  const uint32_t swapped = htonl(static_cast<uint32_t>(number));
  return std::string(reinterpret_cast<const char*>(&swapped), sizeof swapped);
}

std::string BodyOf(const std::string& header, const std::string& payload = "") {
  return BigEndian(header.size()) + header + payload;
}

std::string Framed(const std::string& body) {
  return BigEndian(body.size()) + body;
}

std::string PackedByProtocolBuffers(const std::string& bytes) {
  namespace io = google::protobuf::io;
  std::string packed;
  io::StringOutputStream target(&packed);
  io::GzipOutputStream gzip(&target);
  // The temporary coded stream dies with this statement and gives its unused buffer back to gzip.
  // Close must come after that, as it writes the end of the gzip data, which would otherwise be
  // absent from the returned string.
  io::CodedOutputStream(&gzip).WriteString(bytes);
  gzip.Close();
  return packed;
}

// TextToBytes has Protocol Buffers encode the text.
TEST(Frames, AreWrittenAsProtocolBuffersWouldWriteTheirHeaders) {
  ClientServerMessageHeader request;
  request.version = "1.2";
  request.service = "gameservice";
  request.tokenid = "BatchReq-1-000";
  request.authentication = "ticket";
  request.supportsCompression = true;
  request.platform = network::Platform::ANDROID;
  request.shard = -1;
  const std::string requestHeader = TextToBytes(ClientServerMessageHeader::kType, R"(
      version: "1.2" service: "gameservice" tokenid: "BatchReq-1-000" authentication: "ticket"
      supportsCompression: true platform: Platform_ANDROID shard: -1)");
  const std::string payload(70'000, 'x');  // its length needs three bytes
  EXPECT_EQ(WriteRequestFrame(request, payload), Framed(BodyOf(requestHeader, payload)));
  EXPECT_TRUE(veskel::Equal(ReadRequestFrame(BodyOf(requestHeader)).header, request));

  ServerClientMessageHeader reply;
  reply.tokenid = "ping";
  reply.newversion.Ensure();
  const std::string replyHeader = TextToBytes(ServerClientMessageHeader::kType, R"(
      version: "" timestamp: 0 tokenid: "ping"
      newversion { latestVersion: "" forcedUpgrade: false })");
  EXPECT_EQ(WriteReplyFrame(reply, ""), Framed(BodyOf(replyHeader)));
}

TEST(Frames, AReplyIsUnpackedOnlyIfItsHeaderSaysSo) {
  const std::string packed = PackedByProtocolBuffers("the payload");
  const auto read = [&](const std::string& header) {
    return ReadReplyFrame(BodyOf(TextToBytes(ServerClientMessageHeader::kType, header), packed));
  };

  // Without the flag the gzip bytes come out as they went in: the reader goes by the header, not
  // by the look of the payload. A header that names no status reads as GW_OK.
  const NetworkResponse plain = read(R"(tokenid: "a")");
  EXPECT_EQ(plain.header.status, network::GatewayStatus::GW_OK);
  EXPECT_EQ(plain.payload, packed);

  const NetworkResponse unpacked = read(R"(
      timestamp: 1700000000000 tokenid: "a" status: GatewayStatus_GW_REDIRECT compressed: true
      messages { text: "hello" expiry: 1 } redirectHost: "there" redirectPort: 8443)");
  EXPECT_EQ(unpacked.payload, "the payload");
  EXPECT_EQ(unpacked.header.status, network::GatewayStatus::GW_REDIRECT);
  EXPECT_EQ(unpacked.header.redirectHost, "there");
  EXPECT_EQ(unpacked.header.redirectPort, 8443);
}

TEST(Frames, BadBodiesAreRefused) {
  const std::string compressed = TextToBytes(ServerClientMessageHeader::kType, "compressed: true");
  // The lengths are wrong in three ways: three bytes can't hold a four-byte length, 0xFFFFFFFF is
  // -1, and 4 promises one byte more than "abc" has. In the broken header, 0x1a opens field 3 as
  // length-delimited and 0x7f promises 127 bytes, but none follow. The last body is small itself
  // and passes the limit only while it is unpacked.
  const std::pair<const char*, std::string> cases[] = {
      {"no header length", "abc"},
      {"a negative one", BigEndian(0xFFFFFFFF) + "abc"},
      {"one beyond the end", BigEndian(4) + "abc"},
      {"a header that isn't one", BodyOf("\x1a\x7f")},
      {"no gzip", BodyOf(compressed, "plain")},
      {"a gzip bomb", BodyOf(compressed, Gzip(std::string(kMaxFrameBytes + 1, '\0')))},
  };
  for (const auto& [what, body] : cases) EXPECT_THROW(ReadReplyFrame(body), FrameError) << what;
}

TEST(FrameSplitter, FindsTheFramesWhereverTheStreamIsCut) {
  const std::vector<std::string> bodies = {"first", "", std::string(300, 'x')};
  const std::string stream = Framed(bodies[0]) + Framed(bodies[1]) + Framed(bodies[2]);
  // The stream has 9 + 4 + 304 = 317 bytes, so the pieces range from single bytes, which cut even
  // the lengths, to all three frames at once. The inner loop must drain the splitter, since one
  // piece can complete several frames. An empty body counts as found, as the loop tests the
  // optional and not the string.
  for (size_t pieceSize = 1; pieceSize <= stream.size(); ++pieceSize) {
    FrameSplitter splitter;
    std::vector<std::string> found;
    for (size_t at = 0; at < stream.size(); at += pieceSize) {
      splitter.Append(stream.substr(at, pieceSize));
      while (const auto body = splitter.NextBody()) found.push_back(*body);
    }
    ASSERT_EQ(found, bodies) << pieceSize;
  }
}

TEST(FrameSplitter, RefusesALengthThatIsNegativeOrTooLarge) {
  // 0x80000000 is the lowest negative number in 32 signed bits. No body follows either length, so
  // the refusal has to come from the length alone, before anything is gathered for it.
  for (const size_t length : {kMaxFrameBytes + 1, size_t{0x80000000}}) {
    FrameSplitter splitter;
    splitter.Append(BigEndian(length));
    EXPECT_THROW(splitter.NextBody(), FrameError);
  }
}

}  // namespace
}  // namespace vorn
