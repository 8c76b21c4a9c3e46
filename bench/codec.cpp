// How fast a game config of some 20 MB is read, written and linked, beside the classes that protoc
// makes of the same schema.
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <string>

#include "codec/protobuf_config.h"
#include "config_writer.h"
#include "records/record.h"

namespace {

using bench::GameConfig;

template <class Work>
void Measure(double& best, Work work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
  best = std::min(best, time.count());
}

[[noreturn]] void Fail(const char* why) {
  std::fprintf(stderr, "%s\n", why);
  std::exit(1);
}

}  // namespace

int main() {
  // Once through the codec: what happened to draw its default is then left out.
  const std::string bytes =
      veskel::ToBytes(veskel::FromBytes<GameConfig>(bench::ConfigWriter().Write()));
  double decode = 1e9, encode = 1e9, link = 1e9, theirDecode = 1e9, theirEncode = 1e9;
  for (int round = 0; round < 10; ++round) {
    std::string written;
    {
      GameConfig config;
      Measure(decode, [&] { config = veskel::FromBytes<GameConfig>(bytes); });
      Measure(encode, [&] { written = veskel::ToBytes(config); });
      if (written != bytes) Fail("our bytes differ from what was read");
      veskel::VeskelRoot root;
      root.Register(config);
      Measure(link, [&] { veskel::Link(config, root); });
    }
    ProtobufConfig peer;
    bool read = false;
    Measure(theirDecode, [&] { read = peer.Decode(bytes); });
    if (!read) Fail("protobuf can't read the config");
    Measure(theirEncode, [&] { written = peer.Encode(); });
    if (written.size() != bytes.size()) Fail("protobuf writes another size");
  }
  std::printf("codec.size_mb %.1f\n", static_cast<double>(bytes.size()) / 1e6);
  std::printf("codec.decode_ms %.1f\n", decode);
  std::printf("codec.encode_ms %.1f\n", encode);
  std::printf("codec.decode_vs_protobuf %.2f\n", theirDecode / decode);
  std::printf("codec.encode_vs_protobuf %.2f\n", theirEncode / encode);
  std::printf("codec.link_ms %.1f\n", link);
}
