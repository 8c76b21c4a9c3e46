/*
 * Turns records into bytes and stores them as files, or reads them back. What these steps throw as
 * std::exception ends in a warning, so a failed load shows to the caller as false. Loading reads
 * the file, decodes it, checks for truncation and only then resolves references.
 */
#include "records/item_store.h"

#include "foundation/codec/wire_error.h"
#include "foundation/logging/log_channels.h"
#include "foundation/logging/logger.h"
#include "records/record.h"

namespace veskel {

using vorn::Logger;
using vorn::LogChannels::Persistence;

void ProtobufPersistence::SaveRecord(const RecordType& type, const void* record,
                                     std::string_view path) {
  try {
    folder_.WriteDurably(path, WriteRecord(type, record));
  } catch (const std::exception& error) {
    Logger::WarnCh(Persistence, "Failed to save", type.name, "to", path, ":", error.what());
  }
}

bool ProtobufPersistence::LoadRecord(const RecordType& type, void* record, std::string_view path,
                                     const VeskelRoot* root) {
  try {
    const auto bytes = folder_.Read(path);
    // A missing file isn't a failure: it returns without a warning or SetAside.
    if (!bytes) return false;
    bool truncated = false;
    ReadRecord(type, record, *bytes, &truncated);
    if (truncated) throw WireError("end of data");
    if (root) LinkRecord(type, record, *root);
    return true;
  } catch (const std::exception& error) {
    Logger::WarnCh(Persistence, "Failed to load", type.name, "from", folder_.PathOf(path).string(),
                   ":", error.what());
    folder_.SetAside(path);
    return false;
  }
}

}  // namespace veskel
