/*
 * Keeps the databases in a short list searched from the front, comparing types by address, so a
 * type matches only as the very same RecordType object.
 */
#include "records/veskel_root.h"

namespace veskel {

void VeskelRoot::Register(const RecordType& type, const void* database) {
  for (Entry& entry : databases_) {
    if (entry.type == &type) {
      entry.database = database;
      return;
    }
  }
  databases_.push_back({&type, database});
}

const void* VeskelRoot::Find(const RecordType& type) const {
  for (const Entry& entry : databases_) {
    if (entry.type == &type) return entry.database;
  }
  return nullptr;
}

}  // namespace veskel
