// An SQLite file. Values reach a statement only as its parameters.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <initializer_list>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;

namespace vorn {

class DatabaseError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// One call at a time. Whatever fails throws DatabaseError.
class Database {
 public:
  struct Blob {
    std::string_view bytes;
  };
  using Values = std::initializer_list<std::variant<int64_t, std::string_view, Blob>>;
  using Row = std::vector<std::string>;  // a number as its digits, NULL as empty

  explicit Database(const std::filesystem::path& file);  // made if it is missing

  // One statement, which is one transaction: on the disk when the call returns, or not at all.
  void ForEachRow(const char* sql, Values values, const std::function<void(Row&)>& take);
  // The same; gives its last row.
  std::optional<Row> Run(const char* sql, Values values = {});
  // All statements of `change` are one transaction. None of them counts if it throws.
  void Together(const std::function<void()>& change);

 private:
  void Check(int result) const;

  const std::string file_;
  std::unique_ptr<sqlite3, int (*)(sqlite3*)> connection_;
};

}  // namespace vorn
