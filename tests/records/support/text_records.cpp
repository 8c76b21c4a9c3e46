/*
 * Turns a record written in protobuf text format into its encoded bytes. The .proto files below
 * the schema folder are imported into one descriptor pool; a call then finds its message type
 * there by package and name, builds a dynamic message for it and merges the text into that.
 */
#include "records/support/text_records.h"
#include "source_tree.h"

#include <fmt/core.h>
#include <google/protobuf/compiler/importer.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/io/tokenizer.h>
#include <google/protobuf/text_format.h>

#include <filesystem>
#include <memory>
#include <stdexcept>

namespace vorn {
namespace {

namespace pb = google::protobuf;

struct Schema {
  Schema() {
    const std::filesystem::path folder = SourceTree() / "schema";
    sources.MapPath("", folder);
    sources.MapPath("", ProtobufIncludes());
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
      if (file.path().extension() == ".proto") {
        // The importer takes paths relative to a mapped root, the same way an import statement
        // names a file, so a file reached both ways has one name in the pool.
        importer.Import(file.path().lexically_relative(folder));
      }
    }
  }

  pb::compiler::DiskSourceTree sources;
  // The members' order matters: the importer holds a pointer to the sources, and the message
  // factory, declared last, is destroyed before the pool whose descriptors it uses.
  pb::compiler::Importer importer{&sources, nullptr};
  pb::DynamicMessageFactory messages;
};

struct Mistakes : pb::io::ErrorCollector {
  void AddError(int line, int, const std::string& message) override {
    text += fmt::format("line {}: {}\n", line + 1, message);
  }

  std::string text;
};

}  // namespace

std::string TextToBytes(const veskel::RecordType& type, std::string_view text,
                        const std::string& addedTo) {
  static Schema schema;
  const pb::Descriptor* descriptor =
      schema.importer.pool()->FindMessageTypeByName(fmt::format("{}.{}", type.package, type.name));
  const std::unique_ptr<pb::Message> message(schema.messages.GetPrototype(descriptor)->New());
  Mistakes mistakes;
  pb::TextFormat::Parser parser;
  parser.RecordErrorsTo(&mistakes);
  // The encoded record goes in first, because parsing clears a message while merging keeps what is
  // there: two list entries and one more in the text make three.
  if (!message->ParseFromString(addedTo) ||
      !parser.MergeFromString(std::string(text), message.get())) {
    throw std::invalid_argument(mistakes.text);
  }
  return message->SerializeAsString();
}

}  // namespace vorn
