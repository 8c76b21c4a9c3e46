// The config databases that references are looked up in, one of each type. The databases belong to
// their handles.
#pragma once

#include <stdexcept>
#include <vector>

#include "records/record_type.h"

namespace veskel {

// A record refers to a database that its root doesn't have.
class NoTableError : public std::logic_error {
 public:
  using std::logic_error::logic_error;
};

class VeskelRoot {
 public:
  // Takes the place of an earlier database of the same type.
  void Register(const RecordType& type, const void* database);

  template <class Database>
  void Register(const Database& database) {
    Register(Database::kType, &database);
  }

  // Null when there is none.
  const void* Find(const RecordType& type) const;

  template <class Database>
  const Database* GetDb() const {
    return static_cast<const Database*>(Find(Database::kType));
  }

 private:
  struct Entry {
    const RecordType* type;
    const void* database;
  };
  std::vector<Entry> databases_;
};

}  // namespace veskel
