// The game config in the classes that protoc makes, apart from ours: the two can't be included into
// one file.
#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>

class ProtobufConfig {
 public:
  ProtobufConfig();
  ~ProtobufConfig();

  bool Decode(std::string_view bytes);
  std::string Encode() const;

 private:
  struct Data;
  std::unique_ptr<Data> data_;
};
