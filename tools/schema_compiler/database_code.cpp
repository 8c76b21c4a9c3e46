#include "schema_compiler/database_code.h"

#include <fmt/format.h>

#include <cctype>

#include "schema_compiler/names.h"

namespace vorn {
namespace {

std::string Capital(std::string name) {
  name[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(name[0])));
  return name;
}

std::string Singular(std::string name) {
  if (name.ends_with("ies")) {
    name.replace(name.size() - 3, 3, "y");
  } else if (name.ends_with("s")) {
    name.pop_back();
  }
  return name;
}

// Both look-ups of each table, by a format whose arguments are the database, the table, its type
// and the names of one record and of all.
std::string Lookups(const Descriptor* database, const char* format) {
  std::string out;
  for (const FieldDescriptor* table : TablesOf(database)) {
    const std::string all = Capital(table->name());
    out += fmt::format(fmt::runtime(format), database->name(), table->name(),
                       FullName(table->message_type()), Singular(all), all);
  }
  return out;
}

}  // namespace

std::string DatabaseMembers(const Descriptor* database) {
  // Defined in the source, lest every file that holds a database compiles all that is in it.
  return fmt::format(
             "  {0}();\n  {0}(const {0}& other);\n  {0}({0}&&) noexcept;\n"
             "  {0}& operator=(const {0}& other);\n  {0}& operator=({0}&&) noexcept;\n"
             "  ~{0}();\n\n",
             database->name()) +
         Lookups(database,
                 "  veskel::IdIndex {1}ById;\n"
                 "  const {2}* Get{3}ById(std::string_view id) const;\n"
                 "  std::vector<const {2}*> Get{4}List(std::span<const std::string> ids) const;\n");
}

std::string DatabaseFunctions(const Descriptor* database) {
  return fmt::format(
             "\n{0}::{0}() = default;\n{0}::{0}({0}&&) noexcept = default;\n"
             "{0}& {0}::operator=({0}&& other) noexcept {{ return veskel::Replace(*this, other); "
             "}}\n"
             "{0}::~{0}() = default;\n"
             "{0}::{0}(const {0}& other) : {0}() {{ veskel::CopyFields(kType, &other, this); }}\n"
             "{0}& {0}::operator=(const {0}& other) {{ return *this = {0}(other); }}\n",
             database->name()) +
         Lookups(database,
                 "\nconst {2}* {0}::Get{3}ById(std::string_view id) const {{\n"
                 "  return veskel::FindById<{2}>({1}ById, {1}, id);\n}}\n"
                 "std::vector<const {2}*> {0}::Get{4}List(std::span<const std::string> ids) const "
                 "{{\n  return veskel::FindByIds<{2}>({1}ById, {1}, ids);\n}}\n");
}

}  // namespace vorn
