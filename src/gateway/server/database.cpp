/*
 * Wraps one SQLite connection. Statements go through ForEachRow, which prepares them, binds the
 * values and hands over each row as strings; Run keeps just the last row, and Together puts a
 * transaction around several calls. A call that fails throws DatabaseError.
 */
#include "gateway/server/database.h"

#include <fmt/format.h>
#include <sqlite3.h>

namespace vorn {
namespace {

// An empty view may point nowhere, which SQLite would take for NULL.
const char* StartOf(std::string_view bytes) {
  return bytes.empty() ? "" : bytes.data();
}

struct Binder {
  sqlite3_stmt* statement;
  int index;

  int operator()(int64_t number) const { return sqlite3_bind_int64(statement, index, number); }
  int operator()(std::string_view text) const {
    // SQLITE_STATIC makes no copy, so the values must live until the statement is finalized. Text
    // never equals a blob in SQLite, so a digest stored as a Blob must be sought as one.
    return sqlite3_bind_text64(statement, index, StartOf(text), text.size(), SQLITE_STATIC,
                               SQLITE_UTF8);
  }
  int operator()(Database::Blob blob) const {
    return sqlite3_bind_blob64(statement, index, StartOf(blob.bytes), blob.bytes.size(),
                               SQLITE_STATIC);
  }
};

Database::Row ReadRow(sqlite3_stmt* statement) {
  Database::Row row(sqlite3_column_count(statement));
  for (int column = 0; std::string & value : row) {
    // This may turn a number into text, so the length is asked for afterwards. NULL and an empty
    // blob both give a null pointer, and so an empty string.
    if (const void* bytes = sqlite3_column_blob(statement, column)) {
      value.assign(static_cast<const char*>(bytes), sqlite3_column_bytes(statement, column));
    }
    ++column;
  }
  return row;
}

}  // namespace

Database::Database(const std::filesystem::path& file)
    : file_(file.string()), connection_(nullptr, &sqlite3_close) {
  sqlite3* connection = nullptr;
  const int opened = sqlite3_open(file.c_str(), &connection);
  // SQLite usually gives a handle even when opening fails. It must be closed all the same, and
  // Check reads the message from it.
  connection_.reset(connection);
  Check(opened);
  sqlite3_busy_timeout(connection, 5000);  // [ms]; an operator may have it open too
  Run("PRAGMA journal_mode = WAL");
  Run("PRAGMA synchronous = FULL");
}

void Database::ForEachRow(const char* sql, Values values, const std::function<void(Row&)>& take) {
  sqlite3_stmt* statement = nullptr;
  Check(sqlite3_prepare_v2(connection_.get(), sql, -1, &statement, nullptr));
  const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> owner(statement, &sqlite3_finalize);
  for (int index = 1; const auto& value : values) {
    Check(std::visit(Binder{statement, index++}, value));
  }
  int result;
  while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
    Row row = ReadRow(statement);
    take(row);
  }
  // Tells an error from the plain end of the rows.
  Check(result);
}

std::optional<Database::Row> Database::Run(const char* sql, Values values) {
  std::optional<Row> last;
  ForEachRow(sql, values, [&](Row& row) { last = std::move(row); });
  return last;
}

void Database::Together(const std::function<void()>& change) {
  // Takes the write lock at once, not at the first change. Calls can't be nested, for a second
  // BEGIN fails.
  Run("BEGIN IMMEDIATE");
  try {
    change();
    Run("COMMIT");
  } catch (...) {
    // It may have ended already, by the failure itself.
    if (!sqlite3_get_autocommit(connection_.get())) Run("ROLLBACK");
    throw;
  }
}

void Database::Check(int result) const {
  if (result == SQLITE_OK || result == SQLITE_DONE) return;
  throw DatabaseError(
      fmt::format("the database {} fails: {}", file_, sqlite3_errmsg(connection_.get())));
}

}  // namespace vorn
