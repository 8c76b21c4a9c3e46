/*
 * Keeps protoc's GameConfig inside an opaque struct, so that game.pb.h is included here alone;
 * Encode writes the message that Decode last filled.
 */
#include "protobuf_config.h"

#include "config/game.pb.h"

struct ProtobufConfig::Data {
  com::tavrin::vorn::config::GameConfig config;
};

ProtobufConfig::ProtobufConfig() : data_(new Data) {}
// Defined here, where Data is complete, because unique_ptr can't delete an incomplete type.
ProtobufConfig::~ProtobufConfig() = default;

bool ProtobufConfig::Decode(std::string_view bytes) {
  return data_->config.ParseFromArray(bytes.data(), static_cast<int>(bytes.size()));
}

std::string ProtobufConfig::Encode() const {
  return data_->config.SerializeAsString();
}
