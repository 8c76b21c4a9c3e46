// The schema compiler: a plug-in for protoc that turns the .proto files of schema/ into the record
// classes of src/records. schema/README.md tells what the options mean; a generated record is a
// plain struct plus the tables by which src/records reads and writes it.
#include <google/protobuf/compiler/code_generator.h>
#include <google/protobuf/compiler/plugin.h>
#include <google/protobuf/io/zero_copy_stream.h>

#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "schema_compiler/names.h"
#include "schema_compiler/schema.h"
#include "schema_compiler/write_common.h"
#include "schema_compiler/write_header.h"
#include "schema_compiler/write_source.h"

namespace vorn {
namespace {

using google::protobuf::compiler::GeneratorContext;

// Has no state of its own: all that is known of the schema lives in the Schema that GenerateAll
// builds for one run.
class SchemaCompiler : public google::protobuf::compiler::CodeGenerator {
 public:
  // A file can't be compiled alone, since its families, kinds and databases may be declared in
  // others.
  bool Generate(const FileDescriptor*, const std::string&, GeneratorContext*,
                std::string* error) const override {
    *error = "the files are compiled together";
    return false;
  }

  bool GenerateAll(const std::vector<const FileDescriptor*>& files, const std::string&,
                   GeneratorContext* context, std::string* error) const override {
    try {
      // The schema must have seen all files before the first is written, because a later file may
      // add a kind to a family of an earlier one.
      const Schema schema(files);
      for (const FileDescriptor* file : files) {
        const std::string header = HeaderOf(file);
        Save(context, header, WriteHeader(schema, file));
        // Only the h is cut off, so records/a.h leads to records/a.cpp.
        Save(context, header.substr(0, header.size() - 1) + "cpp", WriteSource(schema, file));
      }
      Save(context, "records/forward.h", WriteForwardHeader(files));
      Save(context, "records/all_types.h", WriteAllTypesHeader());
      Save(context, "records/all_types.cpp", WriteAllTypesSource(files));
      return true;
    } catch (const std::exception& failure) {
      *error = failure.what();
      // Whatever was thrown on the way, by Refuse or by Save, ends here as a message for protoc.
      return false;
    }
  }

 private:
  // The stream lends buffers of its own size, so the text is copied piece by piece. An empty text
  // leaves an empty file.
  static void Save(GeneratorContext* context, const std::string& name, const std::string& text) {
    const std::unique_ptr<google::protobuf::io::ZeroCopyOutputStream> stream(context->Open(name));
    void* data;
    int room;
    for (size_t done = 0; done < text.size();) {
      if (!stream->Next(&data, &room)) throw std::runtime_error("can't write " + name);
      const size_t part = std::min(static_cast<size_t>(room), text.size() - done);
      text.copy(static_cast<char*>(data), part, done);
      done += part;
      // The unused end of the last buffer must be given back, or it would become part of the file.
      // With room for 8192 bytes and 5000 left to write, 3192 go back.
      if (part < static_cast<size_t>(room)) stream->BackUp(room - static_cast<int>(part));
    }
  }
};

}  // namespace
}  // namespace vorn

int main(int argc, char* argv[]) {
  const vorn::SchemaCompiler compiler;
  return google::protobuf::compiler::PluginMain(argc, argv, &compiler);
}
