// Records as files in the persistent data, each environment's apart from the others'. A file holds
// the bytes of one record.
#pragma once

#include <optional>
#include <string_view>

#include "records/record_type.h"
#include "records/veskel_root.h"
#include "system/files/folder.h"

namespace veskel {

// A saved record outlasts a power cut. What fails is logged: the old file then stays, and one that
// can't be read is set aside and counts as not stored.
class ProtobufPersistence {
 public:
  // Selecting another environment takes another store.
  ProtobufPersistence(const vorn::Folder& persistentData, std::string_view environment)
      : folder_(persistentData.Below(environment)) {}

  template <class T>
  void Save(const T& record, std::string_view path) {
    SaveRecord(TypeOf(record), &record, path);
  }

  // With a root, the references of the record are resolved.
  template <class T>
  std::optional<T> Load(std::string_view path, const VeskelRoot* root = nullptr) {
    std::optional<T> record(std::in_place);
    if (!LoadRecord(T::kType, &*record, path, root)) record.reset();
    return record;
  }

  bool HasFile(std::string_view path) const { return folder_.Has(path); }
  void Delete(std::string_view path) { folder_.Delete(path); }

 private:
  void SaveRecord(const RecordType& type, const void* record, std::string_view path);
  bool LoadRecord(const RecordType& type, void* record, std::string_view path,
                  const VeskelRoot* root);

  vorn::Folder folder_;
};

}  // namespace veskel
